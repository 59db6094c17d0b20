/*
 * Switches the radio on and off and balances its tune against the garden's music. A tap flips
 * isPlayingMusic at once, but StartMusic or StopMusic runs when the button's animation is over.
 * While it plays, OnFrame sets the soundtrack's volume from the camera's distance, through the
 * shared GardenMusic::besideBoombox. A second boombox just copies the animation and the playing
 * flag.
 */
#include "game/sanctuary/companions/boombox.h"

#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/sanctuary/companions/sanctuary_companion_controller.h"
#include "game/sanctuary/garden/garden_music.h"
#include "game/sanctuary/garden/sanctuary_manager.h"

REGISTER_COMPONENT(Boombox);

using Companion::CompanionControllerBase;
using Companion::SanctuaryCompanionController;

namespace {
// Goes through a copy of the list, so companions may come or go while act runs. Others than the
// sanctuary's companions are passed over.
template <class Do>
void EachFriend(Do&& act) {
  for (const auto& one : std::vector(CompanionControllerBase::companionsInRoom))
    if (auto* companion = dynamic_cast<SanctuaryCompanionController*>(one.get())) act(*companion);
}
}  // namespace

void Boombox::OnFirstRun() {
  // This value is shared and outlives a boombox, so one that was left playing would otherwise keep
  // the garden's music low.
  GardenMusic::besideBoombox = 1;
  if (SavedStats::GetStat(Stats::RADIO_CLICKED) != 0 || !Sanctuary::SanctuaryManager::IsTutorialFinished()) hintHand = nullptr;
}

// A second tap may come while the button still sinks in: what counts is what was wanted last.
void Boombox::OnPointerClick(PointerEvent&) {
  if (GameManager::instance->InputShouldBeBlocked()) return;
  isPlayingMusic = !isPlayingMusic;
  // The button moves on track 1, over the idle or dance loop on track 0.
  animController->SetAnimation(BUTTON_PRESS_ANIM, 1).SetOnComplete(*this, [this](auto&) { isPlayingMusic ? StartMusic() : StopMusic(); });
  if (hintHand) hintHand->SetActive(false);
  hintHand = nullptr;
  SavedStats::SetStat(Stats::RADIO_CLICKED, 1);
}

void Boombox::StartMusic() {
  SetSoundtrackVolume(0);
  // Sounds count from 0, animations from 1: tune 2 takes the third sound and dance3.
  const int tune = Random::Range(0, MUSIC_ANIM_AMOUNT);
  PlayBoomBoxAnim(tune + 1);
  if (secondaryBoombox) secondaryBoombox->PlayBoomBoxAnim(tune + 1);
  if (Sounds::SoundsController::instance) Sounds::SoundsController::instance->PlayOnce(musicSounds[tune], true, boomBoxAudioSource.get());
  EachFriend([](auto& companion) { companion.StartDancing(); });
}

void Boombox::StopMusic() {
  if (boomBoxAudioSource) {
    boomBoxAudioSource->Stop();
    boomBoxAudioSource->clip = {};
  }
  StopBoomBoxAnim();
  if (secondaryBoombox) secondaryBoombox->StopBoomBoxAnim();
  SetSoundtrackVolume(1);
  EachFriend([](auto& companion) {
    // The others may sleep or walk, and EndDancing would set them to idling.
    if (companion.IsState({PetTypes::State::Dancing})) companion.EndDancing();
  });
}

void Boombox::PlayBoomBoxAnim(int musicAnimSuffix) {
  isPlayingMusic = true;
  Loop(MUSIC_ANIM_PREFIX + std::to_string(musicAnimSuffix));
}
void Boombox::StopBoomBoxAnim() {
  isPlayingMusic = false;
  Loop(IDLE_ANIM);
}
void Boombox::Loop(const std::string& animation) {
  if (animController) animController->SetAnimation(animation, 0).SetLoop();
}

void Boombox::SetSoundtrackVolume(float volume) {
  GardenMusic::besideBoombox = volume;
  GardenMusic::Update(soundtrackAudioSource.get());
}
void Boombox::OnFrame() {
  if (hintHand) hintHand->SetActive(animController->GetSkeletonAnimation()->IsOnScreen());  // elsewhere other hands point
  // Without a camera or source, the volume stays at the 0 that StartMusic has set.
  if (!isPlayingMusic || !mainCam || !boomBoxAudioSource) return;
  const float heard =
      boomBoxAudioSource->maxDistance - glm::distance(mainCam->object().Position(), boomBoxAudioSource->object().Position());
  // With a maxDistance of 20 and the default 4, the garden's music is silent up to a distance of
  // 16, half as loud at 18 and full from 20 on.
  SetSoundtrackVolume(Clamp01(1 - heard / audioRollOffDist));
}
