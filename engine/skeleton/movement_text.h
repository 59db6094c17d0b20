#pragma once
// Reads the text of one movement.

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/ease.h"
#include "engine/skeleton/motion_library.h"

namespace engine {

class MotionLibrary::Reader {
 public:
  Reader(MotionLibrary& library, std::string place) : library_(library), place_(std::move(place)) {}
  std::shared_ptr<const Movement> Read(const Json& text);

 private:
  using Offset = Skeleton::Pose::Offset;
  struct Change {  // of one joint in a key, and which of its channels it names
    Offset offset;
    unsigned named = 0;
  };
  using Changes = std::map<int, Change>;
  struct Key {
    float time = 0;
    int ease = MotionCurve::kFlow;
    bool whole = false;  // what it doesn't name is at rest
    Changes changes;
  };

  void ReadKeys(const Json& text);
  void ReadKey(const Json& text, Key& key);
  void ReadTime(const Json& text, Key& key);
  void ReadPose(const Json& name, float amount, Key& key);
  void ReadPart(const std::string& name, const Json& value, float amount, Key& key);
  void ReadSlot(const std::string& name, const Json& value, const Key& key);
  void ReadOrder(const Json& text, float time);
  void ReadEvents(const Json& text, float time);
  void ReadSwings(const Json& text);
  void ReadSteps(const Json& text);
  void ReadUses(const Json& text);
  void ReadUse(const Json& text);
  void MakeLines(const std::vector<Key>& keys);

  // The joints that a name means, with a factor for each: groups may turn some of theirs the other way.
  std::vector<std::pair<int, float>> Joints(const std::string& name);
  Change ReadChange(const Json& value, float amount);
  void AddChange(Changes& changes, int bone, const Change& change, float factor);
  Movement::SlotLine& SlotLineOf(int slot);
  float Number(const Json& object, const char* word, float otherwise);
  void Problem(const std::string& text);
  // Only these words may stand in the object.
  void CheckWords(const Json& object, std::initializer_list<std::string_view> words);

  // Names the place while something inside is read.
  struct Inside {
    Inside(Reader& reader, const std::string& where) : reader_(reader), length_(reader.place_.size()) { reader.place_ += " / " + where; }
    ~Inside() { reader_.place_.resize(length_); }
    Reader& reader_;
    std::size_t length_;
  };

  MotionLibrary& library_;
  std::string place_;
  bool hasLength_ = false;  // otherwise it is as long as what it holds
  std::shared_ptr<Movement> movement_ = std::make_shared<Movement>();
};

}  // namespace engine
