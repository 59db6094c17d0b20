// The club's popups and views that stand for themselves.
#include "gallery/gallery.h"
#include "kit/club/ui/overlays/loading_popup.h"
#include "kit/club/ui/overlays/tab_unavailable_view.h"
#include "kit/club/ui/overlays/toast.h"
#include "kit/club/ui/overlays/warning_header_popup.h"

using namespace Quillon::Subscription;

GALLERY("tab-unavailable", [](engine::Driver&) { Views::TabUnavailableView::Open(); });
GALLERY("loading", [](engine::Driver&) { Popups::LoadingPopup::Open(); });
GALLERY("warning", [](engine::Driver&) { Popups::WarningHeaderPopup::Open("Something went wrong, please try again"); });
GALLERY("toast", [](engine::Driver&) { UI::ToastSystem::Show("Copied"); });
GALLERY("looks", [](engine::Driver&) { engine::Templates::Make("club/ui/looks"); });
