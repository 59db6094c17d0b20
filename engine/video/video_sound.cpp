/*
 * Plays a film's sound through an OpenAL source of its own, as a queue of buffers. Add fills a
 * buffer and queues it, and TakeBack collects the played ones in free_ for the next use. Set has
 * to be called again and again, since it is what starts the source; with a source_ of 0 both do
 * nothing.
 */
#include "engine/video/video_sound.h"

#include <AL/al.h>

#include "engine/sound/output.h"
#include "engine/video/film.h"

namespace engine {

VideoSound::VideoSound() {
  if (!Output::IsOpen()) return;
  // Clears an older error, so that the test below sees only alGenSources.
  alGetError();
  alGenSources(1, &source_);
  if (alGetError() != AL_NO_ERROR) source_ = 0;
  else alSourcei(source_, AL_SOURCE_RELATIVE, AL_TRUE);
}

VideoSound::~VideoSound() {
  if (!source_ || !Output::IsOpen()) return;
  // Stopping makes all queued buffers count as played, so TakeBack gets them back before they are
  // deleted.
  alSourceStop(source_);
  TakeBack();
  alDeleteSources(1, &source_);
  alDeleteBuffers(static_cast<ALsizei>(free_.size()), free_.data());
}

void VideoSound::TakeBack() {
  ALint played = 0;
  alGetSourcei(source_, AL_BUFFERS_PROCESSED, &played);
  for (; played > 0; --played) alSourceUnqueueBuffers(source_, 1, &free_.emplace_back());
}

void VideoSound::Add(const std::vector<std::int16_t>& stereo) {
  if (!source_ || stereo.empty()) return;
  TakeBack();
  if (free_.empty()) alGenBuffers(1, &free_.emplace_back());
  alBufferData(free_.back(), AL_FORMAT_STEREO16, stereo.data(), static_cast<ALsizei>(stereo.size() * sizeof(std::int16_t)), Film::kRate);
  alSourceQueueBuffers(source_, 1, &free_.back());
  free_.pop_back();
}

void VideoSound::Set(bool playing, bool mute) {
  if (!source_) return;
  alSourcef(source_, AL_GAIN, mute ? 0 : 1);
  ALint state = 0, pieces = 0;
  alGetSourcei(source_, AL_SOURCE_STATE, &state);
  alGetSourcei(source_, AL_BUFFERS_QUEUED, &pieces);
  if (!playing && state == AL_PLAYING) alSourcePause(source_);
  if (playing && state != AL_PLAYING && pieces > 0) alSourcePlay(source_);  // it stops by itself when pieces come late
}

}  // namespace engine
