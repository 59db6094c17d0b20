/*
 * Encodes RGBA pictures as H.264 and a stereo wave as AAC into one MP4 file. The constructor opens
 * both encoders and writes the header; each Add encodes a picture and then enough sound to reach
 * that picture's end; Finish empties the encoders and completes the file, so it must be the last
 * call. The wave is held by reference and has to outlive the writer. Failures that pass through
 * Sure become exceptions.
 */
#include "service/forge/film_writer.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/opt.h>
#include <libswscale/swscale.h>
}
#include <sndfile.h>

#include <algorithm>
#include <stdexcept>

namespace club {
namespace {

template <class T>
T* Sure(T* made) {
  return made ? made : throw std::runtime_error("the film can't be made");
}
int Sure(int result) { return result >= 0 ? result : throw std::runtime_error("the film can't be written"); }

// One encoder, and where its packets go.
struct Track {
  AVFormatContext& file;
  AVCodecContext* encoder;
  AVStream* stream;
  AVFrame* frame = Sure(av_frame_alloc());

  Track(AVFormatContext& file, AVCodecID codec)
      : file(file),
        encoder(Sure(avcodec_alloc_context3(Sure(avcodec_find_encoder(codec))))),
        stream(Sure(avformat_new_stream(&file, nullptr))) {}
  ~Track() {
    av_frame_free(&frame);
    avcodec_free_context(&encoder);
  }
  // All settings of the encoder must be made before this. MP4 keeps the codec's parameters in its
  // header and not in the packets, hence the global header.
  void Open() {
    encoder->flags |= AV_CODEC_FLAG_GLOBAL_HEADER | AV_CODEC_FLAG_BITEXACT;
    Sure(avcodec_open2(encoder, nullptr, nullptr));
    Sure(avcodec_parameters_from_context(stream->codecpar, encoder));
    // Only a wish: writing the file's header may choose another time base, which is why Write
    // converts every packet's times.
    stream->time_base = encoder->time_base;
  }
  void Write(const AVFrame* one) {  // none: whatever is left
    Sure(avcodec_send_frame(encoder, one));
    AVPacket* packet = Sure(av_packet_alloc());
    // One frame in is not one packet out. The encoder may hold frames back, so this takes what is
    // ready until it wants more input or is drained.
    while (avcodec_receive_packet(encoder, packet) >= 0) {
      if (packet->duration == 0) packet->duration = 1;  // or the last picture is lost
      av_packet_rescale_ts(packet, encoder->time_base, stream->time_base);
      packet->stream_index = stream->index;
      // Takes over the packet's data and leaves the packet blank, ready for the next round.
      Sure(av_interleaved_write_frame(&file, packet));
    }
    av_packet_free(&packet);
  }
};

AVFormatContext* Begin(const std::string& name) {
  av_log_set_level(AV_LOG_ERROR);
  AVFormatContext* file = nullptr;
  Sure(avformat_alloc_output_context2(&file, nullptr, "mp4", name.c_str()));
  Sure(avio_open(&file->pb, name.c_str(), AVIO_FLAG_WRITE));
  file->flags |= AVFMT_FLAG_BITEXACT;
  return file;
}

}  // namespace

FilmSound FilmSound::Read(const std::string& file) {
  SF_INFO info{};
  SNDFILE* in = sf_open(file.c_str(), SFM_READ, &info);
  if (!in) throw std::runtime_error(file + ": can't be read");
  std::vector<float> wave(static_cast<std::size_t>(info.frames * info.channels));
  // Shrinks the wave to what was really read: 990 frames of two channels leave 1980 values, even
  // if the file promised 1000 frames.
  wave.resize(static_cast<std::size_t>(std::max<sf_count_t>(sf_readf_float(in, wave.data(), info.frames), 0) * info.channels));
  sf_close(in);
  FilmSound sound{.rate = info.samplerate};
  // A single channel goes to both sides; of more than two, the first two are kept.
  for (std::size_t i = 0; i + static_cast<std::size_t>(info.channels) <= wave.size(); i += static_cast<std::size_t>(info.channels)) {
    sound.stereo.push_back(wave[i]);
    sound.stereo.push_back(wave[i + (info.channels > 1 ? 1 : 0)]);
  }
  return sound;
}

struct FilmWriter::Writer {
  AVFormatContext* file;
  // Both tracks add their streams to the file, so the file must be declared, and begun, before
  // them.
  Track pictures, sounds;
  SwsContext* scaler = nullptr;
  const FilmSound& sound;
  std::size_t heard = 0;  // of the sound's values, so many are written

  Writer(const std::string& name, int width, int height, int perSecond, const FilmSound& sound)
      : file(Begin(name)), pictures(*file, AV_CODEC_ID_H264), sounds(*file, AV_CODEC_ID_AAC), sound(sound) {
    AVCodecContext& encoder = *pictures.encoder;
    encoder.width = width, encoder.height = height;
    // Times of pictures are thus plain counts: at 20 per second, pts 20 is one second.
    encoder.time_base = {1, perSecond};
    encoder.framerate = {perSecond, 1};
    encoder.pix_fmt = AV_PIX_FMT_YUV420P;
    encoder.color_range = AVCOL_RANGE_MPEG;
    av_opt_set(encoder.priv_data, "crf", "20", 0);
    pictures.Open();
    pictures.frame->format = encoder.pix_fmt, pictures.frame->width = width, pictures.frame->height = height;
    pictures.frame->pts = 0;
    Sure(av_frame_get_buffer(pictures.frame, 0));
    // The size stays the same; only the colour format is converted.
    scaler = Sure(sws_getContext(width, height, AV_PIX_FMT_RGBA, width, height, encoder.pix_fmt, SWS_BICUBIC, nullptr, nullptr, nullptr));
    // Has to come before the header, which describes both streams.
    OpenSound();
    Sure(avformat_write_header(file, nullptr));
  }
  // The tracks are destroyed after this body. That works because they free only their own frame
  // and encoder, while the streams go with the file.
  ~Writer() {
    sws_freeContext(scaler);
    avio_closep(&file->pb);
    avformat_free_context(file);
  }
  void OpenSound() {
    AVCodecContext& encoder = *sounds.encoder;
    encoder.sample_rate = sound.rate;
    encoder.time_base = {1, sound.rate};
    encoder.sample_fmt = AV_SAMPLE_FMT_FLTP;
    encoder.bit_rate = 128000;
    encoder.ch_layout = AV_CHANNEL_LAYOUT_STEREO;
    sounds.Open();
    AVFrame& frame = *sounds.frame;
    // The encoder's frame size is known only once it is open.
    frame.format = encoder.sample_fmt, frame.nb_samples = encoder.frame_size, frame.sample_rate = sound.rate;
    Sure(av_channel_layout_copy(&frame.ch_layout, &encoder.ch_layout));
    frame.pts = 0;
    Sure(av_frame_get_buffer(&frame, 0));
  }

  void Add(const engine::Pixels& picture) {
    AVFrame& frame = *pictures.frame;
    // The encoder may still refer to the last picture's buffer; in that case the frame gets
    // another one.
    Sure(av_frame_make_writable(&frame));
    const std::uint8_t* rows[] = {picture.rgba.data()};
    const int strides[] = {picture.width * 4};
    sws_scale(scaler, rows, strides, 0, picture.height, frame.data, frame.linesize);
    pictures.Write(&frame);
    ++frame.pts;
    // The sound value at which this picture ends. With 44100 Hz and 20 pictures per second that is
    // 2205 after the first: frames of 1024 are added up to 3072, and two more, up to 5120, for the
    // second picture's 4410.
    const std::int64_t until = frame.pts * sound.rate * pictures.encoder->time_base.num / pictures.encoder->time_base.den;
    while (sounds.frame->pts < until) AddSound();
  }
  // What is missing at the end is silent.
  void AddSound() {
    AVFrame& frame = *sounds.frame;
    Sure(av_frame_make_writable(&frame));
    // The encoder wants each side in a plane of its own, while the wave has them in turn, so heard
    // grows by two for each i.
    for (int i = 0; i < frame.nb_samples; ++i)
      for (int side = 0; side < 2; ++side, ++heard)
        reinterpret_cast<float*>(frame.data[side])[i] = heard < sound.stereo.size() ? sound.stereo[heard] : 0;
    sounds.Write(&frame);
    frame.pts += frame.nb_samples;
  }
  void Finish() {
    // No frame means the end: the encoders give out what they held back, and this must reach the
    // file before the trailer.
    pictures.Write(nullptr);
    sounds.Write(nullptr);
    Sure(av_write_trailer(file));
  }
};

FilmWriter::FilmWriter(const std::string& file, int width, int height, int picturesPerSecond, const FilmSound& sound)
    : writer_(std::make_unique<Writer>(file, width, height, picturesPerSecond, sound)) {}
// Defined here because the unique_ptr needs the complete Writer to delete it.
FilmWriter::~FilmWriter() = default;
void FilmWriter::Add(const engine::Pixels& picture) { writer_->Add(picture); }
void FilmWriter::Finish() { writer_->Finish(); }

}  // namespace club
