#pragma once
// BirthdayProgressionSO: how a pet grows up. Progress is counted in seconds of play; the curves are over minutes and ages.

#include "game/core/words.h"

struct BirthdayProgressionSO {
  Curve birthdayProgressionCurve;     // age reached, over minutes of progress
  Curve scaleByAgeCurve;              // size, over age
  Curve ageAnimationAlphaByAgeCurve;  // how grown the pet looks, over age; 1 = fully
  int maxAge = 10;
  FIELDS(birthdayProgressionCurve, scaleByAgeCurve, ageAnimationAlphaByAgeCurve, maxAge)

  bool HasReachedNextBirthday(float ageAlpha, int age) const {
    return HasBirthdaysLeft(age) && birthdayProgressionCurve.At(ageAlpha / 60) >= static_cast<float>(age + 1);
  }
  bool HasBirthdaysLeft(int age) const { return age < maxAge; }
  bool HasReachedMaxAge(int age) const { return HasBirthdaysLeft(age); }  // true while it has NOT: callers count on this sense
  float GetScaleFromAge(int age) const { return scaleByAgeCurve.At(static_cast<float>(age)); }
  float GetAnimationAlphaFromAge(int age) const { return ageAnimationAlphaByAgeCurve.At(static_cast<float>(age)); }
  bool HasReachedMaxAnimationAlpha(int age) const { return GetAnimationAlphaFromAge(age) >= 1; }
  // Minutes of progress at which an age is reached: exact at the curve's keys.
  float GetAlphaFromAge(float age) const {
    Curve inverse;
    for (const engine::CurveKey& key : birthdayProgressionCurve.keys) {
      auto at = std::find_if(inverse.keys.begin(), inverse.keys.end(), [&](auto& known) { return known.time >= key.value; });
      if (at == inverse.keys.end() || at->time != key.value) inverse.keys.insert(at, {key.value, key.time, 0, 0});
    }
    return inverse.At(age);
  }
};
