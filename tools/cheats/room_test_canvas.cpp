// The shortcuts of the rooms.

#include "game/economy/gift_box_progress_handler.h"
#include "game/economy/shop_controller.h"
#include "game/pets/tutorial_pets.h"
#include "game/sanctuary/garden/sanctuary_data.h"
#include "tools/cheats/cheats_controller.h"
#include "tools/cheats/decor_test_controller.h"
#include "tools/cheats/test_canvas_controller.h"

using Pet::RoomPetBehaviour;

REGISTER_COMPONENT(RoomTestCanvasController);

// Looks for one pet of the given type in the active scene and does nothing if there is none.
template <class FirstPet>
static void FinishTutorialOf() {
  if (auto* pet = engine::Scenes::Active().Get<FirstPet>()) pet->FinishTutorial();
}
// Tries each kind of tutorial pet in turn, so nobody has to know which one the room holds.
static void FinishTutorial() {
  FinishTutorialOf<Room::Pet::TutorialDog>();
  FinishTutorialOf<Room::Pet::TutorialCat>();
  FinishTutorialOf<Room::Pet::TutorialBunny>();
}

std::vector<TestCanvasController::Group> RoomTestCanvasController::Groups() {
  std::vector<Group> groups = MapAndRoomTestCanvasController::Groups();
  // Added behind the shared groups, so those keep their positions.
  groups.push_back({"Needs", [this](Page& page) { FillNeeds(page); }});
  groups.push_back({"Decor", [this](Page& page) { Get<Decor::DecorTestController>()->Fill(page); }});
  return groups;
}

// The shared "General" group calls this override; the base call puts the coins first.
void RoomTestCanvasController::FillGeneralCheats(Page& page) {
  MapAndRoomTestCanvasController::FillGeneralCheats(page);
  // The lambdas fetch their controllers at the tap, not while the page is filled.
  page.Buttons({{"Level up", [] { GiftBoxProgressHandler::instance->AddXp(50000); }},
                {"Finish tutorial", FinishTutorial},
                {"Hatch", RoomPetBehaviour::TestForceHatch},
                {"Grow older", RoomPetBehaviour::TestIncreaseAge},
                {"Age and size", [] { CheatsController::instance->ToggleAgeChanger(); }},
                {"Walk elsewhere", RoomPetBehaviour::TestRandomizeWalk},
                {"Unlock all clothes", [] { ShopController::instance->UnlockAllClothes(); }},
                {"Unlock all companions", [] { SanctuaryDataController::instance->UnlockAllCompanions(); }}});
}

void RoomTestCanvasController::FillNeeds(Page& page) {
  std::vector<std::string> needs;
  // The names come from the first pet in the room, in the order of its needs, so the chosen
  // position is also the index of the need. An empty room gives an empty choice.
  if (const auto pets = RoomPetBehaviour::PetsInRoom(); !pets.empty())
    for (const Pet::PetNeed& need : pets.front()->needs) needs.push_back(EnumName(need.state));
  // The choice is kept in the controller and not in the page, so it survives a refill.
  page.Choice(
      "Need", needs, [this] { return selectedNeed_; }, [this](int index) { selectedNeed_ = index; });
  // The index is read when the button is tapped, so it is the one chosen last.
  page.Buttons({{"Ask this need", [this] { RoomPetBehaviour::TestAskSpecificNeed(selectedNeed_); }},
                {"Ask next need", RoomPetBehaviour::TestAskNeed},
                {"Remove needs", RoomPetBehaviour::TestRemoveNeeds},
                {"End sleep", RoomPetBehaviour::TestEndSleep}});
}
