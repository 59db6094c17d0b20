#pragma once
// Which sounds nobody plays. Content and program name sounds in many ways: whole, as a family, put together from parts. So this looks
// for the names themselves, in every file of the content and in the running program.

#include <string>
#include <vector>

namespace engine {

std::vector<std::string> UnplayedSounds();  // families by their base name, in order

}  // namespace engine
