// The club's popups and views that stand for themselves.
#include <unistd.h>

#include "gallery/gallery.h"
#include "kit/club/banners/fullscreen_video_popup.h"
#include "kit/club/links/leaving_popup.h"
#include "kit/club/subscription_root.h"
#include "kit/club/ui/overlays/loading_popup.h"
#include "kit/club/ui/overlays/tab_unavailable_view.h"
#include "kit/club/ui/overlays/toast.h"
#include "kit/club/ui/overlays/warning_header_popup.h"

using namespace Quillon::Subscription;

GALLERY("tab-unavailable", [](engine::Driver&) { Views::TabUnavailableView::Open(); });
GALLERY("loading", [](engine::Driver&) { Popups::LoadingPopup::Open(); });
// Puts the two loading pictures together from templates, without the tab they belong to.
GALLERY("loading-tab", [](engine::Driver&) {
  engine::Object* canvas = engine::Templates::Make("club/ui/canvas");
  // Above the limit of 100 by which the gallery's main program finds the club's canvases, so this
  // one is cleared away after its pictures too.
  canvas->Get<engine::Canvas>()->order = 150;
  engine::Templates::Make("club/ui/loading-paws", canvas)->Get<UI::LoadingIndicatorController>()->Enable();
  // Moved off the centre, so that it does not lie on the paws.
  engine::Templates::Make("club/ui/loading-bone", canvas)->Rectangle()->SetPosition({0, -300});
});
GALLERY("warning", [](engine::Driver&) { Popups::WarningHeaderPopup::Open("Something went wrong, please try again"); });
GALLERY("toast", [](engine::Driver&) { UI::ToastSystem::Show("Copied"); });
GALLERY("leaving", [](engine::Driver&) { Popups::LeavingPopup::Open("/terms", false); });
GALLERY("looks", [](engine::Driver&) { engine::Templates::Make("club/ui/looks"); });

// The first screens: the bar as the game begins with it, and the pages that a child may open.
static void OpenTab(engine::Driver& play, ContentTabType type) {
  // Opened from no particular placement; the wait that follows lets the page arrive before the
  // gallery goes on.
  SubscriptionRoot::Open(type, SubscriptionButtonPlacement::none, "");
  play.Wait(2);
}
// No page is asked for here, which leaves the bar over the scene.
GALLERY("tab-play", [](engine::Driver& play) { OpenTab(play, ContentTabType::None); });
GALLERY("tab-club", [](engine::Driver& play) { OpenTab(play, ContentTabType::QuillClub); });
GALLERY("tab-games", [](engine::Driver& play) { OpenTab(play, ContentTabType::Games); });
GALLERY("tab-quilljam", [](engine::Driver& play) { OpenTab(play, ContentTabType::QuillJam); });
GALLERY("film", [](engine::Driver& play) {
  OpenTab(play, ContentTabType::QuillClub);
  // The loop with its break takes just the first film found, and does nothing if the page has
  // none.
  for (UI::VideoContent* film : engine::Scenes::GetAll<UI::VideoContent>()) {
    film->OpenFullscreen();
    break;
  }
  // At least half a second of real time, as 100 pauses of 5 ms, since sped-up frames would not
  // wait for the file.
  for (int i = 0; i < 100; ++i) play.Frames(1), usleep(5000);  // read beside the frames
  // The click comes after the wait, so the picture shows the popup as a touch leaves it, with the
  // film already read.
  for (auto* popup : engine::Scenes::GetAll<Popups::FullscreenVideoPopup>()) popup->OnClickableAreaClicked();
});
