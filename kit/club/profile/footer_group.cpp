/*
 * Opens what the links at the lower end of the profile tab lead to, and keeps the buttons in step
 * with the account. While it is enabled, a change of either account value runs Refresh, which
 * shows or hides the two buttons that depend on them. On its first run it measures whether it fits
 * below the scroll view, and if not, moves into it for good.
 */
#include "kit/club/profile/footer_group.h"

#include "kit/club/account/authentication_data.h"
#include "kit/club/account/screens/letters.h"
#include "kit/club/links/links.h"
#include "kit/club/ui/layout/safe_area_helper.h"
#include "kit/club/ui/layout/sizes.h"
#include "kit/core/privacy_policy.h"

using Quillon::Subscription::LinkOpener, Quillon::Subscription::UI::SizeOf;
namespace Popups = Quillon::Subscription::Popups;

REGISTER_COMPONENT(ProfileTabFooterGroup)
    .Operation("OnPrivacyPolicyClick", &ProfileTabFooterGroup::OnPrivacyPolicyClick)
    .Operation("OnTermsAndConditionsClick", &ProfileTabFooterGroup::OnTermsAndConditionsClick)
    .Operation("OnParentTalkClick", &ProfileTabFooterGroup::OnParentTalkClick)
    .Operation("OnManageConsentClick", &ProfileTabFooterGroup::OnManageConsentClick);

void ProfileTabFooterGroup::OnPrivacyPolicyClick() { Quillon::PrivacyPolicyController::Show(); }
void ProfileTabFooterGroup::OnTermsAndConditionsClick() { LinkOpener::TryOpen("/terms/embeded", false); }
void ProfileTabFooterGroup::OnParentTalkClick() { Popups::FeedbackEmailPopup::Open(); }
void ProfileTabFooterGroup::OnManageConsentClick() { Popups::EmailConsentPopup::Open(); }

void ProfileTabFooterGroup::OnEnabled() {
  added_ = AuthenticationData::OnEmailAddedValueChanged().Add(*this, [this](bool) { Refresh(); });
  usingEmail_ = AuthenticationData::OnSignedInUsingEmailValueChanged().Add(*this, [this](bool) { Refresh(); });
  // The values may have changed while nobody listened, so the buttons are brought up to date once
  // here.
  Refresh();
}
void ProfileTabFooterGroup::OnDisabled() {
  AuthenticationData::OnEmailAddedValueChanged().Remove(added_);
  AuthenticationData::OnSignedInUsingEmailValueChanged().Remove(usingEmail_);
}
void ProfileTabFooterGroup::Refresh() {
  // The text's parent is switched rather than the text, so the whole button goes. Parent talk
  // shows until an email is added, consent only for those signed in using email.
  if (parentTalkText) parentTalkText->object().Parent()->SetActive(!AuthenticationData::email_added().Value());
  if (manageConsentText) manageConsentText->object().Parent()->SetActive(AuthenticationData::signed_in_using_email().Value());
}

// It hangs at the lower end of a place that leaves header and bar free already.
void ProfileTabFooterGroup::OnFirstRun() {
  if (!scrollView || !object().Parent()) return;
  const float spacing = verticalLayout ? verticalLayout->Spacing() : 0;
  // What is left of the parent's height: 1000 - 800 for the scroll view - 20 spacing - 150 for the
  // footer leaves 30, and the footer stays. With a footer of 200 it is -20, and the footer
  // scrolls.
  const float diff = SizeOf(*object().Parent()).y - SizeOf(*scrollView).y - spacing - SizeOf(object()).y;
  engine::Log::Message("FOOTER _diff = " + std::to_string(diff));
  if (diff >= 0) return;
  object().Rectangle()->pivot = {0.5f, 1};
  object().SetParent(scrollView.get());
  object().MoveToLast();
  // Anchors and position refer to the parent, so they are set after the move. Together with the
  // pivot they hang the footer by its upper edge, as wide as the scroll view.
  object().Rectangle()->SetAnchors({0, 1}, {1, 1});
  object().Rectangle()->SetPosition({0, 0});
  if (!window) return;
  window->Rectangle()->SetOffsets({0, 0}, {0, 0});
  engine::Canvas::LayOutNow(*scrollView);  // or the page would glide to where it is already
}
