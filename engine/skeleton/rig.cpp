/*
 * Loads rigs and skins from their packed files and hands them out as shared objects.
 * SkeletonData::Load builds a Rig by name, and the Rig constructor turns names into indices and
 * works out its per-bone tables once, so that a frame needs no text search. Skins follow later:
 * FindSkin reads one when it is first asked for, checks its indices against the rig and only then
 * loads its textures. Both caches hold weak pointers, so a rig or skin lives as long as somebody
 * uses it and is read again after that.
 */
#include "engine/skeleton/rig.h"

#include <algorithm>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/draw/pack.h"
#include "engine/draw/texture.h"

namespace engine {
namespace {

using Bytes = std::shared_ptr<const std::string_view>;

bool Unpack(const Bytes& bytes, SkinData& skin, ReadContext& context) {
  // With exceptions switched off, broken CBOR gives a discarded value, which the next line turns
  // into false, instead of a throw.
  const Json json = Json::from_cbor(*bytes, true, false);
  if (json.is_discarded()) return false;
  ReadJson(json, skin, context);
  return true;
}
// The two overloads let ReadPacked choose the format by the type of the record.
bool Unpack(const Bytes& bytes, RigFile& rig, ReadContext& context) { return UnpackRig(bytes, rig, context); }

// Reads one packed file; none and a log line when it is missing or damaged.
template <class T>
bool ReadPacked(const std::filesystem::path& path, T& record) {
  const Bytes bytes = Files::Map(path);
  if (!bytes) return Log::Error("missing file", path.string()), false;
  FileContext context(path.filename());
  return Unpack(bytes, record, context) || (Log::Error("damaged file", path.string()), false);
}

// A damaged file may still read well.
bool Fits(const SkinData& skin, const RigFile& rig) {
  const auto isIn = [](int index, const auto& list) { return index >= 0 && index < static_cast<int>(list.size()); };
  // Pictures and parts go together by index, so their counts must be equal. A page below 0 is
  // allowed and means that there is no picture; any other index has to lie inside its list, since
  // later code uses it unchecked.
  return skin.pictures.size() == rig.parts.size() &&
         std::all_of(skin.pictures.begin(), skin.pictures.end(), [&](auto& one) { return one.page < 0 || isIn(one.page, skin.pages); }) &&
         std::all_of(skin.build.begin(), skin.build.end(), [&](auto& one) { return isIn(one.bone, rig.bones); }) &&
         std::all_of(skin.looks.begin(), skin.looks.end(), [&](auto& one) { return isIn(one.slot, rig.slots); });
}

template <class List>
auto IndexOf(const List& list) {
  // The keys are views of the names in the list, so the list must outlive the index and its names
  // must not change.
  std::unordered_map<std::string_view, int> index;
  // For a name that occurs twice, emplace keeps the first: "a", "b", "a" gives a = 0 and b = 1.
  for (std::size_t i = 0; i < list.size(); ++i) index.emplace(list[i].name, static_cast<int>(i));
  return index;
}
int Found(const std::unordered_map<std::string_view, int>& index, std::string_view name) {
  const auto at = index.find(name);
  return at == index.end() ? -1 : at->second;
}
template <class List>
std::vector<std::string> NamesOf(const List& list) {
  std::vector<std::string> names;
  for (const auto& one : list) names.push_back(one.name);
  return names;
}

}  // namespace

// Members are set up in the order of the class, so `file` has its final place before the three
// indices take views into it. Being const, it can't be changed under them later.
Rig::Rig(RigFile data, const std::vector<std::shared_ptr<const SkinData>>& skins)
    : file(std::move(data)),
      bones_(IndexOf(file.bones)),
      slots_(IndexOf(file.slots)),
      animations_(IndexOf(file.animations)),
      given_(skins) {
  // skins_ holds them weakly; given_ is what keeps them alive as long as the rig.
  for (const auto& skin : given_) skins_[skin->name] = skin;
  paws.assign(file.bones.size(), -1);
  isEye.resize(file.bones.size());
  isMark.resize(file.bones.size());
  isSoft.resize(file.bones.size());
  softBelow.assign(file.bones.size(), -1);
  const bool hasLongTail = FindBone("tail-4") >= 0;
  // A bone that has a Stand timeline in some animation is a paw, and it is entered at its parent:
  // if bone 7 hangs below bone 6, paws[6] becomes 7. Walks compares against this.
  for (const AnimationData& animation : file.animations)
    for (const BoneTimeline& line : animation.bones)
      if (line.channel == static_cast<int>(Channel::Stand)) paws[file.bones[line.bone].parent] = line.bone;
  for (std::size_t i = 0; i < file.bones.size(); ++i) {
    isEye[i] = file.bones[i].name == "eye-near" || file.bones[i].name == "eye-far";
    isMark[i] = file.bones[i].name == "mark";
    const std::string& name = file.bones[i].name;
    // With tail-1 to tail-4, all but tail-1 are soft. A tail without a tail-4 has no soft bones at
    // all.
    isSoft[i] = (name.starts_with("ear-") && name.ends_with("-tip")) || (hasLongTail && name.starts_with("tail-") && name != "tail-1");
    if (isSoft[i]) softBelow[file.bones[i].parent] = static_cast<int>(i);
  }
}

// The result points into `file` and is valid only while the rig lives.
const AnimationData* Rig::FindAnimation(std::string_view name) const {
  const int at = Found(animations_, name);
  return at < 0 ? nullptr : &file.animations[at];
}
float Rig::Duration(std::string_view animation) const {
  const AnimationData* found = FindAnimation(animation);
  return found ? found->duration : 0;
}
int Rig::FindBone(std::string_view name) const { return Found(bones_, name); }
int Rig::FindSlot(std::string_view name) const { return Found(slots_, name); }

std::vector<std::string> Rig::AnimationNames() const { return NamesOf(file.animations); }
std::vector<std::string> Rig::SlotNames() const { return NamesOf(file.slots); }
std::vector<std::string> Rig::BoneNames() const { return NamesOf(file.bones); }
// The set drops repeated names and leaves the rest sorted.
std::vector<std::string> Rig::EventNames() const {
  std::set<std::string> names;
  for (const AnimationData& animation : file.animations)
    for (const EventKey& event : animation.events) names.insert(event.name);
  return {names.begin(), names.end()};
}

std::shared_ptr<const SkinData> Rig::FindSkin(std::string_view name) const {
  // Given skins are found here even if the rig file doesn't list them. An expired entry falls
  // through and is read again.
  if (const auto known = skins_.find(name); known != skins_.end())
    if (auto skin = known->second.lock()) return skin;
  if (std::find(file.skins.begin(), file.skins.end(), name) == file.skins.end()) return nullptr;
  auto skin = std::make_shared<SkinData>();
  const std::filesystem::path path = Files::Shipped() / "rigs" / file.name / (std::string(name) + ".skin");
  if (!ReadPacked(path, *skin)) return nullptr;
  if (!Fits(*skin, file)) return Log::Error("doesn't fit its rig", path.string()), nullptr;
  // One entry is added per page, even for a page that failed to load, so that picture.page fits
  // both lists.
  for (const std::string& page : skin->pages) skin->textures.push_back(LoadPage(page));
  for (PictureData& picture : skin->pictures) {
    if (picture.page < 0) continue;
    if (const auto& texture = skin->textures[picture.page]) picture.outline = texture->OutlineOf(picture.uvMin, picture.uvMax);
    else picture.page = -1;  // logged; the rest is still seen
  }
  skins_[skin->name] = skin;
  return skin;
}

std::shared_ptr<const SkeletonData> SkeletonData::Load(const std::string& name) {
  static std::map<std::string, std::weak_ptr<const Rig>> loaded;
  // A name seen for the first time gets an empty entry here, whose lock gives null, so loading
  // goes on.
  if (auto known = loaded[name].lock()) return known;
  RigFile file;
  if (!ReadPacked(Files::Shipped() / "rigs" / (name + ".rig"), file)) return nullptr;
  auto rig = std::make_shared<const Rig>(std::move(file));
  loaded[name] = rig;
  return rig;
}

}  // namespace engine
