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
  for (int i = 0; i < kPlaceholders; ++i) SetupView({});
  game->ScreenshotZipLoadingChanged.Add(*this, [this](bool isLoading) { GameScreenshotZipLoadingChanged(isLoading); });
}

void DetailsViewScreenshotGroup::GameScreenshotZipLoadingChanged(bool isLoading) {
  if (isLoading) return;
  game->ScreenshotZipLoadingChanged.RemoveAll(*this);
  const auto& cache = assets->ScreenshotAssets();
  const auto paths = cache ? cache->GetScreenshotAssetPaths(*game) : std::vector<std::filesystem::path>();
  for (const auto& path : paths) SetupView(path);
  while (GameScreenshotView* waiting = FirstWaiting()) views.Remove(*waiting);
  if (views.Count() == 0) object().SetActive(false);
}

// Screenshots take the places of the tiles that wait.
void DetailsViewScreenshotGroup::SetupView(const std::filesystem::path& screenshotPath) {
  if (screenshotPath.empty()) return GetView().Setup(nullptr);
  auto texture = Assets::SubscriptionAssetLoader::LoadTexture(screenshotPath);
  GameScreenshotView* waiting = FirstWaiting();
  if (!texture) {
    if (waiting) views.Remove(*waiting);
    return;
  }
  GameScreenshotView& view = waiting ? *waiting : GetView();
  view.Setup(std::move(texture));
  view.Clicked.Add(*this, [this](GameScreenshotView& tile) { ScreenshotClicked(tile); });
}

GameScreenshotView& DetailsViewScreenshotGroup::GetView() { return views.Add(*screenshotTemplate, *scrollRect->content); }

GameScreenshotView* DetailsViewScreenshotGroup::FirstWaiting() const {
  for (const auto& view : views.Views())
    if (!view->Screenshot()) return view.get();
  return nullptr;
}

DetailsViewScreenshotGroup::Textures DetailsViewScreenshotGroup::GetCurrentScreenshots() const {
  Textures all;
  for (const auto& view : views.Views())
    if (view->Screenshot()) all.push_back(view->Screenshot());
  return all;
}

void DetailsViewScreenshotGroup::Dispose() {
  ScrollToStart(scrollRect);
  views.Clear();
  if (game) game->ScreenshotZipLoadingChanged.RemoveAll(*this);
  game = nullptr;
  assets = nullptr;
}

}  // namespace Quillon::Subscription::UI
