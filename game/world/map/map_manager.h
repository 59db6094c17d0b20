#pragma once
// MapManager: the village. It knows its houses, rides and pets and everybody who walks there, flies the camera into a house whose door
// was tapped, and hands the time that the app spent in the background to whatever is being built.

#include "game/core/mono_singleton.h"
#include "game/core/places.h"
#include "game/world/map/map_walkable.h"

class ActivityObjectHandler;
class HiddenContentByRoom;
class MapObjectHandler;
class MapPetBehaviour;
class RoomHandler;

class MapManager : public MonoSingleton<MapManager> {
 public:
  static constexpr float FADE_STARTS_AT = 0.45f;  // of the flight into a house

  float fadeCof = 8;                // so far in front of a house walkers fade while the camera flies in
  float fadeHideThreshold = 0.15f;  // the nearest of them vanish
  float zoomDuration = 0.6f, roomEnterZoomDuration = 1.2f;
  float zoomStrength = 0.5f;  // part of the way to what is looked at
  float closeHouseTimer = 3;  // seconds that an opened house waits for its visitor
  // None listed: all of the scene.
  std::vector<Ref<RoomHandler>> rooms;
  std::vector<Ref<ActivityObjectHandler>> actionObjects;
  std::vector<Ref<MapPetBehaviour>> pets;          // who can live here, hatched or not
  Ref<Object> dogsRoomHintHand, dogRoomParticles;  // show a new player where to go
  FIELDS(fadeCof, fadeHideThreshold, zoomDuration, roomEnterZoomDuration, zoomStrength, closeHouseTimer, rooms, actionObjects, pets,
         dogsRoomHintHand, dogRoomParticles)

  void OnCreated() override;
  void OnFirstRun() override;

  // --- pets and walkers ---------------------------------------------------------------------------
  void InitializePets();
  const std::vector<Ref<MapPetBehaviour>>& GetHatchedPets();
  const std::vector<Ref<MapPetBehaviour>>& GetCradlePets();  // still asleep in their eggs
  int GetUnlockedPetsCount();
  const std::vector<Ref<MapPetBehaviour>>& GetPetsList() const { return pets; }
  void AssignWalkable(IMapWalkable& walker);
  void RemoveWalkable(const IMapWalkable& walker);
  void AssignPet(MapPetBehaviour& pet);
  void RemovePet(const MapPetBehaviour& pet);
  std::vector<MapPetBehaviour*> GetActivePetsList();  // a snapshot

  // --- the camera ---------------------------------------------------------------------------------
  void EnterRoom(Vec3 target, const Curve& curve, float curveIntensity, Scenes sceneToEnter, const Object& roomTransform);
  void ZoomIn(Vec3 target);
  void ZoomOut();
  void FadeOutPets(float duration, const Object& reference);
  void FadeInPets(float duration);
  void ChangeZoomDuration(float value) { zoomDuration = value; }
  void ChangeZoomStrength(float value) { zoomStrength = value; }

  // --- what is built ------------------------------------------------------------------------------
  void ReduceBuildTimesBy(float seconds);
  void ShowUnlockedContent();
  void OnPlayButtonPressed();
  bool FinishedTutorial() const { return finishedMapTutorial_; }
  static bool CheckUnlockedPetsByBreed(const std::vector<std::string>& unlocked, const std::string& breed);

  // For developers: bought and finished at once.
  void BuildCatsRoom() { Build(MapObjectEnum::CatsRoom); }
  void BuildBunniesRoom() { Build(MapObjectEnum::BunniesRoom); }
  void BuildTreeSlide() { Build(MapObjectEnum::TreeSlide); }
  void BuildSeesaw() { Build(MapObjectEnum::Seesaw); }
  void BuildFerrisWheel() { Build(MapObjectEnum::FerrisWheel); }

 private:
  struct Walker {
    Ref<Component> component;
    IMapWalkable* walker;
  };
  std::vector<Walker> Walkers() const;  // a snapshot of those that live
  std::vector<MapObjectHandler*> MapObjects() const;
  void Build(MapObjectEnum mapObject);
  Routine GoInto(Scenes scene);
  void LookWhereOneWentIn();
  void CountVisit();

  Ref<Camera> cam_;
  Vec3 initialCamPos_{0, 0, 0};
  bool isEnteringRoom_ = false, finishedMapTutorial_ = false, petsInitialized_ = false;
  std::vector<Ref<HiddenContentByRoom>> lockedContentControllers_;
  std::vector<Walker> activeWalkableList_;
  std::vector<Ref<MapPetBehaviour>> activePetsLists_, hatchedPets_, cradlePets_;
  int zoomTweenId_ = 0;
};
