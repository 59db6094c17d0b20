/*
 * Takes log lines from any thread, prints them to stderr at once and passes them to the listeners
 * on the main thread. Write is the one way through: it counts, prints unless quiet, then calls
 * Tell directly or by way of Tasks::OnMainThread. LogException turns the exception being handled
 * into such a line.
 */
#include "engine/base/log.h"

#include <atomic>
#include <cstdio>
#include <exception>
#include <mutex>

#include "engine/base/tasks.h"

namespace engine {
namespace {

// Lines may still be logged while the program is being torn down, so the listeners' list is never destroyed.
template <class T>
union Undying {
  T value;
  constexpr Undying() : value() {}
  // A union doesn't destroy its member by itself, so this empty destructor leaves `value` alive.
  ~Undying() {}
};
constinit Undying<Signal<const LogLine&>> listeners;
std::atomic<int> errorCount = 0;
std::atomic<bool> quiet = false;

void Print(const LogLine& line) {
  // In the order of LogKind, whose value is the index; a plain message gets no prefix.
  static constexpr const char* kinds[] = {"error: ", "warning: ", "", "exception: "};
  // Never freed, so that printing still works while static objects are being destroyed.
  static std::mutex& oneAtATime = *new std::mutex;
  std::scoped_lock lock(oneAtATime);
  std::fprintf(stderr, "%s%s", kinds[static_cast<int>(line.kind)], line.text.c_str());
  if (!line.place.empty()) std::fprintf(stderr, " (%s)", line.place.c_str());
  std::fputc('\n', stderr);
}

void Tell(const LogLine& line) {
  // A plain bool is enough, as Write lets Tell run on the main thread only.
  static bool telling = false;
  if (telling) return;
  telling = true;
  Log::onLine(line);
  telling = false;
}

std::string (*ownerNamer)(const Tracked&) = nullptr;

}  // namespace

constinit Signal<const LogLine&>& Log::onLine = listeners.value;

void Log::Write(LogLine line) {
  if (line.kind == LogKind::Error || line.kind == LogKind::Exception) ++errorCount;
  if (!quiet) Print(line);
  if (Tasks::IsMainThread()) Tell(line);
  else Tasks::OnMainThread([line = std::move(line)] { Tell(line); });
}
void Log::Message(std::string_view text, std::string_view place) { Write({LogKind::Message, std::string(text), std::string(place)}); }
void Log::Warning(std::string_view text, std::string_view place) { Write({LogKind::Warning, std::string(text), std::string(place)}); }
void Log::Error(std::string_view text, std::string_view place) { Write({LogKind::Error, std::string(text), std::string(place)}); }
int Log::ErrorCount() { return errorCount; }
void Log::SetQuiet(bool on) { quiet = on; }

Subscription NextSubscription() {
  // Atomic, so that threads asking at once get different numbers; the first is 1.
  static std::atomic<Subscription> last = 0;
  return ++last;
}

void SetOwnerNamer(std::string (*name)(const Tracked& owner)) { ownerNamer = name; }

void LogException(const char* where, const Tracked* owner) {
  std::string what = "unknown exception";
  try {
    // Rethrowing is how the type is found out. Without an exception in flight `throw;` would end
    // the program, hence the check; the text then stays "unknown exception", as it does for types
    // not derived from std::exception.
    if (std::current_exception()) throw;
  } catch (const std::exception& error) {
    what = error.what();
  } catch (...) {
  }
  std::string place = where;
  if (owner && ownerNamer) place += " of " + ownerNamer(*owner);
  Log::Write({LogKind::Exception, std::move(what), std::move(place)});
}

}  // namespace engine
