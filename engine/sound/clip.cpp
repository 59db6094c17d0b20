#include <sndfile.h>

#include <algorithm>
#include <filesystem>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/sound/output.h"

namespace engine {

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
    SF_INFO info{};
    known.file = plain + ".ogg";
    SNDFILE* opened = sf_open(known.file.c_str(), SFM_READ, &info);
    if (!opened) opened = sf_open((known.file = plain + ".flac").c_str(), SFM_READ, &info);  // a loop
    if (!opened) {
      heard.erase(found);
      Log::Error("there is no sound named \"" + name + "\"", plain);
      return nullptr;
    }
    sf_close(opened);
    known.length = static_cast<float>(static_cast<double>(info.frames) / info.samplerate);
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
