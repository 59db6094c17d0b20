#pragma once
// Small helpers that developers put on objects while they build a level or look for a fault, and take away again. Each works by itself.

#include "game/core/words.h"

// Turns pictures below into things that can be found at the fair: seen inside masks only, and touchable.
class SpritePositionSetter : public Component {
 public:
  FIELDS()
  void OnFrame() override;
};

// Keeps its object on a grid.
class TargetPositionSetter : public Component {
 public:
  float step = 0.21875f;
  FIELDS(step)
  void OnFrame() override;
};

// Numbers objects: "Star 1", "Star 2" ...
class ContentRenamer : public Component {
 public:
  std::string renameTo;
  std::vector<Ref<Object>> contentToRename;
  FIELDS(renameTo, contentToRename)
  void OnFrame() override;
};

class LogMsgOnEnable : public Component {
 public:
  FIELDS()
  void OnEnabled() override;
};
class LogMsgOnDisable : public Component {
 public:
  FIELDS()
  void OnDisabled() override;
};

// Notes which drawing or sound a placeholder stands for.
class PingObjectByGuid : public Component {
 public:
  bool ping = false;
  std::string guid = "e55ab57c471bb703acb43458f4118b9b";
  FIELDS(ping, guid)
};

namespace CustomButton {
// Something to bind a new button to.
class ExampleOfButton : public Component {
 public:
  FIELDS()
  void TestLog();
};
}  // namespace CustomButton
