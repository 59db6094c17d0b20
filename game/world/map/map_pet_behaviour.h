#pragma once
// MapPetBehaviour: a pet on the world map. It needs nothing: it looks about, strolls, runs for the fun of it, rides what has been built, and
// now and then uses its power. Who sleeps or lies in bed in its room is not here. Its record belongs to its room; the map only reads it.

#include "game/pets/pet_behaviour.h"
#include "game/pets/pet_data.h"
#include "game/world/map/map_walkable.h"

class MapPetBehaviour : public PetBehaviour, public IMapWalkable {
 public:
  static constexpr float AGE_ALPHA_INCREASE_SPEED = 0.005f, KEEPS_CLEAR_OF_RIDES = 2, WIDTH = 1.7f, LOOKS_ABOUT = 2;
  static constexpr int AGE_STEPS = 100;

  Vec2 stateChangeTimerRange{4, 9};
  float actionCooldown = 20;  // after a ride, until the pet thinks of the next one
  MORE_FIELDS(PetBehaviour, stateChangeTimerRange, actionCooldown)

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFirstRun() override;
  void OnFrame() override;

  // --- its record ---------------------------------------------------------------------------------
  // These three may be asked of a pet that was never shown.
  bool SetPetData();
  bool IsHatchedStage();
  bool IsCradleStage();
  int GetStatByBreed(const std::string& statName) const;
  std::string GetBreedString() const { return EnumName(breed); }

  // --- what it does -------------------------------------------------------------------------------
  void SetState(State state) override;
  void SetToSpecificIdle(const std::string& name);
  void SetToZoomies() { SetState(State::Zoomies); }
  void SetToRoaming() { SetState(State::Roaming); }
  void SetNextStateTimer() { timerToNextState_ = Random::Range(stateChangeTimerRange.x, stateChangeTimerRange.y); }
  void StartWalk(Vec3 from, Vec3 to);
  void StartWalk(Vec3 target);
  void UpdateAgeAlpha();
  void ResetActions(bool resetState);
  static void ResetMapPetActions();

  float GetAgeAlpha(bool) override { return ageAlpha; }
  void CancelAllActions(bool isPetMidAction) override;
  void WalkTargetReached() override;
  void ExecuteAfterRepositionSequence() override;
  PetBehaviour* FindPetToInteractWith() override;
  void ExecuteMidSnapActions(ActionControllerBase&) override {}
  void FinishSnapping(ActionControllerBase& action) override;
  void ResetParent() override;
  void MovePetFromScene(Vec3 newPos) override;
  void ReturnPetToScene() override;
  bool HasNeed() override { return false; }
  bool NeedShouldBeActivated(State) override { return true; }

  void SetPetAlpha(float alpha) override;
  float GetPetAlpha() override;
  Object& GetTransform() override { return object(); }

 protected:
  bool ChoosesItsIdle() const override { return true; }
  bool IsGoodToStandAt(Vec3 place) const override;

 private:
  bool IsAway() const;
  void Initialize();
  void ShowAge();
  void ExecuteRandomState();
  void WalkToRandomAction();
  bool StandsInTheWay() const;
  bool Hides(Vec3 from, const MapPetBehaviour& other) const;
  bool CoversThings(Vec3 place) const;
  void ComeAlong();
  void ExecuteState();
  void SetToRandomIdle();
  void RunZoomies();
  void HandleAction();
  void KeepOthersAway();

  std::optional<PetData> petData_;
  bool initialized_ = false, idleAnimFinishedPlaying_ = true;
  int previousAgeStep_ = 0;
  float timerToNextState_ = 0, currentActionCooldown_ = 0, timerToLookAbout_ = 0.5f;
  engine::Entry agingTrackEntry_;
};
