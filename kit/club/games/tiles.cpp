/*
 * Fills game tiles with texts and with pictures the catalogue has already loaded. Each Setup runs
 * its base first and then adds its own part; Kind() tells the shared picture code which picture is
 * the large one. GetTexture gives null for a picture that isn't loaded, and its place is then
 * hidden, so loading comes before Setup.
 */
#include "kit/club/games/tiles.h"

#include "kit/club/texts/subscription_localization.h"

namespace Quillon::Subscription::UI {

using Assets::GamesTabAssetType;

REGISTER_COMPONENT(StandardGameView).Operation("Click", &StandardGameView::Click);
REGISTER_COMPONENT(TopGameView).Operation("Click", &TopGameView::Click);
REGISTER_COMPONENT(NewGameView).Operation("Click", &NewGameView::Click);
REGISTER_COMPONENT(NewContentGameView).Operation("Click", &NewContentGameView::Click);

static void Write(const engine::Ref<engine::Text>& label, const std::string& text) {
  if (label) label->Set(text);
}
static void Put(const engine::Ref<engine::RawImage>& place, std::shared_ptr<engine::Texture> picture) {
  if (!place) return;
  place->object().SetActive(picture != nullptr);
  place->texture = std::move(picture);
}

void BaseGameView::Setup(const Assets::Game& game) {
  Game = game;
  Write(title, game->title);
  Write(subtitle, game->subtitle);
}
void BaseGameView::Dispose() { Put(image, nullptr); }
engine::Vec2 BaseGameView::PreferredSize() const {
  const engine::Rectangle* root = object().Rectangle();
  return root ? root->Local().Size() : engine::Vec2(0);
}

void StandardGameView::Setup(const Assets::Game& game) {
  BaseGameView::Setup(game);
  Put(image, game->GetTexture(GamesTabAssetType::Icon));
}

void PictureGameView::Setup(const Assets::Game& game) {
  BaseGameView::Setup(game);
  Put(image, game->GetTexture(Kind()));
  Put(icon, game->GetTexture(GamesTabAssetType::Icon));
  // Has to follow Put(image), because the width is worked out from the picture just set. The
  // height stays.
  if (engine::Rectangle* root = object().Rectangle()) root->SetSize({PreferredWidth(), root->size.y});
}
void PictureGameView::Dispose() {
  BaseGameView::Dispose();
  Put(icon, nullptr);
}
// The frame's height times the picture's proportions: 600 by 300 in a frame 200 high gives 400.
// Without a picture, a frame or a height above zero, the tile's present width is used, which also
// rules out dividing by zero.
float PictureGameView::PreferredWidth() const {
  const engine::Texture* picture = image ? image->texture.get() : nullptr;
  const engine::Rectangle* frame = imageHolder ? imageHolder->Rectangle() : nullptr;
  if (!picture || !frame || picture->height <= 0) return BaseGameView::PreferredSize().x;
  return frame->Local().Size().y * static_cast<float>(picture->width) / static_cast<float>(picture->height);
}

void NewGameView::Setup(const Assets::Game& game) {
  PictureGameView::Setup(game);
  const engine::Object* row = object().Parent();
  // Hidden siblings don't count, since the example and the idle tiles stand in the same row.
  // TilePool moves a tile to the end before its Setup, so the first one filled finds nobody active
  // ahead of it.
  const bool isFirst = row && std::ranges::none_of(row->Children(), [this](const auto& one) {
                         return one->IsActive() && one->SiblingIndex() < object().SiblingIndex();
                       });
  engine::SetActive(badge, isFirst);
}

void NewContentGameView::Setup(const Assets::Game& game) {
  PictureGameView::Setup(game);
  Write(imageTitle, game->new_content_title);
  Write(imageDescription, game->new_content_description_short);
  const auto accent = Localization::ReadHtmlColor(game->new_content_accent_color);
  if (bottomGroupBackground && accent) bottomGroupBackground->color = *accent;
}

}  // namespace Quillon::Subscription::UI
