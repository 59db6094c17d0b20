#include <sndfile.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/sound/output.h"

namespace engine {
namespace {

// A clip's last page tells how many samples lie before its end, its first one how many make a second. Opening it to play would take ten times
// as long, and a tap's sound is asked for within its frame. 0 when it is none of ours.
float LengthOfOgg(const std::string& file) {
  constexpr std::size_t kRate = 40, kSamples = 6, kLargestPage = 65'307;
  std::ifstream stream(file, std::ios::binary);
  char head[kRate + 4];
  if (!stream.read(head, sizeof head) || std::string_view(head + 28, 7) != "\1vorbis") return 0;
  const auto size = std::size_t(stream.seekg(0, std::ios::end).tellg());
  std::string end(std::min(size, kLargestPage), '\0');
  stream.seekg(std::streamoff(size - end.size())).read(end.data(), std::streamsize(end.size()));
  const std::size_t last = end.rfind("OggS");
  if (last == end.npos || last + kSamples + 8 > end.size()) return 0;
  std::int32_t rate = 0;
  std::int64_t samples = 0;
  std::memcpy(&rate, head + kRate, sizeof rate);
  std::memcpy(&samples, end.data() + last + kSamples, sizeof samples);
  return rate > 0 ? float(double(samples) / rate) : 0;
}

float LengthOfLoop(const std::string& file) {
  SF_INFO info{};
  SNDFILE* opened = sf_open(file.c_str(), SFM_READ, &info);
  if (!opened) return 0;
  sf_close(opened);
  return float(double(info.frames) / info.samplerate);
}

}  // namespace

std::shared_ptr<const AudioClip> AudioClip::Load(const std::string& name) {
  struct Known {
    float length = 0;
    std::string file;
    std::weak_ptr<const AudioClip> clip;
  };
  static std::map<std::string, Known> heard;  // opening a file only for its length would cost every bark and step a part of its frame
  const std::string plain = (Files::Shipped() / "sounds" / name).string();
  const auto [found, isNew] = heard.try_emplace(plain);
  Known& known = found->second;
  if (auto clip = known.clip.lock()) return clip;

  if (isNew) {
    known.length = LengthOfOgg(known.file = plain + ".ogg");
    if (known.length <= 0) known.length = LengthOfLoop(known.file = plain + ".flac");
    if (known.length <= 0) {
      heard.erase(found);
      Log::Error("there is no sound named \"" + name + "\"", plain);
      return nullptr;
    }
  }
  auto clip = std::make_shared<AudioClip>();
  clip->name = name;
  clip->length = known.length;
  clip->samples = std::make_shared<Samples>(known.file);
  known.clip = clip;
  return clip;
}

const std::vector<std::string>& AudioClip::Names() {
  static std::vector<std::string> names;
  static std::filesystem::path read;  // the folder they are from
  const std::filesystem::path folder = Files::Shipped() / "sounds";
  if (std::exchange(read, folder) == folder) return names;
  names.clear();
  std::error_code none;
  for (const auto& file : std::filesystem::directory_iterator(folder, none))
    if (file.path().extension() == ".ogg" || file.path().extension() == ".flac") names.push_back(file.path().stem().string());
  std::sort(names.begin(), names.end());
  return names;
}

}  // namespace engine
