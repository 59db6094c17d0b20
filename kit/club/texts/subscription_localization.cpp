/*
 * Keeps the club's texts and turns them into what the screens show. SetUIBindings lays the
 * server's texts over the shipped ones, and Texts() gives that result, or the shipped record until
 * it has been called. Lookups by key walk the fields of that record. When an element is created,
 * SubscriptionUIBinding looks up its keys and passes the values through WithoutEscapes or
 * ReadHtmlColor.
 */
#include "kit/club/texts/subscription_localization.h"

#include "engine/base/stages.h"

namespace Quillon::Subscription::Localization {

using Assets::Translations;

REGISTER_COMPONENT(SubscriptionUIBinding);

namespace {

std::optional<Translations> current_translations, shipped_translations;

const Translations& Shipped() {
  // Read at the first need and kept until Stop. If the table is missing, a default record is kept
  // in the same way.
  if (!shipped_translations) {
    const engine::Table<SubscriptionLocalizationSettings> shipped("texts");
    shipped_translations = shipped ? shipped->default_translations : Translations();
  }
  return *shipped_translations;
}

class TextsContext : public engine::ReadContext {
 public:
  void Problem(const std::string& text) override {
    engine::Log::Error("Failed setting value for '" + (where.empty() ? "" : where.front()) + "'. Make sure it's a string.\n" + text);
  }
};

// Four hexadecimal digits end at 0xFFFF, so three bytes are enough. 0xE9 becomes 0xC3 0xA9.
std::string Utf8(unsigned code) {
  std::string out;
  if (code < 0x80) return {static_cast<char>(code)};
  if (code < 0x800) return {static_cast<char>(0xC0 | code >> 6), static_cast<char>(0x80 | (code & 63))};
  return {static_cast<char>(0xE0 | code >> 12), static_cast<char>(0x80 | (code >> 6 & 63)), static_cast<char>(0x80 | (code & 63))};
}

}  // namespace

// --- texts by key -------------------------------------------------------------------------------

void SubscriptionLocalizationManager::SetUIBindings(const engine::Json& translations) {
  // Null entries are left out, so they keep the shipped text like missing ones. Anything but an
  // object leaves all texts as shipped.
  engine::Json given = engine::Json::object();
  if (translations.is_object())
    for (const auto& [key, text] : translations.items())
      if (!text.is_null()) given[key] = text;
  TextsContext context;
  // Reading starts on a fresh copy of the shipped record, so nothing of an earlier call survives.
  // The previous record is destroyed here: don't hold references from Texts() across this call.
  engine::ReadJson(given, current_translations.emplace(Shipped()), context);
}

const Translations& SubscriptionLocalizationManager::Texts() { return current_translations ? *current_translations : Shipped(); }

bool SubscriptionLocalizationManager::Exists(const std::string& binding_key) {
  // The list needs a name of its own, because the iterators compared below point into it.
  const auto keys = GetUIBindingKeys();
  return std::ranges::find(keys, binding_key) != keys.end();
}

// A key whose text is empty gives the same result as an unknown one; Exists tells them apart.
std::string SubscriptionLocalizationManager::GetUIValue(const std::string& binding_key) {
  std::string value;
  Translations::EachField(Texts(), [&](const char* key, const std::string& text) {
    if (binding_key == key) value = text;
  });
  return value;
}

std::vector<std::string> SubscriptionLocalizationManager::GetUIBindingKeys() {
  std::vector<std::string> keys;
  Translations::EachField(Texts(), [&](const char* key, const std::string&) { keys.emplace_back(key); });
  return keys;
}

// Both go together, so the next Texts() reads the table again.
AT_MOMENT(Stop, [] { current_translations.reset(), shipped_translations.reset(); });

// --- elements of the screens --------------------------------------------------------------------

void SubscriptionUIBinding::OnCreated() {
  // Components named in the content take precedence over the object's own.
  if (!text_component) text_component = object().Get<engine::Text>();
  if (!image_component) image_component = object().Get<engine::Image>();
  for (const auto& [type, key] : bindings) {
    const std::string value = SubscriptionLocalizationManager::GetUIValue(key);
    // Tried for every binding, but used by the two colour cases alone. An empty text or an
    // unreadable colour leaves the element as it was designed.
    const auto color = ReadHtmlColor(value);
    switch (type) {
      case SubscriptionUIBindingObjectType::Text:
        if (text_component && !value.empty()) text_component->Set(WithoutEscapes(value));
        break;
      case SubscriptionUIBindingObjectType::TextColor:
        if (text_component && color) text_component->color = *color;
        break;
      case SubscriptionUIBindingObjectType::ImageColor:
        if (image_component && color) image_component->color = *color;
        break;
    }
  }
}

std::string WithoutEscapes(const std::string& text) {
  static const std::map<char, char> kControls = {{'n', '\n'}, {'t', '\t'}, {'r', '\r'},  {'f', '\f'},
                                                 {'v', '\v'}, {'a', '\a'}, {'e', '\x1b'}};
  std::string out;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // A backslash at the very end has nothing to escape and is kept.
    if (text[i] != '\\' || i + 1 == text.size()) {
      out += text[i];
      continue;
    }
    const char escaped = text[++i];
    const std::size_t digits = escaped == 'u' ? 4 : escaped == 'x' ? 2 : 0;
    // At the end of the text this is shorter than asked for, or empty, which the size check below
    // catches.
    const std::string code = text.substr(i + 1, digits);
    if (const auto control = kControls.find(escaped); control != kControls.end()) out += control->second;
    else if (digits && code.size() == digits && code.find_first_not_of("0123456789abcdefABCDEF") == code.npos)
      out += Utf8(static_cast<unsigned>(std::stoul(code, nullptr, 16))), i += digits;
    else out += escaped;
  }
  return out;
}

std::optional<engine::Color> ReadHtmlColor(const std::string& text) {
  static const std::map<std::string, const char*> kNames = {
      {"red", "#ff0000"},    {"cyan", "#00ffff"},   {"blue", "#0000ff"},  {"darkblue", "#0000a0"}, {"lightblue", "#add8e6"},
      {"purple", "#800080"}, {"yellow", "#ffff00"}, {"lime", "#00ff00"},  {"fuchsia", "#ff00ff"},  {"white", "#ffffff"},
      {"silver", "#c0c0c0"}, {"grey", "#808080"},   {"black", "#000000"}, {"orange", "#ffa500"},   {"brown", "#a52a2a"},
      {"maroon", "#800000"}, {"green", "#008000"},  {"olive", "#808000"}, {"navy", "#000080"},     {"teal", "#008080"},
      {"aqua", "#00ffff"},   {"magenta", "#ff00ff"}};
  // Names are found in any case and need no "#". FromHex gets a leading "#" here and bare digits
  // at the end.
  if (const auto named = kNames.find(engine::ToLower(text)); named != kNames.end()) return engine::Color::FromHex(named->second);
  std::string digits = text.starts_with('#') ? text.substr(1) : "";
  if (digits.empty() || digits.find_first_not_of("0123456789abcdefABCDEF") != digits.npos) return std::nullopt;
  // The short form doubles each digit: "#f80" becomes "ff8800", and "#f80c" becomes "ff8800cc".
  if (digits.size() == 3 || digits.size() == 4) {
    std::string doubled;
    for (const char digit : digits) doubled += {digit, digit};
    digits = doubled;
  }
  if (digits.size() != 6 && digits.size() != 8) return std::nullopt;
  return engine::Color::FromHex(digits.c_str());
}

}  // namespace Quillon::Subscription::Localization
