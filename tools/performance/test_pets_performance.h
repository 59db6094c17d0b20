#pragma once
// TestPetsPerformance: how many pets the map can take. It adds some and takes some away, and has all of them walk or move at once. They
// are the map's own list, so what is removed here is gone until the map is entered again.

#include "game/core/mono_singleton.h"
#include "tools/console/page.h"

class MapPetBehaviour;

class TestPetsPerformance : public MonoSingleton<TestPetsPerformance> {
 public:
  bool useWalkTarget = false;  // all go there; else each goes somewhere
  Ref<Object> walkTarget;
  std::vector<std::string> animations;
  FIELDS(useWalkTarget, walkTarget, animations)
  bool panelsHidden = true;  // what is seldom changed

  void Fill(Quillon::Utils::Debug::Console::Page& page);
  void Animate();
  void StartWalk();
  void AddAgent();
  void RemoveAgent();
  void ShowHidePanels() { panelsHidden = !panelsHidden; }

 private:
  void FillPanels(Quillon::Utils::Debug::Console::Page& page);
  void ChangeAnimatinToRandom(MapPetBehaviour& pet) const;
  static void StartWalk(MapPetBehaviour& pet);
  Routine StartFirstWalk(Ref<MapPetBehaviour> pet);
};
