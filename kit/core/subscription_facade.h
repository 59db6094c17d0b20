/*
 * Passes each call on to one registered listener, after testing that there is one. Callers
 * therefore need no check of their own, except for the two signal getters, which return a null
 * pointer until SetListener has run. Whoever wants those signals has to ask once the listener is
 * registered. The TrackedEvent signal stands apart from this and can be listened to at any time.
 */
#pragma once
// SubscriptionFacade: the kit's only handle on the club. The club lives on a higher floor and registers its listener when the
// program is loaded; without one every question has a fixed answer and every call does nothing.

#include <functional>
#include <memory>
#include <string>

#include "engine/base/enum.h"
#include "engine/base/signal.h"

namespace Quillon {

namespace Subscription {
struct SubscriptionManager {
  NAMED_ENUM_IN_CLASS(SubscriptionButtonPlacement, none = 0, intro = 1, special_content = 2, iap_store = 3)
};
// The club tells how far a player has come: "parental_gate_success", "sign_in_success" ...
struct SubscriptionFirebaseAnalytics {
  static inline constinit engine::Signal<const std::string&> TrackedEvent;
};
}  // namespace Subscription

class ISubscriptionPackageListener {
 public:
  using Action = std::function<void()>;
  using Placement = Subscription::SubscriptionManager::SubscriptionButtonPlacement;
  virtual ~ISubscriptionPackageListener() = default;
  virtual bool IsSubscriptionEnabled() const = 0;
  virtual bool SubscriptionSoundsMuted() const = 0;
  virtual void SetSubscriptionSoundsMuted(bool muted) = 0;
  virtual bool ConfigIsLoaded() const = 0;
  virtual bool InterstitialAdsEnabled() const = 0;
  virtual bool RewardedAdsEnabled() const = 0;
  virtual bool PromoAdsEnabled() const = 0;
  virtual bool SubscriptionSceneOpened() const = 0;
  virtual std::string ConfigFileName() const = 0;
  // The facade hands out the address of this signal, so it has to stay in place for as long as
  // callers may use the pointer.
  virtual engine::Signal<>& OnConfigLoaded() = 0;
  virtual engine::Signal<bool>& OnSubscriptionStateChange() = 0;
  virtual void TryToOpenParentGateScene(Action on_scene_close, Action on_popup_close) = 0;
  // on_popup_close is empty when the call comes through the facade, and calling an empty
  // std::function throws, so an implementation has to test it first.
  virtual void TryToOpenSubscriptionScene(bool check_if_enabled, Action on_scene_close, Action on_popup_close, Placement placement,
                                          const std::string& sub_placement) = 0;
};

class SubscriptionFacade {
 public:
  using Action = ISubscriptionPackageListener::Action;
  using Placement = ISubscriptionPackageListener::Placement;

  // Shares ownership, so the listener lives at least until another takes its place. A null pointer
  // brings the fixed answers back.
  static void SetListener(std::shared_ptr<ISubscriptionPackageListener> listener) { subscriptionListener = std::move(listener); }

  static bool IsSubscriptionEnabled() { return subscriptionListener && subscriptionListener->IsSubscriptionEnabled(); }
  // The one yes/no question that is answered with true when there is no listener: the sounds then
  // count as muted.
  static bool SubscriptionSoundsMuted() { return !subscriptionListener || subscriptionListener->SubscriptionSoundsMuted(); }
  static void SetSubscriptionSoundsMuted(bool muted) {
    // Without a listener the wish is dropped, not kept for later: after setting false,
    // SubscriptionSoundsMuted() still says true.
    if (subscriptionListener) subscriptionListener->SetSubscriptionSoundsMuted(muted);
  }
  static bool ConfigIsLoaded() { return subscriptionListener && subscriptionListener->ConfigIsLoaded(); }
  // False can mean that the listener said no or that there is none; callers can't tell the two
  // apart here.
  static bool InterstitialAdsEnabled() { return subscriptionListener && subscriptionListener->InterstitialAdsEnabled(); }
  static bool RewardedAdsEnabled() { return subscriptionListener && subscriptionListener->RewardedAdsEnabled(); }
  static bool PromoAdsEnabled() { return subscriptionListener && subscriptionListener->PromoAdsEnabled(); }
  static bool SubscriptionSceneOpened() { return subscriptionListener && subscriptionListener->SubscriptionSceneOpened(); }
  static std::string ConfigFileName() { return subscriptionListener ? subscriptionListener->ConfigFileName() : ""; }
  // None without a club.
  static engine::Signal<>* OnSubscriptionConfigLoaded() { return subscriptionListener ? &subscriptionListener->OnConfigLoaded() : nullptr; }
  // A connection belongs to the listener of that moment. It doesn't move along when SetListener
  // puts another in place.
  static engine::Signal<bool>* OnSubscriptionStateChange() {
    return subscriptionListener ? &subscriptionListener->OnSubscriptionStateChange() : nullptr;
  }
  static void TryToOpenParentGateScene(Action on_scene_close, Action on_popup_close) {
    // With no listener neither action runs, so a caller must not wait for one of them to go on.
    if (subscriptionListener) subscriptionListener->TryToOpenParentGateScene(std::move(on_scene_close), std::move(on_popup_close));
  }
  static void TryToOpenSubscriptionScene(bool check_if_enabled, Action on_scene_close, Placement placement,
                                         const std::string& sub_placement) {
    if (subscriptionListener)
      subscriptionListener->TryToOpenSubscriptionScene(check_if_enabled, std::move(on_scene_close), {}, placement, sub_placement);
  }

 private:
  // Null from constant initialization, before any dynamic initializer runs, so a listener
  // registered while the program loads isn't wiped afterwards.
  static inline std::shared_ptr<ISubscriptionPackageListener> subscriptionListener;
};

}  // namespace Quillon
