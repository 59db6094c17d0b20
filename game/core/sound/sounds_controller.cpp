/*
 * Finds clips by exact name or by family, plays them on a given source or the main one, and keeps
 * every known source in line with the player's switches. OnCreated builds the dictionaries and
 * registers the scene's sources; both must happen before a name can be played. The play methods
 * register the source they are given, so late ones heed the switch too, and ShareInCrowd tames
 * sounds that start together. The players and the collision component further down only pass their
 * requests on to this controller.
 */
#include "game/core/sound/sounds_controller.h"

#include <set>

#include "game/core/log.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/session/start_screen_controller.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/stats.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/indicators.h"
#include "kit/core/saved_data.h"

REGISTER_COMPONENT(ButtonStateHandler);
REGISTER_COMPONENT(SoundsUiController);
REGISTER_COMPONENT(CollisionSoundsController);

using Quillon::Indicators::IndicatorManager;
using Quillon::Indicators::IndicatorType;

namespace Sounds {

REGISTER_COMPONENT(SoundsController)
    .Operation("MuteMusic", &SoundsController::MuteMusic)
    .Operation("MuteSounds", &SoundsController::MuteSounds)
    .Operation("MuteAll",
               [](SoundsController& sounds, const engine::Argument&) {  // for scenes with one switch
                 sounds.MuteSounds();
                 // Music follows only if it now differs from the effects, so both end up alike.
                 // With effects on and music off, MuteSounds turns the effects off and the music,
                 // already off, is left alone; flipping both would have turned it on.
                 if (sounds.GetMusicMuted() != sounds.GetSoundsMuted()) sounds.MuteMusic();
               })
    .Priority(-60);
REGISTER_COMPONENT(SoundsPlayer).Operation("PlayOnce", &SoundsPlayer::PlayOnce).Operation("PlayOneShot", &SoundsPlayer::PlayOneShot);
REGISTER_COMPONENT(SoundsPlayerSpatial)
    .Operation("PlayOnce", &SoundsPlayerSpatial::PlayOnce)
    .Operation("PlayOneShot", &SoundsPlayerSpatial::PlayOneShot);

namespace {

// How long a `limited` sound occupies one of the slots in timersList_, in seconds.
constexpr float kTimerThreshold = 0.4f;
constexpr double kTogether = 0.1;  // seconds

bool IsOn(IndicatorType type) { return IndicatorManager::GetController(type).Value(); }
// None when the scene has no start screen at all.
std::optional<bool> StartScreenShows() {
  if (!StartScreenController::instance) return std::nullopt;
  return StartScreenController::instance->IsStartScreenActive();
}

// Alike at the same moment, as when all bunnies land: a crowd is a little louder than one, not as many times as loud as there are. The
// share of the next one in it.
float ShareInCrowd(const std::string& family) {
  struct Crowd {
    double since = -1;
    int size = 0;
  };
  // Static, so the counts outlive a scene and are shared by all callers. The key is whatever name
  // the caller passes: the one-shots pass the family's name, PlayOnce the exact one.
  static std::unordered_map<std::string, Crowd> crowds;
  Crowd& crowd = crowds[family];
  // The 0.1 seconds run from the first sound of the crowd and are not prolonged by later ones, so
  // a steady stream starts a new crowd again and again. Unscaled time keeps the window the same
  // when the game's time is slowed or stopped.
  if (std::abs(Time::Unscaled() - crowd.since) > kTogether) crowd = {Time::Unscaled(), 0};
  // The size is counted up after use: the first sound gets 1, the second 1/3, the third 1/5. Three
  // together add up to about 1.53 instead of 3.
  return 1 / static_cast<float>(1 + 2 * crowd.size++);
}

// Somebody will miss it, but it is said once only.
const Clip* Missing(const std::string& name) {
  static std::set<std::string> told;
  // insert reports true only for a name not yet in the set, so a sound asked for every frame
  // doesn't flood the log.
  if (told.insert(name).second) engine::Log::Error("there is no sound \"" + name + "\"");
  return nullptr;
}

}  // namespace

void SoundsController::OnCreated() {
  // When the claim fails this object stays without dictionaries and sources.
  if (!Claim()) return;
  if (allClips.empty())
    for (const std::string& name : engine::AudioClip::Names()) allClips.emplace_back(name);  // each is loaded when first heard
  // The order matters: names first, then the sources, then the switches. AddEffectAudioSource does
  // not set the mute of music and of the intro source; only the last call does that.
  UpdateDictionary();
  for (AudioSource* source : engine::Scenes::GetAll<AudioSource>(true)) AddEffectAudioSource(*source);
  UpdateSoundsStates();
}

void SoundsController::OnFirstRun() {
  // With these subscriptions a switch flipped elsewhere reaches the sources as well, not only one
  // flipped through MuteMusic or MuteSounds.
  IndicatorManager::GetController(IndicatorType::Music).OnValueChanged.Add(*this, [this](bool on) { UpdateSoundTracks(on); });
  IndicatorManager::GetController(IndicatorType::Sounds).OnValueChanged.Add(*this, [this](bool on) { UpdateEffects(on); });
}

void SoundsController::OnFrame() {
  // Timers simply run on below zero; anything at or below it counts as free in FindFreeTimer.
  for (float& timer : timersList_) timer -= Time::Delta();
}

void SoundsController::UpdateDictionary() {
  // Clearing destroys the stored clips, so a pointer got earlier from Find or
  // GetEligibleSoundByName must not be used after this. Each family's latest pick is forgotten
  // too.
  allSounds_.clear(), groupedSounds_.clear();
  for (const Clip& clip : allClips)
    if (allSounds_.emplace(clip.Name(), clip).second) groupedSounds_[GetBaseSoundName(clip.Name())].clips.push_back(clip);
}

// "VQ-bark-01" is a variant of "VQ-bark"; a number that doesn't begin with 0 belongs to the name.
std::string SoundsController::GetBaseSoundName(const std::string& name) {
  const std::size_t last = name.find_last_not_of("0123456789");
  // In "VQ-bark-01" the last non-digit is the hyphen at 7 and a 0 follows, so the first 7
  // characters are the base. "VQ-bark-10" stays whole and forms a family of its own, so a tenth
  // variant has to be called "VQ-bark-010". An empty name, one of digits only and one without
  // digits at the end come back unchanged.
  if (last == name.npos || last + 1 == name.size() || name[last] != '-' || name[last + 1] != '0') return name;
  return name.substr(0, last);
}

// --- playing ------------------------------------------------------------------------------------

bool AnySound::Exists(const std::string& name) {
  // Looks through all the game's clips, not one controller's allClips. A name can therefore exist
  // here and still be missing in a scene that lists its own clips.
  return std::ranges::any_of(engine::AudioClip::Names(),
                             [&](const std::string& one) { return one == name || SoundsController::GetBaseSoundName(one) == name; });
}

// Takes exact names only: "VQ-bark" is not found if there are just numbered variants. Those are
// reached through GetEligibleSoundByName.
const Clip* SoundsController::Find(const std::string& name) const {
  auto at = allSounds_.find(name);
  return at == allSounds_.end() ? Missing(name) : &at->second;
}

AudioSource* SoundsController::GetMainSource() const {
  // The result can be null when no source is set, and callers have to check it. It changes when
  // the start screen closes, so it should be asked for anew rather than kept.
  return introMainSource && StartScreenShows().value_or(false) ? introMainSource.get() : mainSource.get();
}

void SoundsController::PlayOnce(const std::string& name, bool loop, AudioSource* source, float startTime) {
  const Clip* clip = Find(name);
  // A source busy with another clip is taken over; only the same clip is left to run on, so
  // repeated calls don't start it over.
  if (fadedOut_ || !clip || !source || (source->IsPlaying() && source->clip == *clip)) return;
  // Stands after the other checks because asking already counts: a call refused above must not use
  // up the first place in the crowd. Loops are exempt, so several sources may start the same one
  // together.
  if (!loop && ShareInCrowd(name) < 1) return;  // somebody says it already
  // Has to come before Play, so that a source seen for the first time is already muted if effects
  // are off.
  AddEffectAudioSource(*source);
  source->loop = loop;
  source->clip = *clip;
  source->SetPlayTime(startTime);
  source->Play();
}

void SoundsController::StopPlaying(const std::string& name, AudioSource* source) {
  // A source that has meanwhile gone on to another clip is left alone.
  if (source && source->IsPlaying() && source->clip.Name() == name) source->Stop();
}

void SoundsController::PlayOneShot(const std::string& name, AudioSource* source, float volume) {
  const Clip* clip = Find(name);
  if (fadedOut_ || !clip || !source) return;
  AddEffectAudioSource(*source);
  source->volume = 1;  // shots overlap, so each one has its own
  // The share is taken by family, so "VQ-bark-01" and "VQ-bark-02" at the same moment count as one
  // crowd. At volume 0.6 the first is played at 0.6 and the second at 0.2.
  source->PlayOneShot(*clip, volume * ShareInCrowd(GetBaseSoundName(name)));
}
void SoundsController::PlayOneShot(const std::string& name, AudioSource* source, float volume, float pitch) {
  // The checks are made here as well so that a call that plays nothing leaves the source's pitch
  // as it was. The pitch belongs to the source, not to the single shot.
  if (fadedOut_ || !Find(name) || !source) return;
  source->pitch = pitch;
  PlayOneShot(name, source, volume);
}

// Gives the lowest free slot, or -1 when all are taken.
int SoundsController::FindFreeTimer() {
  availableTimerIndex_ = -1;
  for (int i = 0; i < static_cast<int>(timersList_.size()) && availableTimerIndex_ < 0; ++i)
    if (timersList_[static_cast<std::size_t>(i)] <= 0) availableTimerIndex_ = i;
  return availableTimerIndex_;
}

void SoundsController::PlayRandom(const std::string& name, bool loop, AudioSource* source, float volume, bool limited) {
  if (fadedOut_) return;
  if (!source) source = GetMainSource();
  if (!source) return;
  AddEffectAudioSource(*source);
  // A loop is governed by the source's own volume, kept within 0 to 1. A single shot carries its
  // volume itself, so the source goes back to 1; otherwise an earlier quiet loop would dampen it.
  source->volume = loop ? Clamp01(volume) : 1;
  // Three sounds at 0, 0.1 and 0.2 seconds take the three slots, one at 0.3 is dropped, and from
  // about 0.4 the first slot is free again.
  if (limited) {
    const int slot = FindFreeTimer();
    if (slot < 0) return;
    timersList_[static_cast<std::size_t>(slot)] = kTimerThreshold;
  }
  const Clip* clip = GetEligibleSoundByName(name);
  if (!clip) return;
  source->loop = loop;
  if (!loop) return source->PlayOneShot(*clip, volume * ShareInCrowd(name));
  source->clip = *clip;
  source->Play();
}

void SoundsController::PlayRandomOneShot(const std::string& name, AudioSource* source) {
  const Clip* clip = GetEligibleSoundByName(name);
  if (!source) source = GetMainSource();
  if (fadedOut_ || !clip || !source) return;
  AddEffectAudioSource(*source);
  source->PlayOneShot(*clip, ShareInCrowd(name));
}

const Clip* SoundsController::GetEligibleSoundByName(const std::string& name) {
  const auto found = groupedSounds_.find(name);
  if (found == groupedSounds_.end()) return Missing(name);
  auto& [clips, latest] = found->second;
  const int count = static_cast<int>(clips.size());
  // The step is added to the latest index and wrapped: with three clips and latest 1, a step of 1
  // gives 2 and a step of 2 gives 0. A family of one skips this and repeats its only clip.
  // `latest` is a reference into the family, so the pick is remembered.
  if (count > 1) latest = (latest + Random::Range(1, count)) % count;  // any but the latest
  return &clips[static_cast<std::size_t>(latest)];
}
std::vector<Clip> SoundsController::GetEligibleRandomSounds(const std::string& name) const {
  // An unknown family gives an empty list and, unlike GetEligibleSoundByName, no error in the log.
  auto family = groupedSounds_.find(name);
  return family == groupedSounds_.end() ? std::vector<Clip>() : family->second.clips;
}

// --- switches and sources -----------------------------------------------------------------------

bool SoundsController::GetSoundsMuted() const { return !IsOn(IndicatorType::Sounds); }
bool SoundsController::GetMusicMuted() const { return !IsOn(IndicatorType::Music); }
void SoundsController::UpdateSoundTracks() { UpdateSoundTracks(IsOn(IndicatorType::Music)); }
void SoundsController::UpdateEffects() { UpdateEffects(IsOn(IndicatorType::Sounds)); }

void SoundsController::UpdateSoundTracks(bool on) {
  for (const auto& source : soundtracksSources)
    if (source) source->mute = !on;
  if (soundButton) soundButton->SetButtonImage(!on);
}

// The intro's own source sounds only while the start screen shows, the effects only while it does not.
void SoundsController::UpdateEffects(bool on) {
  const std::optional<bool> startScreen = StartScreenShows();
  // In a scene without a start screen the two defaults, false here and true for the intro source,
  // make both follow the switch alone.
  for (const auto& source : effectsSources)
    if (source) source->mute = !on || startScreen.value_or(false);
  if (introMainSource) introMainSource->mute = !on || !startScreen.value_or(true);
  if (effectsButton) effectsButton->SetButtonImage(!on);
}

void SoundsController::MuteMusic() {
  auto& music = IndicatorManager::GetController(IndicatorType::Music);
  // Flips the switch despite the name, so a second call brings the music back; only turning it off
  // is reported.
  music.SetValue(!music.Value());
  UpdateSoundTracks();
  if (!music.Value()) SendMuteEvent(Stats::MUSIC_MUTE_EVENT_SENT, "Soundtracks");
}
void SoundsController::MuteSounds() {
  auto& sounds = IndicatorManager::GetController(IndicatorType::Sounds);
  sounds.SetValue(!sounds.Value());
  UpdateEffects();
  if (!sounds.Value()) SendMuteEvent(Stats::EFFECTS_MUTE_EVENT_SENT, "Effects");
}

void SoundsController::SendMuteEvent(const char* statName, const char* subCategory) {
  // Music and effects each have their own stat, so each can be reported once.
  if (SavedStats::GetStat(statName) == 1) return;
  QuillPulseEventsManager::SendCustomEvent("Others", "Sounds Muted", subCategory,
                                           "muted_in_" + engine::ToLower(EnumName(ScenesManagement::GetCurrentScene())),
                                           static_cast<int>(Quillon::SavedData::total_play_time));
  SavedStats::SetStat(statName, 1);
}

// Whatever is no music is an effect and heeds the switch, also what was made after the scene began.
void SoundsController::AddEffectAudioSource(AudioSource& source) {
  const auto isSame = [&](const auto& one) { return one == &source; };
  // A source already known keeps its mute as it is, which makes it cheap to call this before each
  // sound.
  if (std::any_of(allAudioSources_.begin(), allAudioSources_.end(), isSame)) return;
  // References to sources that are gone are dropped here, so the lists don't grow as objects come
  // and go.
  for (auto* sources : {&allAudioSources_, &effectsSources}) std::erase_if(*sources, [](auto& one) { return !one; });
  // Music and the intro source are entered too, before the return below, because
  // FadeOutAllSourcesIn works through this list.
  allAudioSources_.emplace_back(source);
  if (introMainSource == &source || std::any_of(soundtracksSources.begin(), soundtracksSources.end(), isSame)) return;
  if (std::none_of(effectsSources.begin(), effectsSources.end(), isSame)) effectsSources.emplace_back(source);
  source.mute = GetSoundsMuted() || StartScreenShows().value_or(false);
}
void SoundsController::RemoveEffectAudioSource(const AudioSource& source) {
  // Leaves both lists, so the same source could be registered afresh later.
  for (auto* sources : {&allAudioSources_, &effectsSources}) std::erase_if(*sources, [&](auto& one) { return one.WasSetTo(&source); });
}
void SoundsController::PauseEffectsSources() {
  // AddEffectAudioSource keeps the intro source out of effectsSources, so it has to be reached
  // through GetMainSource.
  if (AudioSource* main = GetMainSource()) main->Pause();
  for (const auto& source : effectsSources)
    if (source) source->Pause();
}
void SoundsController::UnPauseEffectsSources() {
  if (AudioSource* main = GetMainSource()) main->Resume();
  for (const auto& source : effectsSources)
    if (source) source->Resume();
}

void SoundsController::FadeOutAllSourcesIn(float time) {
  // Nothing sets this back, so the controller stays silent for the rest of its life. Without it a
  // PlayOneShot during the fade would put its source's volume back to 1.
  fadedOut_ = true;
  for (const auto& source : allAudioSources_)
    if (source) Tweens::Volume(*source, 0, time).SetUnscaled();
}
void SoundsController::FadeOutSourceIn(float time, AudioSource& source) {
  Tweens::Cancel(source.object());
  // The source may be gone before the fade ends, so the callback holds a Ref and checks it instead
  // of keeping a plain reference.
  Tweens::Volume(source, 0, time).OnComplete([source = Ref(&source)] {
    if (source) source->Stop();
  });
}
void SoundsController::FadeInSourceIn(float time, AudioSource& source) {
  // A fade-out still under way would otherwise go on lowering the volume and stop the source at
  // its end. The rise starts from the present volume, not from 0.
  Tweens::Cancel(source.object());
  source.Play();
  Tweens::Volume(source, 1, time);
}

// --- players ------------------------------------------------------------------------------------

SoundsController* SoundsPlayerBase::SoundsController() {
  // The search is made once and its result kept, even when nothing was found; the callers then do
  // nothing.
  if (!std::exchange(initialized_, true)) {
    soundsController_ = Sounds::SoundsController::instance;
    if (!soundsController_) soundsController_ = engine::Scenes::Active().Get<Sounds::SoundsController>(true);
  }
  return soundsController_.get();
}

void SoundsPlayer::PlayOnce(SoundName name) {
  if (auto* sounds = SoundsController()) sounds->PlayOnce(name);
}
void SoundsPlayer::PlayOneShot(SoundName name) {
  if (auto* sounds = SoundsController()) sounds->PlayOneShot(name);
}

void SoundsPlayerSpatial::OnFirstRun() {
  if (!audioSource) audioSource = Get<AudioSource>();
  auto* sounds = SoundsController();
  // Registering at the start sets the mute at once, also for a source made after the controller
  // looked through the scene.
  if (audioSource && sounds) sounds->AddEffectAudioSource(*audioSource);
}
void SoundsPlayerSpatial::OnEnded() {
  // Asks for the instance directly, so that an ending object doesn't set off a search through the
  // scene.
  if (Sounds::SoundsController::instance && audioSource) Sounds::SoundsController::instance->RemoveEffectAudioSource(*audioSource);
}
void SoundsPlayerSpatial::PlayOnce(SoundName name) {
  // Without a source this stays silent: the overloads that take one don't fall back to the main
  // source.
  if (auto* sounds = SoundsController()) sounds->PlayOnce(name, false, audioSource.get());
}
void SoundsPlayerSpatial::PlayOneShot(SoundName name) {
  if (auto* sounds = SoundsController()) sounds->PlayOneShot(name, audioSource.get());
}

}  // namespace Sounds

namespace {
void SetPictures(const std::vector<Ref<Image>>& buttons, const Asset<Sprite>& picture) {
  for (const auto& button : buttons)
    if (button) button->sprite = picture;
}
}  // namespace

void SoundsUiController::SetMusicButtonImage(bool muted) { SetPictures(musicButtons, muted ? disabledMusicImage : enabledMusicImage); }
void SoundsUiController::SetSoundsButtonImage(bool muted) { SetPictures(soundsButtons, muted ? disabledSoundsImage : enabledSoundsImage); }

void CollisionSoundsController::OnContactBegin(const engine::Contact& contact) {
  constexpr float kSoftest = 0.5f;                           // what rolls touches the floor again and again
  // The exchange gives false only at the first contact, which is swallowed whatever its speed.
  if (!std::exchange(firstCollisionEntered_, true)) return;  // it was only put down
  if (contact.speed < kSoftest) return;
  if (GameManager::instance->IsGamePaused() || (isLocked && isLocked())) return;
  // With hitVolumeReduce at 0.2 the hits sound at 1, 0.8 and 0.6 until a press resets the count.
  // Contacts that are too soft, or come while paused or locked, have returned above and don't make
  // the next hit quieter.
  const float volume = 1 - hitVolumeReduce * static_cast<float>(consecutiveHits_++);
  if (Sounds::SoundsController::instance) Sounds::SoundsController::instance->PlayOneShot(soundName, source.get(), volume);
  // Passing the own object limits the pulse to what the camera sees. It obeys the vibration
  // switch, so it can be felt while effects are muted.
  if (HapticFeedbackController::instance) HapticFeedbackController::instance->Vibrate(HapticDuration::Light, &object());
}
