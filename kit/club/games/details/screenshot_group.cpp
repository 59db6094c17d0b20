#include "kit/club/games/details/screenshot_group.h"

#include "kit/club/data/subscription_data_config.h"
#include "kit/club/media/game_screenshot_assets.h"
#include "kit/club/media/subscription_asset_loader.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(GameScreenshotView).Operation("Click", &GameScreenshotView::Click);
REGISTER_COMPONENT(DetailsViewScreenshotGroup);

// --- one screenshot -----------------------------------------------------------------------------

void GameScreenshotView::Setup(std::shared_ptr<engine::Texture> texture) {
  screenshot = std::move(texture);
  const auto& settings = SubscriptionDataConfig::settings;
  button->interactable = screenshot && settings && settings->game_details_view_large_screenshots_enabled;
  image->texture = screenshot;
  root->SetSize({screenshot ? PreferredWidth() : defaultRootWidth, root->size.y});
  engine::SetActive(loadingAnimation, !screenshot);
}
void GameScreenshotView::Dispose() {
  screenshot = nullptr;
  if (image) image->texture = nullptr;
  Clicked.Clear();
  engine::SetActive(loadingAnimation, false);
}

float GameScreenshotView::PreferredWidth() const {
  return static_cast<float>(screenshot->width) / static_cast<float>(screenshot->height) * root->Local().Size().y;
}

// --- the strip ----------------------------------------------------------------------------------

namespace {
constexpr int kPlaceholders = 5;
}

void DetailsViewScreenshotGroup::Setup(Assets::Game shownGame, std::shared_ptr<Assets::GamesTabAssets> catalogue) {
  Dispose();
  game = std::move(shownGame);
  assets = std::move(catalogue);
  object().SetActive(true);
  root->SetSize({root->size.x, screenshotTemplate->root->size.y});
  if (!game->ScreenshotZipLoading()) return GameScreenshotZipLoadingChanged(false);
  for (int i = 0; i < kPlaceholders; ++i) GetView().Setup(nullptr);
  game->ScreenshotZipLoadingChanged.Add(*this, [this](bool isLoading) { GameScreenshotZipLoadingChanged(isLoading); });
}

void DetailsViewScreenshotGroup::GameScreenshotZipLoadingChanged(bool isLoading) {
  if (isLoading) return;
  game->ScreenshotZipLoadingChanged.RemoveAll(*this);
  const auto& cache = assets->ScreenshotAssets();
  const auto paths = cache ? cache->GetScreenshotAssetPaths(*game) : std::vector<std::filesystem::path>();
  while (views.Count() > static_cast<int>(paths.size())) views.Remove(*views.Views().back());
  while (views.Count() < static_cast<int>(paths.size())) GetView().Setup(nullptr);
  const auto places = views.Views();  // a picture that can't be read takes its place with it
  for (std::size_t i = 0; i < places.size(); ++i) SetupView(*places[i], paths[i]);
  if (paths.empty()) object().SetActive(false);
}

void DetailsViewScreenshotGroup::SetupView(GameScreenshotView& view, const std::filesystem::path& screenshotPath) {
  const auto show = [self = engine::Ref(this), place = engine::Ref(&view), filling = fillings](std::shared_ptr<engine::Texture> texture) {
    if (self && place && self->fillings == filling) self->ShowScreenshot(*place, std::move(texture));
  };
  Assets::SubscriptionAssetLoader::LoadTextureAsync(screenshotPath, show);
}

void DetailsViewScreenshotGroup::ShowScreenshot(GameScreenshotView& view, std::shared_ptr<engine::Texture> texture) {
  if (texture) {
    view.Setup(std::move(texture));
    view.Clicked.Add(*this, [this](GameScreenshotView& tile) { ScreenshotClicked(tile); });
  } else {
    views.Remove(view);
    if (views.Count() == 0) object().SetActive(false);
  }
}

GameScreenshotView& DetailsViewScreenshotGroup::GetView() { return views.Add(*screenshotTemplate, *scrollRect->content); }

DetailsViewScreenshotGroup::Textures DetailsViewScreenshotGroup::GetCurrentScreenshots() const {
  Textures all;
  for (const auto& view : views.Views())
    if (view->Screenshot()) all.push_back(view->Screenshot());
  return all;
}

void DetailsViewScreenshotGroup::Dispose() {
  ++fillings;
  ScrollToStart(scrollRect);
  views.Clear();
  if (game) game->ScreenshotZipLoadingChanged.RemoveAll(*this);
  game = nullptr;
  assets = nullptr;
}

}  // namespace Quillon::Subscription::UI
