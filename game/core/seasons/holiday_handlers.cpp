/*
 * Dresses a scene's objects for the season: skeletons, visibility, sprites and music. The base
 * class runs HandleHolidayAction once on creation, and each handler asks the calendar through
 * IsPeriodPresent. GameManager::instance must therefore exist before any handler that lists a
 * holiday.
 */
#include "game/core/seasons/holiday_handlers.h"

#include "game/core/session/game_manager.h"

REGISTER_COMPONENT(SkeletonObjectStateHandler);
REGISTER_COMPONENT(SpriteStateHandler);
REGISTER_COMPONENT(SpriteSwapHandler);
REGISTER_COMPONENT(ObjectPositionHandler);
REGISTER_COMPONENT(HolidayAudioHandler);

bool HolidayHandler::IsPeriodPresent(HolidayType type) { return GameManager::instance->IsHolidayPeriod(type); }

bool HolidayHandler::IsAnyPresent() const { return std::any_of(holidayTypes.begin(), holidayTypes.end(), IsPeriodPresent); }

// If both periods overlap, the one listed first wins. Other types, such as EasterEvent, give no
// result here even while they run.
std::optional<HolidayType> HolidayHandler::DressedFor() const {
  for (const HolidayType type : holidayTypes)
    if ((type == HolidayType::ChristmasDecorations || type == HolidayType::WinterDecorations) && IsPeriodPresent(type)) return type;
  return std::nullopt;
}

void SkeletonObjectStateHandler::HandleHolidayAction() {
  if (!animationsController) return;
  const auto season = DressedFor();
  if (!season) return animationsController->StopAnimationOnTrack(TRACK);
  animationsController->SetAnimation(season == HolidayType::WinterDecorations ? SNOW_ANIMATION : CHRISTMAS_ANIMATION, TRACK).SetLoop();
}

void SpriteStateHandler::HandleHolidayAction() {
  // With enableSprite true the object shows during a holiday, with false outside it; disableAction
  // leaves its state alone.
  if (!disableAction) object().SetActive(IsAnyPresent() == enableSprite);
}

void SpriteSwapHandler::HandleHolidayAction() {
  if (spriteRenderer && spriteHolder) spriteRenderer->sprite = DressedFor() ? spriteHolder->christmasSprite : spriteHolder->defaultSprite;
}

void HolidayAudioHandler::HandleHolidayAction() {
  if (!soundtrackAudioSource) return;
  const auto type = HolidayType::ChristmasDecorations;
  // The handler must list Christmas itself; the calendar alone doesn't change its music.
  const bool isChristmas = std::count(holidayTypes.begin(), holidayTypes.end(), type) && IsPeriodPresent(type);
  soundtrackAudioSource->clip = isChristmas ? christmasSound : defaultSound;
  soundtrackAudioSource->Play();
}
