/*
 * Manages the tabs of the panel and refreshes its bar. A tab is a page under pages and a button in
 * custom_tabs_buttons, tied together only by name: the page is called "Tab-" plus the name, the
 * button keeps the plain name. ShowCustomTab switches both by that name, and OnFrame brings the
 * warning lights and the game's info up to date.
 */
#include "tools/console/console.h"

#include "kit/core/kit_settings.h"
#include "kit/core/system_utils.h"
#include "tools/console/lines.h"

namespace Quillon::Utils::Debug::Console {

// --- a tab's button -----------------------------------------------------------------------------

void ConsoleButton::SetButtonText(const std::string& name) {
  buttonName = name;
  text->Set(name);
}
void ConsoleButton::SetChosen(bool on) {
  Get<engine::Image>()->sprite = engine::Asset<engine::Sprite>(on ? "club/controls:tag-on" : "club/controls:tag");
  text->color = engine::Color::FromHex(on ? "#ffffff" : "#54345c");
}
bool ConsoleButton::UpdateWarning() {
  const std::optional<engine::Color> color = warning ? warning() : std::nullopt;
  // Nothing has changed if the light is on exactly when there is a color and, when on, already has
  // that color. Going from one color to another therefore counts as a change, while staying dark
  // doesn't.
  if (color.has_value() == warningImage->object().IsActive() && (!color || *color == warningImage->color)) return false;
  if (color) warningImage->color = *color;
  warningImage->object().SetActive(color.has_value());
  return true;
}

// --- tabs ---------------------------------------------------------------------------------------

engine::Object* Console::AddTab(const std::string& name, const std::string& pageTemplate) {
  engine::Object* page = engine::Templates::Make(pageTemplate, pages.get());
  if (!page) return nullptr;
  page->SetName("Tab-" + name);
  page->SetActive(false);
  engine::Object* button = engine::Templates::Make("console/tab-button", navigation_menu.get());
  // Without a button the page is still handed back, and ShowCustomTab can show it by name.
  if (!button) return page;
  button->SetName("Button-" + name);
  auto& tab = *button->Get<ConsoleButton>();
  tab.SetButtonText(name);
  // The name is captured by value, since the handler outlives this call.
  button->Get<engine::Button>()->onClick.Add(*this, [this, name] { ShowCustomTab(name); });
  custom_tabs_buttons.push_back(tab);
  return page;
}

void Console::RemoveTab(const std::string& name) {
  if (engine::Object* page = GetPage(name)) page->Destroy();
  ConsoleButton* button = GetButtonForTab(name);
  if (!button) return;
  button->object().Destroy();
  // The entry is found by its empty ref, not by name. ShowCustomTab and UpdateWarnings use the
  // refs in this list unchecked, so no empty one may stay behind.
  std::erase_if(custom_tabs_buttons, [](const auto& one) { return !one; });
}

engine::Object* Console::GetPage(const std::string& name) const {
  for (const auto& page : pages->Children())
    if (page && page->Name() == "Tab-" + name) return page.get();
  return nullptr;
}
ConsoleButton* Console::GetButtonForTab(const std::string& name) const {
  for (const auto& button : custom_tabs_buttons)
    if (button && button->buttonName == name) return button.get();
  return nullptr;
}

void Console::ShowCustomTab(const std::string& name) {
  if (!buttons_enabled) ShowHideButtons();
  // All pages are hidden first, so a name without a page leaves none showing.
  for (const auto& page : pages->Children()) page->SetActive(false);
  if (engine::Object* page = GetPage(name)) page->SetActive(true);
  engine::Canvas::LayOutNow(*body);  // or the lists would begin somewhere in their middle
  for (const auto& button : custom_tabs_buttons) button->SetChosen(button->buttonName == name);
}

void Console::ShowHideButtons() {
  buttons_enabled = !buttons_enabled;
  body->SetActive(buttons_enabled);
  engine::Canvas::LayOutNow(*body);
}

// The bar's light is that of the first tab that warns. Once it was put out, it waits for something new.
void Console::UpdateWarnings() {
  bool changed = false;
  const ConsoleButton* first = nullptr;
  for (const auto& button : custom_tabs_buttons) {
    // With |= each button is updated; a short-circuiting || would skip the rest after the first
    // change.
    changed |= button->UpdateWarning();
    if (!first && button->warningImage->object().IsActive()) first = button.get();
  }
  // After ClearWarning the tabs' own lights stay on, so nothing counts as changed and the bar
  // stays dark. A change at one tab, even its light going out, lights the bar again if a tab still
  // warns.
  if (!changed) return;
  if (first) warningImage->color = first->warningImage->color;
  warningImage->object().SetActive(first != nullptr);
}

// --- the bar ------------------------------------------------------------------------------------

void Console::OnFrame() {
  UpdateWarnings();
  UpdateGameInfo();
}

void Console::ShowError(const std::string& text) {
  // While the console is inactive the call does nothing at all, so an error passed then isn't kept
  // for later.
  if (!object().IsActiveInHierarchy()) return;
  labelError->Set(text);
  labelError->object().SetActive(!text.empty());
}

void Console::UpdateGameInfo() {
  static const std::string application = "Game ID: " + SystemUtils::GetBundleID() + ", v:" + KitSettings::Get().app_version;
  const float frame = engine::Time::RealDelta();
  // A frame of 0.016 s gives 62, as the fraction is cut off. A frame of zero length shows 0
  // instead of dividing by it, and the cap keeps very short frames within a readable number.
  txtGameInfo->Set(engine::Format("{0}\nScene ID: {1}\nCurrent time: {2}   FPS: {3}", application, engine::Scenes::Active().Name(),
                                  TimeText(engine::Time::WallSeconds()), frame > 0 ? static_cast<int>(std::min(1 / frame, 9999.f)) : 0));
}

REGISTER_COMPONENT(ConsoleButton);
REGISTER_COMPONENT(Console).Operation("ShowHideButtons", &Console::ShowHideButtons);

}  // namespace Quillon::Utils::Debug::Console
