/*
 * Checks typed e-mail addresses and passwords, and fits texts to the screen's orientation.
 * IsEmailValid cuts the address in two and asks IsLocalPart and IsDomain about the halves, while
 * IsPasswordValid gathers its complaints from the translations that hold at the moment. The
 * functions keep nothing between calls.
 */
#include "kit/club/subscription_utils.h"

#include <algorithm>
#include <string_view>

#include "engine/base/text.h"
#include "kit/club/subscription_root.h"
#include "kit/club/texts/subscription_localization.h"

namespace Quillon::Subscription {
namespace {

// Independent of the system's language.
bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsUpper(char c) { return c >= 'A' && c <= 'Z'; }
bool IsLower(char c) { return c >= 'a' && c <= 'z'; }
bool IsLetter(char c) { return IsUpper(c) || IsLower(c); }

// White space of all scripts, as far as addresses may meet it.
bool HasSpace(std::string_view text) {
  static constexpr std::string_view kSpaces[] = {" ",      "\t",     "\n",     "\v",     "\f",     "\r",     "\u0085",
                                                 "\u00a0", "\u1680", "\u2028", "\u2029", "\u202f", "\u205f", "\u3000"};
  for (const std::string_view space : kSpaces)
    if (text.find(space) != text.npos) return true;
  // U+2000 to U+200A share their first two bytes and differ in the third, 0x80 to 0x8a. U+2003
  // ends in 0x83 and counts as a space; the hyphen U+2010 ends in 0x90 and doesn't.
  for (std::size_t at = text.find("\xe2\x80"); at != text.npos && at + 2 < text.size(); at = text.find("\xe2\x80", at + 1))
    if (static_cast<unsigned char>(text[at + 2]) <= 0x8a) return true;
  return false;
}

// Runs between single dots, or anything within quotes.
bool IsLocalPart(std::string_view text) {
  // Below three characters nothing stands between the quotes, and the next check then refuses the
  // quotes themselves.
  if (text.size() >= 3 && text.front() == '"' && text.back() == '"') return text.find('\n') == text.npos;
  if (text.find_first_of("<>()[]\\,;:\"@") != text.npos || HasSpace(text)) return false;
  return std::ranges::none_of(engine::Split(text, '.'), &std::string::empty);
}

bool IsDomain(std::string_view text) {
  if (text.starts_with('[') && text.ends_with(']')) {
    const auto groups = engine::Split(text.substr(1, text.size() - 2), '.');
    return groups.size() == 4 && std::ranges::all_of(groups, [](const std::string& group) {
             return !group.empty() && group.size() <= 3 && std::ranges::all_of(group, IsDigit);
           });
  }
  auto labels = engine::Split(text, '.');
  // A copy, because pop_back destroys the element.
  const std::string top = labels.back();
  labels.pop_back();
  const auto isLabel = [](const std::string& label) {
    return !label.empty() && std::ranges::all_of(label, [](char c) { return IsLetter(c) || IsDigit(c) || c == '-'; });
  };
  // At least one label must come before the top one: "org" alone fails, "a.org" passes with "a" as
  // its label.
  return !labels.empty() && std::ranges::all_of(labels, isLabel) && top.size() >= 2 && std::ranges::all_of(top, IsLetter);
}

}  // namespace

// By hand: a long input would send a regular expression through the whole stack.
bool SubscriptionUtils::IsEmailValid(const std::string& email) {
  // The last one counts, since a quoted local part may itself contain the sign.
  const auto at = email.rfind('@');
  return at != email.npos && at > 0 && IsLocalPart(std::string_view(email).substr(0, at)) &&
         IsDomain(std::string_view(email).substr(at + 1));
}

bool SubscriptionUtils::IsPasswordValid(const std::string& input, std::string& message) {
  const Assets::Translations& texts = Localization::SubscriptionLocalizationManager::Texts();
  message.clear();
  const auto demand = [&](bool isMet, const std::string& text) {
    // Even an empty text leaves its line break behind, so a failed rule shows in message.empty()
    // below.
    if (!isMet) message += text + "\n";
  };
  // Eight in a row on one line, counted as the account server counts: a character beyond the usual planes has two units.
  int longest = 0, run = 0;
  for (const char c : input) {
    const auto byte = static_cast<unsigned char>(c);
    // Continuation bytes add nothing: "é" has two bytes and counts one, a four-byte emoji counts
    // two, so four of those reach eight. "abcd", a line break and "efgh" reach only four.
    run = c == '\n' ? 0 : run + ((byte & 0xC0) != 0x80) + (byte >= 0xF0);
    longest = std::max(longest, run);
  }
  demand(std::ranges::any_of(input, IsDigit), texts.password_should_include_digit);
  demand(std::ranges::any_of(input, IsUpper), texts.password_should_include_upper);
  demand(longest >= 8, texts.password_length_error);
  demand(std::ranges::any_of(input, IsLower), texts.password_should_include_lower);
  return message.empty();
}

std::string SubscriptionUtils::ModifySringBasedOnViewMode(const std::string& text) {
  // Elsewhere the marker vanishes without a space in its place, so the text must bring its own.
  return engine::Replace(text, "**portrait_newline**", SubscriptionRoot::PortraitMode ? "\n" : "");
}

}  // namespace Quillon::Subscription
