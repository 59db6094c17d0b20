/*
 * Does small chores on objects while a level is built. The setters and the renamer repeat their
 * work in each frame, so a position or name changed by hand is overwritten as long as the
 * component runs. The rest write a log line, offer an operation to bind, or merely hold data.
 */
#include "tools/cheats/level_building.h"

#include "game/core/log.h"
#include "game/minigames/find_bunnies/clickable.h"

REGISTER_COMPONENT(SpritePositionSetter);
REGISTER_COMPONENT(TargetPositionSetter);
REGISTER_COMPONENT(ContentRenamer);
REGISTER_COMPONENT(LogMsgOnEnable);
REGISTER_COMPONENT(LogMsgOnDisable);
REGISTER_COMPONENT(PingObjectByGuid);
REGISTER_COMPONENT(CustomButton::ExampleOfButton).Operation("TestLog", &CustomButton::ExampleOfButton::TestLog);

// As large as the picture is seen, so that a finger finds it.
static void MakeTouchable(Object& thing, const SpriteRenderer& picture) {
  // This is called every frame, so both parts are added only where they are missing. A collider
  // that is already there keeps its size.
  if (!thing.Get<engine::Collider>()) {
    const auto bounds = picture.Bounds();
    auto& collider = thing.Add<engine::Collider>();
    collider.center = thing.ToLocal((bounds.min + bounds.max) * 0.5f);
    // The collider is measured in the object's own units: a picture 2 wide on an object scaled by
    // 0.5 gets a collider 4 wide.
    collider.size = Vec3(Vec2(bounds.max - bounds.min) / Vec2(thing.WorldScale()), 0.01f);
  }
  if (!thing.Get<FindBunnies::Clickable>()) thing.Add<FindBunnies::Clickable>();
}

void SpritePositionSetter::OnFrame() {
  for (SpriteRenderer* picture : object().GetAllInChildren<SpriteRenderer>(true)) {
    Object& thing = picture->object();
    // The search also returns a picture on this object itself, which must stay as it is.
    if (&thing == &object()) continue;
    picture->mask = engine::MaskUse::VisibleInside;
    thing.SetName(picture->sprite.Name());
    const Vec3 at = thing.Position(), scale = thing.LocalScale();
    // Order 300 gives a depth of -0.003, for example.
    thing.SetPosition({at.x, at.y, -0.00001f * static_cast<float>(picture->order)});  // what is drawn in front is touched first
    thing.SetLocalScale({scale.x, scale.y, 1});
    MakeTouchable(thing, *picture);
  }
}

void TargetPositionSetter::OnFrame() {
  const Vec3 at = object().Position();
  // Truncation goes towards zero: with the step 0.21875, 0.5 becomes 0.4375 and -0.5 becomes
  // -0.4375. Depth is reset to 0.
  object().SetPosition({step * std::trunc(at.x / step), step * std::trunc(at.y / step), 0});
}

void ContentRenamer::OnFrame() {
  // An empty entry is skipped but keeps its number, so the names may run "Star 1", "Star 3".
  for (std::size_t i = 0; i < contentToRename.size(); ++i)
    if (contentToRename[i]) contentToRename[i]->SetName(engine::Format("{0} {1}", renameTo, i + 1));
}

void LogMsgOnEnable::OnEnabled() { Log::Message(Name() + " got enabled...", Colors::green, this); }
void LogMsgOnDisable::OnDisabled() { Log::Message(Name() + " got disabled...", Colors::green, this); }

void CustomButton::ExampleOfButton::TestLog() { engine::Log::Message("Test"); }
