/*
 * Places the floating interface, shows the countdowns, sells skips and switches buttons and
 * bubbles. Slides and resets are measured from one rest place, taken at creation and raised for
 * hat and face. UpdateTimer leads the remaining time to the sleep or hatch display and remembers
 * its pet; adding a skip listener then makes that pet selectedPet, which the purchase and the
 * panel's countdown both use. So UpdateTimer has to run before a skip listener is added.
 */
#include "game/pets/pet_ui_module.h"

#include "game/core/save/player_controller.h"
#include "game/core/session/game_manager.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/pets/room_pet_behaviour.h"

REGISTER_COMPONENT(PetUiModule)
    .Operation("OnNeedTagPressed", &PetUiModule::OnNeedTagPressed)
    .Operation("OpenSkipHatchPanel", &PetUiModule::OpenSkipHatchPanel)
    .Operation("OpenSkipSleepPanel", &PetUiModule::OpenSkipSleepPanel)
    .Operation("AddHatchTimeButtonListener", &PetUiModule::AddHatchTimeButtonListener)
    .Operation("AddSleepTimeButtonListener", &PetUiModule::AddSleepTimeButtonListener);

using State = PetTypes::State;

namespace {

bool IsShown(const Ref<Object>& thing) { return thing && thing->IsActive(); }
void Fill(const Ref<Image>& bar, float part) {
  if (bar) bar->fillAmount = part;
}
// Sets the text only when it differs, as the timers call this again and again with the same words.
void Write(const Ref<Text>& text, const std::string& value) {
  if (text && text->text != value) text->Set(value);
}

}  // namespace

void PetUiModule::OnCreated() { initialLocalPos_ = object().LocalPosition(); }

// --- place --------------------------------------------------------------------------------------

void PetUiModule::AdjustPosition(Vec2 adjustment) {
  // A slide still under way would pull towards its old target, so both go first. The target counts
  // from the rest place, not from where the interface is now, so repeated calls don't add up.
  Tweens::Cancel(repositionTweenIdX_);
  Tweens::Cancel(repositionTweenIdY_);
  repositionTweenIdX_ = Tweens::MoveLocalX(object(), initialLocalPos_.x + adjustment.x, UI_ADJUSTMENT_SPEED).Id();
  repositionTweenIdY_ = Tweens::MoveLocalY(object(), initialLocalPos_.y + adjustment.y, UI_ADJUSTMENT_SPEED).Id();
}
// Jumps instead of sliding; a slide left running would carry the interface away again.
void PetUiModule::ResetPosition() {
  Tweens::Cancel(repositionTweenIdX_);
  Tweens::Cancel(repositionTweenIdY_);
  object().SetLocalPosition(initialLocalPos_);
}
void PetUiModule::Raise(float& part, float height) {
  if (part == height) return;
  // std::exchange stores the new height and gives the old one, so only the difference is added:
  // from 0.2 to 0.5 it rises by 0.3, back to 0 it sinks by 0.5. Rest place and present place move
  // alike, which keeps a current adjustment.
  const Vec3 rise{0, height - std::exchange(part, height), 0};
  initialLocalPos_ += rise;
  object().SetLocalPosition(object().LocalPosition() + rise);
}
void PetUiModule::OffsetZPosition(float zOffset) {
  const Vec3 at = object().LocalPosition();
  // Counts from the rest depth, so the same offset twice moves nothing; x and y stay as a slide
  // has left them.
  if (at.z != initialLocalPos_.z + zOffset) object().SetLocalPosition({at.x, at.y, initialLocalPos_.z + zOffset});
}

// --- timers -------------------------------------------------------------------------------------

std::string PetUiModule::TimeText(float seconds) {
  // The clamp turns negative time into 0 and keeps the number within what an int can hold.
  const int whole = static_cast<int>(std::clamp(seconds, 0.0f, 1e9f)), hours = whole / 3600 % 24;
  // Both patterns get all three numbers; the short one begins at index 1 and so leaves the hours
  // out. 247.9 seconds become 247, then 0, 4 and 7, and show as 04:07.
  return Format(hours < 1 ? "{1:00}:{2:00}" : "{0:00}:{1:00}:{2:00}", hours, whole / 60 % 60, whole % 60);
}

void PetUiModule::UpdateTimer(float remainingStateTime, Pet::RoomPetBehaviour& pet) {
  correspondingPet_ = &pet;
  if (remainingStateTime <= 0) {
    remTimeText_.clear();
    shownSeconds_ = -1;
    SetActive(hatchTimerObject, false);
    SetActive(sleepTimerObject, false);
    // In the tutorial the end of the sleep timer doesn't wake the pet here; it brings the button
    // with which the player does.
    if (petBehaviour && !petBehaviour->TutorialFinished() && petBehaviour->GetCurrentState() == State::Sleeping) EnableWakeUpButton();
    return;
  }
  if (pet.GetCurrentState() == State::Sleeping) ShowSleepTimer(remainingStateTime, pet);
  else if (pet.GetCurrentState() == State::Hatching) ShowHatchTimer(remainingStateTime, pet);
}

// Only during the tutorial does sleep have a timer; afterwards a pet sleeps until it is woken.
void PetUiModule::ShowSleepTimer(float remaining, Pet::RoomPetBehaviour& pet) {
  if (petBehaviour && petBehaviour->TutorialFinished()) return;
  // Timer and wake-up button exclude each other: EnableWakeUpButton hides the timer in turn.
  DisableWakeUpButton();
  if (sleepTimerAdButton) sleepTimerAdButton->interactable = false;
  SetActive(sleepTimerObject, true);
  if (std::exchange(shownSeconds_, static_cast<int>(remaining)) != shownSeconds_ || remTimeText_.empty())
    remTimeText_ = TimeText(remaining);
  Fill(sleepTimerBar, pet.GetSleepProgress());
  Write(sleepTimer, remTimeText_);
  // The panel's countdown belongs to the pet that SellSkip chose last; another pet's module must
  // not write its own time there.
  if (selectedPet != &pet) return;
  Fill(sleepPanelTimerBar, pet.GetSleepProgress());
  Write(sleepPanelTimer, remTimeText_);
}

void PetUiModule::ShowHatchTimer(float remaining, Pet::RoomPetBehaviour& pet) {
  SetActive(hatchTimerObject, true);
  const std::string text = TimeText(remaining);
  Fill(hatchTimerBar, pet.GetHatchProgress(remaining));
  Write(hatchTimer, text);
  if (selectedPet != &pet) return;
  Fill(hatchPanelTimerBar, pet.GetHatchProgress(remaining));
  Write(hatchPanelTimer, text);
  // What would be left after the offered skip. With 100 seconds to go and 60 offered, the panel
  // shows the cradle and 00:40; with 50 to go nothing would be left, so it shows the puppy and
  // needs no second countdown.
  const float after = remaining - hatchTimeReduceValue_;
  SetActive(hatchPuppy, after <= 0);
  SetActive(hatchCradleAfter, after > 0);
  if (after <= 0) return;
  Write(hatchPanelTimerAfter, TimeText(after));
  Fill(hatchPanelTimerAfterBar, pet.GetHatchProgress(after));
}

bool PetUiModule::IsSleepTimerActive() const { return IsShown(sleepTimerObject); }

// --- skipping for coins -------------------------------------------------------------------------

void PetUiModule::OpenSkipHatchPanel() {
  SetActive(skipHatchTimePanel, true);
  for (const auto& cradle : cradles) {
    if (!cradle || !petBehaviour) continue;
    cradle->object().SetActive(true);
    // The enumerator's name is the name of the skin, so the two have to stay the same.
    cradle->Pose().SetSkin(EnumName(petBehaviour->breed));
  }
}

void PetUiModule::OpenSkipSleepPanel() {
  SetActive(skipSleepTimePanel, true);
  for (const auto& picture : {skipSleepSleepingPet, skipSleepAwakePet}) {
    if (!picture || !petBehaviour) continue;
    picture->object().SetActive(true);
    picture->Pose().SetSkin(petBehaviour->GetSkinName());
    picture->Pose().ToSetupPose();
    picture->State().Clear(6);
    // The age animation loops on a track of its own, and its alpha is the pet's, so both pictures
    // show the pet's present age.
    picture->State().Set(6, "06age", true)->alpha = petBehaviour->GetAgeAnimationAlpha();
    picture->Update(0);
  }
}

// Shared by both skip panels. selectedPet is static, one for all modules, and is set even when
// there is no button to bind.
void PetUiModule::SellSkip(const Ref<Button>& button, const Ref<Object>& panel, std::function<void(Pet::RoomPetBehaviour&)> skip) {
  selectedPet = correspondingPet_;
  if (!button) return;
  // Each opening binds anew; without this the handlers would pile up and one click would pay
  // several times.
  button->onClick.Clear();
  button->onClick.Add(*this, [panel, skip = std::move(skip)] {
    Sounds::SoundsController::PlayShot("Click");
    // Payment comes first: when it fails, no time is taken off and the panel stays open.
    if (!PlayerController::instance || !PlayerController::instance->PerformPurchase(SKIP_PRICE)) return;
    if (selectedPet) skip(*selectedPet);
    SetActive(panel, false);
  });
}
void PetUiModule::AddHatchTimeButtonListener(float reduceValue) {
  // Kept in a member because ShowHatchTimer needs it too, for its preview of the time after the
  // skip.
  hatchTimeReduceValue_ = reduceValue;
  SellSkip(hatchSkipTimeButton, skipHatchTimePanel,
           [this](Pet::RoomPetBehaviour& pet) { pet.ReduceHatchTimeForMoney(hatchTimeReduceValue_); });
}
void PetUiModule::AddSleepTimeButtonListener(float reduceValue) {
  SellSkip(sleepSkipTimeButton, skipSleepTimePanel,
           [reduceValue](Pet::RoomPetBehaviour& pet) { pet.ReduceSleepTimeForMoney(reduceValue); });
}

// --- buttons ------------------------------------------------------------------------------------

void PetUiModule::EnableWakeUpButton() {
  SetActive(sleepTimerObject, false);
  SetActive(hatchButton, false);
  SetActive(wakeUpButton, true);
  if (wakeUpButtonIcon) wakeUpButtonIcon->SetEnabled(true);
}
void PetUiModule::DisableWakeUpButton() {
  SetActive(wakeUpButton, false);
  if (wakeUpButtonIcon) wakeUpButtonIcon->SetEnabled(false);
}
bool PetUiModule::WakeUpButtonEnabled() const { return IsShown(wakeUpButton); }
void PetUiModule::EnableHatchButton() { SetActive(hatchButton, true); }
void PetUiModule::DisableHatchButton() { SetActive(hatchButton, false); }
void PetUiModule::PressHatchButton() {
  // Runs the button's own click handlers, so a tap on the egg does what the button does, and
  // nothing while the button is hidden. The object must carry a Button.
  if (IsShown(hatchButton)) hatchButton->Get<Button>()->onClick();
}
// The need bubble goes before this button: while it is up, the call hides the button instead of
// showing it.
void PetUiModule::EnableTransitionButton() { SetActive(transitionButton, !NeedTagIsActive()); }
void PetUiModule::DisableTransitionButton() { SetActive(transitionButton, false); }
bool PetUiModule::IsTransitionButtonActive() const { return IsShown(transitionButton); }

// --- bubbles ------------------------------------------------------------------------------------

void PetUiModule::UpdateNeedTag(const Pet::PetNeed& currentNeed, std::function<void()> tagEvent) {
  // A busy pet gets no new bubble, but a dragged one does.
  if (petBehaviour && petBehaviour->IsBusy() && petBehaviour->GetCurrentState() != State::Dragged) return;
  // While the same picture is already up, the call ends here and the earlier tagEvent stays in
  // force. Once the bubble was hidden, the same need shows it again with the new event.
  if (currentNeed.tag.Name().empty() || !needTagIcon || (NeedTagIsActive() && needTagIcon->sprite == currentNeed.tag)) return;
  needTagIcon->sprite = currentNeed.tag;
  tagEvent_ = std::move(tagEvent);
  SetActive(needTagHolder, true);
}

void PetUiModule::OnNeedTagPressed() {
  if (!tagEvent_ || GameManager::instance->InputShouldBeBlocked()) return;
  Sounds::SoundsController::PlayShot("Click");
  HapticFeedbackController::Pulse(HapticDuration::Medium);
  const auto act = tagEvent_;  // the tap may change the bubble
  act();
}

bool PetUiModule::NeedTagIsActive() const { return IsShown(needTagHolder); }
void PetUiModule::DisableNeedTagHolder() { SetActive(needTagHolder, false); }

void PetUiModule::ScaleBubble(float to) {
  if (!conversationBubble) return;
  // Also drops the delayed call of EnableEmojis, so a conversation that ends within its half
  // second doesn't open the bubble afterwards.
  Tweens::Cancel(*conversationBubble);
  Tweens::Scale(*conversationBubble, Vec3(to), 0.3f);
}

void PetUiModule::EnableConversation() {
  const auto pictures = std::find_if(conversationImagesBySpecies.begin(), conversationImagesBySpecies.end(),
                                     [&](auto& one) { return petBehaviour && one.species == petBehaviour->species; });
  // Leaves before the flag is set: a species without pictures has no conversation and doesn't hold
  // back the need bubble.
  if (pictures == conversationImagesBySpecies.end() || pictures->conversationImages.empty()) return;
  conversationHappening_ = true;
  if (conversationTag) conversationTag->sprite = Random::Pick(pictures->conversationImages);
  ScaleBubble(0.24f);
}
void PetUiModule::EnableEmojis() {
  // Set before the delay, so that no need bubble comes up in the half second until the emoji
  // shows.
  conversationHappening_ = true;
  if (!conversationBubble || emojis.empty()) return;
  Tweens::Cancel(*conversationBubble);
  Tweens::Call(*conversationBubble, 0.5f, [this] {
    if (conversationTag) conversationTag->sprite = Random::Pick(emojis);
    ScaleBubble(0.24f);
  });
}
void PetUiModule::DisableConversation() {
  // Need bubbles are allowed again at once, while the speech bubble still shrinks.
  conversationHappening_ = false;
  ScaleBubble(0);
}
