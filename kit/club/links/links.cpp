/*
 * Opens the club's links and sorts out taps on its texts. TryOpen turns a link into an address and
 * hands it to the browser over the game or, if forced, to the platform; a missing browser ends in
 * the same toast either way. AskAndOpen goes through the popup, which comes back to TryOpen after
 * the right answer.
 */
#include "kit/club/links/links.h"

#include "engine/ui/touching.h"
#include "kit/club/club_host.h"
#include "kit/club/links/leaving_popup.h"
#include "kit/club/ui/overlays/toast.h"
#include "kit/core/browser/in_app_browser.h"

namespace Quillon::Subscription {

REGISTER_COMPONENT(TextURLLink);
REGISTER_COMPONENT(QuillclubTabBenefit);
namespace UI {
REGISTER_COMPONENT(CopyToClipboardUtility).Operation("CopyCodeToClipboard", &CopyToClipboardUtility::CopyCodeToClipboard);
}

void LinkOpener::TryOpen(const std::string& link, bool forceOpenExternally) {
  const std::string url = ClubHost::Url(link);
  if (url.empty()) return engine::Log::Warning("This address can't be opened", link);
  if (forceOpenExternally) OpenOutside(url);
  else IABrowser::QuillInAppBrowser::OpenURL(url);
}

static void SayThatNothingOpens() { UI::ToastSystem::Show("No browser was found on this device."); }

void LinkOpener::OpenOutside(const std::string& url) {
  if (!engine::Platform::OpenAddress(url)) SayThatNothingOpens();
}
// The browser over the game reports a failure by an event, not by a return value as OpenAddress
// does, so one listener for the whole program waits for it. Other errors show no toast.
AT_START(ProgramStart, [] {
  IABrowser::QuillInAppBrowser::BrowserFinishedLoadingWithErrorEvent.Add(engine::Program(), [](const std::string&, const std::string& error) {
    if (error == IABrowser::QuillInAppBrowser::NO_BROWSER) SayThatNothingOpens();
  });
});

void LinkOpener::AskAndOpen(const std::string& link, bool forceOpenExternally) { Popups::LeavingPopup::Open(link, forceOpenExternally); }

void TextURLLink::OnCreated() {
  engine::Text* text = object().Get<engine::Text>();
  if (!text) return;
  text->catchesHits = true;  // other texts let taps pass
  text->onLink.Add(*this, [this](const std::string& id) {
    // Looked up at the tap; an id without an entry does nothing, and of equal ids the first
    // counts.
    const auto link = std::ranges::find(links, id, &TextURLLinkData::id);
    if (link != links.end()) link->on_pointer_click_event();
  });
}

void TextURLLink::OnPointerClick(engine::PointerEvent& event) {
  auto* text = Get<engine::Text>();
  auto* toggle = object().GetInParents<engine::Toggle>();
  engine::Vec2 place;
  // The toggle gets the tap only where no link lies, so that following a link doesn't also switch
  // the box.
  if (text && toggle && engine::PlaceOn(object(), event.position, place) && text->LinkAt(place).empty()) toggle->OnPointerClick(event);
}

void QuillclubTabBenefit::Setup(const std::string& rawString) {
  if (text) text->Set(rawString);
}

void UI::CopyToClipboardUtility::CopyCodeToClipboard() {
  if (text) engine::Platform::SetClipboard(text->text);
}

}  // namespace Quillon::Subscription
