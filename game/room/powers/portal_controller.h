#pragma once
// The portoDog's portal: a hole in the air, and good things come out of it. It opens and closes when the dog's own motions say so.
// That is all it does on the map; in its room the dog also pulls treats out of it, or a ball to play with.

#include "game/room/toys/ball_controller.h"

class Portal : public SpecialPowerController {
 public:
  static constexpr const char *CLOSED_ANIM = "closed", *OPENED_ANIM = "opened", *OUT_ANIM = "out";
  static constexpr const char *OPEN_PORTAL_EVENT_NAME = "portalOpen", *CLOSE_PORTAL_EVENT_NAME = "portalClose", *TREAT_EVENT_NAME = "treat";
  static constexpr float TREAT_FLIGHT = 0.32f;  // when it arrives the dog shuts its mouth

  Ref<engine::BoneFollower> portalBoneFollower;  // only while it opens: then it stays where it is
  Ref<AnimationsController> animControl;
  Ref<Object> visualContainer;
  Vec3 treatSequenceContainerPos{0, 0, 0};
  Ref<Object> treat, mouth;  // what flies out, and where to
  MORE_FIELDS(SpecialPowerController, NEEDED(portalBoneFollower), NEEDED(animControl), NEEDED(visualContainer), treatSequenceContainerPos,
              treat, mouth)

  void OnEnabled() override;
  void OnFirstRun() override { ClosePortal(false); }
  void OnDisabled() override;

  virtual void ClosePortal(bool dontBlend);
  virtual void OpenPortal();
  bool IsOpen() const { return isOpen_; }

  void ResetSpecialActionController(PetBehaviour& pet) override { ClosePortal(true); }

 protected:
  virtual AnimationsController* PetControl() const = 0;

 private:
  void HandlePortalEvent(const std::string& event);
  void ThrowTreat();
  Subscription petEvents_ = 0;
  bool isOpen_ = false;
};

class MapPortalController : public Portal {
 public:
  Ref<AnimationsController> petAnimControl;
  MORE_FIELDS(Portal, petAnimControl)

 protected:
  AnimationsController* PetControl() const override { return petAnimControl.get(); }
};

class PortalController : public Portal {
 public:
  static constexpr const char* ACTIVE_PORTAL_SOUND = "VQ-dog-adult-SpecialPortoDog-portal-active";

  Vec3 ballSequenceContainerPos{0, 0, 0};
  Ref<Object> spawnPosition;  // where a ball comes out
  TemplateName miniballPrefab;
  float miniBallScale = 0.13f;
  Ref<BallController> ballController;
  Ref<PetBehaviour> pet;
  MORE_FIELDS(Portal, ballSequenceContainerPos, NEEDED(spawnPosition), NEEDED(miniballPrefab), miniBallScale, NEEDED(ballController),
              NEEDED(pet))

  PortalController() { needsMouth = true; }
  void OnFirstRun() override;
  void ClosePortal(bool dontBlend) override;
  void OpenPortal() override;
  bool ShouldPlayTreatSequence() const { return pet->stage != PetTypes::Stage::Child && shouldPlayTreatSequence_; }

  bool HasExecuteSequence() override { return true; }
  void ExecuteSequence(PetBehaviour& pet) override;
  void ResetSpecialActionController(PetBehaviour& pet) override;

 protected:
  AnimationsController* PetControl() const override { return pet ? pet->GetAnimControl() : nullptr; }

 private:
  void EnsureCorrectPetRotation();
  void SpawnPortalItem(bool isTreat);
  void SpawnObject();
  bool CanSpawnBall();
  void SpawnBall();
  void SpawnMiniBall();
  AudioSource* Voice() const;

  bool shouldPlayTreatSequence_ = false;  // at the next opening
  bool isBeginning_ = false;
};
