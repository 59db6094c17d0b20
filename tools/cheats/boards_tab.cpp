// The console's Boards tab: draws a board for Match2, plays it at once, and saves it for content. A touch on a cell makes it the next kind.

#include "game/minigames/match2/layout_creator.h"
#include "game/minigames/match2/level_manager.h"
#include "tools/console/debug_console.h"

namespace {

using namespace Match2;
using Quillon::Utils::Debug::Console::DebugConsole;
using Quillon::Utils::Debug::Console::Page;

// Both live and end with the game's scene.
LayoutCreator& Creator() {
  // The creator sits on the level generator's own object and is added at the first call. Later
  // calls find the same one, so a drawn board outlasts refills of the page.
  engine::Object& levels = LevelGenerator::instance->object();
  auto* creator = levels.Get<LayoutCreator>();
  return creator ? *creator : levels.Add<LayoutCreator>();
}

// Looks the board in play up by the layout name in the current level's configuration and hands its
// layout to the creator before the copy is made.
void CopyPresentBoard() {
  const std::string name = LevelGenerator::instance->levelData->levelConfig.layoutName;
  if (engine::Object* board = LevelGenerator::instance->object().Find(name)) Creator().layoutToCopy = board->Get<LevelLayout>();
  Creator().CopyLayout();
}

void Play() {
  LevelManager& game = *LevelManager::instance;
  // A level that came without a layout gets one on a new object below the generator. The level
  // manager keeps it, so the next Play writes into the same one.
  if (!game.levelLayout) game.levelLayout = engine::Object::Create("Drawn", &LevelGenerator::instance->object()).Add<LevelLayout>();
  // The lines and the override flag are set before the restart, so that the restarted level
  // already finds the drawn board.
  game.levelLayout->tileLines = Creator().TileLines();
  game.overrideLayout = true;
  game.RestartLevel();
  DebugConsole::instance->console->ShowHideButtons();  // the board lies below it
}

void FillBoards(Page& page) {
  // The rows of cells are built for one size, so the page must be filled again when the size
  // changes, for example when the text goes from "5 5" to "6 5".
  page.RefillWhen([] { return LevelManager::instance ? engine::Format("{0} {1}", Creator().width, Creator().height) : ""; });
  if (!LevelManager::instance) return page.Text("Boards are drawn while Match2 is played.");
  LayoutCreator& creator = Creator();
  // Each slider changes one side and passes the other on as it is.
  page.Slider(
      "Columns", 1, 9, [] { return static_cast<float>(Creator().width); },
      [](float columns) { Creator().Resize(static_cast<int>(columns), Creator().height); }, 1);
  page.Slider(
      "Lines", 1, 9, [] { return static_cast<float>(Creator().height); },
      [](float lines) { Creator().Resize(Creator().width, static_cast<int>(lines)); }, 1);
  page.Buttons({{"Empty", [] { Creator().ResetValues(); }, {}, {}},
                {"Copy this board", CopyPresentBoard, {}, {}},
                {"Play", Play, {}, {}},
                {"Save", [] { engine::Log::Message("The board is saved: " + Creator().SaveAsPrefab().string()); }, {}, {}}});
  for (std::size_t line = 0; line < creator.rows.size(); ++line) {
    std::vector<Page::Action> cells;
    // The actions keep the line and column, not a reference to the cell, because a resize may move
    // or drop cells while the buttons still exist.
    for (std::size_t column = 0; column < creator.rows[line].cells.size(); ++column)
      cells.push_back({[line, column] { return Creator().TileLines().at(line).substr(column, 1); },
                       [line, column] {
                         GridTileType& cell = Creator().rows.at(line).cells.at(column);
                         // The kinds are stepped through by their numbers: bombV is the last and
                         // leads back to n. A kind added behind bombV would not be reached by
                         // touching.
                         cell = cell == GridTileType::bombV ? GridTileType::n : static_cast<GridTileType>(static_cast<int>(cell) + 1);
                       },
                       {},
                       {}});
    page.Buttons(std::move(cells));
    // The row just added is the last child of the list.
    page.list->Child(page.list->ChildCount() - 1).Get<engine::Layout>()->cell = {84, 50};  // so that a line stays one
  }
  page.Entry(
      "Name", [] { return Creator().fileName; }, [](const std::string& name) { Creator().fileName = name; });
}

// The tab makes itself known while static objects are initialised; the constant exists only for
// that call.
[[maybe_unused]] const bool areBoardsKnown = DebugConsole::AddDefaultTab({.order = 86, .name = "Boards", .fill = FillBoards});

}  // namespace
