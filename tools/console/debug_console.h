#pragma once
// DebugConsole: the developers' hidden console: pages that show and change what the program knows, a line for commands, the log. It opens
// with seven taps on an invisible place at the screen's top and a text whose digest stands in KitSettings, and stays open over launches
// until the command "close". Without a digest, as the game is shipped, there is no console, and nothing of it runs.
//
// Others of this floor add pages (see tools/console/page.h) and commands:
//
//   [[maybe_unused]] static const bool isKnown = DebugConsole::AddDefaultTab({.order = 80, .name = "Saved Data", .fill = FillSavedData});
//   DebugConsole::AddTab("Settings", [](Page& page) { ... });       // while a console lives; the newest stands last
//   AT_START(ProgramStart, [] { DebugConsole::AddCommand("coins", "Adds coins: coins 500", [](const std::string& line) { ... }); });

#include "tools/console/console.h"

namespace Quillon::Utils::Debug::Console {

struct DebugConsoleCommand {
  using CommandCallback = std::function<void(const std::string& line)>;  // the whole line, beginning with the command
  std::string command, description;
  CommandCallback commandCallback;
  bool enable_on_locked_console = false;  // after the seven taps, without the access text
};

// A tab that every console has from its start on. Lower numbers stand first.
struct DefaultTab {
  int order = 0;
  std::string name;
  Page::Filling fill;
  std::string pageTemplate = "console/page";
  std::function<std::optional<engine::Color>()> warning;  // a light on the tab's button, in this colour
  void (*start)() = nullptr;                              // once the console is there, whether or not the tab is ever seen
};

class DebugConsole : public engine::Component {
 public:
  static constexpr const char* KEY_SAVED_STATE = "debug_console_enabled";
  static constexpr int CLICK_THRESHOLD = 7;
  static constexpr float INPUT_ACTIVATION_LIMIT = 15;  // seconds

  static inline engine::Ref<DebugConsole> instance;  // none in a player's game
  static inline bool console_open = false;
  engine::Ref<Console> console;
  engine::Ref<engine::InputField> input_field;

  static bool AddDefaultTab(DefaultTab tab);  // while the program is loaded
  static void AddTab(const std::string& name, Page::Filling fill);
  static engine::Object* AddTab(const std::string& name, const std::string& pageTemplate);
  static void RemoveTab(const std::string& name);
  // At any time. One of the same word takes the place of the old one.
  static void AddCommand(const std::string& command, const std::string& description, DebugConsoleCommand::CommandCallback callback,
                         bool enable_on_locked_console = false);

  void Show();
  void Close();
  void onInputFieldChange(const std::string& entered_text);  // a line was entered

  void OnCreated() override;
  void OnFirstRun() override;
  void OnFrame() override;
  void OnEnded() override;

 private:
  void InitDefaultTabs();
  void AnswerTheKit();
  void Answer(const std::string& text);
  void PrintHelp();
  void CountTaps();
  void ShowUnlockField();
  void EnterWhileClosed(const std::string& line, const DebugConsoleCommand* command);

  engine::Ref<engine::Object> view;  // all that can be seen
  int actions_couted = 0;
  bool input_active = false;
  float input_timeout = 0;
};

}  // namespace Quillon::Utils::Debug::Console
