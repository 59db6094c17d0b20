#pragma once
// What the club reports: to the kit's own analytics (opened tabs, looked-at games), and to the app-analytics service, whose events follow
// the rules of the club's record.

#include <string>
#include <utility>
#include <vector>

#include "engine/engine.h"
#include "kit/club/subscription_root.h"

namespace Quillon::Subscription {

namespace Assets {
struct GamesTabGame;
}

class SubscriptionQuillPulseAnalytics {
 public:
  static void TabOpened(ContentTabType tab);
  static void OpenedGameCard(const std::string& appId, const std::string& tabName);
  static void ClickedDownload(const Assets::GamesTabGame& game);  // also remembered for the install that may follow
  static void CategorySelected(const std::string& category);

 private:
  static inline std::string lastClickTabName;
};

struct SubscriptionPanelEvents {
  using EventParameters = std::vector<std::pair<std::string, std::string>>;
  static void OnUserOpenSubscriptionPanel(SubscriptionButtonPlacement placement, const std::string& subPlacement);
  // Waits for the service and for the record, then goes or is dropped, as the rules say.
  static void TrackEvent(const std::string& event, const std::string& subEvent, const EventParameters& parameters);
};

// Ties one A/B test of the kit to a milestone that is told once for each installation.
class SubscriptionABTesting {
 public:
  static inline int AB_TEST_ID = -1;  // none
  static inline constinit engine::Signal<bool> OnInitialized;
  static void Setup(int abTestID, const std::string& uniqueLocalSaveID);
  static bool IsInitialized();
  static bool TestEnabled();
  static void TrackSubscriptionABTestOnce();

 private:
  static inline std::string AB_TEST_INIT_EVENT_SAVE_ID;
};

}  // namespace Quillon::Subscription
