#pragma once
// DecorItem: one thing that decor mode can restyle: a bed, the walls, a house on the map. It keeps its parts in one look, remembers the
// one that the player has chosen, and knows whether the player has the thing at all. A look that isn't paid for is only tried on: it goes
// when another thing is tapped or decor mode ends.

#include "game/economy/gift_item.h"
#include "game/room/decor/decoratable.h"
#include "game/things/decor_data_handler.h"

// Something on the map that has to be built before it can be decorated.
class DecorBuilding : public Component {
 public:
  virtual bool IsMapObjectBuilt() const = 0;
  virtual std::optional<MapObjectEnum> ToBeBuilt() const = 0;  // none: it has always stood
  virtual void SetActiveTheme(Decor::Theme theme) = 0;
};

namespace Decor {

class DecorItem : public Component {
 public:
  DataHandling::DecorAsset itemData;
  Ref<GiftItem> correspondingGiftBox;  // that brings the thing
  Ref<DecorBuilding> mapObjectHandler;
  std::vector<Ref<Decoratable>> decoratables;  // each with all below it; none listed: all here and below
  FIELDS(itemData, correspondingGiftBox, mapObjectHandler, decoratables)

  Signal<Theme> OnThemeChanged;  // before GetCurrentTheme knows it
  Signal<Theme> OnThemePurchased;

  void OnFirstRun() override { LoadSelectedTheme(); }

  bool PrepareTheme(Theme theme);  // true once its parts can show it without a wait
  void ChangeTheme(Theme targetTheme, bool useSelectionEffect, bool canBounce);
  void ChangeThemeAndSaveData(Theme targetTheme, bool useSelectionEffect, bool canBounce);
  void LoadSelectedTheme();
  bool ItemLockedByProgress() const;
  std::vector<Ref<GiftItem>> GetGiftItems() const;  // that come together with it
  bool ItemThemeUnlocked(Theme theme) const;
  Theme GetCurrentTheme() const { return currentTheme_; }
  DataHandling::ItemThemeChangeData GetItemThemeChangeData(Theme theme) const { return itemData->GetItemThemeChangeData(theme); }

  bool TryToClick();  // false when it can't be chosen, or is already
  void OnDeselectItem();
  void OnSuccessfulPurchase(Theme theme) { OnThemePurchased(theme); }
  void OnEnterDecor();
  void OnExitDecor();

  const std::vector<Ref<Decoratable>>& Parts();
  void Check(engine::ReadContext& context);  // for --check-content

 private:
  std::vector<Ref<Decoratable>> parts_;
  Theme currentTheme_ = Theme::Default;
};

}  // namespace Decor
