#include "engine/base/native.h"

#include <map>

#include "engine/base/signal.h"
#include "engine/base/tasks.h"

namespace engine {
namespace {

// References to owners are for the main thread only, so they stay here and the native side carries a number.
struct Listening {
  Ref<Tracked> owner;
  NativeListener::Take take;
};
std::map<long long, Listening>& Listeners() {
  static auto* all = new std::map<long long, Listening>;
  return *all;
}

}  // namespace

long long NativeListener::Add(Tracked& owner, Take take) {
  std::erase_if(Listeners(), [](const auto& entry) { return !entry.second.owner; });
  const auto number = static_cast<long long>(NextSubscription());
  Listeners()[number] = {&owner, std::move(take)};
  return number;
}
void NativeListener::Call(long long listener, std::string method, std::vector<std::string> with) {
  Tasks::OnMainThread([listener, method = std::move(method), with = std::move(with)] {
    const auto at = Listeners().find(listener);
    if (at == Listeners().end() || !at->second.owner) return;
    const Take take = at->second.take;  // which may add others
    take(method, with);
  });
}

}  // namespace engine
