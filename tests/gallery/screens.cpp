// The club's popups and views that stand for themselves.
#include "gallery/gallery.h"
#include "kit/club/links/leaving_popup.h"
#include "kit/club/ui/overlays/loading_popup.h"
#include "kit/club/ui/overlays/tab_unavailable_view.h"
#include "kit/club/ui/overlays/toast.h"
#include "kit/club/ui/overlays/warning_header_popup.h"

using namespace Quillon::Subscription;

GALLERY("tab-unavailable", [](engine::Driver&) { Views::TabUnavailableView::Open(); });
GALLERY("loading", [](engine::Driver&) { Popups::LoadingPopup::Open(); });
GALLERY("loading-tab", [](engine::Driver&) {
  engine::Object* canvas = engine::Templates::Make("club/ui/canvas");
  canvas->Get<engine::Canvas>()->order = 150;
  engine::Templates::Make("club/ui/loading-paws", canvas)->Get<UI::LoadingIndicatorController>()->Enable();
  engine::Templates::Make("club/ui/loading-bone", canvas)->Rectangle()->SetPosition({0, -300});
});
GALLERY("warning", [](engine::Driver&) { Popups::WarningHeaderPopup::Open("Something went wrong, please try again"); });
GALLERY("toast", [](engine::Driver&) { UI::ToastSystem::Show("Copied"); });
GALLERY("leaving", [](engine::Driver&) { Popups::LeavingPopup::Open("/terms", false); });
GALLERY("looks", [](engine::Driver&) { engine::Templates::Make("club/ui/looks"); });
