/*
 * Lets waiting components go one at a time. Turns::Of files the caller by its order and returns a
 * wait that asks IsNext; once that agrees, the caller leaves the list. freeFrom, shared by them
 * all, is the earliest moment for the next one.
 */
#include "game/core/panels/turns.h"

#include "game/core/branches.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"

namespace {
constexpr double kBreath = 0.4;  // seconds between two of them
}

engine::Wait Turns::Of(Component& who, Order order) {
  // Looks for a strictly greater order, so equals keep the order in which they came.
  const auto later = std::find_if(waiting.begin(), waiting.end(), [order](const Waiting& one) { return one.order > order; });
  waiting.insert(later, {who, order});
  const auto isNext = [&who] {  // asked only while it lives
    if (!IsNext(who)) return false;
    std::erase_if(waiting, [&](const Waiting& one) { return !one.who || one.who == &who; });
    return true;
  };
  return Until(isNext);
}

void Turns::LetPass(float seconds) { freeFrom = Time::Now() + seconds; }

// A pet on its way to the bath isn't to be snatched out of a child's hand.
static bool IsAnythingCarried() {
  using engine::Pointer, engine::PointerEvent, engine::Touch;
  const auto carries = [](const Touch& finger) { return !finger.ended && Pointer::Event(finger.id).way > PointerEvent::kTapWay; };
  return std::any_of(Pointer::Touches().begin(), Pointer::Touches().end(), carries);
}

bool Turns::IsScreenFree() {
  const auto& panels = PanelsController::instance;
  return !GameManager::instance->IsGamePaused() && !ScenesManagement::instance->IsFading() && !(panels && panels->AnyPanelEnabled()) &&
         !ActiveBranch::IsAnyBranchActive() && !IsAnythingCarried();
}

bool Turns::IsNext(const Component& who) {
  // One that is gone or not running is passed over and doesn't hold up those behind it.
  const auto next = std::find_if(waiting.begin(), waiting.end(), [](const Waiting& one) { return one.who && one.who->IsRunning(); });
  const bool isFirst = next != waiting.end() && next->who == &who;
  const bool isFree = IsScreenFree(), letsCareEnd = isFree && isFirst && next->patience > 0 && isCareWatched();
  // Patience shrinks for the first in line alone, and while the screen is free; used up, care no
  // longer delays it.
  if (letsCareEnd) next->patience -= Time::Delta();
  // The maximum keeps a longer pause set by LetPass.
  if (!isFree || letsCareEnd) freeFrom = std::max(freeFrom, Time::Now() + kBreath);
  return isFirst && Time::Now() >= freeFrom;
}
