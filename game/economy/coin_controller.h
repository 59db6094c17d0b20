#pragma once
// Coins. When a pet has finished an activity or is taken away, coins pop out of it, bounce, and bob in place until the player taps them
// or their timer runs out; then they fly to the counter and the wallet grows.

#include "game/core/life/custom_shadow.h"
#include "game/core/mono_singleton.h"
#include "game/pets/pet_types.h"

class CoinController;
class PetBehaviour;

class Coin : public Component {
 public:
  float autoCollectTimer = 6;  // seconds
  Vec2 forceRangeX{-1, 1}, forceRangeY{3, 4}, forceRangeZ{-1, 0};
  float floatAmplitude = 0.15f, floatDuration = 0.6f;
  bool collectOnClick = true;
  Ref<engine::Body> rb;
  Ref<SpriteRenderer> visualSp;
  Ref<CustomShadow> customShadow;
  int rewardAmount = 1;
  bool shouldExcludeZRange = false;
  Vec2 excludeRangeZ{0, 0};  // a band that the push into the room avoids
  FIELDS(autoCollectTimer, forceRangeX, forceRangeY, forceRangeZ, floatAmplitude, floatDuration, collectOnClick, rb, visualSp, customShadow,
         rewardAmount, shouldExcludeZRange, excludeRangeZ)

  void OnFirstRun() override { AddForce(); }
  void OnFrame() override;
  void OnPointerDown(PointerEvent&) override;
  void OnContactBegin(const engine::Contact& contact) override;

  void AddForce();
  void CollectCoin(bool isAutoCollected);
  void Float();
  void IncreaseAutoCollectTimer(float increaseBy) { autoCollectTimer += increaseBy; }
  void SetRewardAmount(int reward) { rewardAmount = reward; }
  int GetRewardAmount() const { return rewardAmount; }
  void OverrideForceRanges(bool excludeZRange, Vec2 x, Vec2 y, Vec2 z, Vec2 excluded);

 private:
  bool isCollected_ = false, hasLanded_ = false;
  float currentY_ = 0, targetY_ = 0;
};

class CoinController : public MonoSingleton<CoinController> {
 public:
  static constexpr int DEFAULT_COIN_AMOUNT = 1, COIN_AMOUNT_FOR_NEED = 4;
  static constexpr float DEFAULT_REWARD_TIMER = 12;

  struct SpawnParams {  // where the coins of an activity appear
    Ref<Object> spawnTransform;
    PetTypes::State actionState = PetTypes::State::None;
    bool overrideSpawnForce = false;
    Vec2 forceRangeX{0, 0}, forceRangeY{0, 0}, forceRangeZ{0, 0};
    bool excludeZRange = false;
    Vec2 exludeForceRangeZ{0, 0};
    FIELDS(NEEDED(spawnTransform), actionState, overrideSpawnForce, forceRangeX, forceRangeY, forceRangeZ, excludeZRange, exludeForceRangeZ)
  };

  Vec3 offset{0, 0, 10};  // from the camera to the counter; with `coinUI` only its distance counts
  Ref<Camera> cam;
  TemplateName coinPrefab, coinsFromBoxPrefab;
  float animDuration = 0.7f;  // of a coin's flight
  Curve curve;                // sideways on the way
  Ref<Object> coinUI;         // the counter's icon
  TemplateName coinParticles, coinSpawnParticles;
  Ref<Animator> coinBarAnimator;
  std::vector<SpawnParams> spawnParams;  // others than an activity's own place "Coins"
  Ref<AudioSource> audioSource;
  FIELDS(offset, cam, NEEDED(coinPrefab), NEEDED(coinsFromBoxPrefab), animDuration, curve, coinUI, coinParticles, coinSpawnParticles,
         coinBarAnimator, spawnParams, audioSource)

  void OnCreated() override;
  void OnFirstRun() override;
  void OnFrame() override;
  void SpawnCoins(bool hadNeed, PetTypes::State state);
  // A shower that pays as one sum. The coins come out after `delay` seconds; what is owed is safe from the call on.
  void SpawnCoinsFromBox(int count, int rewardAmount, Vec3 position, float delay = 0);
  const SpawnParams* FindSpawnParams(PetTypes::State state) const;
  void OnCoinClick(Coin& coin, bool isAutoCollected);
  void OnCoinGain(bool isAutoCollected, int rewardAmount);
  void ScaleOnceUICoin();
  void SendGoldGainedEvent(int goldGained);

 private:
  Routine PopOutAfter(Ref<PetBehaviour> guest, PetTypes::State state);
  void PopOut(int count, const SpawnParams& place);
  void ThrowCoins(int count, Vec3 position);
  Object* MakeCoin(const std::string& prefab, Vec3 place);
  Vec3 CounterPlace() const;
  void Fly(Coin& coin, Vec3 start, float part);
  void GiveRoomCoins(int reward);
  int CoinsOnTheirWay() const;
  void SettlePayments();  // when the scene ends: nothing that is owed gets lost

  double lastDefaultRewardGiven_ = -DEFAULT_REWARD_TIMER, particlesSpawnedCooldown_ = 0;
  struct Payment {
    int id, amount;
  };
  int lastPayment_ = 0;
  bool Settle(int id);             // false when it was paid already
  std::vector<Payment> payments_;  // for what comes out or is paid a little later
};
