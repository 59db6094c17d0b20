/*
 * Fills the developers' panel with what the scene's controller returns from Groups. OnCreated
 * gives the page a filling that calls Fill, which asks for the groups anew each time, draws a
 * button for each and puts the rows of the open one below; without groups it offers a level to
 * start. Derived controllers extend the lists of their base. The holiday rows share one selected
 * date, which is brought back to an existing day after each change.
 */
#include "tools/cheats/test_canvas_controller.h"

#include "game/core/save/player_controller.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/economy/shop_controller.h"
#include "game/minigames/scene/level_spawn_button.h"
#include "tools/performance/test_panel.h"

using Breed = PetTypes::Breed;

REGISTER_COMPONENT(TestCanvasController).Operation("ToggleEnableCanvas", &TestCanvasController::ToggleEnableCanvas);

void TestCanvasController::OnCreated() {
  page_ = canvas->GetInChildren<Page>(true);
  page_->FillWith([this](Page& page) { Fill(page); });
}

void TestCanvasController::ToggleEnableCanvas() {
  canvas->SetActive(!canvas->IsActiveInHierarchy());
  // Called after the switch, so that it is told the new state of the panel.
  TestPanel::MakeRoomFor(*canvas, canvas->IsActive());
}

void TestCanvasController::Fill(Page& page) {
  // An open group is remembered only by its index, so Groups must return the same order at every
  // fill.
  const std::vector<Group> groups = Groups();
  if (groups.empty()) return FillLevels(page);
  std::vector<Page::Action> names;
  for (int i = 0; i < static_cast<int>(groups.size()); ++i)
    names.push_back({groups[i].name,
                     [this, i] {
                       // A tap on the open group closes it, a tap on another opens that one
                       // instead: with 1 open, tapping 1 gives -1 and tapping 0 gives 0. The page
                       // must then be refilled, as the rows below belong to the old choice.
                       open_ = open_ == i ? -1 : i;
                       page_->Refill();
                     },
                     {},
                     [this, i] { return open_ == i ? Color::FromHex("#ffd257") : Color(); }});
  page.Buttons(std::move(names));
  // With -1 only the names are shown.
  if (open_ >= 0) groups[open_].fill(page);
}

void TestCanvasController::FillLevels(Page& page) {
  auto* levels = engine::Scenes::Active().Get<LevelSpawnButton>();
  if (!levels) return page.Text("Here is nothing to change.");
  // The typed text is kept in level_, so it is still there after a refill.
  page.Field(
      "Level", [this] { return level_; }, [this](const std::string& typed) { level_ = typed; });
  // The scene's own spawn button is given the field just made, so that it works with the text
  // typed here. This must come after the field was added.
  levels->levelInput = page.list->GetInChildren<engine::InputField>();
  page.Button("Start this level", [levels = Ref(*levels)] { levels->SpawnLevel(); });
}

// --- what most scenes share ---------------------------------------------------------------------

std::vector<TestCanvasController::Group> MapAndRoomTestCanvasController::Groups() {
  // The lambdas call virtual methods, so a derived class changes what "General" holds without
  // replacing the group.
  return {{"General", [this](Page& page) { FillGeneralCheats(page); }}, {"Holidays", [this](Page& page) { FillHolidayCheats(page); }}};
}

void MapAndRoomTestCanvasController::FillGeneralCheats(Page& page) {
  page.Button("1000 coins", [] { PlayerController::instance->PerformMoneyAddition(1000); });
}

static TestCanvasController::Page::Action UnlockPet(const char* name, Breed breed) {
  // The condition asks for the shop first, because it may be tested where there is none.
  return {name,
          [breed] { ShopController::instance->UnlockPetCheat(breed); },
          [breed] { return ShopController::instance && ShopController::instance->GetPetPurchasable(breed); },
          {}};
}

void MapAndRoomTestCanvasController::FillHolidayCheats(Page& page) {
  std::vector<std::string> years;
  // Six years, starting with the one before the present: in 2030 the choice runs from 2029 to
  // 2034.
  for (int year = firstYear_; year < firstYear_ + 6; ++year) years.push_back(std::to_string(year));
  // The slider counts days from 1 but SelectDay takes an index from 0: day 25 is passed as 24 and
  // stored as 25 again.
  page.Slider(
      "Day", 1, static_cast<float>(DaysInMonth()), [this] { return float(selectedDay); },
      [this](float day) { SelectDay(static_cast<int>(day) - 1); }, 1);
  page.Choice(
      "Month", {"January", "February", "March", "April", "May", "June", "July", "August", "September", "October", "November", "December"},
      [this] { return selectedMonth - 1; }, [this](int index) { SelectMonth(index); });
  page.Choice(
      "Year", years, [this] { return selectedYear - firstYear_; }, [this](int index) { SelectYear(index); });
  // Going from January to February refills the page, going from March to May does not, as both
  // have 31 days.
  page.RefillWhen([this] { return std::to_string(DaysInMonth()); });  // the slider ends with the month
  // The scene is loaded again after the date was set, so that it starts with the new one. "Real
  // date" passes zeros in place of a date.
  page.Buttons({{"Set date",
                 [this] {
                   GameManager::instance->SetNowDateTime(selectedYear, selectedMonth, selectedDay);
                   ScenesManagement::instance->ReloadCurrentScene();
                 }},
                {"Real date",
                 [] {
                   GameManager::instance->SetNowDateTime(0, 0, 0);
                   ScenesManagement::instance->ReloadCurrentScene();
                 }},
                UnlockPet("Unlock husky", Breed::huskyDog),
                UnlockPet("Unlock Easter bunny", Breed::easterBunny)});
}

void MapAndRoomTestCanvasController::SelectDay(int index) {
  selectedDay = index + 1;
  KeepDayInMonth();
}
// Changing the month can change the day: 31 March becomes 30 April, and going back to March leaves
// it at 30.
void MapAndRoomTestCanvasController::SelectMonth(int index) {
  selectedMonth = index + 1;
  KeepDayInMonth();
}
void MapAndRoomTestCanvasController::SelectYear(int index) {
  selectedYear = firstYear_ + index;
  KeepDayInMonth();
}
// A date that doesn't exist would be set, saved, and read at every start.
void MapAndRoomTestCanvasController::KeepDayInMonth() { selectedDay = std::clamp(selectedDay, 1, DaysInMonth()); }
