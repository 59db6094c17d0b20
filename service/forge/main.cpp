// Makes what the club's service gives away, out of the catalogue and the drawings:
//
//   forge_club CATALOGUE ART SOUNDS OUT
//
//   OUT/games.zip              the catalogue as the game reads it (config.json), with icons and tiles
//   OUT/screenshots/ID.zip     one package for each game
//   OUT/banners/phone_top_guest.png ..., phone_top_member.mp4 ...
//   OUT/store/GAME.html, .png  what a store would show
//
// A file is only written when something in it has changed: its time is its version.

#include <malloc.h>

#include <atomic>
#include <climits>
#include <cstdio>
#include <set>
#include <thread>

#include "engine/base/crypto.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/draw/png.h"
#include "engine/forge/painter.h"
#include "service/forge/banner_film.h"

namespace {

namespace fs = std::filesystem;
using engine::Json;

constexpr double kGames = 0.7, kNews = 0.5, kBanners = 1;  // pixels per art pixel

std::string Read(const fs::path& file) {
  const auto text = engine::Files::Read(file);
  if (!text) throw std::runtime_error(file.string() + ": can't be read");
  return *text;
}

// --- pictures -----------------------------------------------------------------------------------

struct Picture {
  std::string drawing, piece;  // "club/games/icons", "puddle-post"
  double scale = 1;
  fs::path file;
};
// Splits at the first colon: "club/games/icons:puddle-post" gives the drawing and its piece.
// Without a colon, npos + 1 wraps to 0 and the whole name becomes both.
Picture PictureOf(const std::string& name, double scale, fs::path file) {
  const auto colon = name.find(':');
  return {name.substr(0, colon), name.substr(colon + 1), scale, std::move(file)};
}

void Paint(const fs::path& art, const Picture& picture) {
  const fs::path file = art / (picture.drawing + ".svg");
  forge::Problems problems;
  const auto drawing = forge::Drawing::Read(file.string(), Read(file), problems);
  if (!drawing) throw std::runtime_error(file.string() + ": no drawing");
  const auto piece = std::ranges::find(drawing->pieces, picture.piece, &forge::Piece::name);
  if (piece == drawing->pieces.end()) throw std::runtime_error(file.string() + ": there is no piece " + picture.piece);
  const forge::Painter painter(drawing->Text(), drawing->view, picture.scale);
  // A piece with a box is cut to that box; for others the painter gets the piece alone.
  const forge::Stamp stamp = piece->box ? painter.Paint({piece->id}, *piece->box, 0) : painter.Paint(piece->id);
  if (!engine::WritePng(picture.file, stamp.pixels)) throw std::runtime_error(picture.file.string() + ": can't be written");
}

// Paints on all cores. A picture that fails doesn't stop the rest, so one run reports every broken
// picture before the whole is given up.
void PaintAll(const fs::path& art, const std::vector<Picture>& pictures) {
  std::atomic<std::size_t> next = 0;
  std::atomic<bool> failed = false;
  const auto work = [&] {
    // The shared counter hands each index to exactly one thread. The exception is caught here
    // because one that leaves a thread would end the program.
    for (std::size_t i; (i = next++) < pictures.size();) try {
        Paint(art, pictures[i]);
      } catch (const std::exception& problem) {
        std::fprintf(stderr, "%s\n", problem.what());
        failed = true;
      }
  };
  std::vector<std::jthread> threads(std::max(1u, std::thread::hardware_concurrency()));
  for (std::jthread& thread : threads) thread = std::jthread(work);
  // Joins the threads, so that failed is final when it is read.
  threads.clear();
  if (failed) throw std::runtime_error("the club's media are not complete");
}

// --- the catalogue ------------------------------------------------------------------------------

std::string After(const std::string& name, char separator) { return name.substr(name.rfind(separator) + 1); }

// Plans the work: Plan writes config.json and the store pages at once, but only lists pictures and
// packages. The pictures have to be painted before the packages are packed, since they lie in the
// same folders.
class Catalogue {
 public:
  Catalogue(const fs::path& file, fs::path aside) : json_(engine::ParseJson(Read(file))), aside_(std::move(aside)) {
    if (!json_.is_object()) throw std::runtime_error(file.string() + ": no catalogue");
  }
  std::vector<Picture> pictures;
  std::vector<fs::path> packages;  // folders to be packed

  void Plan() {
    const fs::path games = aside_ / "games";
    packages.push_back(games);
    Json config{{"apps", Json::array()}};
    std::vector<int> news;
    for (const Json& game : json_.at("games")) {
      config["apps"].push_back(PlanGame(game, games));
      // Keeps the catalogue's order, which new_content then has as well.
      if (game.contains("news")) news.push_back(game.at("id"));
    }
    for (const auto& [row, list] :
         {std::pair("top", "top_games"), {"new", "new_games"}, {"recommended", "recommended_for_you"}, {"all", "all_quillclub_games"}})
      for (const char* length : {"_short", "_full"}) config[std::string(list) + length] = json_.at("rows").at(row);
    // Ids only; the texts and pictures are in each game's own entry.
    config["new_content"] = news;
    engine::Files::Write(games / "config.json", config.dump(1));
    // Twelve pictures: piece "top-member" of "club/banners-phone" becomes phone_top_member.png,
    // for example. The film of the same name is made in main.
    for (const char* screen : {"phone", "tablet"})
      for (const char* banner : {"top", "middle", "benefits"})
        for (const char* visitor : {"guest", "member"})
          pictures.push_back({std::string("club/banners-") + screen, std::string(banner) + "-" + visitor, kBanners,
                              aside_ / "banners" / (std::string(screen) + "_" + banner + "_" + visitor + ".png")});
  }

 private:
  // Returns the game's entry for config.json and lists its pictures on the way. Files, store
  // address and bundle are all named after the icon's piece, so that name must be unique among the
  // games, or one would overwrite another's files.
  Json PlanGame(const Json& game, const fs::path& package) {
    const int id = game.at("id");
    const std::string name = After(game.at("icon"), ':'), file = name + ".png";
    // The path it returns is relative to the package, so it holds wherever the archive is
    // unpacked.
    const auto add = [&](const std::string& picture, double scale, const std::string& folder) {
      pictures.push_back(PictureOf(picture, scale, package / folder / file));
      return folder + "/" + file;
    };
    std::string bundle = "com.quillon." + name + ".free";
    // puddle-post becomes puddlepost here, while the files and the store address keep the hyphen.
    std::erase(bundle, '-');
    Json app{{"id", id},
             {"app_id", 1000 + id},
             {"bundle_id", bundle},
             {"title", game.at("name")},
             {"subtitle", game.at("sentence")},
             {"description", game.at("more")},
             {"store_url", "/store/" + name},
             {"large_icon", add(game.at("icon"), kGames, "icons")},
             {"top_games_image", add(game.at("wide"), kGames, "wide")},
             {"new_games_image", add(game.at("tile"), kGames, "tiles")},
             {"similar_games", game.at("similar")}};
    // Games without news lack these fields altogether. The accent colour is the game's, not the
    // news's.
    if (const auto news = game.find("news"); news != game.end()) {
      app["new_content_image"] = add(news->at("picture"), kNews, "news");
      app["new_content_title"] = news->at("title");
      app["new_content_description_short"] = news->at("text");
      app["new_content_description_long"] = news->at("long");
      app["new_content_accent_color"] = game.at("accent");
    }
    PlanScreenshots(id, game.at("screenshots"));
    // The wide picture is painted a second time for the store page, which is not in the package.
    pictures.push_back(PictureOf(game.at("wide"), kGames, aside_ / "store" / file));
    PlanStorePage(game, name);
    return app;
  }

  void PlanScreenshots(int id, const Json& screenshots) {
    packages.push_back(aside_ / "screenshots" / std::to_string(id));
    // Pieces are counted from 1: a count of 3 needs shot-1 to shot-3 in the drawing.
    // packages.back() is the folder added just above.
    for (int i = 1; i <= screenshots.at("count").get<int>(); ++i) {
      const std::string shot = "shot-" + std::to_string(i);
      pictures.push_back({screenshots.at("drawing"), shot, kGames, packages.back() / (shot + ".png")});
    }
  }

  // The page shows the picture that PlanGame lists under the same name. Both stay outside the
  // packages and are copied by Place.
  void PlanStorePage(const Json& game, const std::string& name) {
    const std::string title = game.at("name"), sentence = game.at("sentence"), more = game.at("more"), accent = game.at("accent");
    engine::Files::Write(
        aside_ / "store" / (name + ".html"),
        "<!doctype html>\n<html lang=\"en\">\n<meta charset=\"utf-8\">\n<meta name=\"viewport\" content=\"width=device-width\">\n"
        "<title>" +
            title +
            "</title>\n<link rel=\"stylesheet\" href=\"/page.css\">\n"
            "<img src=\"/store/" +
            name + ".png\" alt=\"\">\n<h1 style=\"color: " + accent + "\">" + title +
            "</h1>\n"
            "<p><b>" +
            sentence + "</b></p>\n<p>" + more + "</p>\n<p>Soon in your store.</p>\n</html>\n");
  }

  Json json_;
  fs::path aside_;
};

// --- what has changed ---------------------------------------------------------------------------

std::string DigestOf(const fs::path& place) {
  std::vector<fs::path> files;
  for (const auto& entry : fs::recursive_directory_iterator(place))
    if (entry.is_regular_file()) files.push_back(entry.path());
  // A directory is listed in no particular order; unsorted, equal folders could give different
  // digests.
  std::ranges::sort(files);
  std::string all;
  // Names count as well as contents, so a renamed file is a change. They are relative, so moving
  // the whole folder is none.
  for (const fs::path& file : files) all += file.lexically_relative(place).string() + engine::ToHex(engine::Sha512(Read(file)));
  return engine::ToHex(engine::Sha512(all));
}

// Compares the folder's contents with those packed last time, so an unchanged archive keeps its
// time.
void Pack(const fs::path& folder, const fs::path& archive) {
  const fs::path remembered = archive.string() + ".digest";
  const std::string digest = DigestOf(folder);
  // A digest that can't be read equals none, so the folder is packed again.
  if (!fs::exists(archive) || engine::Files::Read(remembered) != digest) {
    fs::create_directories(archive.parent_path());
    if (!engine::Zip::Pack(folder, archive)) throw std::runtime_error(archive.string() + ": can't be packed");
    // Written only after packing has worked; otherwise a failure would pass for an up-to-date
    // archive next time.
    engine::Files::Write(remembered, digest);
  }
  // Place copies whatever is left, and loose files of a package don't belong in the output.
  fs::remove_all(folder);
}

// Copies new and different files only, leaving the time of equal ones alone. Files in the output
// that are no longer made stay there.
void Place(const fs::path& aside, const fs::path& out) {
  for (const auto& entry : fs::recursive_directory_iterator(aside)) {
    const fs::path place = out / entry.path().lexically_relative(aside);
    if (entry.is_regular_file() && engine::Files::Read(place) != Read(entry.path())) engine::Files::Write(place, Read(entry.path()));
  }
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 5) return std::fputs("forge_club CATALOGUE ART SOUNDS OUT\n", stderr), 1;
  // Each picture takes several surfaces as large as the drawing. Memory that was given back would come back page by page.
  mallopt(M_MMAP_THRESHOLD, 1 << 30), mallopt(M_TRIM_THRESHOLD, INT_MAX), mallopt(M_TOP_PAD, 64 << 20);
  const fs::path art = arguments[2], sounds = arguments[3], out = arguments[4], aside = out / "making";
  const fs::path tune = sounds / "music-club-welcome.ogg", version = out.string() + ".version";
  try {
    // Everything the results depend on has to be in this digest, or a change would go unnoticed.
    // Of the drawings, only those below "club" count.
    const std::string made = engine::ToHex(engine::Sha512(FORGE_VERSION + Read(arguments[1]) + Read(tune) + DigestOf(art / "club")));
    if (fs::exists(out) && engine::Files::Read(version) == made) return 0;
    // What a broken run left behind would otherwise be packed too.
    fs::remove_all(aside);
    Catalogue catalogue(arguments[1], aside);
    catalogue.Plan();
    PaintAll(art, catalogue.pictures);
    // Comes after PaintAll has joined its threads, as each film uses all cores itself.
    for (const std::string screen : {"phone", "tablet"})
      club::MakeBannerFilm(art / ("club/banners-" + screen + ".svg"), "top-member", tune,
                           aside / "banners" / (screen + "_top_member.mp4"));
    // making/screenshots/7 becomes screenshots/7.zip. Packing comes before Place because it
    // removes the folders.
    for (const fs::path& package : catalogue.packages) Pack(package, out / (package.lexically_relative(aside).string() + ".zip"));
    Place(aside, out);
    fs::remove_all(aside);
    // Comes last, so that a run that fails earlier is repeated and not taken for finished.
    engine::Files::Write(version, made);
  } catch (const std::exception& problem) {
    return std::fprintf(stderr, "%s\n", problem.what()), 1;
  }
}
