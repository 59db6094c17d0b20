#pragma once
// DetailsViewScreenshotGroup: the strip of a game's screenshots on its page. They come in a package of their own, which may still be on its
// way when the page opens: until then tiles wait in their places.

#include <memory>
#include <string>
#include <vector>

#include "kit/club/games/tile_pool.h"
#include "kit/club/media/games_tab_assets.h"
#include "kit/club/ui/widgets/basic_button.h"

namespace Quillon::Subscription::UI {

// One screenshot, as high as the strip; it owns its texture. A tap opens it large, where the club's settings allow that.
class GameScreenshotView : public engine::Component {
 public:
  engine::Ref<engine::Rectangle> root;
  engine::Ref<engine::RawImage> image;
  engine::Ref<BasicButton> button;
  engine::Ref<engine::Object> loadingAnimation;
  float defaultRootWidth = 500;  // while it waits
  FIELDS(NEEDED(root), NEEDED(image), NEEDED(button), loadingAnimation, defaultRootWidth)

  void Setup(std::shared_ptr<engine::Texture> texture);  // none: it waits for one
  void Dispose();
  float PreferredWidth() const;
  const std::shared_ptr<engine::Texture>& Screenshot() const { return screenshot; }
  engine::Signal<GameScreenshotView&> Clicked;
  void Click() { Clicked(*this); }  // for its button

 private:
  std::shared_ptr<engine::Texture> screenshot;
};

class DetailsViewScreenshotGroup : public engine::Component {
 public:
  using Textures = std::vector<std::shared_ptr<engine::Texture>>;

  engine::Ref<engine::Rectangle> root;
  engine::Ref<engine::ScrollView> scrollRect;
  engine::Ref<GameScreenshotView> screenshotTemplate;
  FIELDS(NEEDED(root), NEEDED(scrollRect), NEEDED(screenshotTemplate))

  void Setup(Assets::Game shownGame, std::shared_ptr<Assets::GamesTabAssets> catalogue);
  void Dispose();
  Textures GetCurrentScreenshots() const;  // as they stand
  engine::Signal<GameScreenshotView&> ScreenshotClicked;

  void OnDisabled() override { Dispose(); }

 private:
  void GameScreenshotZipLoadingChanged(bool isLoading);
  void SetupView(GameScreenshotView& view, const std::filesystem::path& screenshotPath);
  void ShowScreenshot(GameScreenshotView& view, std::shared_ptr<engine::Texture> texture);
  GameScreenshotView& GetView();

  TilePool<GameScreenshotView> views;
  Assets::Game game;
  std::shared_ptr<Assets::GamesTabAssets> assets;
  int fillings = 0;  // pictures that come late belong to an older one
};

}  // namespace Quillon::Subscription::UI
