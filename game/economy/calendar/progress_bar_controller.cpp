/*
 * Turns the time since the holiday's start into days, then lights place i once i days have passed
 * and fills its way with the remainder. While a start date is known, the bars are worked out again
 * only when the minute changes.
 */
#include "game/economy/calendar/progress_bar_controller.h"

#include "game/core/session/game_manager.h"

REGISTER_COMPONENT(ProgressBarController);

void ProgressBarController::OnCreated() {
  if (!milestoneRefs.empty()) return;
  for (const auto& day : object().Children()) {
    Object *light = day->Find("Light/Lit"), *way = day->Find("Way/Fill");
    if (light && way) milestoneRefs.push_back({light, way->Get<Image>()});
  }
}

void ProgressBarController::OnFrame() {
  if (GameManager::instance->GetNowDateTime().minute != shownMinute_) UpdateProgressBar();
}

void ProgressBarController::UpdateProgressBar() {
  const auto start = GameManager::instance->GetHolidayStartDate(holidayType);
  if (!start) return;
  const DateTime now = GameManager::instance->GetNowDateTime();
  shownMinute_ = now.minute;
  const double days = (now.Seconds() - start->Seconds()) / 60 / TOTAL_MINUTES_IN_A_DAY;  // of the calendar, with their part of today
  for (std::size_t i = 0; i < milestoneRefs.size(); ++i) {
    // At 2.25 days, places 0 and 1 are full, place 2 is lit and a quarter full, place 3 gets -0.75
    // and stays dark.
    const double since = days - static_cast<double>(i);
    if (milestoneRefs[i].milestoneImage) milestoneRefs[i].milestoneImage->SetActive(since >= 0);
    if (milestoneRefs[i].progressBarRect) milestoneRefs[i].progressBarRect->fillAmount = Clamp01(static_cast<float>(since));
  }
}
