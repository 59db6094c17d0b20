#include "kit/club/links/links.h"

#include "engine/net/address.h"
#include "kit/club/club_host.h"
#include "kit/club/subscription_root.h"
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
  if (forceOpenExternally) engine::Platform::OpenAddress(url);
  else IABrowser::QuillInAppBrowser::OpenURL(url);
}

void LinkOpener::AskAndOpen(const std::string& link, bool forceOpenExternally) {
  SubscriptionRoot::OpenParentalGate([link, forceOpenExternally](bool passed) {
    if (passed) TryOpen(link, forceOpenExternally);
  });
}

void TextURLLink::OnCreated() {
  engine::Text* text = object().Get<engine::Text>();
  if (!text) return;
  text->onLink.Add(*this, [this](const std::string& id) {
    const auto link = std::ranges::find(links, id, &TextURLLinkData::id);
    if (link != links.end()) link->on_pointer_click_event();
  });
}

void QuillclubTabBenefit::Setup(const std::string& rawString) {
  if (text) text->Set(rawString);
}

void UI::CopyToClipboardUtility::CopyCodeToClipboard() {
  if (text) engine::Platform::SetClipboard(text->text);
}

}  // namespace Quillon::Subscription
