/*
 * Moves the console between closed, waiting for a line (input_active) and open (console_open).
 * OnFrame counts taps and ends the wait when its time is up; onInputFieldChange passes a line to a
 * command or, while closed, to EnterWhileClosed. Commands and default tabs live in static lists
 * outside the component, so they can be registered before it exists; OnCreated then builds the
 * view and makes the default tabs.
 */
#include "tools/console/debug_console.h"

#include "kit/core/console.h"
#include "kit/core/kit_settings.h"
#include "kit/core/saved_data.h"
#include "tools/console/logs.h"

namespace Quillon::Utils::Debug::Console {

// Where the taps belong, as parts of the screen. No scene has a button or a toy there.
static constexpr engine::Box2 kTapArea{{0.46f, 0.93f}, {0.54f, 1}};

// --- commands -----------------------------------------------------------------------------------

static std::vector<DebugConsoleCommand>& KnownCommands() {
  static std::vector<DebugConsoleCommand> commands;  // some register while the program is loaded
  return commands;
}

// The pointer leads into the vector, so it is good only until another command is added.
static const DebugConsoleCommand* FindCommand(const std::string& word) {
  const auto found = std::ranges::find(KnownCommands(), word, &DebugConsoleCommand::command);
  return found == KnownCommands().end() ? nullptr : &*found;
}
void DebugConsole::AddCommand(const std::string& command, const std::string& description, DebugConsoleCommand::CommandCallback callback,
                              bool enable_on_locked_console) {
  DebugConsoleCommand added{command, description, std::move(callback), enable_on_locked_console};
  const auto same = std::ranges::find(KnownCommands(), command, &DebugConsoleCommand::command);
  // Replacing in place keeps the command's position in the help text.
  if (same != KnownCommands().end()) *same = std::move(added);
  else KnownCommands().push_back(std::move(added));
}

// Where whoever typed sees it.
void DebugConsole::Answer(const std::string& text) {
  // Shown in full, so that an answer of many lines, such as the help, can be read without a tap.
  Logs::Print(text).show_full = true;
  console->ShowCustomTab("Logs");
}
void DebugConsole::PrintHelp() {
  std::string text = "List of all available commands:";
  for (const DebugConsoleCommand& one : KnownCommands()) text += "\n'" + one.command + "' - " + one.description;
  Answer(text);
}

void DebugConsole::onInputFieldChange(const std::string& entered_text) {
  const std::string line = entered_text;  // the field's own, which is emptied now
  input_field->Set("", false);
  // "coins 500" gives "coins". Without a space, find returns npos and the whole line is the word.
  // An empty line, or one that begins with a space, gives an empty word, which gets no "not found"
  // answer.
  const std::string word = line.substr(0, line.find(' '));
  const DebugConsoleCommand* command = FindCommand(word);
  if (!console_open) EnterWhileClosed(line, command);
  else if (command) DebugConsoleCommand(*command).commandCallback(line);  // a copy: it may register others
  else if (!word.empty()) Answer("Command '" + word + "' not found, use 'help' to get all commands");
  // Checked anew, because the line may just have opened or closed the console.
  if (console_open) input_field->Focus();  // for the next one
}
void DebugConsole::EnterWhileClosed(const std::string& line, const DebugConsoleCommand* command) {
  // The digest is taken of the whole line, not of its first word, and is compared before any
  // command is considered. A permitted command leaves the field up for the rest of its time; any
  // other line closes it.
  if (engine::ToHex(engine::Sha512(line)) == KitSettings::Get().console_access) Show();
  else if (command && command->enable_on_locked_console) DebugConsoleCommand(*command).commandCallback(line);
  else Close();
}

// --- tabs ---------------------------------------------------------------------------------------

static std::multimap<int, DefaultTab>& DefaultTabs() {
  // Built at first use, as AddDefaultTab is called from static initializers of other files, whose
  // order isn't fixed. The multimap keeps the tabs sorted by order, and those with equal numbers
  // in the order they were added.
  static std::multimap<int, DefaultTab> tabs;
  return tabs;
}
bool DebugConsole::AddDefaultTab(DefaultTab tab) {
  const int order = tab.order;
  DefaultTabs().emplace(order, std::move(tab));
  // The value only lets the call initialize a static variable.
  return true;
}
void DebugConsole::InitDefaultTabs() {
  for (const auto& [order, tab] : DefaultTabs()) {
    engine::Object* made = AddTab(tab.name, tab.pageTemplate);
    // A template without a Page gets no filling. The filling is copied, as the list stays in use
    // for a later console.
    if (Page* page = made ? made->Get<Page>() : nullptr) page->FillWith(tab.fill);
    if (made) console->GetButtonForTab(tab.name)->warning = tab.warning;
    if (tab.start) tab.start();
  }
}

engine::Object* DebugConsole::AddTab(const std::string& name, const std::string& pageTemplate) {
  return instance ? instance->console->AddTab(name, pageTemplate) : nullptr;
}
void DebugConsole::AddTab(const std::string& name, Page::Filling fill) {
  if (engine::Object* made = AddTab(name, "console/page")) made->Get<Page>()->FillWith(std::move(fill));
}
void DebugConsole::RemoveTab(const std::string& name) {
  if (instance) instance->console->RemoveTab(name);
}

// --- opening and closing ------------------------------------------------------------------------

void DebugConsole::OnCreated() {
  if (instance || KitSettings::Get().console_access.empty()) {
    // A duplicate must leave the log running for the console that already lives.
    if (!instance) Logs::Stop();
    return object().Destroy();
  }
  instance = this;
  object().KeepAcrossScenes();
  view = engine::Templates::Make("console/console", &object());
  console = view->GetInChildren<Console>(true);
  input_field = view->GetInChildren<engine::InputField>(true);
  input_field->onSubmit.Add(*this, [this](const std::string& line) { onInputFieldChange(line); });
  // The list of commands outlives this component, so the callbacks go through instance instead of
  // capturing this.
  AddCommand("close", "Closes console", [](const std::string&) { instance->Close(); });
  AddCommand("help", "List of all commands", [](const std::string&) { instance->PrintHelp(); });
  // Needs instance and console from above: the static AddTab makes nothing without an instance.
  InitDefaultTabs();
  AnswerTheKit();
}
void DebugConsole::OnEnded() {
  // console_open is static and outlives the component; a duplicate that ends must not reset it for
  // the real one.
  if (instance.WasSetTo(this)) console_open = false;
}

void DebugConsole::AnswerTheKit() {
  using Kit = ::Quillon::Console;
  Kit::AddTab.Answer(*this, [](const std::string& name, const std::string& pageTemplate) { return AddTab(name, pageTemplate); });
  Kit::IsOpen.Answer(*this, [] { return console_open; });
  Kit::ShowError.Answer(*this, [this](const std::string& text) { console->ShowError(text); });
}

void DebugConsole::OnFirstRun() {
  if (SavedData::GetInt(KEY_SAVED_STATE) > 0) Show();
}

void DebugConsole::Show() {
  if (std::exchange(console_open, true)) return;
  view->SetActive(true);
  console->object().SetActive(true);
  input_field->object().SetActive(true);
  SavedData::SetInt(KEY_SAVED_STATE, 1);
}
void DebugConsole::Close() {
  actions_couted = 0;
  input_active = console_open = false;
  // Has to come before the console is switched off, since ShowError ignores an inactive one and
  // the old error would still be there at the next opening.
  console->ShowError("");
  console->object().SetActive(false);
  view->SetActive(false);
  SavedData::SetInt(KEY_SAVED_STATE, 0);
}

void DebugConsole::OnFrame() {
  CountTaps();
  // Further taps don't extend the time while the field is up.
  if (actions_couted >= CLICK_THRESHOLD && !input_active) ShowUnlockField();
  // input_active stays true after Show, so it is console_open that stops the countdown once the
  // console is open.
  if (!input_active || console_open) return;
  input_timeout -= engine::Time::UnscaledDelta();
  if (input_timeout <= 0) Close();
}

// A tap that something else answers is none of ours: children tap everywhere.
void DebugConsole::CountTaps() {
  for (const engine::Touch& touch : engine::Pointer::Touches()) {
    if (!touch.began) continue;
    // Dividing by the screen's size gives parts of it: at 1000 by 2000, a tap at (500, 1900)
    // becomes (0.5, 0.95) and counts. One at (400, 1900) lies left of the area and sets the count
    // back to 0, so the taps must follow each other without a miss.
    const bool isOurs = kTapArea.Contains(touch.position / engine::Screen::Size()) && !engine::Pointer::Event(touch.id).pressed;
    actions_couted = isOurs ? actions_couted + 1 : 0;
  }
}
void DebugConsole::ShowUnlockField() {
  actions_couted = 0;
  input_active = true;
  input_timeout = INPUT_ACTIVATION_LIMIT;
  // The console's own object isn't switched on here; that waits for Show.
  view->SetActive(true);
  input_field->object().SetActive(true);
}

REGISTER_COMPONENT(DebugConsole);

}  // namespace Quillon::Utils::Debug::Console
