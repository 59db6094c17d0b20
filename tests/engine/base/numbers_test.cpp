/*
 * Checks the arithmetic that the engine shares: rounding, angles, random numbers, dates and the
 * clock. Random and the clock hold state for the whole process, so their tests seed or reset it
 * first.
 */
#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/engine.h"

namespace engine {
namespace {

TEST(Numbers, HalvesRoundToTheEvenNeighbour) {
  const std::pair<double, double> wholes[] = {{0.5, 0}, {1.5, 2}, {2.5, 2}, {-0.5, 0}, {-1.5, -2}, {-2.5, -2}, {2.4999, 2}};
  for (auto [value, expected] : wholes) EXPECT_EQ(RoundHalfEven(value), expected) << value;
  // 0.125 is exact in binary and so a true half at two places: 12.5 goes to the even 12.
  EXPECT_EQ(RoundHalfEven(0.125, 2), 0.12);
  EXPECT_EQ(RoundHalfEven(-7.256, 2), -7.26);
  EXPECT_EQ(RoundHalfEven(kInfinity), kInfinity);
}

TEST(Numbers, EulerAnglesReadBackBetween0And360) {
  const Vec3 cases[] = {{0, 0, 0}, {10, 20, 30}, {350, 190, 270}, {45, 359, 181}, {0, 180, 0}, {280, 5, 90}};
  for (const Vec3 angles : cases) {
    const Vec3 back = ToEuler(FromEuler(angles));
    for (int i = 0; i < 3; ++i) {
      EXPECT_GE(back[i], 0);
      EXPECT_LT(back[i], 360);
      // The distance is taken around the circle: 359.996 and 0 are 0.004 apart, not 359.996.
      const float apart = Wrap360(back[i] - angles[i]);
      EXPECT_LT(std::min(apart, 360 - apart), 0.01f) << angles.x << " " << angles.y << " " << angles.z;
    }
  }
  // Turned about z first, then x, then y: what looked ahead looks down by 90 degrees and can't be turned by z.
  const Vec3 ahead = FromEuler({90, 0, 40}) * Vec3(0, 0, 1);
  EXPECT_NEAR(ahead.y, -1, 1e-5);
  const Quat straightDown = FromEuler({90, 70, 20});  // no single answer, but the same turn
  // At 90 degrees about x the other two turns share one axis, so the angles may differ. The
  // quaternions are compared instead, without their sign, because q and -q are the same turn.
  EXPECT_NEAR(std::abs(glm::dot(FromEuler(ToEuler(straightDown)), straightDown)), 1, 1e-4);
  // Adding 360 to so small a negative number rounds to 360 itself in a float, which is outside the
  // range.
  EXPECT_EQ(Wrap360(-1e-9f), 0);
  EXPECT_EQ(Wrap360(-90), 270);
}

TEST(Numbers, TheSameSeedRepeatsARun) {
  const auto draw = [] {
    Random::Seed(7);
    std::vector<float> all;
    for (int i = 0; i < 50; ++i) all.push_back(Random::Range(-2.0f, 3.0f) + static_cast<float>(Random::Range(0, 10)));
    return all;
  };
  EXPECT_EQ(draw(), draw());
}

TEST(Numbers, RandomRangesReachTheirEndsAndNothingBeyond) {
  Random::Seed(1);
  std::map<int, int> counts;
  // The ends may come in either order, and the larger one is left out: 2, 3 and 4, each about 2000
  // times.
  for (int i = 0; i < 6000; ++i) ++counts[Random::Range(5, 2)];
  EXPECT_EQ(counts.size(), 3u);
  for (int number : {2, 3, 4}) EXPECT_NEAR(counts[number], 2000, 200);
  EXPECT_EQ(Random::Range(4, 4), 4);
  EXPECT_EQ(Random::Range(0.5f, 0.5f), 0.5f);
  // The distance between these ends does not fit into an int.
  EXPECT_NO_THROW(Random::Range(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
  for (int i = 0; i < 1000; ++i) {
    const float value = Random::Range(1.0f, -1.0f);
    EXPECT_TRUE(value >= -1 && value <= 1);
    EXPECT_LE(glm::length(Random::InsideUnitCircle()), 1.0001f);
  }
}

TEST(Numbers, DatesFollowTheCalendar) {
  EXPECT_EQ(DateTime::FromSeconds(0), (DateTime{1970, 1, 1}));
  EXPECT_EQ(DateTime::FromSeconds(-1), (DateTime{1969, 12, 31, 23, 59, 59}));
  EXPECT_EQ((DateTime{2024, 2, 28, 12, 30, 5}.AddDays(2)), (DateTime{2024, 3, 1, 12, 30, 5}));
  EXPECT_EQ((DateTime{2023, 12, 31}.AddDays(1)), (DateTime{2024, 1, 1}));
  EXPECT_EQ((DateTime{2000, 3, 1}.Seconds()), 951868800);
  // 1900 can be divided by 100 but not by 400, so it is no leap year, unlike 2000.
  EXPECT_EQ(DateTime::DaysInMonth(1900, 2), 28);
  EXPECT_FALSE((DateTime{2023, 2, 29}.IsValid()));
  EXPECT_FALSE((DateTime{2023, 13, 1}.IsValid()));
  EXPECT_TRUE((DateTime{2024, 2, 29, 23, 59, 59}.IsValid()));
}

TEST(Numbers, AFrameNeverCountsLongerThanItsMaximum) {
  Clock::Reset();
  Clock::NextFrame(0.5);
  EXPECT_FLOAT_EQ(Time::Delta(), Time::kLongestFrame);
  Time::SetScale(0);
  Clock::NextFrame(0.02);
  EXPECT_EQ(Time::Delta(), 0);
  EXPECT_FLOAT_EQ(Time::UnscaledDelta(), 0.02f);
  EXPECT_NEAR(Time::Now(), 0.1, 1e-6);
  // The long frame counts as 0.1 here too, not 0.5, and the scale of 0 stops only Now: 0.1 + 0.02.
  EXPECT_NEAR(Time::Unscaled(), 0.12, 1e-6);
  EXPECT_EQ(Time::Frame(), 2);
  Clock::Reset();
  EXPECT_EQ(Time::Scale(), 1);
}

}  // namespace
}  // namespace engine
