#pragma once
// Tiles of the games' tab: each shows one game and tells when it is tapped. A tile's look is a hidden object of the row that copies it; what
// a kind of row shows stands in its kind of tile. Pictures keep their shape at the frame's height, so tiles may be of different widths.

#include <string>

#include "engine/engine.h"
#include "kit/club/media/games_tab_assets.h"

namespace Quillon::Subscription::UI {

class BaseGameView : public engine::Component {
 public:
  engine::Ref<engine::RawImage> image;
  engine::Ref<engine::Text> title, subtitle;
  FIELDS(image, title, subtitle)

  engine::Signal<BaseGameView&> Clicked;
  Assets::Game Game;

  virtual void Setup(const Assets::Game& game);
  virtual void Dispose();  // lets go of the pictures
  virtual engine::Vec2 PreferredSize() const;
  void Click() { Clicked(*this); }  // for its button
};

// An icon and the name.
class StandardGameView : public BaseGameView {
 public:
  MORE_FIELDS(BaseGameView)
  void Setup(const Assets::Game& game) override;
};

// A large picture above the icon and the name.
class PictureGameView : public BaseGameView {
 public:
  engine::Ref<engine::Object> imageHolder;  // the frame, whose height counts
  engine::Ref<engine::RawImage> icon;
  MORE_FIELDS(BaseGameView, imageHolder, icon)
  void Setup(const Assets::Game& game) override;
  void Dispose() override;
  engine::Vec2 PreferredSize() const override { return {PreferredWidth(), BaseGameView::PreferredSize().y}; }
  float PreferredWidth() const;

 protected:
  virtual Assets::GamesTabAssetType Kind() const = 0;
};

class TopGameView : public PictureGameView {
 public:
  MORE_FIELDS(PictureGameView)

 protected:
  Assets::GamesTabAssetType Kind() const override { return Assets::GamesTabAssetType::Top; }
};

class NewGameView : public PictureGameView {
 public:
  engine::Ref<engine::Object> badge;  // for the newest, which comes first
  MORE_FIELDS(PictureGameView, badge)
  void Setup(const Assets::Game& game) override;

 protected:
  Assets::GamesTabAssetType Kind() const override { return Assets::GamesTabAssetType::New; }
};

// News of a game, on its own colour.
class NewContentGameView : public PictureGameView {
 public:
  engine::Ref<engine::Image> bottomGroupBackground;
  engine::Ref<engine::Text> imageTitle, imageDescription;
  MORE_FIELDS(PictureGameView, bottomGroupBackground, imageTitle, imageDescription)
  void Setup(const Assets::Game& game) override;

 protected:
  Assets::GamesTabAssetType Kind() const override { return Assets::GamesTabAssetType::Updated; }
};

}  // namespace Quillon::Subscription::UI
