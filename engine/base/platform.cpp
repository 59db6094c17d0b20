/*
 * Answers for the device on Linux through SDL and the system, and routes calls meant for native
 * libraries to replaceable handlers. Whether SDL has a real video driver decides if the clipboard
 * and the opener touch the desktop or are only imitated. Native::Call looks up a handler by class
 * name, while answers travel the other way through Deliver, which posts them to the main thread
 * and hands them to Plugs::deliver. The handlers and the recorder are shared state without a lock.
 */
#include "engine/base/platform.h"

#include <SDL2/SDL.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/socket.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <map>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/plugs.h"
#include "engine/base/tasks.h"
#include "engine/base/text.h"

namespace engine {
namespace {

// Offscreen runs and tests neither open browsers nor touch the user's clipboard.
bool HasScreen() {
  // SDL gives null here while its video part is not running, and that counts as having no screen.
  const char* driver = SDL_GetCurrentVideoDriver();
  return driver && std::string_view(driver) != "offscreen" && std::string_view(driver) != "dummy";
}
// Keeps text that was set without a screen, so that a later Clipboard() in the same run reads it
// back.
std::string& OwnClipboard() {
  static std::string text;
  return text;
}

struct StandIns {
  std::map<std::string, Native::Handler, std::less<>> byClass;
  std::function<void(std::string_view, std::string_view, const std::vector<NativeValue>&)> recorder;
};
StandIns& Stand() {
  static auto* all = new StandIns;
  return *all;
}

}  // namespace

std::function<void()> Plugs::quit;
std::function<bool(std::string_view, std::string_view, const std::string&)> Plugs::deliver;

std::string Platform::Clipboard() {
  if (!HasScreen()) return OwnClipboard();
  char* text = SDL_GetClipboardText();
  std::string copy = text ? text : "";
  // SDL allocates the text it returns, so it has to be freed by SDL once the copy is made.
  SDL_free(text);
  return copy;
}
void Platform::SetClipboard(const std::string& text) {
  if (HasScreen()) SDL_SetClipboardText(text.c_str());
  else OwnClipboard() = text;
}

// The slash added after the folder matters: without it a folder "data" would also let through its
// neighbour "database". An empty folder matches nothing, so an unset openedFrom opens no files.
static bool IsOwnFile(const std::string& url) {
  const auto isBelow = [&](const std::filesystem::path& folder) {
    std::error_code none;
    return !folder.empty() && url.starts_with("file://" + std::filesystem::weakly_canonical(folder, none).string() + "/");
  };
  return (isBelow(Files::Shipped()) || isBelow(Platform::openedFrom)) && url.find("/../") == url.npos;
}
// What opens addresses here. SDL reports success as soon as it has been tried.
static bool HasOpener() {
  const char* folders = std::getenv("PATH");
  return std::ranges::any_of(Split(folders ? folders : "", ':'), [](const std::string& folder) {
    return access((folder + "/xdg-open").c_str(), X_OK) == 0;
  });
}
bool Platform::OpenAddress(const std::string& url) {
  if (!url.starts_with("http://") && !url.starts_with("https://") && !url.starts_with("mailto:") && !IsOwnFile(url))
    return Log::Warning("Not an address to open", url), false;
  if (!HasScreen()) return Log::Message("Would open " + url), true;
  if (HasOpener() && SDL_OpenURL(url.c_str()) == 0) return true;
  return Log::Error("Nothing here opens addresses", url), false;
}

// Counts an interface that is running, is not loopback and has an IPv4 or IPv6 address. If the
// list can't be read the answer is true, so a failed query doesn't pass for being offline.
bool Platform::IsOnline() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return true;
  bool found = false;
  for (const ifaddrs* one = all; one; one = one->ifa_next) {
    const bool hasAddress = one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6);
    found |= hasAddress && (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
  }
  freeifaddrs(all);
  return found;
}

std::string Platform::Language() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(name);
    if (!value || !*value) continue;
    // Cuts at the first of these signs: "de_DE.UTF-8" becomes "de", and "C.UTF-8" becomes "c",
    // which is then read as "en". Without any sign the whole value stays.
    const std::string language = ToLower(std::string_view(value).substr(0, std::string_view(value).find_first_of("_.@-")));
    return language == "c" || language == "posix" ? "en" : language;
  }
  return "en";
}
std::string Platform::Name() { return "Linux"; }
// Falls back to the machine type from uname, such as "x86_64", when the product name is missing or
// blank.
std::string Platform::DeviceModel() {
  std::string model;
  std::getline(std::ifstream("/sys/devices/virtual/dmi/id/product_name"), model);
  if (!Trim(model).empty()) return std::string(Trim(model));
  utsname machine{};
  uname(&machine);
  return machine.machine;
}
void Platform::Quit() {
  if (Plugs::quit) Plugs::quit();
}

NativeValue Native::Call(std::string_view className, std::string_view method, std::vector<NativeValue> with) {
  // Copied before the call, so a recorder may replace or remove itself while it runs. It also sees
  // calls that no handler answers.
  if (const auto recorder = Stand().recorder) recorder(className, method, with);
  const auto found = Stand().byClass.find(className);
  if (found == Stand().byClass.end()) return {};
  const Handler handler = found->second;  // a stand-in may replace itself while it answers
  return handler(method, with);           // what goes wrong there is the caller's to know
}
void Native::SetStandIn(std::string className, Handler handler) {
  if (handler) Stand().byClass[std::move(className)] = std::move(handler);
  else Stand().byClass.erase(className);
}
void Native::SetRecorder(std::function<void(std::string_view, std::string_view, const std::vector<NativeValue>&)> recorder) {
  Stand().recorder = std::move(recorder);
}
void Native::Deliver(std::string_view objectName, std::string_view operation, const std::string& text) {
  // The names arrive as views that may be gone by the time the main thread gets to this, so they
  // are copied into strings.
  Tasks::OnMainThread([object = std::string(objectName), operation = std::string(operation), text] {
    if (!Plugs::deliver || !Plugs::deliver(object, operation, text))
      Log::Warning("Nobody takes the native answer", object + "." + operation);
  });
}

}  // namespace engine
