/*
 * Reads a film's file with FFmpeg and gives out its pictures as RGBA and its sound as 16-bit
 * stereo, one part for each successful Next. The library's functions are looked up at run time and
 * reached through Av(). Reader first asks the decoders for a finished frame and feeds them another
 * packet only when neither has one. Both tracks share one frame and one packet, so a frame is
 * converted before the next is taken. After the end, Rewind has to come before more can be read.
 */
#include "engine/video/film.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include <dlfcn.h>

#include <algorithm>
#include <stdexcept>

namespace engine {
namespace {

// The libraries bring a hundred others along, so they are loaded with the first film and not with every start of the game.
class FilmLibrary {
 public:
  // name_ has to be declared before handle_, because dlopen reads it while the members are being
  // made. A failed dlopen shows only in Find.
  FilmLibrary(const std::string& name, int version)
      : name_("lib" + name + ".so." + std::to_string(version)), handle_(dlopen(name_.c_str(), RTLD_NOW | RTLD_LOCAL)) {}
  template <class Function>
  Function Find(const char* function) const {
    void* found = handle_ ? dlsym(handle_, function) : nullptr;
    if (!found) throw std::runtime_error("there is no " + name_);
    return reinterpret_cast<Function>(found);
  }

 private:
  std::string name_;
  void* handle_;
};

struct FilmCalls {
  // The libraries stand before the pointers, since members are made in this order and each CALL
  // looks into its library at once.
  FilmLibrary util{"avutil", LIBAVUTIL_VERSION_MAJOR}, codec{"avcodec", LIBAVCODEC_VERSION_MAJOR},
      format{"avformat", LIBAVFORMAT_VERSION_MAJOR}, scale{"swscale", LIBSWSCALE_VERSION_MAJOR},
      resample{"swresample", LIBSWRESAMPLE_VERSION_MAJOR};
#define CALL(library, name) decltype(&::name) name = library.Find<decltype(&::name)>(#name)
  CALL(util, av_frame_alloc);
  CALL(util, av_frame_free);
  CALL(codec, av_packet_alloc);
  CALL(codec, av_packet_free);
  CALL(codec, av_packet_unref);
  CALL(codec, avcodec_alloc_context3);
  CALL(codec, avcodec_free_context);
  CALL(codec, avcodec_parameters_to_context);
  CALL(codec, avcodec_open2);
  CALL(codec, avcodec_send_packet);
  CALL(codec, avcodec_receive_frame);
  CALL(codec, avcodec_flush_buffers);
  CALL(format, avformat_open_input);
  CALL(format, avformat_close_input);
  CALL(format, avformat_find_stream_info);
  CALL(format, av_find_best_stream);
  CALL(format, av_read_frame);
  CALL(format, av_seek_frame);
  CALL(scale, sws_getCachedContext);
  CALL(scale, sws_scale);
  CALL(scale, sws_freeContext);
  CALL(resample, swr_alloc_set_opts2);
  CALL(resample, swr_init);
  CALL(resample, swr_get_out_samples);
  CALL(resample, swr_convert);
  CALL(resample, swr_free);
#undef CALL
};
const FilmCalls& Av() {
  // Made by the first call, once even when several threads come together; if a library is missing
  // it throws, and the next call tries again.
  static const FilmCalls calls;
  return calls;
}

// What the library makes, its own function ends.
template <auto End>
struct Ender {
  template <class T>
  void operator()(T* thing) const {
    // Some of these functions take the pointer's address, as av_frame_free does, others the
    // pointer itself, as sws_freeContext does.
    if constexpr (std::is_invocable_v<decltype(Av().*End), T**>) (Av().*End)(&thing);
    else (Av().*End)(thing);
  }
};
template <class T, auto End>
using Held = std::unique_ptr<T, Ender<End>>;

struct FilmTrack {
  int index = -1;   // in the file; -1 = there is none
  double unit = 0;  // seconds
  Held<AVCodecContext, &FilmCalls::avcodec_free_context> decoder;

  FilmTrack(AVFormatContext& file, AVMediaType kind) {
    const AVCodec* codec = nullptr;
    const int found = Av().av_find_best_stream(&file, kind, -1, -1, &codec, 0);
    if (found < 0 || !codec) return;
    const AVStream& stream = *file.streams[found];
    unit = av_q2d(stream.time_base);
    decoder.reset(Av().avcodec_alloc_context3(codec));
    if (Av().avcodec_parameters_to_context(decoder.get(), stream.codecpar) < 0 || Av().avcodec_open2(decoder.get(), codec, nullptr) < 0)
      return;
    // Set last, so a track whose decoder couldn't be opened counts as absent, though decoder may
    // already hold something.
    index = found;
  }
};

AVFormatContext* OpenFile(const std::string& name) {
  AVFormatContext* file = nullptr;
  if (Av().avformat_open_input(&file, name.c_str(), nullptr, nullptr) < 0) throw std::runtime_error("there is no film");
  return file;
}

}  // namespace

struct Film::Reader {
  explicit Reader(const std::string& name) : file(OpenFile(name)) {
    if (Av().avformat_find_stream_info(file.get(), nullptr) < 0) throw std::runtime_error("the film can't be read");
    pictures = std::make_unique<FilmTrack>(*file, AVMEDIA_TYPE_VIDEO);
    sounds = std::make_unique<FilmTrack>(*file, AVMEDIA_TYPE_AUDIO);
    // index is tested first, because without a track decoder may be null.
    if (pictures->index < 0 || pictures->decoder->width <= 0 || pictures->decoder->height <= 0)
      throw std::runtime_error("the film has no pictures");
    if (sounds->index >= 0) PrepareSound();
  }
  void PrepareSound() {
    AVChannelLayout stereo = AV_CHANNEL_LAYOUT_STEREO;
    AVCodecContext& from = *sounds->decoder;
    SwrContext* made = nullptr;
    Av().swr_alloc_set_opts2(&made, &stereo, AV_SAMPLE_FMT_S16, kRate, &from.ch_layout, from.sample_fmt, from.sample_rate, 0, nullptr);
    resampler.reset(made);
    // Sound that can't be converted is given up and the film goes on silent; made already belongs
    // to resampler and is freed with it.
    if (!made || Av().swr_init(made) < 0) sounds->index = -1;
  }

  // The next frame of whichever track has one.
  bool Next(Part& part) {
    while (true) {
      if (Take(*pictures)) return ToPicture(part);
      if (sounds->index >= 0 && Take(*sounds)) return ToSound(part);
      // Asked only after both decoders, so the frames they still held at the end of the file come
      // out first.
      if (isOver) return false;
      Feed();
    }
  }
  bool Take(FilmTrack& track) { return Av().avcodec_receive_frame(track.decoder.get(), frame.get()) >= 0; }
  void Feed() {
    isOver = Av().av_read_frame(file.get(), packet.get()) < 0;
    for (FilmTrack* track : {pictures.get(), sounds.get()}) {
      if (track->index < 0) continue;
      if (isOver) Av().avcodec_send_packet(track->decoder.get(), nullptr);  // gives out what it still holds
      else if (packet->stream_index == track->index) Av().avcodec_send_packet(track->decoder.get(), packet.get());
    }
    Av().av_packet_unref(packet.get());
  }

  bool ToPicture(Part& part) {
    const int width = pictures->decoder->width, height = pictures->decoder->height;
    // sws_getCachedContext keeps the old scaler if sizes and format still fit, else frees it and
    // makes another. So release gives it away; with get it could be freed twice.
    scaler.reset(Av().sws_getCachedContext(scaler.release(), frame->width, frame->height, static_cast<AVPixelFormat>(frame->format), width,
                                           height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr));
    part.at = static_cast<double>(frame->best_effort_timestamp) * pictures->unit;
    part.sound.clear();
    // Four bytes a pixel: 640 by 360 takes 921600 bytes, in rows of 2560.
    part.picture.resize(static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4);
    std::uint8_t* rows[] = {part.picture.data()};
    const int strides[] = {width * 4};
    Av().sws_scale(scaler.get(), frame->data, frame->linesize, 0, frame->height, rows, strides);
    return true;
  }
  bool ToSound(Part& part) {
    part.at = static_cast<double>(frame->best_effort_timestamp) * sounds->unit;
    part.picture.clear();
    // An upper limit in samples for each channel, so there is room for twice as many values. 1024
    // samples that come out fill 2048 values; a failed conversion leaves the sound empty.
    const int room = Av().swr_get_out_samples(resampler.get(), frame->nb_samples);
    part.sound.resize(static_cast<std::size_t>(room) * 2);
    auto* out = reinterpret_cast<std::uint8_t*>(part.sound.data());
    const int got =
        Av().swr_convert(resampler.get(), &out, room, const_cast<const std::uint8_t**>(frame->extended_data), frame->nb_samples);
    part.sound.resize(static_cast<std::size_t>(std::max(got, 0)) * 2);
    return true;
  }

  Held<AVFormatContext, &FilmCalls::avformat_close_input> file;
  Held<AVFrame, &FilmCalls::av_frame_free> frame{Av().av_frame_alloc()};
  Held<AVPacket, &FilmCalls::av_packet_free> packet{Av().av_packet_alloc()};
  Held<SwsContext, &FilmCalls::sws_freeContext> scaler;
  Held<SwrContext, &FilmCalls::swr_free> resampler;
  std::unique_ptr<FilmTrack> pictures, sounds;
  bool isOver = false;
};

Film::Film(const std::string& file) : reader_(std::make_unique<Reader>(file)) {}
Film::~Film() = default;

int Film::Width() const { return reader_->pictures->decoder->width; }
int Film::Height() const { return reader_->pictures->decoder->height; }
// The file counts in millionths of a second, so 2500000 becomes 2.5; an unknown length is negative
// there and becomes 0.
double Film::Length() const { return static_cast<double>(std::max<std::int64_t>(reader_->file->duration, 0)) / AV_TIME_BASE; }
bool Film::Next(Part& part) { return reader_->Next(part); }

void Film::Rewind() {
  Av().av_seek_frame(reader_->file.get(), -1, 0, AVSEEK_FLAG_BACKWARD);
  // Flushing drops frames from before the jump and lets a decoder that was told of the end take
  // packets again.
  for (FilmTrack* track : {reader_->pictures.get(), reader_->sounds.get()})
    if (track->index >= 0) Av().avcodec_flush_buffers(track->decoder.get());
  reader_->isOver = false;
}

}  // namespace engine
