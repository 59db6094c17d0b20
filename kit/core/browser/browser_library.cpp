// The native browser library, as this machine can offer it: there is no view inside the game, so pages open in the system's browser.
// From then on the page is the player's, and for the game it is closed.

#include "engine/base/native.h"
#include "engine/net/address.h"
#include "kit/core/browser/in_app_browser.h"

namespace Quillon::IABrowser {
namespace {

constexpr std::string_view kShipped = "file:///android_asset/";
long long listener = 0;

// Only files below the shipped folder: names may come from remote data.
std::optional<std::filesystem::path> ShippedPage(std::string_view name) {
  std::error_code problem;
  const auto folder = std::filesystem::weakly_canonical(engine::Files::Shipped(), problem);
  const auto page = std::filesystem::weakly_canonical(folder / std::filesystem::path(name).relative_path(), problem);
  const auto inside = page.lexically_relative(folder);
  const bool isThere = !problem && !inside.empty() && *inside.begin() != ".." && std::filesystem::is_regular_file(page, problem);
  return isThere ? std::optional(page) : std::nullopt;
}

std::string WhatToOpen(const std::string& url) {
  if (!url.starts_with(kShipped)) return engine::IsWebAddress(url) ? url : "";
  const auto page = ShippedPage(std::string_view(url).substr(kShipped.size()));
  return page ? "file://" + page->string() : "";
}

void Open(const std::string& url) {
  const std::string address = WhatToOpen(url);
  engine::NativeListener::Call(listener, "onBrowserStartedLoading", {url});
  if (address.empty()) engine::NativeListener::Call(listener, "onBrowserFinishedLoadingWithError", {url, "net::ERR_INVALID_URL"});
  else if (engine::Platform::OpenAddress(address)) engine::NativeListener::Call(listener, "onBrowserFinishedLoading", {url});
  else engine::NativeListener::Call(listener, "onBrowserFinishedLoadingWithError", {url, QuillInAppBrowser::NO_BROWSER});
  engine::NativeListener::Call(listener, "onBrowserClosed");
}

engine::NativeValue Take(std::string_view method, const std::vector<engine::NativeValue>& with) {
  if (method == "setDelegate") listener = std::get<long long>(with.at(0));
  if (method == "openURL") Open(std::get<std::string>(with.at(0)));
  if (method == "loadHTML") engine::NativeListener::Call(listener, "onBrowserClosed");
  return false;  // never open inside the game
}
[[maybe_unused]] const bool isThere = (engine::Native::SetStandIn(QuillInAppBrowser::ANDROID_BRIDGE_CLASS, Take), true);

}  // namespace
}  // namespace Quillon::IABrowser
