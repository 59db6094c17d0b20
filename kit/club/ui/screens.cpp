/*
 * Turns resource names into template names and makes objects from them. TemplateOf tries the full
 * folder path, then the first folder alone; Make logs a warning and returns null when neither
 * exists. FixForms chooses two of the four offered words by the modes of SubscriptionRoot.
 */
#include "kit/club/ui/screens.h"

#include "engine/scene/forms.h"
#include "kit/club/subscription_root.h"

namespace Quillon::Subscription {

static const bool offersForms = engine::Forms::Offer({"upright", "sideways", "tablet", "phone"});

// "Popups/Portrait/HelpPopup" is popups/portrait/HelpPopup, else popups/HelpPopup.
std::string Screens::TemplateOf(const std::string& resource) {
  const auto parts = engine::Split(resource, '/');
  std::string folder = "club/";
  for (std::size_t i = 0; i + 1 < parts.size(); ++i) folder += engine::ToLower(parts[i]) + '/';
  if (engine::Templates::Exists(folder + parts.back())) return folder + parts.back();
  // Folders become lower case and the last part keeps its case. A bare name such as
  // ToastMessagePrefab gives club/ToastMessagePrefab in both attempts.
  const std::string shared = "club/" + (parts.size() > 1 ? engine::ToLower(parts[0]) + '/' : "") + parts.back();
  return engine::Templates::Exists(shared) ? shared : "";
}

engine::Object* Screens::Make(const std::string& resource, engine::Object* parent) {
  const std::string name = TemplateOf(resource);
  if (name.empty()) return engine::Log::Warning("The club has no such screen", resource), nullptr;
  return engine::Templates::Make(name, parent);
}

void Screens::FixForms() {
  engine::Forms::Set({SubscriptionRoot::PortraitMode ? "upright" : "sideways", SubscriptionRoot::TabletMode ? "tablet" : "phone"});
}

}  // namespace Quillon::Subscription
