#pragma once
// The easter bunny has a nose for chocolate: grass shoots up where it sniffs, and out pops an egg. Now and then it can't resist, and eats
// it. When it hunts for fun it finds up to four; with ten in the room there are none left to find.

#include "game/room/powers/choc_eggs.h"

class ChocEggSpawnSpecialAction : public SpecialPowerController {
 public:
  static constexpr const char *GRASS_GROW_ANIMATION = "grow", *GRASS_EGG_POP_ANIMATION = "pop", *GRASS_DISAPPEAR_ANIMATION = "disappear";
  static constexpr int EGG_EAT_CHANCE = 3, SPECIAL_IDLE_EGG_SPAWN_AMOUNT = 4;
  static constexpr float SPECIAL_IDLE_EGG_SPAWN_DELAY = 3, SPECIAL_IDLE_EGG_SPAWN_INTERVAL = 0.5f,
                         SPECIAL_IDLE_NO_EGGS_SPAWN_INTERVAL = 0.1f;

  Ref<PetBehaviour> pet;
  Ref<ChocEggWrapper> chocEggWrapper;
  Ref<Object> eggsHolder, specialActionSpawnPos;
  std::vector<Ref<Object>> specialIdleSpawnPos;
  std::vector<std::string> eggColors;
  TemplateName grassPrefab;
  float minPetZToSpawn = 2;  // the grass needs room in front of the bunny
  Vec3 spawnOffset{0, 0, 0};
  MORE_FIELDS(SpecialPowerController, pet, NEEDED(chocEggWrapper), eggsHolder, NEEDED(specialActionSpawnPos), specialIdleSpawnPos,
              NEEDED(eggColors), NEEDED(grassPrefab), minPetZToSpawn, spawnOffset)

  bool HasExecuteSequence() override;
  void ExecuteSequence(PetBehaviour& pet) override;
  bool TryExecuteSpecialIdle(PetBehaviour& pet) override;

 private:
  bool HasRoom() const;  // for grass: in front of the bunny, and at both its sides
  Routine SniffOut(PetBehaviour& bunny);
  Routine Hunt(int eggs);
  void GrowGrass(Vec3 place, bool withEgg);
  Routine PopEgg(Object& tuft, AnimationsController& grass);
  Routine FindNothing(Object& tuft, AnimationsController& grass);
  ChocEggAction* SpawnNewEgg(Object& tuft);

  Ref<ChocEggAction> newestEgg_;
  std::unique_ptr<Tracked> hunt_;  // owns the grass that is still to come
};
