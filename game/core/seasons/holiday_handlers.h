#pragma once
// What changes with the season. Each of these looks at the calendar once, when it is created: a holiday that begins or ends meanwhile
// shows the next time the scene is entered.

#include "game/core/holidays.h"
#include "game/core/skeleton/animations_controller.h"

class HolidayHandler : public Component {
 public:
  std::vector<HolidayType> holidayTypes;  // that it answers to
  FIELDS(holidayTypes)

  void OnCreated() override { HandleHolidayAction(); }
  virtual void HandleHolidayAction() = 0;

 protected:
  static bool IsPeriodPresent(HolidayType type);
  bool IsAnyPresent() const;
  // The first one today, in the order of the list, that things dress up for: Christmas or winter.
  std::optional<HolidayType> DressedFor() const;
};

// Snow or lights on a skeleton.
class SkeletonObjectStateHandler : public HolidayHandler {
 public:
  static constexpr const char* CHRISTMAS_ANIMATION = "christmas";
  static constexpr const char* SNOW_ANIMATION = "snow";
  static constexpr int TRACK = 5;
  Ref<AnimationsController> animationsController;
  MORE_FIELDS(HolidayHandler, animationsController)
  void HandleHolidayAction() override;
};

// Something that is there only during a holiday, or only outside it.
class SpriteStateHandler : public HolidayHandler {
 public:
  bool enableSprite = true, disableAction = false;
  MORE_FIELDS(HolidayHandler, enableSprite, disableAction)
  void HandleHolidayAction() override;
};

struct SpriteHolderParameter {
  Asset<Sprite> defaultSprite, christmasSprite;
  FIELDS(defaultSprite, christmasSprite)
};
class SpriteSwapHandler : public HolidayHandler {
 public:
  Table<SpriteHolderParameter> spriteHolder;
  Ref<SpriteRenderer> spriteRenderer;
  MORE_FIELDS(HolidayHandler, spriteHolder, spriteRenderer)
  void HandleHolidayAction() override;
};

class ObjectPositionHandler : public HolidayHandler {
 public:
  Vec3 defaultPosition{0, 0, 0}, holidayPosition{0, 0, 0};
  MORE_FIELDS(HolidayHandler, defaultPosition, holidayPosition)
  void HandleHolidayAction() override { object().SetLocalPosition(IsAnyPresent() ? holidayPosition : defaultPosition); }
};

// Christmas has music of its own; winter hasn't.
class HolidayAudioHandler : public HolidayHandler {
 public:
  Ref<AudioSource> soundtrackAudioSource;
  Asset<AudioClip> defaultSound, christmasSound;
  MORE_FIELDS(HolidayHandler, soundtrackAudioSource, defaultSound, christmasSound)
  void HandleHolidayAction() override;
};
