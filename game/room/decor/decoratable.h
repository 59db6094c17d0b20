#pragma once
// Decoratable: a part of a thing that can show the looks of decor mode: a skeleton that changes its skin, a picture, an object made from
// a template. What all of them do is here: they hop when they change, flash when they are chosen, breathe in colour while they stay
// chosen, and are tinted while the player hasn't won them yet.

#include <algorithm>

#include "game/core/places.h"
#include "game/core/words.h"

namespace Decor {

class Decoratable : public Component {
 public:
  bool useBounceAnim = true;
  FIELDS(useBounceAnim)
  Theme currentTheme = Theme::Default;

  virtual bool HasThemeSetup(Theme theme) = 0;
  virtual bool PrepareTheme(Theme) { return true; }  // loads its pictures meanwhile; true once it can be shown without a wait
  virtual void ChangeTheme(Theme targetTheme) = 0;
  virtual void SetColor(Color color) = 0;  // white is neutral
  virtual void OnExitDecor() { StopEffects(); }
  virtual void EnableLockedItemEffect();
  virtual void OnSelect();
  virtual void OnDeselect() { StopEffects(); }

  void ChangeItemTheme(Theme targetTheme, bool useSelectionEffect, bool canBounce);
  void PlaySelectionEffect();  // one flash
  void PlaySelectedEffect();   // again and again
  void StopEffects();

 private:
  void AnimateColor(Color targetColor, float duration);
  void Bounce();

  int colorEffectTweenId_ = 0, bounceTweenId_ = 0;
  Vec3 initialScale_{0, 0, 0};  // none yet
};

// What belongs to a look, in a list with one entry for each: the last one that fits counts.
template <class Entry>
bool HasEntryFor(const std::vector<Entry>& entries, Theme theme) {
  return std::any_of(entries.begin(), entries.end(), [&](const Entry& entry) { return entry.theme == theme; });
}
template <class Entry, class Apply>
void ApplyEntriesFor(const std::vector<Entry>& entries, Theme theme, Apply apply) {
  for (const Entry& entry : entries)
    if (entry.theme == theme) apply(entry);
}

}  // namespace Decor
