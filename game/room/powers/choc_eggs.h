#pragma once
// Chocolate eggs in the bunnies' room. The easter bunny finds them (ChocEggSpawnSpecialAction); they lie about until somebody eats them,
// and can be carried elsewhere. All pets reach them through one activity, the wrapper: it sends each to an egg of its own.

#include "game/things/activity.h"
#include "game/things/object_drag_controller.h"

struct ChocEgg {
  std::string color;
  Vec3 position{0, 0, 0};
  FIELDS(color, position)
};
// A record: its name and all names in it are data, as players have them in their files.
struct ChocEggData {  // saved for each room
  std::vector<ChocEgg> chocEggs;
  FIELDS(chocEggs)
};

class ChocEggWrapper;

class ChocEggAction : public Activity {
 public:
  static constexpr const char *EGG_EAT_ANIMATION = "eat", *SHADOW_EVENT = "shadow";
  static constexpr float SHADOW_GROWS = 0.15f, FADES = 0.5f;

  Ref<AnimationsController> eggAnimController;
  Ref<Object> shadow, areaCollider, colliders;
  Ref<ObjectDragController> dragController;
  MORE_FIELDS(Activity, NEEDED(eggAnimController), shadow, areaCollider, colliders, NEEDED(dragController))
  ChocEggAction() { nearEnough = 3, glides = true, needsMouth = true; }

  void OnCreated() override {}  // the wrapper stands for all eggs
  void OnFirstRun() override;

  void SetReferences(ChocEggWrapper& wrapper, const ChocEgg& data);
  void Settle();  // from now on it can be carried, and others keep away from it
  void UpdatePositionData() { data_.position = object().Position(); }
  const ChocEgg& GetChocEggData() const { return data_; }

  bool CanPetBeAssigned() override { return !isEaten_ && Activity::CanPetBeAssigned(); }
  bool CanPetBeSnappedOn() override { return !isEaten_ && Activity::CanPetBeSnappedOn(); }
  void ResetObjectMidAction(PetBehaviour& pet) override;
  void ResetObject() override;

 protected:
  Routine Course(PetBehaviour& pet) override;

 private:
  void DestroyEgg();
  Ref<ChocEggWrapper> chocEggWrapper_;
  ChocEgg data_;
  bool isEaten_ = false;  // somebody has begun
};

class ChocEggWrapper : public ActionWithoutObject {
 public:
  static constexpr int SPAWNED_EGG_LIMIT = 10;
  static constexpr const char* RECORD = "choc_egg_data";

  TemplateName eggPrefab;
  Ref<Object> eggsHolder;
  MORE_FIELDS(ActionWithoutObject, NEEDED(eggPrefab), eggsHolder)

  void OnFirstRun() override;

  ChocEggAction* AddEgg(const ChocEgg& egg, Object* parent);
  void RemoveEgg(ChocEggAction& egg);
  int GetAmountThatCanBeSpawned() const { return SPAWNED_EGG_LIMIT - static_cast<int>(spawnedChocEggs_.size()); }
  const std::vector<Ref<ChocEggAction>>& Eggs() const { return spawnedChocEggs_; }  // in the order they came

  bool CanPetBeAssigned() override { return FreeEgg(); }
  bool CanPetBeSnappedOn() override { return false; }  // pets are put down on the eggs themselves
  void AssignPetToAction(PetBehaviour& pet) override;
  Vec3 GetActionStartPosition(PetBehaviour&) override { return Vec3(0); }
  void ExecuteActionSequence(PetBehaviour&) override {}
  void ResetControllerMidAction(PetBehaviour&) override {}

 private:
  ChocEggAction* FreeEgg() const;
  void Save() const;
  std::string recordKey_;  // of this room, also while the next one is loaded
  std::vector<Ref<ChocEggAction>> spawnedChocEggs_;
};
