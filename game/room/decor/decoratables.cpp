/*
 * Changes what a part of a room shows when its look changes: a skeleton's skin, one sprite, the
 * sprites below an object, a spawned object, a set of particles, or whether the object is there.
 * Skins and the pictures below an object have a first step, PrepareTheme, which gets the next look
 * ready and can be asked again until it says yes; their ChangeTheme puts the look on and then lets
 * the prepared copy go. They find looks by name, so names have to follow the pattern. The others
 * pick entries from a list with ApplyEntriesFor.
 */
#include "game/room/decor/decoratables.h"

#include "engine/draw/texture.h"
#include "engine/skeleton/data.h"
#include "game/room/decor/decor_controller.h"

namespace Decor {

REGISTER_COMPONENT(DecoratableSkin);
REGISTER_COMPONENT(DecoratableSprite);
REGISTER_COMPONENT(DecoratablePictures);
REGISTER_COMPONENT(DecoratablePrefab);
REGISTER_COMPONENT(DecoratableParticles);
REGISTER_COMPONENT(DecoratableObjectDisabler);

namespace {

void Tint(const std::vector<Ref<SpriteRenderer>>& renderers, Color color) {
  for (const auto& renderer : renderers)
    if (renderer) renderer->color = color;
}

}  // namespace

// --- skeletons ----------------------------------------------------------------------------------

AnimationsController* DecoratableSkin::Control() {
  if (!animControl) animControl = object().GetInChildren<AnimationsController>(true);  // asked before it was ever shown
  return animControl.get();
}
void DecoratableSkin::OnCreated() { FindIdentifier(); }

void DecoratableSkin::FindIdentifier() {
  // A name that was set by hand or found before stays. It has to be found while the default look
  // is worn, since later skins end differently.
  if (!skinIdentifier.empty() || !Control()) return;
  const std::string& skin = animControl->GetSkeletonAnimation()->skin;
  const std::size_t prefix = std::string_view(SKIN_PREFIX).size(), ending = EnumName(Theme::Default).size();
  // Cuts the middle out: "presetBedDefault" has 16 letters, less 6 in front and 7 behind leaves 3,
  // "Bed". A skin of another pattern leaves the name empty.
  if (skin.starts_with(SKIN_PREFIX) && skin.ends_with(EnumName(Theme::Default)))
    skinIdentifier = skin.substr(prefix, skin.size() - prefix - ending);
}

engine::WorldSkeleton* DecoratableSkin::Figure() { return Control() ? animControl->GetSkeletonAnimation() : nullptr; }

bool PrepareSkin(const std::shared_ptr<const engine::SkinData>& skin) {
  bool isReady = true;
  // No skin counts as ready, and so does an empty page. The &= asks the right side each time, so
  // one slow page doesn't keep the next from starting.
  if (skin)
    for (const auto& page : skin->textures) isReady &= !page || page->PrepareAhead();  // all at the same time
  return isReady;
}

// Compares full skin names, so the identifier has to be known first. Without a skeleton the list
// is empty and the answer is no.
bool DecoratableSkin::HasThemeSetup(Theme theme) {
  FindIdentifier();
  const auto* figure = Figure();
  const auto skins = figure && figure->skeleton ? figure->skeleton->SkinNames() : std::vector<std::string>();
  return std::find(skins.begin(), skins.end(), GetSkinName(theme)) != skins.end();
}

bool DecoratableSkin::PrepareTheme(Theme theme) {
  const auto* figure = Figure();
  if (!figure || !figure->skeleton) return true;
  // Held as a member, so that the skin stays alive between these calls and the ChangeTheme that
  // puts it on.
  prepared_ = figure->skeleton->FindSkin(GetSkinName(theme));
  return PrepareSkin(prepared_);
}

void DecoratableSkin::ChangeTheme(Theme targetTheme) {
  FindIdentifier();
  if (!Control()) return;
  animControl->SetSkin(GetSkinName(targetTheme));
  animControl->SetToSetupPose();
  prepared_ = nullptr;
}
void DecoratableSkin::SetColor(Color color) {
  if (Control()) animControl->SetColor(color);
}

void DecoratableSkin::EnableLockedItemEffect() {
  // The animation stops in any case. The flat picture needs both the component and the controller;
  // if one is missing, the base class shows its own effect.
  if (Control()) animControl->SetTimeScale(0);
  auto* flat = Get<SkeletonRenderTextureColorChange>();
  if (!flat || !DecorController::instance) return Decoratable::EnableLockedItemEffect();
  const Color pale = DecorController::instance->lockedItemEffectColor;
  SetColor(pale.WithAlpha(1));
  flat->RenderToTexture(pale);
}
void DecoratableSkin::OnExitDecor() {
  StopEffects();
  if (Control()) animControl->SetTimeScale(1);
  if (auto* flat = Get<SkeletonRenderTextureColorChange>()) flat->DisableRenderQuad();
}

// --- pictures -----------------------------------------------------------------------------------

void DecoratableSprite::OnCreated() {
  if (!spriteRenderer) spriteRenderer = Get<SpriteRenderer>();
  for (DecoratableSpriteData& one : sprites) one.sprite = Asset<Sprite>(one.sprite.Name());  // checked, and let go until it is shown
}
void DecoratableSprite::ChangeTheme(Theme targetTheme) {
  ApplyEntriesFor(sprites, targetTheme, [this](const auto& entry) {
    if (spriteRenderer) spriteRenderer->sprite = entry.sprite;
  });
}
void DecoratableSprite::SetColor(Color color) {
  if (spriteRenderer) spriteRenderer->color = color;
}
void DecoratableSprite::ChangeOutThemeSprites(std::vector<DecoratableSpriteData> newSprites) {
  sprites = std::move(newSprites);
  ChangeTheme(currentTheme);
}

// Swaps the look inside the name: with Default shown and Cash1 wanted, "carpet-Default:rug"
// becomes "carpet-Cash1:rug". A name without the shown look comes back as it is, so pictures that
// don't change can hang among those that do.
Asset<Sprite> DecoratablePictures::PictureOf(const SpriteRenderer& renderer, Theme theme) const {
  std::string name = renderer.sprite.Name();
  const std::string before = "-" + EnumName(shown_);
  const std::size_t at = name.find(before);
  return at == name.npos ? renderer.sprite : Asset<Sprite>(name.replace(at, before.size(), "-" + EnumName(theme)));
}

bool DecoratablePictures::HasThemeSetup(Theme theme) {
  const auto pictures = object().GetAllInChildren<SpriteRenderer>(true);
  // One picture that can't be found rules the look out. With no pictures at all the answer is yes.
  return std::all_of(pictures.begin(), pictures.end(), [&](const SpriteRenderer* one) { return bool(PictureOf(*one, theme)); });
}

bool DecoratablePictures::PrepareTheme(Theme theme) {
  std::vector<Asset<Sprite>> seen;
  for (SpriteRenderer* renderer : object().GetAllInChildren<SpriteRenderer>()) {
    // What is off screen isn't waited for; ChangeTheme gives it the new picture all the same.
    if (!renderer->IsOnScreen()) continue;
    Asset<Sprite> next = PictureOf(*renderer, theme);
    if (next) seen.push_back(std::move(next));  // loaded here, while those of the last call still hold its page
  }
  prepared_ = std::move(seen);
  bool isReady = true;
  for (const auto& picture : prepared_) isReady &= picture->texture->PrepareAhead();
  return isReady;
}

void DecoratablePictures::ChangeTheme(Theme targetTheme) {
  for (SpriteRenderer* renderer : object().GetAllInChildren<SpriteRenderer>(true)) {
    renderer->sprite = PictureOf(*renderer, targetTheme);
    renderer->sprite.get();  // takes over the page that was prepared, before that is let go
  }
  // Set after the loop, since PictureOf searches each name for the look that was shown until now.
  shown_ = targetTheme;
  prepared_.clear();
}
void DecoratablePictures::SetColor(Color color) {
  for (SpriteRenderer* renderer : object().GetAllInChildren<SpriteRenderer>(true)) renderer->color = color;
}

// --- objects ------------------------------------------------------------------------------------

void DecoratablePrefab::OnCreated() {
  if (!currentItem) return;
  // Kept from the first object, which is destroyed at a change, so that its successors stand in
  // the same place.
  localSpawnPos_ = currentItem->LocalPosition();
  spawnParent_ = currentItem->Parent();
  FindRenderers();
}
void DecoratablePrefab::FindRenderers() {
  currentSpriteRenderers_.clear();
  if (!currentItem) return;
  for (SpriteRenderer* renderer : currentItem->GetAllInChildren<SpriteRenderer>(true)) currentSpriteRenderers_.emplace_back(renderer);
}
void DecoratablePrefab::ChangeTheme(Theme targetTheme) {
  ApplyEntriesFor(prefabs, targetTheme, [this](const auto& entry) {
    if (currentItem) currentItem->Destroy();
    currentItem = engine::Templates::Make(entry.prefab, spawnParent_.get(), &localSpawnPos_);
    // The list still points to the renderers of the old object; SetColor would miss the new ones.
    FindRenderers();
  });
}
void DecoratablePrefab::SetColor(Color color) { Tint(currentSpriteRenderers_, color); }

void DecoratableParticles::ChangeTheme(Theme targetTheme) {
  ApplyEntriesFor(particleSets, targetTheme, [this](const auto& entry) { currentParticles_ = entry.particles; });
}
void DecoratableParticles::SetColor(Color color) { Tint(currentSpriteRenderers, color); }
std::vector<Ref<engine::Particles>> DecoratableParticles::GetCurrentParticles() const {
  // The optional tells "nothing chosen yet", where the first set stands in, from a chosen set that
  // happens to be empty.
  if (currentParticles_) return *currentParticles_;
  return particleSets.empty() ? std::vector<Ref<engine::Particles>>() : particleSets.front().particles;
}

void DecoratableObjectDisabler::ChangeTheme(Theme targetTheme) {
  ApplyEntriesFor(states, targetTheme, [this](const auto& entry) { object().SetActive(entry.state); });
}

}  // namespace Decor
