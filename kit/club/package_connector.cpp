// What the club is to the rest of the kit: the answers behind SubscriptionFacade, its line in the list of versions, and its self-test.

#include "kit/club/data/subscription_data_config.h"
#include "kit/core/integration_test.h"
#include "kit/core/package_version.h"
#include "kit/core/subscription_facade.h"

namespace Quillon {
namespace Subscription {

class BasePackageConnector : public ISubscriptionPackageListener {
 public:
  bool IsSubscriptionEnabled() const override { return true; }
  bool SubscriptionSoundsMuted() const override { return false; }
  void SetSubscriptionSoundsMuted(bool) override {}
  bool ConfigIsLoaded() const override { return SubscriptionDataConfig::isLoadedFromServer; }
  bool InterstitialAdsEnabled() const override { return true; }
  bool RewardedAdsEnabled() const override { return SubscriptionDataConfig::RewardedAdsEnabled(); }
  bool PromoAdsEnabled() const override { return SubscriptionDataConfig::showPromoPanel; }
  bool SubscriptionSceneOpened() const override { return false; }
  std::string ConfigFileName() const override { return SubscriptionDataConfig::CONFIG_FILE_NAME; }
  // Never raised: everybody is a member, and whoever needs the record listens to SubscriptionDataConfig.
  engine::Signal<>& OnConfigLoaded() override { return onConfigLoaded_; }
  engine::Signal<bool>& OnSubscriptionStateChange() override { return onSubscriptionStateChange_; }
  void TryToOpenParentGateScene(Action, Action) override {}
  void TryToOpenSubscriptionScene(bool, Action, Action, Placement, const std::string&) override {}

 private:
  engine::Signal<> onConfigLoaded_;
  engine::Signal<bool> onSubscriptionStateChange_;
};

AT_START(ProgramStart, [] { SubscriptionFacade::SetListener(std::make_shared<BasePackageConnector>()); });

}  // namespace Subscription

namespace {

struct QuillonSubscriptionTest : IntegrationTest {
  QuillonSubscriptionTest() {
    name = "Subscription";
    scripting_define_symbols = needed_scripting_symbols = {"GEN_SUBSCRIPTION"};
  }
  Result CheckIfConfigsWereLoaded() override { return IsSo(Subscription::SubscriptionDataConfig::isLoaded); }
};

[[maybe_unused]] const bool isClubKnown =
    IntegrationTest::Register<QuillonSubscriptionTest>("QuillonSubscriptionTest") &&
    PackageVersions::Add(4, {{"Quillon Subscription", "3.0.222", {{2024, 6, 18}}}, {"Google Play Services", "18.0.0"}});

}  // namespace
}  // namespace Quillon
