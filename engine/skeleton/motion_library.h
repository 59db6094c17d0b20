#pragma once
// MotionLibrary: the texts of content/motions, as far as they concern one rig, made into movements.
// content/motions/README.md tells how they are written. Whatever doesn't fit is named with its file and
// place, and the rest goes on without it.

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "engine/skeleton/movement.h"

namespace engine {

// A part that hangs loosely: it follows late whatever carries it, like a weight on a spring.
struct LoosePart {
  int bone;
  Vec2 towards;       // from the joint to the weight, art pixels, y up
  float stiff, damp;  // of the spring: per second squared, per second
  float hang;         // how much of its carrier's tilt it doesn't share, 0..1
  float most;         // degrees
};

class MotionLibrary {
 public:
  MotionLibrary(const RigFile& rig, const std::vector<MotionSource>& sources, std::vector<std::string>& problems);

  struct Named {
    std::string name;
    std::shared_ptr<const Movement> movement;
    float speed = 1, amount = 1, loose = 1;
    bool growth = false;
  };
  std::vector<Named> Animations();
  const std::vector<LoosePart>& LooseParts() const { return loose_; }

 private:
  struct Text {  // something described, and where that stands
    const Json* json;
    std::string place;
    int reach;  // for how many rigs; what is said for fewer counts more
  };
  using Texts = std::map<std::string, Text, std::less<>>;
  class Reader;  // engine/skeleton/movement_text.cpp

  void ReadFile(const std::string& file, const Json& json);
  void Collect(const Json& section, const std::string& place, int reach, Texts& into);
  void ReadLoose(const Text& text);
  void ReadAnimation(const std::string& pattern, const Text& text, const std::string& stage, std::vector<Named>& all);
  std::string Expand(const std::string& text) const;  // "{rig}" and "{stage}" become their names
  std::shared_ptr<const Movement> Find(const std::string& name, const std::string& user);

  void Problem(const std::string& place, const std::string& text) { problems_.push_back(place + ": " + text); }
  int FindBone(std::string_view name) const;
  int FindSlot(std::string_view name) const;

  const RigFile& rig_;
  std::vector<std::string>& problems_;
  std::vector<std::unique_ptr<Json>> files_;
  Texts groups_, poses_, movements_, animations_, looseTexts_;
  std::set<std::string, std::less<>> elsewhere_;  // joints and slots that other rigs of the same file have
  std::string stage_;                             // put in for "{stage}"
  std::vector<LoosePart> loose_;
  std::map<std::string, std::shared_ptr<const Movement>> read_;
};

}  // namespace engine
