#pragma once
// AuthenticationData: the club account as the rest of the program sees it. Each value is kept in the kit's store and in the phone's own,
// and tells whoever listens when it changes.

#include <optional>
#include <string>

#include "engine/base/signal.h"

namespace Quillon::Subscription {

class AuthenticationDataStringValue {
 public:
  AuthenticationDataStringValue(std::string key, std::string otherwise);
  virtual ~AuthenticationDataStringValue() = default;
  const std::string& Value() const;
  void SetValue(const std::string& value);
  engine::Signal<const std::string&> OnValueChanged;
  virtual void InvokeValueChangeEvent(const std::string& text) { OnValueChanged(text); }

 protected:
  std::string savedDataKey, defaultValue;
  mutable std::optional<std::string> cachedValue;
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
  static Switch& anonymous_user();
  static Switch& email_added();
  static Switch& signed_in_using_email();
  static Switch& promotions_consent();
  static Switch& newsletter_consent();
  static Text& pseudo_id();
  static Text& display_email();
  static std::optional<std::string> device_id();  // none until the phone has told it
  static void Clear();
};
