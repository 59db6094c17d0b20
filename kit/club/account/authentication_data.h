#pragma once
// AuthenticationData: the club account as the rest of the program sees it. Each value is kept in the kit's store and in the phone's own,
// and tells whoever listens when it changes. The phone's store outlives the game's folder, so what it answers at the start decides; a value
// that was set meanwhile is newer.

#include <optional>
#include <string>

#include "engine/base/signal.h"
#include "engine/scene/routine.h"

namespace Quillon::Subscription {

class AuthenticationDataStringValue : public engine::Tracked {
 public:
  AuthenticationDataStringValue(std::string key, std::string otherwise);
  virtual ~AuthenticationDataStringValue() = default;
  const std::string& Value() const;
  void SetValue(const std::string& value);
  engine::Signal<const std::string&> OnValueChanged;
  virtual void InvokeValueChangeEvent(const std::string& text) { OnValueChanged(text); }
  void Reset();                                  // to its default
  bool IsSettled() const { return isSettled_; }  // the phone has answered, or can't

 private:
  engine::Routine Refresh();
  void OnNativeAnswer(const std::string* value);
  std::string savedDataKey, defaultValue;
  mutable std::optional<std::string> cachedValue;
  bool isSettled_ = false, isSetHere_ = false;
};

class AuthenticationDataBoolValue : public AuthenticationDataStringValue {  // kept as "1" or "0"
 public:
  AuthenticationDataBoolValue(std::string key, bool otherwise) : AuthenticationDataStringValue(std::move(key), otherwise ? "1" : "0") {}
  bool Value() const { return AuthenticationDataStringValue::Value() == "1"; }
  void SetValue(bool value);
  engine::Signal<bool> OnValueChanged;
  void InvokeValueChangeEvent(const std::string& text) override { OnValueChanged(text == "1"); }
};

}  // namespace Quillon::Subscription

struct AuthenticationData {
  using Text = Quillon::Subscription::AuthenticationDataStringValue;
  using Switch = Quillon::Subscription::AuthenticationDataBoolValue;
  static Switch& signed_in();
  static Switch& anonymous_user();         // the account has no address yet that one could sign in with
  static Switch& email_added();            // a parent has left one for feedback
  static Switch& signed_in_using_email();  // with a password of ours, not with another provider's account
  static Switch& promotions_consent();
  static Switch& newsletter_consent();
  static Text& pseudo_id();
  static Text& display_email();                   // only of accounts with a password
  static std::optional<std::string> device_id();  // none until the phone has told it

  static engine::Signal<bool>& OnSignedInStateChanged() { return signed_in().OnValueChanged; }
  static engine::Signal<bool>& OnAnonymousUserValueChanged() { return anonymous_user().OnValueChanged; }
  static engine::Signal<bool>& OnEmailAddedValueChanged() { return email_added().OnValueChanged; }
  static engine::Signal<bool>& OnSignedInUsingEmailValueChanged() { return signed_in_using_email().OnValueChanged; }
  static engine::Signal<const std::string&>& OnEmailAddressChanged() { return display_email().OnValueChanged; }
  static engine::Signal<const std::string&>& OnPseudoIdChanged() { return pseudo_id().OnValueChanged; }

  static bool IsSettled();  // the phone has answered for every value
  static void Clear();
};
