#include "tools/snapshots/content_saved_data.h"

#include "tools/console/confirmation_dialog_popup.h"
#include "tools/console/debug_console.h"
#include "tools/console/lines.h"
#include "tools/snapshots/start_anew.h"

namespace Quillon::Utils::Debug::Console {

// --- the list -----------------------------------------------------------------------------------

void ContentSavedData::OnEnabled() {
  Controller::MessageEvent.Add(*this, [this](const Controller::Message& message) { info = message; });
  Controller::OnSnapshotDeletedEvent.Add(*this, [this](const GameSnapshot& snapshot) {
    info = {"Deleted '" + snapshot.name + "' snapshot", Controller::Message::Type::Success};
    CreateSnapshotEntries();
  });
  CreateSnapshotEntries();
}
void ContentSavedData::OnDisabled() {
  Controller::MessageEvent.RemoveAll(*this);
  Controller::OnSnapshotDeletedEvent.RemoveAll(*this);
  info = {};
}

void ContentSavedData::CreateSnapshotEntries() {
  entries = Controller::GetLocalSnapshots();
  Sort();
}
void ContentSavedData::Sort() {
  const auto isBefore = [this](const GameSnapshot& a, const GameSnapshot& b) {
    return parameter == SortByParameter::Name ? a.name < b.name : a.creation_date < b.creation_date;
  };
  std::ranges::stable_sort(entries,
                           [&](const auto& a, const auto& b) { return order == SortByOrder::ASC ? isBefore(a, b) : isBefore(b, a); });
  Get<Page>()->Refill();
}

bool ContentSavedData::ValidateInput(const std::string& name) { return Controller::IsValidName(std::string(engine::Trim(name))); }
void ContentSavedData::OnSaveSnapshot() {
  info = {};
  Controller::CreateSnapshotLocal(std::string(engine::Trim(std::exchange(newName, ""))));
  CreateSnapshotEntries();
}

// --- its rows -----------------------------------------------------------------------------------

std::string ContentSavedData::GetFormattedLabel(const GameSnapshot& snapshot) {
  return TimeText(snapshot.creation_date).substr(0, 19) + " " + snapshot.name;
}

void ContentSavedData::AddSnapshot(Page& page, const GameSnapshot& snapshot) {
  page.Text(GetFormattedLabel(snapshot));
  page.Buttons({{"Load", [=] { Controller::LoadLocal(snapshot); }}, {"Delete", [=] {
                                                                       ConfirmationDialogPopup::Present(
                                                                           "Delete '" + snapshot.name + "' snapshot?", "Cancel", "Delete",
                                                                           {}, [=] { Controller::RemoveSnapshotLocal(snapshot); });
                                                                     }}});
}

void ContentSavedData::AddTools(Page& page) {
  page.Field(
      "New snapshot", [this] { return newName; }, [this](const std::string& text) { newName = text; });
  page.Buttons(
      {{"Save", [this] { OnSaveSnapshot(); }, [this] { return ValidateInput(newName); }},
       {"Refresh", [this] { info = {}, CreateSnapshotEntries(); }},
       {"Reset saved data", [this] { info = {}, Controller::ResetSavedData(); }, {}, [] { return engine::Color::FromHex("#ff9aa0"); }}});
  page.Choice(
      "Sort by", {"Name", "Date"}, [this] { return static_cast<int>(parameter); },
      [this](int one) { parameter = static_cast<SortByParameter>(one), Sort(); });
  page.Choice(
      "Order", {"ASC", "DSC"}, [this] { return static_cast<int>(order); },
      [this](int one) { order = static_cast<SortByOrder>(one), Sort(); });
  page.Text([this] {
    if (info.text.empty()) return engine::Format("Snapshots: {0}", entries.size());
    return engine::Format("<color={0}>{1}</color>", info.GetTextColor(), info.text);
  });
}

void ContentSavedData::Fill(Page& page) {
  auto* content = page.Get<ContentSavedData>();
  if (!content) content = &page.object().Add<ContentSavedData>();
  content->AddTools(page);
  for (const GameSnapshot& snapshot : content->entries) content->AddSnapshot(page, snapshot);
}

static void OfferStart() {
  ConfirmationDialogPopup::Present("The game has to start anew to play with these data.", "Later", "Start anew", {}, StartAnew);
}
[[maybe_unused]] static const bool isSavedDataKnown =
    DebugConsole::AddDefaultTab({.order = 80, .name = "Saved Data", .fill = ContentSavedData::Fill, .start = [] {
                                   SavedDataManager::GameSnapshotController::OnDataReplacedEvent.Add(*DebugConsole::instance, OfferStart);
                                 }});

}  // namespace Quillon::Utils::Debug::Console
