#pragma once
// The holiday seasons: fixed calendar days from a table, and Easter, which is computed.

#include <vector>

#include "game/core/words.h"

NAMED_ENUM(HolidayType, ChristmasDecorations = 0, AdventEvent = 1, WinterDecorations = 2, EasterEvent = 3)

struct HolidayDate {
  int month = 1, day = 1;
  FIELDS(month, day)
};
struct Holiday {
  HolidayType holidayType = HolidayType::ChristmasDecorations;
  HolidayDate holidayStartDay;  // not used for Easter
  int rewardDays = 1;           // days that carry a reward
  int activeDays = 1;           // days the holiday lasts
  FIELDS(holidayType, holidayStartDay, rewardDays, activeDays)
};
struct HolidayDatesInfoSO {
  std::vector<Holiday> holidays;
  FIELDS(holidays)
  const Holiday* GetHolidayInfo(HolidayType type) const {
    for (const Holiday& one : holidays)
      if (one.holidayType == type) return &one;
    return nullptr;
  }
};
