/*
 * Decodes a sound file piece by piece on worker tasks and hands the pieces to an OpenAL source.
 * Feed takes back the buffers that were heard, fills one with the decoded piece and then asks for
 * the next. The decoder's state passes wave and file between the two sides: Busy gives them to the
 * worker, Ready gives them back.
 */
#include "engine/sound/stream.h"

#include <AL/al.h>
#include <sndfile.h>

#include <atomic>

#include "engine/base/tasks.h"

namespace engine {

struct Stream::Decoder {
  enum State { Idle, Busy, Ready, Over };

  Decoder(const std::string& name, float from) : file(sf_open(name.c_str(), SFM_READ, &info)) {
    if (!file) state = Over;
    else sf_seek(file, static_cast<sf_count_t>(from * static_cast<float>(info.samplerate)), SEEK_SET);
  }
  ~Decoder() { sf_close(file); }

  // The next piece; a loop goes on with the beginning inside it.
  void Decode(bool loop) {
    const sf_count_t wanted = info.samplerate / 3;
    wave.resize(static_cast<std::size_t>(wanted * info.channels));
    sf_count_t got = 0;
    while (got < wanted) {
      const sf_count_t more = sf_readf_short(file, wave.data() + got * info.channels, wanted - got);
      got += more;
      // At the end of the file a loop seeks to the start and fills up this same piece. A file
      // without frames must stop here, or this would never end.
      if (more == 0 && (!loop || sf_seek(file, 0, SEEK_SET) != 0 || info.frames == 0)) break;
    }
    wave.resize(static_cast<std::size_t>(got * info.channels));
    // Set last, as Feed reads wave once it sees Ready.
    state = got ? Ready : Over;
  }

  // Stands before file, since members are initialised in this order and sf_open fills it.
  SF_INFO info{};
  SNDFILE* file;
  std::vector<short> wave;
  std::atomic<State> state = Idle;
};

Stream::Stream(const std::string& file, float from) : decoder_(std::make_shared<Decoder>(file, from)), pieces_(kPieces) {
  alGenBuffers(kPieces, pieces_.data());
  free_ = pieces_;
}

Stream::~Stream() { alDeleteBuffers(kPieces, pieces_.data()); }

void Stream::Feed(unsigned source, bool loop) {
  ALint played = 0;
  alGetSourcei(source, AL_BUFFERS_PROCESSED, &played);
  for (; played > 0; --played) {
    ALuint piece = 0;
    alSourceUnqueueBuffers(source, 1, &piece);
    free_.push_back(piece);
  }
  if (free_.empty()) return;
  if (decoder_->state == Decoder::Ready) {
    const auto& wave = decoder_->wave;
    alBufferData(free_.back(), decoder_->info.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, wave.data(),
                 static_cast<ALsizei>(wave.size() * sizeof(short)), decoder_->info.samplerate);
    alSourceQueueBuffers(source, 1, &free_.back());
    free_.pop_back();
    decoder_->state = Decoder::Idle;
  }
  if (decoder_->state == Decoder::Idle) {
    decoder_->state = Decoder::Busy;
    // The task holds its own share of the decoder, which so outlives a Stream destroyed meanwhile.
    Tasks::Run([decoder = decoder_, loop] { decoder->Decode(loop); });
  }
}

}  // namespace engine
