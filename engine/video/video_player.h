#pragma once
// VideoPlayer: shows a film in one texture. Workers decode a little ahead, so a frame only passes on what is ready; a film whose pictures
// come late waits for them. Its sound goes its own way: it is heard while AllSounds are paused.

#include <memory>
#include <string>

#include "engine/base/signal.h"
#include "engine/base/tasks.h"
#include "engine/scene/component.h"

namespace engine {

class Texture;

class VideoPlayer : public Component {
 public:
  bool loop = false, mute = false;
  FIELDS(loop, mute)
  Signal<> onStarted, onEnded;  // its first picture is there; its last one was shown and it doesn't loop
  Signal<const std::string&> onError;

  void SetURL(const std::string& file);  // ends what is shown; "" for nothing
  const std::string& URL() const { return url_; }
  void Prepare();  // reads on up to the first pictures
  void Play();     // as soon as these are there
  void Pause() { wanted_ = false; }
  void Stop();  // back to the start, and lets go of everything
  bool IsPlaying() const { return wanted_ && started_; }

  int Width() const { return width_; }  // 0 until the film has been opened
  int Height() const { return height_; }
  float Length() const { return length_; }  // seconds
  float PlayTime() const;
  const std::shared_ptr<Texture>& Picture() const { return picture_; }  // none before the first one

  VideoPlayer();
  ~VideoPlayer() override;
  void OnFrame() override;
  void OnDisabled() override { Stop(); }

 private:
  struct Decoder;  // shared with the worker that is busy with it
  void Advance();
  void End();
  void Show();
  void Hear();
  void LetGo();

  std::string url_;
  std::shared_ptr<Decoder> decoder_;
  std::unique_ptr<class VideoSound> sound_;
  std::shared_ptr<Texture> picture_;
  std::unique_ptr<Awaiting> awaiting_;  // for the first picture
  bool wanted_ = false, started_ = false;
  double at_ = 0;  // seconds since it started, all rounds together
  int width_ = 0, height_ = 0;
  float length_ = 0;
};

}  // namespace engine
