// The console's General tab: what was built, the performance pop-up, and a mark on everything that can be tapped.

#include "engine/scene/registry.h"
#include "kit/core/quillon.h"
#include "kit/core/saved_data.h"
#include "tools/console/debug_console.h"

// Declared outside the namespaces, because inside them it would name a different variable. Without
// extern a const pointer would be private to this file.
extern const char* const kBuildInfo;  // made with the build, see tools/CMakeLists.txt

namespace Quillon::Utils::Debug::Console {
namespace {

// The saved choice is found by this exact string. With another spelling, choices saved so far
// would be lost.
constexpr const char* SAVED_DATA_KEY = "quill_perfomance_monitor_enabled";

// --- the pop-up ---------------------------------------------------------------------------------

engine::Ref<engine::Object> popUp;

bool PopUpEnabled() { return popUp && popUp->IsActive(); }
// The pop-up is made on first use, as a child of the console's object. Later it is only hidden and
// shown again, so there is at most one.
void EnablePopUp() {
  if (!popUp && DebugConsole::instance) popUp = engine::Templates::Make("performance/pop-up", &DebugConsole::instance->object());
  SetActive(popUp, true);
}
void SwitchPopUp() {
  const bool on = !PopUpEnabled();
  if (on) EnablePopUp();
  else SetActive(popUp, false);
  // Saves 1 or 0, and `start` below opens the pop-up again only for 1.
  SavedData::SetInt(SAVED_DATA_KEY, on);
}

// --- marks --------------------------------------------------------------------------------------

std::vector<engine::Ref<engine::Object>> hitboxes;

void RemoveAllHitboxes() {
  // A mark hangs on the object it covers and may have gone with it, so each Ref is checked first.
  for (const auto& mark : hitboxes)
    if (mark) mark->Destroy();
  hitboxes.clear();
}
// The club has buttons of its own kinds, so whatever takes a tap counts.
void TryShowAllButtonsClickArea() {
  // Old marks go first, so showing them twice doesn't stack them.
  RemoveAllHitboxes();
  for (const engine::Component* one : engine::Scenes::GetAll<engine::Component>()) {
    // The component's type tells by a bit in its hooks whether it handles clicks. Disabled
    // components get no mark.
    const bool takesTaps = one->IsEnabled() && (one->Type().hooks & engine::Component::kPointerClick);
    // A mark needs a rectangle to cover, and the console's own buttons are left out.
    if (takesTaps && one->object().Rectangle() && !one->object().IsInside(DebugConsole::instance->object()))
      hitboxes.push_back(engine::Templates::Make("console/hit-box", &one->object()));
  }
}

// --- the page -----------------------------------------------------------------------------------

void FillGeneral(Page& page) {
  page.Text(kBuildInfo);
  // Shared by both functions of the button. Starting at -10 keeps "Copied!" from appearing at time
  // 0, since 0 is not below -7. After a copy at 20 it shows until 23.
  const auto copiedAt = std::make_shared<double>(-10);
  page.Buttons({{[copiedAt] { return engine::Time::Unscaled() < *copiedAt + 3 ? "Copied!" : "Copy Info"; },
                 [copiedAt] {
                   engine::Platform::SetClipboard(kBuildInfo);
                   *copiedAt = engine::Time::Unscaled();
                 }},
                {[] { return PopUpEnabled() ? "Disable Pop Up" : "Enable Pop Up"; }, SwitchPopUp}});
  page.Buttons({{"Show Click Areas", TryShowAllButtonsClickArea}, {"Hide Click Areas", RemoveAllHitboxes}});
}

[[maybe_unused]] const bool isGeneralKnown = DebugConsole::AddDefaultTab({.order = 90, .name = "General", .fill = FillGeneral, .start = [] {
                                                                            if (SavedData::GetInt(SAVED_DATA_KEY) == 1) EnablePopUp();
                                                                          }});
// The command opens the pop-up without saving that, unlike the button, so it doesn't change what
// happens at the next start.
AT_START(ProgramStart, [] {
  DebugConsole::AddCommand(
      "performance", "Enables performance graph", [](const std::string&) { EnablePopUp(); }, true);
});

}  // namespace
}  // namespace Quillon::Utils::Debug::Console
