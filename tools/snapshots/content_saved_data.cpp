/*
 * Fills a console page with snapshots and keeps the state behind its rows. The static Fill finds
 * or adds the component on the page, and the rows call back into it. CreateSnapshotEntries asks
 * the Controller for a list, and its answer goes through Sort, which refills the page; ShowLogin
 * refills it too, so both lead back to Fill. Results arrive through the Controller's events while
 * the component is enabled and end up in info. For the online storage, no list is asked for until
 * the login form is closed.
 */
#include "tools/snapshots/content_saved_data.h"

#include "game/core/save/data_manager.h"
#include "tools/console/confirmation_dialog_popup.h"
#include "tools/console/debug_console.h"
#include "tools/console/lines.h"
#include "tools/snapshots/start_anew.h"

namespace Quillon::Utils::Debug::Console {

using SavedDataManager::SnapshotStorageType;
using Type = SavedDataManager::GameSnapshotController::Message::Type;

// --- the list -----------------------------------------------------------------------------------

void ContentSavedData::OnEnabled() {
  // The handlers are added under this component, and OnDisabled removes them by the same key. An
  // event that is added here needs its counterpart there.
  Controller::MessageEvent.Add(*this, [this](const Controller::Message& message) {
    info = message;
    if (message.type == Type::Success) CreateSnapshotEntries();  // a snapshot may have reached the server
  });
  Controller::OnSnapshotDeletedEvent.Add(*this, [this](const GameSnapshot& snapshot) {
    info = {"Deleted '" + snapshot.name + "' snapshot", Type::Success};
    CreateSnapshotEntries();
  });
  Controller::FailedCommunicatingWithServerEvent.Add(*this, [this] { info = {"Failed communicating with server.", Type::Error}; });
  Controller::NotAuthenticatedActionEvent.Add(*this, [this](const Controller::Message& message) { ShowLogin(true, message); });
  CreateSnapshotEntries();
}
void ContentSavedData::OnDisabled() {
  Controller::MessageEvent.RemoveAll(*this);
  Controller::OnSnapshotDeletedEvent.RemoveAll(*this);
  Controller::FailedCommunicatingWithServerEvent.RemoveAll(*this);
  Controller::NotAuthenticatedActionEvent.RemoveAll(*this);
  // A new form with only isShown carried over: the typed name and password go, but it stays known
  // whether a login is due.
  login = {.isShown = login.isShown};
  info = {};
}

void ContentSavedData::Show(SnapshotStorageType type) {
  storage_type = type;
  // Emptied before ShowLogin, which refills the page and would otherwise list the old storage's
  // snapshots under the new one.
  entries.clear();
  ShowLogin(!Controller::HasSessionToken(), {});
  CreateSnapshotEntries();
}

// The server's answer may come when the other list is seen.
void ContentSavedData::CreateSnapshotEntries() {
  if (AsksToLogIn()) return;
  Controller::GetSnapshots(storage_type, *this, [this, type = storage_type](std::vector<GameSnapshot> all) {
    if (type != storage_type) return;
    entries = std::move(all);
    // Sort also refills the page, so it has to run for an empty answer too.
    Sort();
  });
}
void ContentSavedData::Sort() {
  const auto isBefore = [this](const GameSnapshot& a, const GameSnapshot& b) {
    return parameter == SortByParameter::Name ? a.name < b.name : a.creation_date < b.creation_date;
  };
  // Descending order swaps the two arguments. Negating the result instead would call equal
  // snapshots smaller than each other, which a sort doesn't allow. Equal ones keep the order they
  // had before.
  std::ranges::stable_sort(entries,
                           [&](const auto& a, const auto& b) { return order == SortByOrder::ASC ? isBefore(a, b) : isBefore(b, a); });
  Get<Page>()->Refill();
}

// Trimmed just as in OnSaveSnapshot, so the name that is checked is the name that is saved.
bool ContentSavedData::ValidateInput(const std::string& name) { return Controller::IsValidName(std::string(engine::Trim(name))); }
void ContentSavedData::OnSaveSnapshot() {
  info = {};
  // The exchange takes the name and empties the field in one step, so the next snapshot starts
  // with a blank name.
  Controller::CreateSnapshot(std::string(engine::Trim(std::exchange(newName, ""))), storage_type);
  CreateSnapshotEntries();
}

// --- the login ----------------------------------------------------------------------------------

void ContentSavedData::ShowLogin(bool isShown, Controller::Message message) {
  // A whole new form replaces the old one, so each call also wipes what was typed.
  login = {.isShown = isShown};
  info = std::move(message);
  Get<Page>()->Refill();
}

void ContentSavedData::OnSubmitForm() {
  if (engine::Trim(login.username).empty() || engine::Trim(login.password).empty())
    return void(info = {"Username/password cannot be empty.", Type::Error});
  // Set before the request, so that the answer replaces it, however soon it comes.
  info = {"Authenticating...", Type::Info};
  Controller::Authenticate(*this, login.username, login.password, [this](const std::string& status) {
    if (status == "success") {
      // The form has to be closed first: CreateSnapshotEntries returns at once while AsksToLogIn
      // is true.
      ShowLogin(false, {"Authenticated successfully.", Type::Success});
      CreateSnapshotEntries();
    } else if (status == "failed") {
      ShowLogin(true, {"Authentication failed.", Type::Error});
    } else {
      // Neither success nor refusal, so the form keeps what was typed for another try. An empty
      // status stands for no contact, and any other text for an answer that isn't handled here.
      info = {status.empty() ? "Failed communicating with server." : "Unhandled response from server.", Type::Error};
    }
  });
}

// --- its rows -----------------------------------------------------------------------------------

std::string ContentSavedData::GetFormattedLabel(const GameSnapshot& snapshot) {
  return TimeText(snapshot.creation_date).substr(0, 19) + " " + snapshot.name;
}

void ContentSavedData::AddSnapshot(Page& page, const GameSnapshot& snapshot) {
  page.Text(GetFormattedLabel(snapshot));
  // The buttons hold copies of the snapshot, because entries can be replaced while these rows or
  // the dialog still stand.
  page.Buttons({{"Load", [=] { Controller::Load(snapshot); }}, {"Delete", [=] {
                                                                  ConfirmationDialogPopup::Present(
                                                                      "Delete '" + snapshot.name + "' snapshot?", "Cancel", "Delete", {},
                                                                      [=] { Controller::RemoveSnapshot(snapshot); });
                                                                }}});
}

void ContentSavedData::AddInfo(Page& page) {
  // Given as a function and not as a text, so a new info shows without a refill. With no message
  // the line falls back to the number of entries.
  page.Text([this] {
    if (info.text.empty()) return AsksToLogIn() ? std::string() : engine::Format("Snapshots: {0}", entries.size());
    return engine::Format("<color={0}>{1}</color>", info.GetTextColor(), info.text);
  });
}

void ContentSavedData::AddStorages(Page& page) {
  const auto storage = [this](const char* name, SnapshotStorageType type) {
    // The type is copied into both functions, while storage_type is read through this when the
    // colour is asked for, so the tint follows the current choice.
    return Page::Action{name,
                        [=, this] { Show(type); },
                        {},
                        [=, this] { return storage_type == type ? engine::Color::FromHex("#ffe58a") : engine::Color(); }};
  };
  page.Buttons({storage("On this device", SnapshotStorageType::Local), storage("On the server", SnapshotStorageType::Online)});
}

void ContentSavedData::AddLogin(Page& page) {
  page.Field(
      "User name", [this] { return login.username; }, [this](const std::string& text) { login.username = text; });
  page.Field(
      "Password", [this] { return login.password; }, [this](const std::string& text) { login.password = text; }, true);
  page.Button("Log in", [this] { OnSubmitForm(); });
}

// What is on the screen and what is in the files are two games from then on.
void ContentSavedData::AddStartAnew(Page& page) {
  // The text turns from empty to "replaced" when writing stops, which refills the page and lets
  // the two rows below appear by themselves.
  page.RefillWhen([] { return std::string(DataManager::IsWriting() ? "" : "replaced"); });
  if (DataManager::IsWriting()) return;
  page.Text("Other data are in place. The game on the screen still plays with the old ones, and is saved no more.");
  page.Button("Start anew", StartAnew);
}

void ContentSavedData::AskToReset() {
  info = {};
  ConfirmationDialogPopup::Present("Reset all saved data?", "Cancel", "Reset", {}, Controller::ResetSavedData);
}

void ContentSavedData::AddTools(Page& page) {
  page.Field(
      "New snapshot", [this] { return newName; }, [this](const std::string& text) { newName = text; });
  // Save needs a valid name and data that are still being written; once other data are in place it
  // can't be pressed.
  page.Buttons({{"Save", [this] { OnSaveSnapshot(); }, [this] { return ValidateInput(newName) && DataManager::IsWriting(); }},
                {"Refresh", [this] { info = {}, CreateSnapshotEntries(); }},
                {"Reset saved data", [this] { AskToReset(); }, {}, [] { return engine::Color::FromHex("#ff9aa0"); }}});
  // The place in the row is cast straight to the enum, so the names must stand in the order of its
  // values: Name is 0, Date is 1. Sorting works on the entries at hand and asks for no new list.
  page.Choice(
      "Sort by", {"Name", "Date"}, [this] { return static_cast<int>(parameter); },
      [this](int one) { parameter = static_cast<SortByParameter>(one), Sort(); });
  page.Choice(
      "Order", {"ASC", "DSC"}, [this] { return static_cast<int>(order); },
      [this](int one) { order = static_cast<SortByOrder>(one), Sort(); });
}

void ContentSavedData::Fill(Page& page) {
  // Added on the first fill only. Later fills find the same component, so storage, sort order and
  // a half-typed name outlast a refill.
  auto* content = page.Get<ContentSavedData>();
  if (!content) content = &page.object().Add<ContentSavedData>();
  content->AddStartAnew(page);
  content->AddStorages(page);
  // Asked once, so that the choice of rows above the info line and the early return below it
  // agree.
  const bool asksToLogIn = content->AsksToLogIn();
  asksToLogIn ? content->AddLogin(page) : content->AddTools(page);
  content->AddInfo(page);
  if (asksToLogIn) return;
  for (const GameSnapshot& snapshot : content->entries) content->AddSnapshot(page, snapshot);
}

static void OfferStart() {
  // Choosing "Later" loses nothing: while writing is off, AddStartAnew has a row with the same
  // offer.
  ConfirmationDialogPopup::Present("The game has to start anew to play with these data.", "Later", "Start anew", {}, StartAnew);
}
// Setting this constant registers the tab while the program's static objects are initialised; its
// value isn't read here.
[[maybe_unused]] static const bool isSavedDataKnown =
    DebugConsole::AddDefaultTab({.order = 80, .name = "Saved Data", .fill = ContentSavedData::Fill, .start = [] {
                                   // Bound to the console and not to a page, so the offer doesn't
                                   // depend on whether the tab has ever been filled. The console's
                                   // instance must exist by the time this runs.
                                   SavedDataManager::GameSnapshotController::OnDataReplacedEvent.Add(*DebugConsole::instance, OfferStart);
                                 }});

}  // namespace Quillon::Utils::Debug::Console
