#pragma once
// Forms: the kinds of screen that content is made for. A screen is written once, as it looks in most places; where one kind needs something
// else, the object says so beside its other values:
//
//   { "name": "Card", "components": { "Rectangle": { "size": [760, 560] } },
//     "when": { "upright": { "components": { "Rectangle": { "size": [660, 720] } } },
//               "upright tablet": { "children": [ { "name": "Paws", "active": true } ] } } }
//
// Such changes work like those of an object that is made from a template. Each counts when all of its words hold, later ones over earlier
// ones. What a template says for a kind of screen still gives way to whoever uses the template.

#include <string>
#include <vector>

namespace engine {

struct Forms {
  // The words that hold from now on. Whoever knows the screen says it before anything is made that asks for them.
  static void Set(std::vector<std::string> words);
  // All words that can hold, so that the check of content finds a mistyped one.
  static bool Offer(const std::vector<std::string>& words);
};

}  // namespace engine
