/*
 * Plays a film by passing decoded pictures and sound from a worker to a texture and to VideoSound.
 * OnFrame starts a task when pictures run low and none is running; the task fills the Decoder's
 * queues, and Advance takes from them what is due at at_. The queues are touched under lock, while
 * the Film belongs to the task that isBusy stands for. Time stands still while no picture is
 * ready. Stop and End drop the Decoder, so the next Play begins anew.
 */
#include "engine/video/video_player.h"

#include <atomic>
#include <cmath>
#include <deque>
#include <mutex>

#include "engine/base/time.h"
#include "engine/draw/texture.h"
#include "engine/scene/registry.h"
#include "engine/video/film.h"
#include "engine/video/video_sound.h"

namespace engine {

REGISTER_COMPONENT(VideoPlayer)
    .Operation("Play", &VideoPlayer::Play)
    .Operation("Pause", &VideoPlayer::Pause)
    .Operation("Stop", &VideoPlayer::Stop);

namespace {
constexpr std::size_t kAhead = 5;     // pictures
constexpr double kHeardAhead = 0.25;  // seconds of sound that the card gets early
constexpr double kTooLate = 0.1;      // sound that is later than this is left out
}  // namespace

struct VideoPlayer::Decoder {
  explicit Decoder(std::string name) : file(std::move(name)) {}
  const std::string file;
  // Set before the task starts and cleared as its last step, so two tasks never read one film.
  std::atomic<bool> isBusy = false;

  std::mutex lock;  // for what follows
  std::deque<Film::Part> pictures, sounds;
  std::vector<Film::Part> spare;
  int width = 0, height = 0;
  double length = 0;
  bool isOver = false;
  std::string problem;

  // On a worker.
  void ReadOn(bool loop) {
    try {
      if (!film) Open();
      while (NeedsMore()) ReadPart(loop);
    } catch (const std::exception& error) {
      const std::lock_guard guard(lock);
      problem = error.what();
      isOver = true;
    }
    isBusy = false;
  }
  bool NeedsMore() {
    const std::lock_guard guard(lock);
    return !isOver && pictures.size() < kAhead;
  }
  void Open() {
    film = std::make_unique<Film>(file);
    const std::lock_guard guard(lock);
    width = film->Width(), height = film->Height(), length = film->Length();
  }
  void ReadPart(bool loop) {
    Film::Part part = Spare();
    const bool isThere = film->Next(part);
    if (isThere) {
      part.at += begun;
      isEmpty = false;
    } else if (loop && !isEmpty) {
      // Times go on rising over the rounds: with a length of 10, the picture at 0 comes at 10 in
      // the second round and at 20 in the third.
      begun += film->Length();
      film->Rewind();
      isEmpty = true;
      return;
    }
    const std::lock_guard guard(lock);
    isOver = !isThere;
    if (part.IsPicture()) return pictures.push_back(std::move(part));
    if (isThere) sounds.push_back({.at = part.at, .sound = std::move(part.sound)});
    spare.push_back(std::move(part));  // it still has room for a picture
  }
  Film::Part Spare() {
    const std::lock_guard guard(lock);
    if (spare.empty()) return {};
    Film::Part part = std::move(spare.back());
    spare.pop_back();
    part.picture.clear(), part.sound.clear();
    return part;
  }

 private:
  std::unique_ptr<Film> film;
  double begun = 0;     // when this round began
  bool isEmpty = true;  // nothing came in this round: a broken film must not be read for ever
};

VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() { LetGo(); }

void VideoPlayer::SetURL(const std::string& file) {
  Stop();
  url_ = file;
  width_ = height_ = 0;
  length_ = 0;
}

void VideoPlayer::Prepare() {
  if (decoder_ || url_.empty()) return;
  decoder_ = std::make_shared<Decoder>(url_);
  awaiting_ = std::make_unique<Awaiting>();
}

void VideoPlayer::Play() {
  Prepare();
  wanted_ = decoder_ != nullptr;
}

// Its pictures are large, and giving back memory takes a while.
void VideoPlayer::LetGo() {
  // The move leaves decoder_ empty at once. A busy worker has its own share, so the Decoder lives
  // until both are done.
  if (decoder_) Tasks::Run([decoder = std::move(decoder_)]() mutable { decoder = nullptr; });
}

void VideoPlayer::Stop() {
  wanted_ = started_ = false;
  at_ = 0;
  LetGo();
  sound_ = nullptr;
  picture_ = nullptr;
  awaiting_ = nullptr;
}

// at_ counts all rounds: 23.5 in a film of 10 seconds gives 3.5.
float VideoPlayer::PlayTime() const { return length_ > 0 ? std::fmod(static_cast<float>(at_), length_) : 0; }

void VideoPlayer::OnFrame() {
  if (!decoder_) return;
  if (!decoder_->isBusy && decoder_->NeedsMore()) {
    decoder_->isBusy = true;
    Tasks::Run([decoder = decoder_, loop = loop] { decoder->ReadOn(loop); });
  }
  Advance();
  if (sound_) sound_->Set(IsPlaying(), mute);
}

void VideoPlayer::Advance() {
  const auto decoder = decoder_;  // listeners may stop the film
  std::unique_lock guard(decoder->lock);
  width_ = decoder->width, height_ = decoder->height;
  length_ = static_cast<float>(decoder->length);
  const bool isReady = !decoder->pictures.empty(), isOver = decoder->isOver;
  const std::string problem = std::exchange(decoder->problem, {});
  if (isReady || isOver) awaiting_ = nullptr;
  const bool starts = wanted_ && isReady && !started_;
  if (wanted_ && isReady) {
    // The first picture is shown at time 0; the clock runs from the frame after.
    if (starts) started_ = true;
    else at_ += Time::UnscaledDelta();
    Show();
    Hear();
  }
  guard.unlock();
  if (!problem.empty()) onError(problem);
  if (starts) onStarted();
  // decoder_ differs when a listener has stopped the film or begun another; then there is nothing
  // to end here.
  if (wanted_ && isOver && !isReady && decoder == decoder_) End();
}

void VideoPlayer::End() {
  wanted_ = false;
  at_ = 0;
  LetGo();
  // Everything is reset before the listeners hear of it, so that one of them may call Play. A film
  // that failed before its first picture gives no onEnded.
  if (std::exchange(started_, false)) onEnded();
}

// Of several pictures that are due only the last one is seen.
void VideoPlayer::Show() {
  // Needs the lock and at least one picture. With at_ at 1.0 and pictures at 0.90, 0.94, 0.98 and
  // 1.02, the first two are passed over and 0.98 is shown.
  auto& pictures = decoder_->pictures;
  while (pictures.size() > 1 && pictures[1].at <= at_) {
    decoder_->spare.push_back(std::move(pictures.front()));
    pictures.pop_front();
  }
  if (pictures.front().at > at_ && picture_) return;
  const std::uint8_t* rgba = pictures.front().picture.data();
  if (picture_) picture_->Update(rgba);
  else picture_ = Texture::FromPixels(width_, height_, rgba, false);
  decoder_->spare.push_back(std::move(pictures.front()));
  pictures.pop_front();
}

void VideoPlayer::Hear() {
  auto& sounds = decoder_->sounds;
  // At 2 seconds the pieces up to 2.25 are taken, and those before 1.9 are dropped unheard.
  for (; !sounds.empty() && sounds.front().at <= at_ + kHeardAhead; sounds.pop_front()) {
    if (!sound_) sound_ = std::make_unique<VideoSound>();
    if (sounds.front().at >= at_ - kTooLate) sound_->Add(sounds.front().sound);
  }
}

}  // namespace engine
