/*
 * Keeps each account value in three places: a cache in memory, SavedData and the phone's own
 * store. A new value starts a routine that asks the phone for its copy; a differing answer
 * replaces the local one unless something was set here meanwhile. The values live together in one
 * Account, which the first accessor call creates and Stop drops. Changes reach listeners through a
 * virtual call, so switches report a bool and texts a string.
 */
#include "kit/club/account/authentication_data.h"

#include "engine/base/stages.h"
#include "kit/club/account/authentication.h"
#include "kit/core/quill_tools.h"
#include "kit/core/saved_data.h"

namespace Quillon::Subscription {

AuthenticationDataStringValue::AuthenticationDataStringValue(std::string key, std::string otherwise)
    : savedDataKey(std::move(key)), defaultValue(std::move(otherwise)) {
  engine::Routines::Start(*this, Refresh());
}

engine::Routine AuthenticationDataStringValue::Refresh() {
  co_await engine::Until(+[] { return static_cast<bool>(QuillTools::instance); });
  // The answer may come when the value is already gone, for instance after Stop, so the callback
  // checks its Ref first.
  const auto take = [self = engine::Ref(this)](const std::string* value) {
    if (self) self->OnNativeAnswer(value);
  };
  QuillTools::TryGetValueAsync(savedDataKey, take, defaultValue);
}

void AuthenticationDataStringValue::OnNativeAnswer(const std::string* value) {
  // Set even when the answer is null or gets ignored, since the silent sign-in waits until all
  // values are settled.
  isSettled_ = true;
  if (!value || isSetHere_ || *value == Value()) return;
  // With "0" kept here and "1" on the phone, "1" is cached, saved and announced. It isn't written
  // back to the phone, which has it already.
  cachedValue = *value;
  SavedData::SetString(savedDataKey, *value);
  InvokeValueChangeEvent(*value);
}

const std::string& AuthenticationDataStringValue::Value() const {
  if (!cachedValue) cachedValue = SavedData::GetString(savedDataKey, defaultValue);
  return *cachedValue;
}

void AuthenticationDataStringValue::SetValue(const std::string& value) {
  // An empty cache equals nothing, so a first call before any read writes and announces even an
  // unchanged value. Reset and the switches read Value() beforehand, which fills the cache and
  // avoids that.
  if (cachedValue == value) return;
  isSetHere_ = true;
  SavedData::SetString(savedDataKey, value);
  QuillTools::SetValue(savedDataKey, value);  // at once: whenever the game is killed, what was set first is there first
  // Cached before the event, so that a listener which reads Value() gets the new one.
  cachedValue = value;
  InvokeValueChangeEvent(value);
}

void AuthenticationDataStringValue::Reset() {
  if (Value() != defaultValue) SetValue(defaultValue);
}

void AuthenticationDataBoolValue::SetValue(bool value) {
  const std::string text = value ? "1" : "0";
  if (AuthenticationDataStringValue::Value() != text) AuthenticationDataStringValue::SetValue(text);
}

}  // namespace Quillon::Subscription

namespace {

struct Account {
  // The strings are the keys in both stores; renaming one would lose what devices have saved under
  // it.
  AuthenticationData::Switch signed_in{"subscription_signed_in", false}, anonymous_user{"subscription_anonymous_user", false},
      email_added{"subscription_email_added", false}, signed_in_using_email{"subscription_signed_in_with_email", false},
      promotions_consent{"subscription_promotions_consent", false}, newsletter_consent{"subscription_newsletter_consent", false};
  AuthenticationData::Text pseudo_id{"subscription_pseudo_id", ""}, display_email{"subscription_display_email", ""};

  // A new value must be listed here too, or IsSettled and Clear would pass it over. signed_in
  // stands first, so Clear turns it off first, and a clearing cut short doesn't leave an account
  // that looks signed in.
  std::array<AuthenticationData::Text*, 8> All() {
    return {&signed_in,          &anonymous_user,     &email_added, &signed_in_using_email,
            &promotions_consent, &newsletter_consent, &pseudo_id,   &display_email};
  }
};
std::optional<Account> account;  // from the first question on
Account& TheAccount() { return account ? *account : account.emplace(); }
AT_MOMENT(Stop, [] { account.reset(); });

}  // namespace

AuthenticationData::Switch& AuthenticationData::signed_in() { return TheAccount().signed_in; }
AuthenticationData::Switch& AuthenticationData::anonymous_user() { return TheAccount().anonymous_user; }
AuthenticationData::Switch& AuthenticationData::email_added() { return TheAccount().email_added; }
AuthenticationData::Switch& AuthenticationData::signed_in_using_email() { return TheAccount().signed_in_using_email; }
AuthenticationData::Switch& AuthenticationData::promotions_consent() { return TheAccount().promotions_consent; }
AuthenticationData::Switch& AuthenticationData::newsletter_consent() { return TheAccount().newsletter_consent; }
AuthenticationData::Text& AuthenticationData::pseudo_id() { return TheAccount().pseudo_id; }
AuthenticationData::Text& AuthenticationData::display_email() { return TheAccount().display_email; }
std::optional<std::string> AuthenticationData::device_id() { return Quillon::Authentication::device_id; }

// The first call may itself create the Account and so start the questions to the phone; waiting on
// it needs no earlier access.
bool AuthenticationData::IsSettled() { return std::ranges::all_of(TheAccount().All(), &Text::IsSettled); }
void AuthenticationData::Clear() {
  for (Text* value : TheAccount().All()) value->Reset();
}
