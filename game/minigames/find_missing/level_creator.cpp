/*
 * Numbers from the level text become objects here. OnCreated reads all levels; the LevelManager
 * then maps its running level to an existing one, picks a sprite offset and has MakeStage build
 * each stage, inactive until it is played. The same offset has to be used for a whole stage, since
 * foods in the box find their place on the belt by comparing sprites. JuiceColor reads the sprites
 * of a finished stage.
 */
#include "game/minigames/find_missing/level_creator.h"

namespace FindMissingObjects {

REGISTER_COMPONENT(LevelCreator).Priority(-10);

void LevelCreator::OnCreated() {
  if (!Claim()) return;
  const auto text = engine::Files::Read(engine::Files::Shipped() / FILE_NAME);
  // There must be more levels than the tutorial ones: CalculateActualLevelIndex divides by the
  // number of the others.
  if (!text || !engine::FromJsonText(*text, levels_) || LevelCount() <= TUTORIAL_LEVEL_COUNT)
    engine::Log::Error("the levels can't be read", FILE_NAME);
}

int LevelCreator::CalculateActualLevelIndex(int currentLevel) const {
  const int count = LevelCount(), repeated = count - TUTORIAL_LEVEL_COUNT;
  if (currentLevel < count) return currentLevel;
  // Rounded up to whole rounds. With 10 levels 7 repeat: level 10 gives 1 round and index 3, level
  // 16 still 1 round and index 9, level 17 gives 2 rounds and index 3 again.
  const int rounds = (currentLevel - count + 1 + repeated - 1) / repeated;
  return Clamp(currentLevel - repeated * rounds, 0, count - 1);
}

// --- other foods ----------------------------------------------------------------------------------

int LevelCreator::CreateSpriteOffset(int present) const {
  std::vector<int> choice;
  // Starts at 1 because offset 0 means the foods as written.
  for (int i = 1; i < static_cast<int>(itemSprites.size()); ++i)
    if (i != present) choice.push_back(i);
  return Random::Pick(choice);
}

const Asset<Sprite>& LevelCreator::GetSpriteByIndex(int index, int offset) const {
  const Asset<Sprite>& written = availableSprites.at(static_cast<std::size_t>(index));
  if (offset == 0) return written;
  const auto moved = [&](const std::vector<Asset<Sprite>>& set, std::size_t place, int by) -> const Asset<Sprite>& {
    // Past the end it starts over: place 8 of 10 moved by 5 is 13, so 3. Only one length is taken
    // off; what is still too large ends at the last sprite.
    const int size = static_cast<int>(set.size()), wanted = static_cast<int>(place) + by;
    return set[static_cast<std::size_t>(Clamp(wanted > size - 1 ? wanted - size : wanted, 0, size - 1))];
  };
  const auto item = std::find(itemSprites.begin(), itemSprites.end(), written);
  if (item != itemSprites.end()) return moved(itemSprites, static_cast<std::size_t>(item - itemSprites.begin()), offset);
  const auto filler = std::find(fillerSprites.begin(), fillerSprites.end(), written);
  // Fillers move in proportion to the length of their list. With 20 items and 10 fillers the ratio
  // is 2, so offset 6 moves a filler by 3. A sprite in neither list is treated as the first
  // filler.
  const float ratio = static_cast<float>(itemSprites.size()) / static_cast<float>(fillerSprites.size());
  const int by = Clamp(static_cast<int>(std::nearbyint(static_cast<float>(offset) / ratio)), 0, static_cast<int>(fillerSprites.size()) - 1);
  return moved(fillerSprites, filler == fillerSprites.end() ? 0 : static_cast<std::size_t>(filler - fillerSprites.begin()), by);
}

// --- a stage --------------------------------------------------------------------------------------

namespace {

// Of several entries for the same number the last one counts.
template <class Placement>
std::vector<Vec2> PlacesFor(const std::vector<Placement>& placements, int count) {
  std::vector<Vec2> places;
  for (const Placement& one : placements)
    if (static_cast<int>(one.posEnum) == count) places = one.positions;
  return places;
}

template <class T>
std::vector<Ref<T>> MakeItems(const std::string& prefab, Object& root, const std::vector<Vec2>& places) {
  std::vector<Ref<T>> items;
  for (const Vec2 place : places)
    if (Object* made = engine::Templates::Make(prefab, &root)) {
      made->SetPosition({place, 0});
      items.emplace_back(made->Get<T>());
    }
  return items;
}

}  // namespace

Stage LevelCreator::MakeStage(const SavedStage& saved, int spriteOffset) const {
  Stage stage;
  stage.root = Object::Create("Stage");
  stage.initial = MakeItems<InitialItem>(initialItemPrefab, *stage.root, PlacesFor(initialItemPlacements, saved.enum1));
  std::vector<Vec2> inBox = PlacesFor(droppedItemPlacements, saved.enum2);
  // The saved places are relative to the middle of the box.
  for (Vec2& place : inBox) place += boxMiddle;
  stage.dropped = MakeItems<DroppedItem>(droppedItemPrefab, *stage.root, inBox);
  const auto fill = [&](Item& item, const SavedItem& from) {
    item.SetSprite(GetSpriteByIndex(from.spIndx, spriteOffset));
    item.isTarget = from.target;
  };
  // The shorter list decides; items beyond it keep what their prefab gave them.
  for (std::size_t i = 0; i < std::min(stage.initial.size(), saved.initial.size()); ++i) fill(*stage.initial[i], saved.initial[i]);
  std::vector<Ref<InitialItem>> missing = stage.initial;
  std::erase_if(missing, [](auto& item) { return !item->isTarget; });
  for (std::size_t i = 0; i < std::min(stage.dropped.size(), saved.dropped.size()); ++i) {
    DroppedItem& item = *stage.dropped[i];
    fill(item, saved.dropped[i]);
    // Each target in the box takes the place of the first stolen food with the same sprite. That
    // one is then erased, so two equal foods get two different places.
    const auto home = std::find_if(missing.begin(), missing.end(), [&](auto& one) { return one->GetSprite() == item.GetSprite(); });
    if (!item.isTarget || home == missing.end()) continue;
    item.syncedPos = Vec2((*home)->object().Position());
    missing.erase(home);
  }
  HangCurtains(stage);
  stage.root->SetActive(false);
  return stage;
}

// Compartments without food are covered.
void LevelCreator::HangCurtains(const Stage& stage) const {
  // All eight compartments are checked, whatever the stage's own count. An item less than 0.5
  // units away counts as lying in one.
  for (const Vec2 place : PlacesFor(droppedItemPlacements, static_cast<int>(DroppedPosEnum::Count8))) {
    const Vec2 at = place + boxMiddle;
    const bool isTaken = std::any_of(stage.dropped.begin(), stage.dropped.end(),
                                     [&](auto& item) { return glm::distance(Vec2(item->object().Position()), at) < 0.5f; });
    if (isTaken || curtainPrefab.empty()) continue;
    if (Object* curtain = engine::Templates::Make(curtainPrefab, stage.root.get())) curtain->SetPosition({at + Vec2(0, 0.18f), 0.1f});
  }
}

Color LevelCreator::JuiceColor(const Stage& stage) const {
  Color mixed;
  bool isFirst = true;
  for (const auto& item : stage.initial) {
    const auto at = std::find(itemSprites.begin(), itemSprites.end(), item->GetSprite());
    const auto index = static_cast<std::size_t>(at - itemSprites.begin());
    if (index >= itemColors.size()) continue;
    // Each further colour is mixed in by half, so later foods weigh more: of three, the shares are
    // 1/4, 1/4 and 1/2.
    mixed = std::exchange(isFirst, false) ? itemColors[index] : Lerp(mixed, itemColors[index], 0.5f);
  }
  return Stronger(mixed);
}

// The hue stays.
Color LevelCreator::Stronger(Color color) const {
  const float most = std::max({color.r, color.g, color.b}), least = std::min({color.r, color.g, color.b});
  if (most <= 0) return color;
  // With both factors 1.5, (0.6, 0.4, 0.2) gets saturation 1 and value 0.9 and becomes (0.9, 0.45,
  // 0). Black has returned above, as it would divide by zero.
  const float saturation = Clamp01((most - least) / most * multS), value = Clamp01(most * multV);
  const auto channel = [&](float old) { return value * (1 - saturation * (most > least ? (most - old) / (most - least) : 0)); };
  return {channel(color.r), channel(color.g), channel(color.b), 1};
}

}  // namespace FindMissingObjects
