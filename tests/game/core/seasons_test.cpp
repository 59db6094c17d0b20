// What the seasons dress up, on chosen dates.

#include "game/core/seasons/holiday_handlers.h"
#include "game/core/session/game_manager.h"
#include "support/world.h"

namespace {

// Gives each test a calendar of three holidays and a GameManager that reads it. On then builds a
// new object for a chosen day, so a test sees what a handler does as it starts, not how it reacts
// when the date changes under it.
class Seasons : public engine::World {
 protected:
  Seasons() {
    Write("tables/HolidayDatesInfoSO/calendar.json", R"({ "holidays": [
      { "holidayType": "ChristmasDecorations", "holidayStartDay": { "month": 12, "day": 1 }, "activeDays": 45 },
      { "holidayType": "WinterDecorations", "holidayStartDay": { "month": 12, "day": 1 }, "activeDays": 90 },
      { "holidayType": "EasterEvent", "rewardDays": 7, "activeDays": 10 } ] })");
    Start();
    Object& manager = Object::Create("game");
    // The manager stays inactive until holidaysSO is set, so whatever runs on its activation finds
    // the table in place.
    manager.SetActive(false);
    manager.Add<GameManager>().holidaysSO = Table<HolidayDatesInfoSO>("calendar");
    manager.SetActive(true);
  }
  // As it is created on that day.
  template <class Handler>
  static Object& On(DateTime day, std::vector<HolidayType> types, const std::function<void(Handler&)>& setUp = {}) {
    // The day has to be set before the object becomes active at the end, as the handler is judged
    // by the day of its creation.
    GameManager::instance->SetNowDateTime(day.year, day.month, day.day);
    Object& object = Object::Create("thing");
    object.SetActive(false);
    auto& handler = object.Add<Handler>();
    handler.holidayTypes = std::move(types);
    if (setUp) setUp(handler);
    object.SetActive(true);
    return object;
  }
};

}  // namespace

TEST_F(Seasons, ThingsComeAndGoWithTheirHoliday) {
  // The first day counts as a full day. 45 days from 1 December are 31 in December and 14 in
  // January, so 15 January is out; 90 days are 31 + 31 + 28 and end on 28 February. Easter is
  // reckoned from its Sunday: seven reward days ending on 5 April begin on 30 March, and ten
  // active days from there end on 8 April.
  const struct {
    DateTime day;
    HolidayType type;
    bool isPresent;
  } cases[] = {
      {{2026, 11, 30}, HolidayType::ChristmasDecorations, false},
      {{2026, 12, 1}, HolidayType::ChristmasDecorations, true},
      {{2027, 1, 10}, HolidayType::ChristmasDecorations, true},
      {{2027, 1, 14}, HolidayType::ChristmasDecorations, true},
      {{2027, 1, 15}, HolidayType::ChristmasDecorations, false},
      {{2027, 2, 28}, HolidayType::WinterDecorations, true},
      {{2026, 3, 29}, HolidayType::EasterEvent, false},  // Easter Sunday is the 5th of April
      {{2026, 3, 30}, HolidayType::EasterEvent, true},
      {{2026, 4, 8}, HolidayType::EasterEvent, true},
      {{2026, 4, 9}, HolidayType::EasterEvent, false},
      {{2026, 12, 24}, HolidayType::AdventEvent, false},  // not in the table
  };
  for (const auto& one : cases) {
    const auto place = [](ObjectPositionHandler& handler) { handler.holidayPosition = {5, 0, 0}; };
    EXPECT_EQ(On<SpriteStateHandler>(one.day, {one.type}).IsActive(), one.isPresent) << one.day.month << "/" << one.day.day;
    // With enableSprite off the handler works the other way round: the object is hidden during the
    // holiday and present outside it.
    EXPECT_EQ(On<SpriteStateHandler>(one.day, {one.type}, [](auto& handler) { handler.enableSprite = false; }).IsActive(), !one.isPresent);
    EXPECT_EQ(On<ObjectPositionHandler>(one.day, {one.type}, place).LocalPosition().x, one.isPresent ? 5 : 0);
  }
}

TEST_F(Seasons, OnlyChristmasHasItsOwnMusic) {
  const auto clipOn = [&](DateTime day) {
    // Both types are given so that 1 February, when winter still runs but Christmas is over, shows
    // that winter alone keeps the default song.
    Object& object = On<HolidayAudioHandler>(day, {HolidayType::ChristmasDecorations, HolidayType::WinterDecorations}, [](auto& handler) {
      handler.soundtrackAudioSource = handler.object().template Add<AudioSource>();
      handler.defaultSound = Asset<AudioClip>("song"), handler.christmasSound = Asset<AudioClip>("carol");
    });
    return object.Get<AudioSource>()->clip.Name();
  };
  EXPECT_EQ(clipOn({2026, 12, 24}), "carol");
  EXPECT_EQ(clipOn({2027, 2, 1}), "song");
}
