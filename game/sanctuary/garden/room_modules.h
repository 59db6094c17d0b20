#pragma once
// RoomModules: the garden is a ring. Its parts, all equally wide, stand in a row; the one that falls too far behind the view moves to the
// other end, so that one walks round and round in either direction. Each part takes along what stands and lives in it.

#include "game/core/mono_singleton.h"

namespace Sanctuary {

// One part of the garden. The friends who stroll there stand below it.
class Module : public Component {
 public:
  Signal<> onChangeTo, onChangeFrom;  // the player comes and goes
  FIELDS(onChangeTo, onChangeFrom)
  // Around a jump.
  void StopCompanions();
  void ResumeCompanions();
};

class RoomModules : public MonoSingleton<RoomModules> {
 public:
  static constexpr float MOVE_THRESHOLD = 2;  // widths from the far end of the row

  std::vector<Ref<Module>> modules;
  float moduleXSize = 16, roomChangeDuration = 0.6f;
  FIELDS(NEEDED(modules), moduleXSize, roomChangeDuration)

  void OnFrame() override;
  void ChangeToRelativeModule(int step);  // the arrows
  void MoveToModule(Ref<Object> module);
  Module* CurrentModule() const { return modules.empty() ? nullptr : modules[currentModuleIndex_].get(); }

 private:
  void Arrange(float around);
  std::size_t Nearest(float x) const;
  void ChangeModule(std::size_t index, bool adjustCamera);
  std::size_t currentModuleIndex_ = 0;
  std::vector<Ref<Module>> jumped_;  // of this frame
  int tweenDelayId_ = 0;
};

}  // namespace Sanctuary
