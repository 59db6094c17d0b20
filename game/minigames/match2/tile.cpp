/*
 * A tile's column and line are the source of its place: PlaceOf turns them into a position, where
 * PrepareTile puts it at once and UpdatePos lets it glide. Taps are passed to the spawned level,
 * and the looks, the ice and the end of a tile are handled here too. Destroy and RemoveSpread both
 * finish in Vanish, one for the whole tile, the other for its ice alone.
 */
#include "game/minigames/match2/tile.h"

#include "game/core/sound/sounds_controller.h"
#include "game/minigames/match2/level.h"
#include "game/minigames/match2/level_manager.h"

namespace Match2 {

REGISTER_COMPONENT(Tile);

void Tile::OnCreated() {
  if (!isSpread) return;
  // For tiles created with ice already on them; ConvertToSpread makes the mask itself.
  spreadMask_ = object().Find("SpreadMask");
  Sounds::SoundsController::Play("VQ-match2-ice-spread");
}

// --- where it stands ------------------------------------------------------------------------------

namespace {
Vec2 PlaceOf(const Tile& tile, float distance, Vec2 offset) {
  return offset + Vec2(static_cast<float>(tile.columnIndex), -static_cast<float>(tile.lineIndex)) * distance;
}
}  // namespace

void Tile::PrepareTile(int column, int line, float distanceBetweenTiles, Vec2 offset) {
  UpdateIndex(column, line);
  basePosition_ = newPosition_ = PlaceOf(*this, distanceBetweenTiles, offset);
  object().SetPosition({basePosition_, 0});
}

void Tile::Appear(float after) {
  // Scale 0 keeps it unseen until the delay is over.
  object().SetLocalScale(Vec3(0));
  Tweens::Scale(object(), GetInitialScale(), 0.3f).SetDelay(after).SetEase(Ease::OutBack);
}

void Tile::UpdatePos(float distanceBetweenTiles, Vec2 offset, float seconds) {
  const Vec2 target = PlaceOf(*this, distanceBetweenTiles, offset);
  // Compared with the goal of the last move, not the present place, so asking again for the same
  // cell does not restart a fall.
  if (glm::distance(target, newPosition_) < 1e-5f) return;
  newPosition_ = target;
  Tweens::Cancel(object());  // a hint's pulse or a wobble too
  // A wobble cut short would leave the tile tilted.
  object().SetLocalEuler(Vec3(0));
  const float top = offset.y, above = basePosition_.y - top;
  if (above > 0) ShowAbove(0);
  Tweens::Value(*this, basePosition_, newPosition_, seconds, [this, top, above, distanceBetweenTiles](Vec2 place) {
    // Kept up to date on the way, so that a later move sets out from where the tile really is.
    basePosition_ = place;
    object().SetPosition({place, 0});
    // One step or more above the top line gives 0, half a step gives 0.5, and the top line itself
    // gives 1.
    if (above > 0) ShowAbove(1 - (place.y - top) / distanceBetweenTiles);
  }).SetEase(Ease::InOutQuad);
}

// New ones appear as they come over the board's rim.
void Tile::ShowAbove(float alpha) {
  for (SpriteRenderer* picture : {Get<SpriteRenderer>(), back.get()})
    if (picture) picture->color.a = Clamp01(alpha);
}

bool Tile::IsNeighbour(const Tile& other) const {
  // Column and line differences are added: a diagonal gives 2 and the tile itself 0, so neither
  // counts.
  return std::abs(lineIndex - other.lineIndex) + std::abs(columnIndex - other.columnIndex) == 1;
}

// --- taps -----------------------------------------------------------------------------------------

void Tile::OnPointerDown(PointerEvent&) {
  const LevelManager* manager = LevelManager::instance.get();
  if (manager && manager->spawnedLevel && manager->gameInputAllowed) manager->spawnedLevel->Tap(*this);
}

void Tile::Refuse() {
  if (Tweens::IsRunning(object())) return;
  Sounds::SoundsController::PlayShot("VQ-match2-refuse");
  if (isSpread) ShowCracks(true), Tweens::Call(*this, 0.7f, [this] { ShowCracks(false); });
  Tweens::Value(*this, 0.0f, 1.0f, 0.35f, [this](float part) {
    // Three full swings that die away: the reach is 9 at first, 4.5 halfway and 0 at the end,
    // which leaves the tile upright.
    object().SetLocalEuler({0, 0, std::sin(part * 6 * 3.1416f) * 9 * (1 - part)});
  });
}

// --- its looks ------------------------------------------------------------------------------------

const Asset<Sprite>& Tile::GetSprite() const {
  // The result is a reference, so the empty answer must outlive the call.
  static const Asset<Sprite> none;
  const auto* picture = Get<SpriteRenderer>();
  return picture ? picture->sprite : none;
}

// The ice stays, and so does the place.
void Tile::ChangeType(const Tile& kind) {
  if (auto* picture = Get<SpriteRenderer>()) picture->sprite = kind.GetSprite();
  if (back && kind.back) back->sprite = kind.back->sprite;
  customDestroy = kind.customDestroy;
  scale = kind.scale;
  type = kind.type;
  // Has to follow the new scale, which it applies at once.
  UpdateScale();
}

void Tile::SetColor(Color color, float seconds) {
  for (auto* picture : object().GetAllInChildren<SpriteRenderer>()) {
    if (seconds > 0) Tweens::Tint(picture->object(), color, seconds).For(*this);
    else picture->color = color;
  }
}

void Tile::ConvertToSpread(const std::string& mask) {
  isSpread = true;
  spreadMask_ = engine::Templates::Make(mask, &object());
}
void Tile::ShowCracks(bool on) {
  if (!spreadMask_) return;
  for (const auto& crack : spreadMask_->Children()) crack->SetActive(on);
}
// It cracks, and falls to pieces when it is heard.
void Tile::RemoveSpread() {
  // The tile stops counting as iced at once, while its ice is still cracking.
  isSpread = false;
  // Must come before the exchange below, because ShowCracks works on spreadMask_. Afterwards the
  // old ice is held only by the delayed call, and the tile is free to take a new mask.
  ShowCracks(true);
  if (const Ref<Object> ice = std::exchange(spreadMask_, nullptr))
    Tweens::Call(*ice, Level::ICE_CRACKS_FOR, [this, ice] {
      const LevelManager* manager = LevelManager::instance.get();
      if (manager && manager->spawnedLevel) Burst(manager->spawnedLevel->spreadBreakParticles, {});
      Vanish(*ice);
    });
}

// --- how it goes ----------------------------------------------------------------------------------

void Tile::Destroy(float after) {
  // Done before any delay, so a tile waiting to burst takes no more taps.
  if (auto* area = Get<Collider>()) area->SetEnabled(false);
  if (after > 0) Tweens::Call(*this, after, [this] { DestroyWithParticles(object()); });
  else DestroyWithParticles(object());
}

void Tile::DestroyWithParticles(Object& target) {
  if (const LevelManager* manager = LevelManager::instance.get()) {
    if (!customDestroy.sprites.empty()) Burst(manager->customDestroyParticle, customDestroy.sprites);
    else Burst(manager->destroyParticle, {GetSprite()});
    // The second burst depends on what hit the tile; both line power-ups share the rocket's.
    if (destroyedByPowerup == PowerupType::None) Burst(manager->secondaryParticle, {});
    else Burst(destroyedByPowerup == PowerupType::Bomb ? manager->bombSecondaryParticle : manager->rocketSecondaryParticle, {});
  }
  Vanish(target);
}

void Tile::Burst(const std::string& particles, const std::vector<Asset<Sprite>>& sprites) {
  if (particles.empty()) return;
  const Vec3 place = object().Position() - Vec3(0, 0, 0.5f);
  // Made without a parent, so the effect does not shrink along with the tile.
  Object* made = engine::Templates::Make(particles, nullptr, &place);
  auto* effect = made ? made->Get<engine::Particles>() : nullptr;
  if (!effect || sprites.empty()) return;
  effect->sprites = sprites;
  // The upper speed serves as the limit too: a start speed of (2, 5) gives a limit of 5.
  if (customDestroy.overrideStartSpeed) effect->speed = customDestroy.startSpeed, effect->speedLimit = customDestroy.startSpeed.y;
}

void Tile::Vanish(Object& target) {
  // Comes first, since it would also stop the tweens started below.
  Tweens::Cancel(target);
  for (auto* picture : target.GetAllInChildren<SpriteRenderer>()) Tweens::Alpha(picture->object(), 0, 0.43f).SetEase(Ease::InOutQuad);
  Tweens::Scale(target, Vec3(0), 0.3f).SetEase(Ease::InOutQuad);
  // Fade and shrinking take 0.43 and 0.3 seconds, so both are over before the object goes.
  Tweens::Call(target, 1, [&target] { target.Destroy(); });
}

}  // namespace Match2
