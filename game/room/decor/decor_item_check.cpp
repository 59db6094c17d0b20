// What --check-content asks of a thing with looks, so that somebody who adds one learns at once what is still missing.

#include "game/economy/gift_box_controller.h"
#include "game/room/decor/decor_controller.h"
#include "game/room/decor/item_click_bounds.h"

namespace Decor {

using DataHandling::RoomType;

namespace {

// The looks of a thing are also won in other rooms, so its table has to know where it stands and when the player has it.
void TellTable(const DecorItem& item, const std::string& problem) {
  // Files the problem under the item's table instead of the scene being read. The path is built
  // from the asset's name: for an asset named bed it is tables/DecorDataContainerSO/bed.json.
  // Needs itemData, which Check has tested by then.
  engine::FileContext("tables/DecorDataContainerSO/" + item.itemData.Name() + ".json").Problem(problem);
}

void CheckRoom(const DecorItem& item) {
  // The first gift box controller tells which room this is, and a scene without one counts as the
  // main map. Rooms are compared by the names of their enum values.
  const auto gifts = item.object().Scene().GetAll<GiftBoxController>(true);
  const std::string room = gifts.empty() ? EnumName(RoomType::MainMap) : EnumName(gifts.front()->room);
  if (EnumName(item.itemData->room) != room) TellTable(item, item.itemData.Name() + " should have room value: [" + room + "]");
}

void CheckGift(const DecorItem& item, engine::ReadContext& context) {
  const GiftItem* named = item.correspondingGiftBox.get();
  // Lying inside a gift's object ties the item to that gift, so each gift around it other than the
  // named one is a problem of its own.
  for (const GiftItem* gift : item.object().Scene().GetAll<GiftItem>(true))
    if (gift != named && gift->GetItem() && item.object().IsInside(*gift->GetItem()))
      context.Problem("comes in the gift " + gift->Name() + ", which isn't its correspondingGiftBox");
  // The table repeats the gift's name as text, so renaming the gift in the scene means changing
  // the table too.
  const std::string name = named ? named->Name() : "";
  if (item.itemData->correspondingGiftName != name)
    TellTable(item, item.itemData.Name() + " should have correspondingGiftName value: [" + name + "]");
}

void CheckBuilding(const DecorItem& item, engine::ReadContext& context) {
  // A building above the item must be the one it refers to. With none above, any mapObjectHandler
  // is accepted here.
  const auto* building = item.object().GetInParents<DecorBuilding>();
  if (building && building != item.mapObjectHandler.get())
    context.Problem("belongs to " + building->Name() + ", which isn't its mapObjectHandler");
  // Empty both without a handler and for a building that has always stood; the table treats the
  // two alike.
  const auto first = item.mapObjectHandler ? item.mapObjectHandler->ToBeBuilt() : std::nullopt;
  const DataHandling::DecorDataContainerSO& data = *item.itemData;
  // The flag must agree with whether there is something to build, and only then is the object
  // compared. With nothing to build and the flag off, buildableMapObject may hold anything.
  if (data.needsToBeBuilt != first.has_value() || (first && data.buildableMapObject != *first))
    TellTable(item, "buildableMapObject is not properly setup for " + item.itemData.Name() + "!");
}

void CheckLooks(DecorItem& item, engine::ReadContext& context) {
  // Parts fills its cache on the first call, which is why the item isn't const here.
  const auto& parts = item.Parts();
  for (const Decoratable* part : item.object().GetAllInChildren<Decoratable>(true))
    if (part->object().GetInParents<DecorItem>() == &item && std::find(parts.begin(), parts.end(), part) == parts.end())
      context.Problem(item.Name() + " is missing 'Decoratable' refs!");
  // Goes through all values of Theme, so a look added to the enum is at once demanded of the
  // table, the button pictures and each part. An item without parts is reported once for each
  // look.
  for (const auto& [value, name] : engine::EnumEntries<Theme>()) {
    const auto theme = static_cast<Theme>(value);
    if (!HasEntryFor(item.itemData->items, theme)) TellTable(item, "there is no look " + name);
    if (!item.GetItemThemeChangeData(theme).buttonImage) TellTable(item, "its buttonImages don't show the look " + name);
    if (parts.empty()) context.Problem(Format("{0} doesn't have {1} setup!", item.Name(), name));
    for (const auto& part : parts)
      if (part && !part->HasThemeSetup(theme)) context.Problem(Format("{0} doesn't have {1} setup!", part->Name(), name));
  }
}

}  // namespace

void DecorItem::Check(engine::ReadContext& context) {
  if (object().Scene().GetAll<DecorController>(true).empty()) return;  // a template by itself: its room knows the gifts
  if (!object().GetInChildren<ItemClickBounds>(true)) context.Problem(Name() + " should have ItemClickBounds prefab setup as its child!");
  // The checks below read itemData untested, so this one ends the run. The missing click bounds
  // are reported before it, so both problems can show up together.
  if (!itemData) return context.Problem(Name() + " is missing DecorDataContainerSO reference!");
  CheckRoom(*this);
  CheckGift(*this, context);
  CheckBuilding(*this, context);
  CheckLooks(*this, context);
}

}  // namespace Decor
