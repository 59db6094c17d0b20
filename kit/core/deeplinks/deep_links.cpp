/*
 * Takes a link apart, checks it against the enabled links of the configuration and calls the first
 * route that fits. OnCreated collects the enabled links for this platform and the controllers,
 * then listens for links; each one goes through Uri::Parse, the list of enabled links, the
 * controllers' routes and at last ParseQueryString, whose values the route's method converts. A
 * separate DeepLinkManager only remembers the latest link as text.
 */
#include "kit/core/deeplinks/deep_links.h"

#include "engine/base/links.h"
#include "engine/net/address.h"
#include "kit/core/app_config.h"
#include "kit/core/sdk_debug.h"

namespace Quillon::DeepLinking {
namespace {

using Utils::Debug::SDKDebug;

void Log(const std::string& text) { SDKDebug::Log(SDKDebug::ServiceName::DeepLinking, "[DeepLinking] " + text); }

// Slashes inside the path stay, so "/shop/open/" becomes "shop/open" and "/" becomes empty. The
// result points into the given text and must not outlive it.
std::string_view WithoutSlashes(std::string_view path) {
  while (path.starts_with('/')) path.remove_prefix(1);
  while (path.ends_with('/')) path.remove_suffix(1);
  return path;
}
// Bytes from 0x80 up count as word characters, which lets UTF-8 names through. The cast matters,
// since isalnum is undefined for a negative char.
bool IsWord(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || static_cast<unsigned char>(c) >= 0x80; }

}  // namespace

std::optional<Uri> Uri::Parse(std::string_view url) {
  const auto colon = url.find("://");
  const std::string_view scheme = url.substr(0, colon);
  const auto belongs = [](char c) {
    return (IsWord(c) && c != '_' && static_cast<unsigned char>(c) < 0x80) || c == '+' || c == '-' || c == '.';
  };
  if (colon == url.npos || scheme.empty() || !std::isalpha(static_cast<unsigned char>(scheme[0])) || !std::ranges::all_of(scheme, belongs))
    return std::nullopt;
  // The scheme check has ruled out a "#" before "://", so the cut text still reaches at least to
  // colon + 3 and the second substr cannot throw.
  url = url.substr(0, url.find('#')).substr(colon + 3);
  // Both positions fall back to the end of what they divide. For "shop/open?count=3" query is 9
  // and path is 4, which gives "shop", "open" and "?count=3".
  const auto query = std::min(url.find('?'), url.size()), path = std::min(url.find('/'), query);
  return Uri{engine::ToLower(scheme), engine::ToLower(url.substr(0, path)), std::string(WithoutSlashes(url.substr(path, query - path))),
             std::string(url.substr(query))};
}

Uri::Query Uri::ParseQueryString() const {
  Query parameters;
  for (std::size_t at = 0; at < query.size();) {
    const std::size_t begin = ++at;  // after "?" or "&"
    const std::size_t end = std::min(query.find_first_of("?&", begin), query.size());
    const std::string_view part = std::string_view(query).substr(begin, end - begin);
    const auto equals = part.find('=');
    at = end;
    // A part without "=", with an empty name or with an empty value is skipped without an error,
    // so for "count=" the operation gets the same default as for a missing parameter.
    if (equals == part.npos || equals == 0 || equals + 1 == part.size() || !IsWord(part[0])) continue;
    const std::string_view name = part.substr(0, equals);
    if (!std::ranges::all_of(name, [](char c) { return IsWord(c) || c == '.'; })) continue;
    // Values are stored undecoded, so an encoded "%26" never splits a parameter. The exception
    // ends in OnDeepLinkActivated, and no operation runs.
    if (!parameters.emplace(name, part.substr(equals + 1)).second) throw std::invalid_argument("a link names a parameter twice: " + query);
  }
  return parameters;
}

std::string Unescaped(const std::string& text) { return engine::PercentDecode(text); }
void LogUnfit(const std::string& name, std::string_view type, const char* problem) {
  Log(engine::Format("Error! Provided parameter {0} cannot be converted to {1}. \nFull message: {2}", name, type, problem));
}

bool DeepLinkData::Equals(const Uri& uri) const {
  // Parse has put the link's scheme and authority in lower case, so a configured entry matches
  // only if it is written that way too. The route is compared with its case.
  return scheme == uri.scheme && authority == uri.authority && WithoutSlashes(route) == uri.path;
}

void DeepLinkingManager::OnCreated() {
  if (instance) return object().Destroy();
  instance = this;
  object().KeepAcrossScenes();
  SDKDebug::InitDebugService(SDKDebug::ServiceName::DeepLinking);
  if (deep_link_config)
    for (const PlatformDeepLinkData& platform : deep_link_config->platform_deep_link_data)
      if (platform.enabled && platform.platform == AppConfig::platform_name)
        std::ranges::copy_if(platform.deep_links, std::back_inserter(enabled_deep_links), &DeepLinkData::enabled);
  for (const auto& controller : controllers) RegisterController(controller.get());
  engine::Links::onLink.Add(*this, [this](const std::string& url) { OnDeepLinkActivated(url); });
  // This comes last because the link that started the game is handled at once: without the enabled
  // links and controllers gathered above it would be dropped.
  if (!engine::Links::openedWith.empty()) OnDeepLinkActivated(engine::Links::openedWith);
}

void DeepLinkingManager::RegisterController(DeepLinkController* controller) {
  if (!controller) return Log("Error! Cannot register a null controller");
  auto& known = deep_link_controller_instances;
  if (std::ranges::find(known, controller) != known.end())
    return Log(engine::Format("Warning! Deep link controller of type '{0}' already registered", controller->Type().name));
  known.push_back(controller);
}

void DeepLinkingManager::OnDeepLinkActivated(const std::string& url) try {
  const auto uri = Uri::Parse(url);
  if (!uri) return engine::Log::Error("The game was opened with something that is no link", url);
  if (!std::ranges::any_of(enabled_deep_links, [&](const DeepLinkData& link) { return link.Equals(*uri); })) return;
  for (const auto& controller : deep_link_controller_instances) {
    if (!controller || controller->scheme != uri->scheme || controller->authority != uri->authority) continue;
    // The first route that fits ends the search, so a link runs at most one operation, and an
    // earlier controller wins over a later one with the same route.
    for (const auto& [route, method] : controller->Routes())
      if (WithoutSlashes(route) == uri->path) return method(uri->ParseQueryString());
  }
} catch (...) {
  // Exceptions from the routed operation itself end here as well, not only those from parsing.
  engine::LogException("a link that opened the game", this);
}

REGISTER_COMPONENT(DeepLinkingManager);

}  // namespace Quillon::DeepLinking

void DeepLinkManager::OnCreated() {
  if (Instance) return object().Destroy();
  Instance = this;
  object().KeepAcrossScenes();
  engine::Links::onLink.Add(*this, [this](const std::string& url) { OnDeepLinkActivated(url); });
  OnDeepLinkActivated(engine::Links::openedWith.empty() ? "[none]" : engine::Links::openedWith);
}
REGISTER_COMPONENT(DeepLinkManager);
