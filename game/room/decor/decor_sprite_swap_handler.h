#pragma once
// DecorSpriteSwapHandler: during a holiday a thing shows other pictures, in each of its looks.

#include "game/core/seasons/holiday_handlers.h"
#include "game/room/decor/decoratables.h"

class DecorSpriteSwapHandler : public HolidayHandler {
 public:
  struct HolidayDecoratableSprites {
    HolidayType holiday = HolidayType::ChristmasDecorations;
    std::vector<Decor::DecoratableSprite::DecoratableSpriteData> decoratableSprites;
    FIELDS(holiday, decoratableSprites)
  };
  Ref<Decor::DecoratableSprite> decorSprite;
  std::vector<HolidayDecoratableSprites> holidayEvents;  // of two at the same time the later one counts
  FIELDS(decorSprite, holidayEvents)
  void HandleHolidayAction() override {
    for (const HolidayDecoratableSprites& event : holidayEvents)
      if (decorSprite && IsPeriodPresent(event.holiday)) decorSprite->ChangeOutThemeSprites(event.decoratableSprites);
  }
};
