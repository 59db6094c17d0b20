#pragma once

#include <filesystem>
#include <string>

namespace club {

// A film of a drawing's piece that moves (see moving_drawing.h), with a sound as long as itself. Throws std::runtime_error.
void MakeBannerFilm(const std::filesystem::path& drawing, const std::string& piece, const std::filesystem::path& sound,
                    const std::filesystem::path& film);

}  // namespace club
