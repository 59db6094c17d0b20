#pragma once
// A puppy of few joints and parts, with the places that its drawing has.

#include <cmath>

#include "engine/skeleton/pose.h"

namespace engine {

inline RigFile SmallRig() {
  RigFile rig;
  rig.name = "puppy";
  rig.bones = {{"root", -1, {0, 0}}, {"body", 0, {-6, 84}}, {"chest", 1, {40, 92}},  {"head", 2, {42, 150}},
               {"leg", 2, {32, 64}}, {"paw", 4, {35, 14}},  {"tail", 1, {-74, 100}}, {"eye-near", 3, {12, 205}}, {"mark", 4, {32, 44}}};
  rig.slots = {{"tail", {"on"}, 0}, {"body", {"on"}, 0}, {"eyes", {"open", "closed", "happy"}, 0}, {"dirt", {"mud"}, -1}};
  rig.parts = {{"tail", 6, 0, {0}}, {"body", 1, 1, {0}}, {"eyes-open", 3, 2, {0}}, {"eyes-shut", 3, 2, {1, 2}}, {"dirt", 1, 3, {0}}};
  rig.skins = {"plain"};
  return rig;
}

inline std::shared_ptr<SkinData> PlainSkin(const RigFile& rig, std::string name = "plain") {
  auto skin = std::make_shared<SkinData>();
  skin->name = std::move(name);
  for (std::size_t i = 0; i < rig.parts.size(); ++i) skin->pictures.push_back({0, {0, 0}, {1, 1}, {-10, 0}, {20, 20}});
  return skin;
}

// A rig with these motions; problems end up in `problems` when given and must not exist otherwise.
inline std::shared_ptr<const Rig> RigWith(const std::string& motions, std::vector<std::string>* problems = nullptr) {
  RigFile rig = SmallRig();
  std::vector<std::string> found;
  rig.animations = CompileMotions(rig, {{"puppy.json", motions}}, found);
  if (problems) *problems = found;
  else if (!found.empty()) throw std::runtime_error(found.front());
  return std::make_shared<const Rig>(rig, std::vector<std::shared_ptr<const SkinData>>{PlainSkin(rig)});
}

}  // namespace engine
