/*
 * Moves confetti cannons between the saved drawer and the floor of the current scene. Buying or a
 * present adds entries to the drawer; a tap turns one into a standing cannon, which is then
 * tracked in `spawnedConfettiHandlers_`. Saving rebuilds the scene's list from those cannons, and
 * the next visit sets them up from it. The badge follows a saved stat, which a present sets and
 * the opened drawer clears, with two signals telling it when to look.
 */
#include "game/economy/confetti_controller.h"

#include "game/core/branches.h"
#include "game/core/ground/nav_mesh_controller.h"
#include "game/core/panels/slide_up_panel.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/save_groups.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/economy/calendar/holiday_unboxing.h"
#include "game/economy/confetti_handler.h"
#include "game/economy/purchasables.h"

REGISTER_COMPONENT(ConfettiPurchasable).Operation("PurchaseOrSpawn", &ConfettiPurchasable::PurchaseOrSpawn);
REGISTER_COMPONENT(ConfettiController).Operation("OpenOrCloseTable", &ConfettiController::OpenOrCloseTable);
REGISTER_COMPONENT(ConfettiButtonNotification);

namespace {
constexpr const char* kRecord = "confetti_data";
constexpr float kFarFromTheFloor = 40;  // units within which a free place is looked for
}  // namespace

// Hands out a reference, since SaveAllData clears and refills the list in place; the lists of the
// other scenes stay as they were loaded.
std::vector<Confetti>& ConfettiData::GetSpawnedConfetti() {
  switch (ScenesManagement::GetCurrentScene()) {
    case Scenes::DogRoom: return spawnedDogsConfetti;
    case Scenes::CatRoom: return spawnedCatsConfetti;
    case Scenes::BunnyRoom: return spawnedBunniesConfetti;
    case Scenes::MainMap: return spawnedMapConfetti;
    default:
      engine::Log::Error(Format("Did not find a list of spawned confetti for this scene: {0}! Returning dogs' confetti list.",
                                ScenesManagement::GetActiveSceneName()));
      return spawnedDogsConfetti;
  }
}

// --- a place in the drawer ----------------------------------------------------------------------

void ConfettiPurchasable::UpdateInterface() {
  const int amount = ConfettiController::instance ? ConfettiController::instance->GetConfettiAmount(confettiType) : 0;
  if (priceTag) priceTag->SetActive(amount <= 0);
  if (amountTag) amountTag->SetActive(amount > 0);
  if (amountText) amountText->Set(std::to_string(amount));
  SetPrice(GetPrice());
}

// Stock is used up before any money is spent. A purchase only fills the drawer, so it takes
// another tap to set up the first cannon.
void ConfettiPurchasable::PurchaseOrSpawn() {
  ConfettiController* drawer = ConfettiController::instance.get();
  if (drawer && drawer->GetConfettiAmount(confettiType) > 0) drawer->SpawnConfettiFromInventory(confettiType);
  else PurchaseConfetti();
}
void ConfettiPurchasable::PurchaseConfetti() {
  if (PlayerController::instance && PlayerController::instance->PerformPurchase(GetPrice())) OnSuccessfulPurchase(false);
  else OnFailedPurchase();
}
void ConfettiPurchasable::OnSuccessfulPurchase(bool) {
  PurchaseEvents::Count(GetName(), "Progress", "Confetti Purchased With Coins");
  if (ConfettiController::instance) ConfettiController::instance->AddConfetti(confettiType, amountToGiveAfterPurchase);
}

// --- the cannons of a scene ---------------------------------------------------------------------

void ConfettiController::OnCreated() {
  if (!Claim()) return;
  // A player without a record starts with empty lists.
  data_ = DataManager::LoadData<ConfettiData>(kRecord).value_or(ConfettiData());
  SaveGroups::Add(*this, SaveGroup::Confetti, [this] { SaveAllData(); });
  HolidayUnboxing::giveConfetti.Answer(*this, [this](int amount, ConfettiType type) { GiveConfetti(amount, type); });
  ActiveBranch::onDecorEnter.Add(*this, [this] { SetSpawnedConfettiTo(false); });
  ActiveBranch::onDecorExit.Add(*this, [this] { SetSpawnedConfettiTo(true); });
}
void ConfettiController::OnFirstRun() {
  // These have their saved positions and come straight from the scene's list, so the drawer is not
  // touched.
  for (const Confetti& one : data_.GetSpawnedConfetti()) SpawnConfetti(one, false);
}

// Works from the cannons that exist now, not from the old entries. One that is firing is left out
// and so does not come back on the next visit.
void ConfettiController::SaveAllData() {
  std::vector<Confetti>& standing = data_.GetSpawnedConfetti();
  standing.clear();
  for (const auto& cannon : spawnedConfettiHandlers_)
    if (cannon && !cannon->GetConfettiState()) standing.push_back({cannon->type, cannon->object().Position()});
  DataManager::SaveData(kRecord, data_);
}

// In view, in front of everything, where one can stand.
void ConfettiController::FindPlace(Confetti& one) const {
  const float z = Random::Range(spawnFrom.z, spawnTo.z);
  // Stays in use only when there is no main camera.
  float x = Random::Range(spawnFrom.x, spawnTo.x);
  if (const Camera* camera = Camera::Main()) {
    // The view widens with distance, so the depth of the chosen row is needed to turn a share of
    // the screen's width into an x.
    const float depth = camera->WorldToScreen({camera->object().Position().x, 0, z}).z;
    // Between 20 and 80 percent of the width keeps the cannon off the screen's edges. The clamp
    // comes last, so where the camera looks beyond the spawn range, the range wins over the view.
    x = Clamp(camera->ViewportToWorld({Random::Range(0.2f, 0.8f), 0}, depth).x, spawnFrom.x, spawnTo.x);
  }
  one.position = {x, 0, z};
  if (!NavMeshController::instance) return;
  const auto [found, free] = NavMeshController::instance->FindPositionWithinNavmesh(one.position, kFarFromTheFloor);
  // Only x and z are taken over, so the cannon stays at height 0. If no free place is found, the
  // drawn one is kept.
  if (found) one.position = {free.x, 0, free.z};
}

ConfettiHandler* ConfettiController::SpawnConfetti(const Confetti& one, bool disableColliders) {
  const auto kind = static_cast<std::size_t>(one.type);
  // The kind is the index into `confetti`, so the order of the templates has to match the enum.
  // The unsigned cast makes a negative value fail this check too.
  if (kind >= confetti.size()) return engine::Log::Error("No confetti handler of " + EnumName(one.type) + " type was found!"), nullptr;
  Confetti placed = one;
  // Entries from the drawer carry this zero position; restored ones normally bring a place and
  // skip the search.
  if (placed.position == Vec3(0)) FindPlace(placed);
  Object* made = engine::Templates::Make(confetti[kind], nullptr, &placed.position);
  ConfettiHandler* cannon = made ? made->Get<ConfettiHandler>() : nullptr;
  if (!cannon) return nullptr;
  cannon->type = one.type;
  made->SetLocalScale(Vec3(size));
  if (dragInfoSO && cannon->dragController) cannon->dragController->dragInfoSO = dragInfoSO;
  // From here on the cannon is saved, hidden with the others and counted towards the limit.
  spawnedConfettiHandlers_.emplace_back(cannon);
  if (disableColliders) cannon->DisableEnableColliders(false);
  return cannon;
}

void ConfettiController::SpawnConfettiFromInventory(ConfettiType type) {
  // Restored cannons count as well: with 28 from the last visit, two more can be set up.
  if (spawnedConfettiHandlers_.size() >= CONFETTI_SPAWN_LIMIT) return Sounds::SoundsController::Play("VQ-ui-not-enough-money");
  std::vector<Confetti>& drawer = data_.inventoryConfetti;
  const auto at = std::find_if(drawer.begin(), drawer.end(), [&](auto& one) { return one.type == type; });
  if (at == drawer.end()) return engine::Log::Error("No confetti of " + EnumName(type) + " type was found!");
  // The entry leaves the drawer only when the cannon really stands, so a failed template costs the
  // player nothing. `at` is still valid here, as SpawnConfetti does not change the drawer.
  if (!SpawnConfetti(*at, false)) return;
  drawer.erase(at);
  if (ConfettiPurchasable* place = GetPurchasableByType(type)) place->UpdateInterface();
}

void ConfettiController::Forget(const ConfettiHandler& cannon) {
  // Clears out references to cannons that no longer exist along the way, as they would still fill
  // the limit.
  std::erase_if(spawnedConfettiHandlers_, [&](auto& one) { return !one || one == &cannon; });
}

void ConfettiController::SetSpawnedConfettiTo(bool state) {
  // A copy is walked, because a call of Forget during ResetObject would erase from the list under
  // the loop.
  const std::vector<Ref<ConfettiHandler>> all = spawnedConfettiHandlers_;
  for (const auto& cannon : all) {
    if (cannon && cannon->GetConfettiState()) cannon->ResetObject();  // it was just firing
    else if (cannon) cannon->object().SetActive(state);
  }
}

// --- the drawer ---------------------------------------------------------------------------------

void ConfettiController::AddConfetti(ConfettiType type, int amountToAdd) {
  // The zero position marks an entry without a place; SpawnConfetti finds one later.
  for (int i = 0; i < amountToAdd; ++i) data_.inventoryConfetti.push_back({type, Vec3(0)});
  if (ConfettiPurchasable* place = GetPurchasableByType(type)) place->UpdateInterface();
}
void ConfettiController::GiveConfetti(int amountToGive, ConfettiType type) {
  AddConfetti(type, amountToGive);
  // Must be set before the signal, because the badge reads this stat in its handler.
  SavedStats::SetStat(Stats::UNSEEN_CONFETTI_NOTIFICATION, 1);
  OnRandomConfettiReceived();
}
int ConfettiController::GetConfettiAmount(ConfettiType type) const {
  return static_cast<int>(
      std::count_if(data_.inventoryConfetti.begin(), data_.inventoryConfetti.end(), [&](auto& one) { return one.type == type; }));
}
ConfettiPurchasable* ConfettiController::GetPurchasableByType(ConfettiType type) const {
  for (const auto& place : confettiPurchasables)
    if (place && place->confettiType == type) return place.get();
  engine::Log::Error("No confetti purchasable of " + EnumName(type) + " type was found!");
  return nullptr;
}

void ConfettiController::OpenOrCloseTable() {
  if (!table) return;
  // Changed before OnTableOpen is sent, so listeners that ask IsTableOpened get the new state.
  tableOpened_ = !tableOpened_;
  if (!tableOpened_) return table->Hide();
  table->Show();
  OnTableOpen();
}

// What takes the room over needs the place.
void ConfettiController::OnFrame() {
  // The flag is checked first because the call is a toggle and would otherwise open a closed
  // drawer.
  if (tableOpened_ && ActiveBranch::IsAnyBranchActive()) OpenOrCloseTable();
}

// --- its badge ----------------------------------------------------------------------------------

void ConfettiButtonNotification::OnFirstRun() {
  if (ConfettiController::instance) {
    ConfettiController::instance->OnRandomConfettiReceived.Add(*this, [this] { SetCorrectNotificationState(); });
    ConfettiController::instance->OnTableOpen.Add(*this, [this] { ResetNotification(); });
  }
  // The stat is saved, so a present from an earlier visit shows here without any signal.
  SetCorrectNotificationState();
}
void ConfettiButtonNotification::SetCorrectNotificationState() {
  // With the drawer open the player sees the new cannons at once, so the present counts as seen
  // and the badge stays hidden.
  if (ConfettiController::instance && ConfettiController::instance->IsTableOpened()) return ResetNotification();
  object().SetActive(SavedStats::GetStat(Stats::UNSEEN_CONFETTI_NOTIFICATION) != 0);
}
void ConfettiButtonNotification::ResetNotification() {
  SavedStats::SetStat(Stats::UNSEEN_CONFETTI_NOTIFICATION, 0);
  object().SetActive(false);
}
