/*
 * Reports what players do in the club, along two ways. The kit's own events are handed over at
 * once with the current placement; the others go through TrackEvent, whose routine waits for the
 * service and the settings and then asks the rules. OnUserOpenSubscriptionPanel stores the
 * placement that later reports read. The A/B milestone is tried from Setup and again at each
 * change of the test's state, because either may be the last to get ready.
 */
#include "kit/club/club_analytics.h"

#include "kit/analytics/default_events.h"
#include "kit/analytics/firebase_wrapper.h"
#include "kit/club/data/subscription_data_config.h"
#include "kit/club/media/games_tab_assets.h"
#include "kit/core/ab_testing.h"
#include "kit/core/quill_tools.h"
#include "kit/core/saved_data.h"
#include "kit/core/subscription_facade.h"

namespace Quillon::Subscription {

using QuillPulsePackage::DefaultEvents;

// --- the kit's own analytics --------------------------------------------------------------------

static std::string Placement() { return engine::EnumName(SubscriptionPlacement::Placement); }

void SubscriptionQuillPulseAnalytics::TabOpened(ContentTabType tab) {
  DefaultEvents::TrackQuillClubEventA(Placement(), SubscriptionPlacement::SubPlacement, "", "tab_opened", engine::EnumName(tab), "");
}
void SubscriptionQuillPulseAnalytics::OpenedGameCard(const std::string& appId, const std::string& tabName) {
  // Kept for ClickedDownload, which isn't told the tab.
  lastClickTabName = tabName;
  DefaultEvents::TrackQuillClubEvent(Placement(), SubscriptionPlacement::SubPlacement, "Games", "opened_game_card", appId, "");
}
void SubscriptionQuillPulseAnalytics::ClickedDownload(const Assets::GamesTabGame& game) {
  DefaultEvents::TrackQuillClubEvent(Placement(), SubscriptionPlacement::SubPlacement, "Games", "clicked_download",
                                     std::to_string(game.app_id), "");
  // After a card was opened from a tab named "puzzle", the install is remembered with t
  // "games_tab" and s "puzzle".
  const engine::Json referrer{{"t", "games_tab"}, {"s", lastClickTabName}};
  QuillTools::SaveInstallTracker({"qrv_panel", game.bundle_id, referrer.dump()});
}
void SubscriptionQuillPulseAnalytics::CategorySelected(const std::string& category) {
  DefaultEvents::TrackQuillClubEventA(Placement(), SubscriptionPlacement::SubPlacement, "Games", "category_selected", category, "");
}

// --- the app-analytics service ------------------------------------------------------------------

void SubscriptionPanelEvents::OnUserOpenSubscriptionPanel(SubscriptionButtonPlacement placement, const std::string& subPlacement) {
  // Has to come before the event is built, since Placement() reads what is stored here. A
  // placement of none is only warned about; the event still goes out.
  SubscriptionPlacement::SetPlacements(placement, subPlacement);
  if (placement == SubscriptionButtonPlacement::none)
    engine::Log::Warning("FirebaseTracking::OnUserOpenSubscriptionPanel - SubscriptionButtonPlacement should not be None!");
  EventParameters parameters{{"placement", Placement()}};
  if (!subPlacement.empty()) parameters.emplace_back("sub_placement", subPlacement);
  TrackEvent("opened_subscription_panel", "", parameters);
}

// The arguments are taken by value: the routine may wait long after the caller's strings are gone.
static engine::Routine SendWhenAllowed(std::string event, std::string subEvent, SubscriptionPanelEvents::EventParameters parameters) {
  while (!FirebaseWrapper::IsInitialized() || !SubscriptionDataConfig::settings) co_await engine::UnscaledSeconds(0.1f);
  auto& rules = SubscriptionDataConfig::eventsConfig;
  // Unreadable rules in the first record leave eventsConfig empty, and then the event is dropped,
  // not kept for later.
  if (!rules || !rules->CanSendEvent(event, subEvent)) co_return;
  engine::Json all = engine::Json::object();
  if (!subEvent.empty()) all["event_type"] = subEvent;
  // A parameter called event_type would replace the subEvent set above.
  for (const auto& [key, value] : parameters) all[key] = value;
  FirebaseWrapper::LogEvent(event, all);
}
void SubscriptionPanelEvents::TrackEvent(const std::string& event, const std::string& subEvent, const EventParameters& parameters) {
  engine::Routines::Start(engine::Program(), SendWhenAllowed(event, subEvent, parameters));
}

// --- the A/B test -------------------------------------------------------------------------------

void SubscriptionABTesting::Setup(int abTestID, const std::string& uniqueLocalSaveID) {
  // Both values must be set before the call below, which reads them.
  AB_TEST_ID = abTestID;
  AB_TEST_INIT_EVENT_SAVE_ID = uniqueLocalSaveID;
  TrackSubscriptionABTestOnce();
}
bool SubscriptionABTesting::IsInitialized() { return ABTesting::state == ABTesting::STATE_ENABLED; }
// Without the first check an unset ID would match a test_id of -1.
bool SubscriptionABTesting::TestEnabled() { return AB_TEST_ID != -1 && AB_TEST_ID == ABTesting::test_id; }

void SubscriptionABTesting::TrackSubscriptionABTestOnce() {
  if (engine::Trim(AB_TEST_INIT_EVENT_SAVE_ID).empty())
    return engine::Log::Message("Subscription AB testing local save ID not set. Aborting...");
  // Nothing is saved when one of these fails, so a later state change can still report the
  // milestone.
  if (!TestEnabled() || !IsInitialized() || SavedData::GetInt(AB_TEST_INIT_EVENT_SAVE_ID) != 0) return;
  SubscriptionFirebaseAnalytics::TrackedEvent("ab_testing_init");
  // From here on the check above ends every further call with this save ID.
  SavedData::SetInt(AB_TEST_INIT_EVENT_SAVE_ID, 1);
}

AT_START(AfterFirstScene, [] {
  static engine::Subscription listening = 0;
  // The hook may run more than once in a process; removing the former listener first keeps one
  // state change from being handled twice.
  ABTesting::OnStateChanged.Remove(listening);
  listening = ABTesting::OnStateChanged.Add(engine::Program(), [](int state) {
    SubscriptionABTesting::OnInitialized(state == ABTesting::STATE_ENABLED);
    SubscriptionABTesting::TrackSubscriptionABTestOnce();
  });
});

}  // namespace Quillon::Subscription
