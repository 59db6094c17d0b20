/*
 * Answers the ActionOutlines hooks and keeps outlines pulsing until they are told to stop. Flat
 * sprites each run their own chain of tweens, which starts itself again at every end. Skeletons
 * are instead gathered in a good and a bad list, and OnFrame gives each list one common width from
 * one common clock.
 */
#include "game/things/action_objects_highlighter.h"

REGISTER_COMPONENT(ActionObjectsHighlighter);

void ActionObjectsHighlighter::OnCreated() {
  if (!Claim()) return;
  ActionOutlines::enable.Answer(*this, [this](const ActionHighlight& one, bool can) { EnableActionOutline(one, can); });
  ActionOutlines::disable.Answer(*this, [this](const ActionHighlight& one) { DisableActionOutline(one); });
  ActionOutlines::animateSkeleton.Answer(*this, [this](engine::WorldSkeleton& one, bool can) { AnimateSkeletonActionOutline(one, can); });
  ActionOutlines::stopSkeleton.Answer(*this, [this](engine::WorldSkeleton& one) { StopAnimatingSkeletonActionOutline(one); });
}

// --- flat outlines ------------------------------------------------------------------------------

void ActionObjectsHighlighter::EnableActionOutline(const ActionHighlight& highlight, bool canPerform) {
  if (!highlight.spriteRenderer) return;
  highlight.spriteRenderer->object().SetActive(true);
  AnimateOutline(highlight.spriteRenderer, canPerform ? outlineColorGood : outlineColorBad, 1, MIN_FADE_ALPHA_VALUE);
}
void ActionObjectsHighlighter::DisableActionOutline(const ActionHighlight& highlight) {
  if (!highlight.spriteRenderer) return;
  // Stops the endless chain before hiding the sprite; otherwise the fade would go on unseen.
  Tweens::Cancel(highlight.spriteRenderer->object());
  highlight.spriteRenderer->object().SetActive(false);
}
void ActionObjectsHighlighter::AnimateOutline(const Ref<SpriteRenderer>& sprite, Color color, float from, float to) {
  if (!sprite) return;
  Tweens::Value(sprite->object(), from, to, FADE_SPEED, [sprite, color](float alpha) {
    // The callback swaps the two ends, so the alpha goes from 1 to 0.2 in half a second and back
    // in the next. The chain ends by itself once the sprite is gone.
    sprite->color = sprite->outlineColor = color.WithAlpha(alpha);
  }).OnComplete([this, sprite, color, from, to] { AnimateOutline(sprite, color, to, from); });
}

// --- outlines around skeletons ------------------------------------------------------------------

void ActionObjectsHighlighter::AnimateSkeletonActionOutline(engine::WorldSkeleton& skeleton, bool canPerform) {
  Look& look = canPerform ? good_ : bad_;
  // The clock restarts only for an empty list: the first skeleton begins at full width, and later
  // ones join the running swing in step. The check below keeps a repeated call from adding a
  // skeleton twice.
  if (look.skeletons.empty()) look.time = 0;
  if (std::none_of(look.skeletons.begin(), look.skeletons.end(), [&](auto& one) { return one == &skeleton; }))
    look.skeletons.emplace_back(skeleton);
}
void ActionObjectsHighlighter::StopAnimatingSkeletonActionOutline(engine::WorldSkeleton& skeleton) {
  // The caller doesn't say which look it was, so both lists are searched; references to skeletons
  // that are gone are dropped on the way.
  for (Look* look : {&good_, &bad_}) std::erase_if(look->skeletons, [&](auto& one) { return !one || one == &skeleton; });
  // Pulse no longer reaches this skeleton, so the last width would stay if it weren't cleared
  // here.
  skeleton.outlineWidth = 0;
}

void ActionObjectsHighlighter::OnFrame() {
  Pulse(good_, outlineColorGood);
  Pulse(bad_, outlineColorBad);
}
// From full width to nothing and back, as one smooth swing.
void ActionObjectsHighlighter::Pulse(Look& look, Color color) {
  if (look.skeletons.empty()) return;
  // The width is 8 at time 0, about 5.7 at 0.25 seconds, 0 at 0.5 and 8 again at 1. The absolute
  // value keeps it from going negative in the second half.
  const float width = MAX_WIDTH * std::abs(std::cos(look.time / FADE_SPEED * 90 * engine::kDegrees));
  for (const auto& skeleton : look.skeletons)
    if (skeleton) skeleton->outlineColor = color, skeleton->outlineWidth = width;
  look.time += Time::Delta();
}
