/*
 * Passes vibration requests down through layers: Haptics checks that there is an implementation
 * and that the switch is on, HapticsAndroid turns the call into a method name with arguments, and
 * Bridge hands these to the native class. A VibrationEffect travels the same way as the JSON text
 * that Build has stored, with Play leading back to the Haptics singleton. An integration test and
 * the package's version are registered when the program starts.
 */
#include "game/core/sound/haptics.h"

#include "kit/core/indicators.h"
#include "kit/core/integration_test.h"
#include "kit/core/package_version.h"

namespace Quillon::HapticsPackage {

using engine::Native;

VibrationEffect& VibrationEffect::AddComposition(CurvePattern pattern, double startIntensity, double endIntensity, int duration,
                                                 int delay) {
  // Build has already turned the points into JSON, so a point added now would be missing from what
  // Play sends.
  if (built_) throw std::logic_error("Adding effect to already built effect!");
  vibrationPoints_.push_back({pattern, startIntensity, endIntensity, duration, delay});
  return *this;
}
VibrationEffect& VibrationEffect::Build() {
  if (built_) throw std::logic_error("Vibration Effect is already built!");
  effectJson_ = ToJson();
  built_ = true;
  return *this;
}
void VibrationEffect::Play() const {
  if (!built_) throw std::logic_error("Vibration Effect is not built! Call Build() method on this object!");
  Haptics::Instance().RunVibrationEffect(*this);
}

namespace {
engine::NativeValue Bridge(const char* method, std::vector<engine::NativeValue> with = {}) {
  return Native::Call(HapticsAndroid::ANDROID_NATIVE_BRIDGE_CLASS, method, std::move(with));
}
bool Answer(const char* method) {
  const engine::NativeValue answer = Bridge(method);
  // get_if gives null when the reply holds anything but a bool, so such a reply counts as "no"
  // instead of throwing.
  const bool* yes = std::get_if<bool>(&answer);
  return yes && *yes;
}
}  // namespace

HapticsAndroid::HapticsAndroid() { Bridge("getInstance"); }
void HapticsAndroid::SimpleClick() { Bridge("simpleClick"); }
void HapticsAndroid::SoftClick() { Bridge("softClick"); }
// The intensity is dropped here: the bridge gets the milliseconds alone, so 0.1 and 1 lead to the
// same call.
void HapticsAndroid::VibrateFor(int ms, float) { Bridge("vibrateFor", {static_cast<long long>(ms)}); }
void HapticsAndroid::RunVibrationEffect(const VibrationEffect& effect) { Bridge("playEffect", {effect.EffectJson()}); }
void HapticsAndroid::SetEffectLimit(int limit) { Bridge("setLimit", {static_cast<long long>(limit)}); }
bool HapticsAndroid::SupportsHaptics() const { return Answer("supportsHaptics"); }
bool HapticsAndroid::HasAmplitudeControl() const { return Answer("hasAmplitudeControl"); }

Haptics& Haptics::Instance() {
  // Created at the first call and kept until the program ends, so getInstance reaches the bridge
  // before any request made through this singleton.
  static Haptics haptics{std::make_unique<HapticsAndroid>()};
  return haptics;
}
bool Haptics::VibrationsEnabled() const {
  return Indicators::IndicatorManager::GetController(Indicators::IndicatorType::Vibration).Value();
}
void Haptics::SimpleClick() {
  if (implementation && VibrationsEnabled()) implementation->SimpleClick();
}
void Haptics::SoftClick() {
  if (implementation && VibrationsEnabled()) implementation->SoftClick();
}
void Haptics::VibrateFor(int ms, float intensity) {
  if (implementation && VibrationsEnabled()) implementation->VibrateFor(ms, intensity);
}
void Haptics::RunVibrationEffect(const VibrationEffect& effect) {
  if (implementation && VibrationsEnabled()) implementation->RunVibrationEffect(effect);
}
void Haptics::SetEffectLimit(int limit) {
  // The switch is not asked here, so a limit set while vibration is off still reaches the bridge.
  if (implementation) implementation->SetEffectLimit(limit);
}

}  // namespace Quillon::HapticsPackage

namespace Quillon {

class QuillHapticsTest : public IntegrationTest {
 public:
  std::vector<IntegrationTestResult> TestIntegration() override {
    const auto& haptics = HapticsPackage::Haptics::Instance();
    // The device's answers appear only in the text: one without haptics or amplitude control
    // passes as well.
    return {{name, Result::Succeeded},
            {engine::Format("Device Supports Haptics: {0}", haptics.SupportsHaptics()), Result::Succeeded},
            {engine::Format("Device Has amplitude control: {0}", haptics.HasAmplitudeControl()), Result::Succeeded}};
  }
  QuillHapticsTest() { name = "QuillHaptics"; }
};

// Initialising this constant does the registering, so nobody has to call it. Because of the && the
// test is registered only if Add returns true.
[[maybe_unused]] static const bool isKnown = PackageVersions::Add(5, {{"Quillon QuillHaptics", "1.0.13", {{2024, 6, 12}}}}) &&
                                             IntegrationTest::Register<QuillHapticsTest>("QuillHapticsTest");

}  // namespace Quillon
