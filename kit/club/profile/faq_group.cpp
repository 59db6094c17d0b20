/*
 * Cuts one localized text into pairs of question and answer and shows each pair as an entry that a
 * tap unfolds. When the group is enabled, or its UpdateUI operation runs, the text for the
 * platform is split at the separators and the pairs go to Show, which keeps, makes or destroys
 * entries until their number fits. From then on an entry runs by itself: a tap only turns
 * isClosing_ around, and OnFrame moves a timer from which Transition works out the heights and the
 * arrow's angle.
 */
#include "kit/club/profile/faq_group.h"

#include "kit/club/texts/subscription_localization.h"
#include "kit/club/texts/subscription_sounds.h"
#include "kit/club/ui/conditions.h"
#include "kit/club/ui/layout/sizes.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(FAQChildView);
REGISTER_COMPONENT(FAQGroup).Operation("UpdateUI", &FAQGroup::UpdateUI);

// --- the list -----------------------------------------------------------------------------------

static std::string GetTextForPlatform() {
  const auto& texts = Localization::SubscriptionLocalizationManager::Texts();
  if (IsIOSCondition::GetValue()) return texts.faq_body_v4_ios;
  if (IsAndroidCondition::GetValue()) return texts.faq_body_v4_android;
  if (IsAmazonCondition::GetValue()) return texts.faq_body_v4_amazon;
  // The comma makes "" the returned value after the warning. An empty text has no pieces, so the
  // group ends up without entries and with its header hidden.
  return engine::Log::Warning("FAQ body text not set..."), "";
}

// Empty pieces are dropped, so a separator at the end adds nothing: "a<q>b<q>" cut at "<q>" gives
// "a" and "b". When no separator is left, min turns npos into the text's size, and the step past
// it ends the loop. The separator must not be empty, or the position would stop moving.
static std::vector<std::string> Pieces(const std::string& text, std::string_view separator) {
  std::vector<std::string> pieces;
  for (std::size_t at = 0; at <= text.size();) {
    const std::size_t end = std::min(text.find(separator, at), text.size());
    if (end > at) pieces.push_back(text.substr(at, end - at));
    at = end + separator.size();
  }
  return pieces;
}

void FAQGroup::UpdateUI() {
  std::string text = Localization::WithoutEscapes(GetTextForPlatform());
  for (const char* price : {"**subscription_price_monthly**", "**subscription_price_yearly**"}) text = engine::Replace(text, price, "");
  std::vector<std::pair<std::string, std::string>> questions;
  for (const std::string& section : Pieces(text, SECTION_SEPARATOR)) {
    const auto parts = Pieces(section, QUESTION_SEPARATOR);
    // A section with one part or with three is left out, and the others still show. White space
    // behind the last section mark counts as such a section, too.
    if (parts.size() == 2) questions.emplace_back(parts[0], parts[1]);
    else
      engine::Log::Message(
          "Translation text format is unsupported. There needs to be a question and an answer, separated by '<question_end>'");
  }
  Show(questions);
}

// Entries are used again, whatever they showed before.
void FAQGroup::Show(const std::vector<std::pair<std::string, std::string>>& questions) {
  // Entries that were destroyed elsewhere have to go first: the loops below count what is left and
  // call into it.
  std::erase_if(childViews_, [](const auto& view) { return !view; });
  while (childViews_.size() > questions.size()) {
    childViews_.back()->object().Destroy();
    childViews_.pop_back();
  }
  while (childViews_.size() < questions.size()) {
    engine::Object* entry = engine::Templates::Make(childViewPrefab, childViewHolder.get());
    auto* view = entry ? entry->Get<FAQChildView>() : nullptr;
    if (!view) return engine::Log::Error("This is no entry for questions", childViewPrefab);
    childViews_.emplace_back(view);
  }
  // Both loops have made the two lists equally long, so the index fits childViews_ as well.
  for (std::size_t i = 0; i < questions.size(); ++i) childViews_[i]->Setup(questions[i].first, questions[i].second);
  if (faqHeader) faqHeader->object().SetActive(!childViews_.empty());
  if (holderScrollLayout) holderScrollLayout->OnFrame();  // others ask how much room there is within this frame
}

// --- an entry -----------------------------------------------------------------------------------

void FAQChildView::Setup(const std::string& headerText, const std::string& bodyText) {
  header->Set(headerText);
  body->Set(bodyText);
  root->Rectangle()->SetAnchors({0, 1}, {1, 1});
  // Forgetting the old measure makes Transition lay the entry out again even if the new text has
  // as many letters as the old one. The timer isn't touched, so an entry that is used again stays
  // as far open as it was.
  shown_ = {};
  Transition(0);
}

// The timer goes on from where it stands, so a tap halfway turns the movement around: 0.2 seconds
// after opening began, closing takes 0.2 seconds as well.
void FAQChildView::OnPointerClick(engine::PointerEvent&) {
  isClosing_ = !isClosing_;
  Assets::SubscriptionSoundManager::PlaySound(Assets::SubscriptionSound::ButtonClick);
}

// Closes without a movement, so that the entry is folded when it is seen again.
void FAQChildView::OnDisabled() {
  isClosing_ = true;
  transitionTimer_ = 0;
  shown_ = {};
  Transition(0);
}

void FAQChildView::OnFrame() { Transition(engine::Time::UnscaledDelta()); }

// With 0 seconds nothing moves, but the heights are made anew if width or text differ from shown_.
void FAQChildView::Transition(float seconds) {
  if (!root || !header || !body) return;
  const float before = transitionTimer_;
  // The width counts because it decides how the texts wrap, and so how high they are, also while
  // the timer rests.
  const Shown now{SizeOf(*root).x, header->text.size() + body->text.size()};
  transitionTimer_ = engine::Clamp(before + (isClosing_ ? -seconds : seconds), 0.0f, openCloseTime);
  if (transitionTimer_ == before && now == shown_) return;  // it rests, and so it costs nothing
  shown_ = now;
  SetHeight(body->object(), body->PreferredSize().y + bodyBottomSpacing);
  if (dynamicHeader) PlaceHeader();
  // OutBack runs a little past 1 before it settles. With a header of 60 and a body of 100, a part
  // of 1.1 makes the root 170 high, and it comes to rest at 160; closed, at part 0, it is 60.
  const float part = engine::Eased(engine::Ease::OutBack, transitionTimer_ / openCloseTime);
  SetHeight(*root, SizeOf(header->object()).y + SizeOf(body->object()).y * part);
  if (arrow) arrow->object().SetLocalEuler(closedArrowRotation + (openArrowRotation - closedArrowRotation) * part);
}

// The answer begins below a question of any length, and the arrow stands beside its middle.
void FAQChildView::PlaceHeader() {
  // The new height must be set before it is read for the end below. A header at y 0 that becomes
  // 80 high puts the body at -80 and the arrow at -40.
  SetHeight(header->object(), header->PreferredSize().y + headerSpacing);
  const float end = SizeOf(header->object()).y + header->object().Rectangle()->position.y;
  body->object().Rectangle()->SetPosition({body->object().Rectangle()->position.x, -end});
  if (arrow) arrow->object().Rectangle()->SetPosition({arrow->object().Rectangle()->position.x, -end / 2});
}

}  // namespace Quillon::Subscription::UI
