#pragma once
// Stream: a long clip, decoded piece by piece while it is heard. Workers decode; the main thread only passes on what is
// ready, so that music neither takes much memory nor ever holds up a frame. It loops without a gap.

#include <memory>
#include <string>
#include <vector>

namespace engine {

class Stream {
 public:
  Stream(const std::string& file, float from);
  ~Stream();                              // after its source, which holds the pieces
  void Feed(unsigned source, bool loop);  // every frame

 private:
  static constexpr int kPieces = 4;
  struct Decoder;  // shared with the worker that is busy with it
  std::shared_ptr<Decoder> decoder_;
  std::vector<unsigned> pieces_;  // OpenAL's buffers, queued or not
  std::vector<unsigned> free_;
};

}  // namespace engine
