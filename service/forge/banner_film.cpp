/*
 * Turns one piece of a drawing into a five-second film. The drawing is read once; for each picture
 * DrawingAt sets its moving elements to that moment, the piece is painted and laid on an opaque
 * ground, and a FilmWriter takes it together with the sound. Pictures are painted side by side in
 * batches but added strictly in order, since the writer tells a picture's time only by how many
 * came before.
 */
#include "service/forge/banner_film.h"

#include <algorithm>
#include <future>
#include <thread>

#include "engine/base/files.h"
#include "engine/forge/painter.h"
#include "service/forge/film_writer.h"
#include "service/forge/moving_drawing.h"

namespace club {
namespace {

constexpr int kSeconds = 5, kPicturesPerSecond = 20;

// Films know no transparency: the corners get the colour of the club's page.
void FillCorners(engine::Pixels& pixels) {
  constexpr std::uint8_t kPage[] = {246, 239, 252};
  // The colours count as already multiplied by their alpha, so only the page's share is added:
  // alpha 0 with colour 0 gives the page's colour, alpha 255 changes nothing.
  for (std::size_t i = 0; i < pixels.rgba.size(); i += 4)
    for (std::size_t c = 0; c < 3; ++c)
      pixels.rgba[i + c] = static_cast<std::uint8_t>(pixels.rgba[i + c] + kPage[c] * (255 - pixels.rgba[i + 3]) / 255);
}

}  // namespace

void MakeBannerFilm(const std::filesystem::path& file, const std::string& name, const std::filesystem::path& sound,
                    const std::filesystem::path& film) {
  forge::Problems problems;
  const auto drawing = forge::Drawing::Read(file.string(), engine::Files::Read(file).value_or(""), problems);
  if (!drawing) throw std::runtime_error(file.string() + ": no drawing");
  const auto piece = std::ranges::find(drawing->pieces, name, &forge::Piece::name);
  if (piece == drawing->pieces.end() || !piece->box) throw std::runtime_error(file.string() + ": there is no piece " + name);

  const std::string text = drawing->Text();
  const auto paint = [&](int picture) {
    // Runs from 0 to 0.99 and never reaches 1, which would show picture 0 again.
    const double moment = static_cast<double>(picture) / (kSeconds * kPicturesPerSecond);
    const forge::Painter painter(DrawingAt(text, moment, piece->box->bottom - piece->box->top), drawing->view, 1);
    engine::Pixels pixels = painter.Paint({piece->id}, *piece->box, 0).pixels;
    FillCorners(pixels);
    return pixels;
  };

  std::filesystem::create_directories(film.parent_path());
  const FilmSound tune = FilmSound::Read(sound.string());
  std::unique_ptr<FilmWriter> writer;
  // The number of cores may be reported as 0. A batch also limits how many painted pictures are in
  // memory at once.
  const int together = static_cast<int>(std::max(1u, std::thread::hardware_concurrency()));
  for (int first = 0; first < kSeconds * kPicturesPerSecond; first += together) {
    std::vector<std::future<engine::Pixels>> painted;
    for (int i = first; i < std::min(first + together, kSeconds * kPicturesPerSecond); ++i)
      painted.push_back(std::async(std::launch::async, paint, i));
    for (auto& one : painted) {
      // Rethrows here what went wrong in the painting thread.
      const engine::Pixels pixels = one.get();
      if (!writer) writer = std::make_unique<FilmWriter>(film.string(), pixels.width, pixels.height, kPicturesPerSecond, tune);
      writer->Add(pixels);
    }
  }
  writer->Finish();
}

}  // namespace club
