#pragma once
// ProgressBarController: the way below a calendar's days. A light stands at each of them; those of the days that have come are lit, and
// the way to the next one fills in the course of the day.

#include "game/core/holidays.h"
#include "game/core/words.h"

class ProgressBarController : public Component {
 public:
  struct MilestoneRef {
    Ref<Object> milestoneImage;  // the light, shown when it is lit
    Ref<Image> progressBarRect;  // the way from here to the next one
    FIELDS(milestoneImage, progressBarRect)
  };
  static constexpr int TOTAL_MINUTES_IN_A_DAY = 1440;

  HolidayType holidayType = HolidayType::AdventEvent;
  std::vector<MilestoneRef> milestoneRefs;  // none listed: "Light/Lit" and "Way" of each child that has them
  FIELDS(holidayType, milestoneRefs)

  void OnCreated() override;
  void OnEnabled() override { UpdateProgressBar(); }
  void OnFrame() override;
  void UpdateProgressBar();

 private:
  int shownMinute_ = -1;
};
