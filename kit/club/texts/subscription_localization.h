#pragma once
// The club's texts. The server sends them in the device's language; what it leaves out is as shipped. Elements of the club's screens name
// their texts and colours by key (SubscriptionUIBinding) and take what holds when they are created; screens that put texts together
// themselves read Texts().

#include <map>
#include <string>
#include <vector>

#include "engine/engine.h"
#include "kit/club/data/translations.h"

namespace Quillon::Subscription::Localization {

struct SubscriptionLocalizationSettings {  // content/tables: the text of every key
  Assets::Translations default_translations;
  FIELDS(default_translations)
};

class SubscriptionLocalizationManager {
 public:
  static constexpr const char* kWord = "text";
  static bool Exists(const std::string& binding_key);
  static void SetUIBindings(const engine::Json& translations);  // replaces every text: a missing one is the shipped one again
  static const Assets::Translations& Texts();
  static std::string GetUIValue(const std::string& binding_key);  // "" for an unknown key
  static std::vector<std::string> GetUIBindingKeys();             // in the order of the record
};

NAMED_ENUM(SubscriptionUIBindingObjectType, Text = 0, TextColor = 1, ImageColor = 2)
struct SubscriptionUIBindingData {
  SubscriptionUIBindingObjectType object_type = SubscriptionUIBindingObjectType::Text;
  engine::NameOf<SubscriptionLocalizationManager> binding;
  FIELDS(object_type, binding)
};

class SubscriptionUIBinding : public engine::Component {
 public:
  std::vector<SubscriptionUIBindingData> bindings;
  engine::Ref<engine::Text> text_component;  // its own object's, when they aren't named
  engine::Ref<engine::Image> image_component;
  FIELDS(bindings, text_component, image_component)
  void OnCreated() override;
};

std::string WithoutEscapes(const std::string& text);                  // "\\n" is a new line, "\\u00e9" an é
std::optional<engine::Color> ReadHtmlColor(const std::string& text);  // "#rgb", "#rrggbb", each with or without alpha, or a name

}  // namespace Quillon::Subscription::Localization
