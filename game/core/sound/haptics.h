#pragma once
// QuillHaptics: vibration. A facade over the device's own way to vibrate, and a builder of effects that the phone's native
// library plays. On a device without it everything is silent and nothing fails.

#include <memory>
#include <string>
#include <vector>

#include "game/core/words.h"

namespace Quillon::HapticsPackage {

NAMED_ENUM(CurvePattern, None = 0, LinearRise = 1, LinearFall = 2, Thump = 3)

struct VibrationPoint {
  CurvePattern pattern = CurvePattern::None;
  double startIntensity = 0, endIntensity = 0;
  int duration = 0, delay = 0;
  FIELDS(pattern, startIntensity, endIntensity, duration, delay)
};

// Chain AddComposition calls, Build once, then Play as often as wanted.
class VibrationEffect {
 public:
  VibrationEffect& AddComposition(CurvePattern pattern, double startIntensity, double endIntensity, int duration, int delay);
  VibrationEffect& Build();
  void Play() const;
  std::string ToJson() const { return engine::ToJsonText(vibrationPoints_); }
  const std::string& EffectJson() const { return effectJson_; }

 private:
  std::vector<VibrationPoint> vibrationPoints_;
  bool built_ = false;
  std::string effectJson_;
};

class IHapticsImplementation {
 public:
  virtual ~IHapticsImplementation() = default;
  virtual void SimpleClick() = 0;
  virtual void SoftClick() = 0;
  virtual void VibrateFor(int ms, float intensity) = 0;
  virtual void RunVibrationEffect(const VibrationEffect& effect) = 0;
  virtual void SetEffectLimit(int limit) = 0;
  virtual bool SupportsHaptics() const = 0;
  virtual bool HasAmplitudeControl() const = 0;
};

// Through the phone's native library, which engine::Native reaches by the name of its bridge class.
class HapticsAndroid : public IHapticsImplementation {
 public:
  static constexpr const char* ANDROID_NATIVE_BRIDGE_CLASS = "com.quillon.haptics.VelmorBridge";
  HapticsAndroid();
  void SimpleClick() override;
  void SoftClick() override;
  void VibrateFor(int ms, float intensity) override;
  void RunVibrationEffect(const VibrationEffect& effect) override;
  void SetEffectLimit(int limit) override;
  bool SupportsHaptics() const override;
  bool HasAmplitudeControl() const override;
};

class Haptics {
 public:
  static Haptics& Instance();
  std::unique_ptr<IHapticsImplementation> implementation;

  bool VibrationsEnabled() const;  // the player's switch; everything but the limit obeys it
  bool SupportsHaptics() const { return implementation && implementation->SupportsHaptics(); }
  bool HasAmplitudeControl() const { return implementation && implementation->HasAmplitudeControl(); }
  void SimpleClick();
  void SoftClick();
  void VibrateFor(int ms, float intensity);
  void RunVibrationEffect(const VibrationEffect& effect);
  void SetEffectLimit(int limit);
};

}  // namespace Quillon::HapticsPackage
