#pragma once
// The kinds of parts that can show different looks. A look that isn't shown costs next to nothing: its pictures are known by name and
// loaded when it is its turn, and those of the last one go.

#include "game/core/skeleton/skeleton_components.h"
#include "game/room/decor/decoratable.h"

namespace Decor {

// Whether the pictures of a skin can be drawn without a wait; asked again and again, it gets them ready.
bool PrepareSkin(const std::shared_ptr<const engine::SkinData>& skin);

// A skeleton whose skins are called "preset", what it is, and the look: "presetBedCash1".
class DecoratableSkin : public Decoratable {
 public:
  static constexpr const char* SKIN_PREFIX = "preset";
  Ref<AnimationsController> animControl;  // none: the first one here or below
  std::string skinIdentifier;             // "": as the skin says that it wears at first
  MORE_FIELDS(Decoratable, animControl, skinIdentifier)

  void OnCreated() override;
  bool HasThemeSetup(Theme theme) override;
  bool PrepareTheme(Theme theme) override;
  void ChangeTheme(Theme targetTheme) override;
  void SetColor(Color color) override;
  void OnExitDecor() override;
  void EnableLockedItemEffect() override;  // it stands still, and pale
  std::string GetSkinName(Theme theme) const { return SKIN_PREFIX + skinIdentifier + EnumName(theme); }
  std::string GetCurrentSkinName() const { return GetSkinName(currentTheme); }
  engine::WorldSkeleton* Figure();

 private:
  AnimationsController* Control();
  void FindIdentifier();
  std::shared_ptr<const engine::SkinData> prepared_;
};

class DecoratableSprite : public Decoratable {
 public:
  struct DecoratableSpriteData {
    Theme theme = Theme::Default;
    Asset<Sprite> sprite;
    FIELDS(theme, sprite)
  };
  Ref<SpriteRenderer> spriteRenderer;  // none: the one here
  std::vector<DecoratableSpriteData> sprites;
  MORE_FIELDS(Decoratable, spriteRenderer, sprites)

  void OnCreated() override;
  bool HasThemeSetup(Theme theme) override { return HasEntryFor(sprites, theme); }
  void ChangeTheme(Theme targetTheme) override;
  void SetColor(Color color) override;
  void ChangeOutThemeSprites(std::vector<DecoratableSpriteData> newSprites);  // a season has pictures of its own
};

// All pictures below, as a room's wall, windows or carpets need it: their names hold the look ("decor-dog/carpet-Cash1:rug-play").
class DecoratablePictures : public Decoratable {
 public:
  MORE_FIELDS(Decoratable)
  DecoratablePictures() { useBounceAnim = false; }  // between the pieces of a wall one would see through
  bool HasThemeSetup(Theme theme) override;
  bool PrepareTheme(Theme theme) override;
  void ChangeTheme(Theme targetTheme) override;
  void SetColor(Color color) override;

 private:
  Asset<Sprite> PictureOf(const SpriteRenderer& renderer, Theme theme) const;
  std::vector<Asset<Sprite>> prepared_;  // what is seen now, in the look that comes next
  Theme shown_ = Theme::Default;
};

// An object made anew for each look, also for the one that is shown already. Whoever uses its parts fetches them again then; the last
// one lives until the end of the frame.
class DecoratablePrefab : public Decoratable {
 public:
  struct DecoratablePrefabData {
    Theme theme = Theme::Default;
    TemplateName prefab;
    FIELDS(theme, prefab)
  };
  Ref<Object> currentItem;
  std::vector<DecoratablePrefabData> prefabs;
  MORE_FIELDS(Decoratable, currentItem, prefabs)

  void OnCreated() override;
  bool HasThemeSetup(Theme theme) override { return HasEntryFor(prefabs, theme); }
  void ChangeTheme(Theme targetTheme) override;
  void SetColor(Color color) override;
  Object* GetCurrentGameObject() const { return currentItem.get(); }

 private:
  void FindRenderers();
  Vec3 localSpawnPos_{0, 0, 0};
  Ref<Object> spawnParent_;
  std::vector<Ref<SpriteRenderer>> currentSpriteRenderers_;
};

// Chooses particles for whoever plays them.
class DecoratableParticles : public Decoratable {
 public:
  struct DecoratableParticlesData {
    Theme theme = Theme::Default;
    std::vector<Ref<engine::Particles>> particles;
    FIELDS(theme, particles)
  };
  std::vector<DecoratableParticlesData> particleSets;
  std::vector<Ref<SpriteRenderer>> currentSpriteRenderers;  // tinted with the thing
  MORE_FIELDS(Decoratable, particleSets, currentSpriteRenderers)

  bool HasThemeSetup(Theme theme) override { return HasEntryFor(particleSets, theme); }
  void ChangeTheme(Theme targetTheme) override;
  void SetColor(Color color) override;
  std::vector<Ref<engine::Particles>> GetCurrentParticles() const;

 private:
  std::optional<std::vector<Ref<engine::Particles>>> currentParticles_;
};

// Something that only some looks have.
class DecoratableObjectDisabler : public Decoratable {
 public:
  struct DecoratableEnableData {
    Theme theme = Theme::Default;
    bool state = false;
    FIELDS(theme, state)
  };
  std::vector<DecoratableEnableData> states;
  MORE_FIELDS(Decoratable, states)

  bool HasThemeSetup(Theme theme) override { return HasEntryFor(states, theme); }
  void ChangeTheme(Theme targetTheme) override;
  void SetColor(Color) override {}
};

}  // namespace Decor
