/*
 * Carries a reward from an activity or a box to the wallet. A coin lands, bobs on tweens and, on a
 * tap or when its timer ends, hands itself to the controller, which flies it to the counter and
 * pays on arrival. Sums that no coin carries wait as entries in `payments_`; whoever removes an
 * entry pays it or pops out its coins, so it counts once. When a scene starts loading, the entries
 * and the rewards still on coins are paid at once, which is why a reward is set to zero as it is
 * handed over.
 */
#include "game/economy/coin_controller.h"

#include "game/core/branches.h"
#include "game/core/ground/walk_bounds_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/save_groups.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/pets/action_controller.h"
#include "game/pets/neighbours.h"
#include "game/pets/pet_behaviour.h"
#include "kit/analytics/quill_pulse_events_manager.h"

REGISTER_COMPONENT(Coin);
REGISTER_COMPONENT(CoinController);

namespace {

// At the ends of a room it would lie below the screen's buttons, so there it flies back to the middle.
float KeepInReach(float from, float push) {
  constexpr float kNearTheEnd = 4.5f, kBack = 3;
  const auto* ground = WalkBoundsManager::instance.get();
  if (!ground || !ground->from || !ground->to) return push;
  // The two ends may be placed in either order. A coin 2 units from the left one with a push of
  // -0.5 gets 2.5 instead.
  const auto [left, right] = std::minmax({ground->from->Position().x, ground->to->Position().x});
  return from - left < kNearTheEnd ? push + kBack : right - from < kNearTheEnd ? push - kBack : push;
}

}  // namespace

// --- a coin -------------------------------------------------------------------------------------

void Coin::OverrideForceRanges(bool excludeZRange, Vec2 x, Vec2 y, Vec2 z, Vec2 excluded) {
  shouldExcludeZRange = excludeZRange;
  forceRangeX = x, forceRangeY = y, forceRangeZ = z, excludeRangeZ = excluded;
}

void Coin::AddForce() {
  const float x = KeepInReach(object().Position().x, Random::Range(forceRangeX.x, forceRangeX.y)),
              y = Random::Range(forceRangeY.x, forceRangeY.y);
  float z = Random::Range(forceRangeZ.x, forceRangeZ.y);
  // A draw inside the band is lifted to its upper edge: with a band from -0.6 to -0.2, -0.4
  // becomes -0.2, while -0.8 and -0.1 stay as they are.
  if (shouldExcludeZRange && z > excludeRangeZ.x) z = std::max(z, excludeRangeZ.y);
  if (rb) rb->Push({x, y, z});
}

void Coin::OnContactBegin(const engine::Contact& contact) {
  // Landing counts once, and a coin already flying to the counter must not be stopped by the
  // floor.
  if (hasLanded_ || isCollected_ || !contact.other || contact.other->Tag() != "Ground") return;
  hasLanded_ = true;
  // From here on tweens move the coin, so the physics has to let go of it first.
  if (rb) {
    rb->SetVelocity(Vec3(0));
    rb->SetKinematic(true);
  }
  // The landing height is the lowest point of the bobbing: a coin that lands at 0.5 moves between
  // 0.5 and 0.65 with the default amplitude.
  currentY_ = object().LocalPosition().y;
  targetY_ = currentY_ + floatAmplitude;
  if (customShadow) customShadow->SetFollowParent(false);
  Tweens::MoveLocalY(object(), targetY_, floatDuration).SetEase(Ease::OutQuad).OnComplete([this] { Float(); });
}

// One round goes down and up again, and its end starts the next. It has no end of its own;
// CollectCoin cancels it.
void Coin::Float() {
  Tweens::MoveLocalY(object(), currentY_, floatDuration).SetEase(Ease::InOutQuad).OnComplete([this] {
    Tweens::MoveLocalY(object(), targetY_, floatDuration).SetEase(Ease::InOutQuad).OnComplete([this] { Float(); });
  });
}

void Coin::OnFrame() {
  // The countdown stands still during dress-up, so no coin collects itself unseen behind it.
  if (isCollected_ || ActiveBranch::IsDressupBranchActive()) return;
  if (autoCollectTimer <= 0) CollectCoin(true);
  autoCollectTimer -= Time::Delta();
}
void Coin::OnPointerDown(PointerEvent&) {
  if (collectOnClick) CollectCoin(false);
}

void Coin::CollectCoin(bool isAutoCollected) {
  isCollected_ = true;
  // The bobbing must end before OnCoinClick starts the flight, or both would set the position; a
  // cancel after that call could hit the flight as well.
  Tweens::Cancel(object());
  if (rb) rb->SetKinematic(true);
  if (CoinController::instance) CoinController::instance->OnCoinClick(*this, isAutoCollected);
  if (customShadow) {
    customShadow->FadeOut(0.4f);
    customShadow->SetFollowParent(true);
  }
  if (visualSp) visualSp->order += 2;  // flies in front of the room
}

// --- dropping -----------------------------------------------------------------------------------

void CoinController::OnCreated() {
  if (!Claim()) return;
  PetNeighbours::spawnCoins.Answer(*this, [this](bool hadNeed, PetTypes::State state) { SpawnCoins(hadNeed, state); });
  EarnedCoins::onTheirWay.Answer(*this, [this] { return CoinsOnTheirWay(); });
  ScenesManagement::onStartLoadingScene.Add(*this, [this] { SettlePayments(); });
}

// Entries listed by hand win over an activity's own "Coins" child, which is added only when its
// state has none yet, and then with the coin's own push ranges.
void CoinController::OnFirstRun() {
  for (ActionControllerBase* activity : engine::Scenes::Active().GetAll<ActionControllerBase>(true)) {
    Object* place = activity->object().Find("Coins");
    const auto isKnown = [&](const SpawnParams& one) { return one.actionState == activity->actionType; };
    if (place && std::none_of(spawnParams.begin(), spawnParams.end(), isKnown)) spawnParams.push_back({place, activity->actionType});
  }
}

// Developers may drop a coin everywhere.
void CoinController::OnFrame() {
  if (!engine::Keys::WentDown(engine::Key::M) || SavedStats::GetStat(Stats::CHEATS_ENABLED) == 0) return;
  for (const SpawnParams& place : spawnParams) {
    // Without this the first place would start the waiting time, and the others would drop
    // nothing.
    lastDefaultRewardGiven_ = -1e9;
    SpawnCoins(false, place.actionState);
  }
}

// A state without an entry falls back to the first one, so null means that the list is empty. The
// pointer leads into `spawnParams` and is no longer valid once that vector grows.
const CoinController::SpawnParams* CoinController::FindSpawnParams(PetTypes::State state) const {
  auto at = std::find_if(spawnParams.begin(), spawnParams.end(), [&](auto& one) { return one.actionState == state; });
  return at != spawnParams.end() ? &*at : spawnParams.empty() ? nullptr : &spawnParams.front();
}

// Coins that come out at one place would push each other away; so they fly through one another.
Object* CoinController::MakeCoin(const std::string& prefab, Vec3 place) {
  // Gathered before the new coin exists, so its own collider is not among them.
  const std::vector<Collider*> others = object().GetAllInChildren<Collider>();
  Object* made = engine::Templates::Make(prefab, &object());
  if (!made) return nullptr;
  made->SetPosition(place);
  if (Collider* own = made->GetInChildren<Collider>())
    for (Collider* other : others) engine::Physics::Ignore(*own, *other);
  return made;
}

// Over a meal they would hide the pet's face. So they are earned now, and come out when it has finished.
void CoinController::SpawnCoins(bool hadNeed, PetTypes::State state) {
  const SpawnParams* place = FindSpawnParams(state);
  if (!place || !place->spawnTransform) return;
  // A met need brings 4 coins after the activity and has no waiting time. Otherwise there is a
  // single coin, at most once in 12 seconds.
  if (hadNeed) {
    const ActionControllerBase* activity = ActionControllerBase::GetSpecificAction(state);
    return void(StartRoutine(PopOutAfter(activity ? activity->assignedPet : nullptr, state)));
  }
  if (Time::Now() - lastDefaultRewardGiven_ < DEFAULT_REWARD_TIMER) return;
  lastDefaultRewardGiven_ = Time::Now();
  PopOut(DEFAULT_COIN_AMOUNT, *place);
  HapticFeedbackController::Pulse(HapticDuration::Light);
}

// Enters the debt first and waits afterwards, so that a change of scene during the wait still pays
// it. The place is looked up again after the wait rather than kept across it.
Routine CoinController::PopOutAfter(Ref<PetBehaviour> guest, PetTypes::State state) {
  const int id = ++lastPayment_;
  payments_.push_back({id, COIN_AMOUNT_FOR_NEED});
  // The wait is over when the pet is gone, the activity is gone, or the activity has no pet or
  // another one. A call without a pet therefore does not wait at all.
  const auto isDone = [guest, state] {
    const ActionControllerBase* activity = ActionControllerBase::GetSpecificAction(state);
    return !guest || !activity || activity->assignedPet != guest;
  };
  if (!isDone()) co_await Until(isDone);
  const SpawnParams* place = FindSpawnParams(state);
  // When SettlePayments has been quicker, the entry is gone and no coins may come out, or the need
  // would be paid twice. Otherwise the debt passes to the coins, which carry their own rewards.
  if (!Settle(id) || !place) co_return;
  PopOut(COIN_AMOUNT_FOR_NEED, *place);
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  if (coinSpawnParticles.empty()) co_return;
  if (Object* particles = engine::Templates::Make(coinSpawnParticles, &object()))
    particles->SetPosition(place->spawnTransform->Position() - Vec3(0, 0, 0.1f));
}

void CoinController::PopOut(int count, const SpawnParams& place) {
  const Vec3 at = place.spawnTransform->Position();
  AudioSource* near = place.spawnTransform->Parent() ? place.spawnTransform->Parent()->GetInChildren<AudioSource>() : nullptr;
  if (Sounds::SoundsController::instance)
    Sounds::SoundsController::instance->PlayOneShot("VQ-coins-appear", near ? near : audioSource.get(), 1);
  for (int i = 0; i < count; ++i) {
    Object* made = MakeCoin(coinPrefab, at);
    if (!made) return;
    Coin* coin = made->GetInChildren<Coin>();
    if (!coin) continue;
    if (place.overrideSpawnForce)
      coin->OverrideForceRanges(place.excludeZRange, place.forceRangeX, place.forceRangeY, place.forceRangeZ, place.exludeForceRangeZ);
    // Each has its part of the width, so that small fingers find them side by side.
    const Vec2 all = coin->forceRangeX;
    // With 4 coins and a range from -1 to 1, the first draws from -1 to -0.5 and the last from 0.5
    // to 1. This has to be set before the coin's OnFirstRun, where the push is drawn.
    const auto edge = [&](int part) { return Lerp(all.x, all.y, static_cast<float>(part) / static_cast<float>(count)); };
    coin->forceRangeX = {edge(i), edge(i + 1)};
  }
}

bool CoinController::Settle(int id) {
  return std::erase_if(payments_, [id](const Payment& one) { return one.id == id; }) > 0;
}

// The sum is paid by a timer, independent of the coins that are seen; they carry no reward. So
// `count` shapes only the show, and a coin that fails to appear costs the player nothing.
void CoinController::SpawnCoinsFromBox(int count, int rewardAmount, Vec3 position, float delay) {
  const int id = ++lastPayment_;
  payments_.push_back({id, rewardAmount});
  // The wait covers the delay, one flight and 0.4 seconds more: a delay of 0.5 with the default
  // flight of 0.7 pays after 1.6 seconds. If the entry was settled before, nothing happens.
  Tweens::Call(*this, delay + animDuration + 0.4f, [this, id, rewardAmount] {
    if (Settle(id) && PlayerController::instance) PlayerController::instance->PerformMoneyAddition(rewardAmount);
  });
  if (delay > 0) Tweens::Call(*this, delay, [this, count, position] { ThrowCoins(count, position); });
  else ThrowCoins(count, position);
}

void CoinController::ThrowCoins(int count, Vec3 position) {
  for (int i = 0; i < count; ++i) {
    Object* made = MakeCoin(coinsFromBoxPrefab, position + Vec3(Random::Range(0.0f, 0.3f), 0.3f, 0.5f + Random::Range(0.0f, 0.3f)));
    if (!made) return;
    if (Coin* coin = made->GetInChildren<Coin>()) {  // it only shows the payment
      coin->SetRewardAmount(0);
      // Lets the coins leave one after another: the eleventh starts 0.4 seconds after the first.
      coin->IncreaseAutoCollectTimer(0.04f * static_cast<float>(i));
    }
  }
}

// --- collecting ---------------------------------------------------------------------------------

// The counter hangs on a corner of the window, so where it is seen in the world follows from the window's shape.
Vec3 CoinController::CounterPlace() const {
  if (!cam) return offset;
  const Vec3 authored = cam->object().Position() + offset;
  if (!coinUI || !coinUI->Rectangle() || !coinUI->IsActiveInHierarchy()) return authored;
  // The icon gives the place on the screen, the authored point only the depth. Without a visible
  // icon the authored point itself is the target, and without a camera the bare offset.
  return cam->ScreenToWorld(Vec2(coinUI->Position()), cam->WorldToScreen(authored).z);
}

void CoinController::Fly(Coin& coin, Vec3 start, float part) {
  // Asked anew at each step, so the coin still arrives when the camera or the counter moves during
  // the flight.
  const Vec3 target = CounterPlace();
  coin.object().SetPosition(Lerp(start, target, Clamp01(part)) + Vec3(curve.At(part), 0, 0));
}

// Starts the flight; the reward stays on the coin until it arrives, so CoinsOnTheirWay still
// counts it meanwhile.
void CoinController::OnCoinClick(Coin& coin, bool isAutoCollected) {
  if (auto* sounds = Sounds::SoundsController::instance.get()) {
    if (isAutoCollected) sounds->PlayOnce("VQ-coins-click", false, audioSource.get());
    else sounds->PlayOneShot("VQ-coins-click", audioSource.get(), 1);
  }
  if (!isAutoCollected) HapticFeedbackController::Pulse(HapticDuration::Light);
  const Vec3 start = coin.object().Position();
  Tweens::Value(coin, 0.0f, 1.0f, animDuration, [this, &coin, start](float part) {
    Fly(coin, start, part);
  }).OnComplete([this, &coin, isAutoCollected] {
    // Takes the reward off the coin while paying it, so neither a later settling nor a second
    // arrival finds it again.
    OnCoinGain(isAutoCollected, std::exchange(coin.rewardAmount, 0));
    // The Coin may sit on a child of its template, and then the parent has to go too. If the
    // parent is this controller, only the coin itself is destroyed.
    Object* whole = coin.object().Parent();
    (whole && whole != &object() ? *whole : coin.object()).Destroy();
  });
}

void CoinController::OnCoinGain(bool isAutoCollected, int rewardAmount) {
  ScaleOnceUICoin();
  // Coins that collect themselves close together share one burst, sound and pulse per 0.35
  // seconds. A tapped coin gets its own each time and leaves that waiting time untouched. The
  // money below does not depend on it.
  if (!isAutoCollected || particlesSpawnedCooldown_ < Time::Now()) {
    if (isAutoCollected) particlesSpawnedCooldown_ = Time::Now() + 0.35;
    if (coinUI && !coinParticles.empty()) engine::Templates::Make(coinParticles, coinUI.get());
    if (auto* sounds = Sounds::SoundsController::instance.get()) {
      if (isAutoCollected) sounds->PlayOnce("VQ-coins-collected", false, audioSource.get());
      else sounds->PlayOneShot("VQ-coins-collected", audioSource.get(), 0.65f);
    }
    HapticFeedbackController::Pulse(HapticDuration::Medium);
  }
  // Coins of a shower arrive with 0; their sum is paid by the timer in SpawnCoinsFromBox.
  if (rewardAmount != 0) GiveRoomCoins(rewardAmount);
}

void CoinController::GiveRoomCoins(int reward) {
  if (!PlayerController::instance) return;
  PlayerController::instance->IncreaseMoney(reward, true);
  const int gained = SavedStats::GetStat(Stats::GOLD_GAINED_IN_ROOM) + reward;
  SavedStats::SetStat(Stats::GOLD_GAINED_IN_ROOM, gained);
  SendGoldGainedEvent(gained);
}

// Coins on the floor, on their way, and showers that have not paid yet: the player has earned them all.
int CoinController::CoinsOnTheirWay() const {
  int all = 0;
  // Nothing is counted twice: a shower's coins carry 0, and the entry for a need is removed before
  // its coins pop out.
  for (const Payment& one : payments_) all += one.amount;
  for (const Coin* coin : object().GetAllInChildren<Coin>(true)) all += coin->GetRewardAmount();
  return all;
}
void CoinController::SettlePayments() {
  // The list is emptied before paying, so a timer or routine that wakes up later finds no entry
  // and Settle returns false.
  for (const Payment& one : std::exchange(payments_, {}))
    if (PlayerController::instance) PlayerController::instance->PerformMoneyAddition(one.amount);
  for (Coin* coin : object().GetAllInChildren<Coin>(true))
    if (const int reward = std::exchange(coin->rewardAmount, 0)) GiveRoomCoins(reward);
}

void CoinController::ScaleOnceUICoin() {
  // During a running tween the scale read below would not be the resting one; caught at its peak,
  // the icon would stay 1.3 times as large, and grow further with later coins.
  if (!coinUI || Tweens::IsRunning(*coinUI)) return;
  // The animator is off until the icon is back at rest, so that it cannot write over the tween's
  // scale.
  if (coinBarAnimator) coinBarAnimator->SetEnabled(false);
  const Vec3 rest = coinUI->LocalScale();
  Tweens::Scale(*coinUI, rest * 1.3f, 0.275f).OnComplete([this, rest] {
    Tweens::Scale(*coinUI, rest, 0.275f).OnComplete([this] {
      if (coinBarAnimator) coinBarAnimator->SetEnabled(true);
    });
  });
}

void CoinController::SendGoldGainedEvent(int goldGained) {
  if (goldGained > 999) return;
  // Starts at 10 each time, since one reward can pass several steps: from 18 to 31 both 20 and 30
  // are reported. The saved key of each step keeps it from being sent again.
  for (int n = 10; n <= goldGained; n += 10) {
    const std::string key = Format("{0}_gold_gained_in_room", n);
    if (SavedStats::GetStat(key) != 0) continue;
    SavedStats::SetStat(key, 1);
    QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Progress", "Gold Gained In Room", Format("{0}_gold_gained", n), 1);
  }
}
