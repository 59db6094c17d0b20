#pragma once
// DecorTestController: shows all things of a room in one of their looks, alone or with an outline around them, and what a room is like
// when everything in it was won.

#include "game/pets/pet_behaviour.h"
#include "game/room/decor/decor_item.h"
#include "game/room/decor/decoratables.h"
#include "tools/console/page.h"

namespace Decor {

class DecorTestController : public Component {
 public:
  FIELDS()
  void OnCreated() override;
  void Fill(Quillon::Utils::Debug::Console::Page& page);

  void ShowPets(bool on);
  void ShowOutlines(bool on);
  void HideItems(bool on);  // all but walls and floors
  void ChangeToDefault() { ChangeTo(Theme::Default); }
  void ChangeToCash() { ChangeTo(Theme::Cash1); }
  void ChangeToSpecial() { ChangeTo(Theme::Special1); }
  void UnlockAllItems();

 private:
  void ChangeTo(Theme theme);

  std::vector<Ref<PetBehaviour>> petBehaviours_;
  std::vector<Ref<DecorItem>> decorItems_;
  std::vector<Ref<DecoratableSkin>> decoratableItems_;
  bool petsAreShown_ = true, outlinesAreShown_ = false, itemsAreHidden_ = false;
};

}  // namespace Decor
