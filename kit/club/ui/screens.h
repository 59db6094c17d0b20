#pragma once
// Screens: how the club's screens are written, found and opened.
//
// Every screen is one template, written once, in content/templates/club: popups/NAME, views/NAME, tabs/NAME. It shows how the screen looks on
// a phone held sideways. What another kind of screen needs stands beside it under "when" (engine/scene/forms.h), with the words `upright`,
// `sideways`, `phone` and `tablet`:
//
//   { "template": "club/ui/popup", "components": { "HelpPopup": { "answer": "Holder/Card/Answer" } },
//     "children": [ { "name": "Holder", "children": [ { "name": "Card",
//       "components": { "Rectangle": { "size": [900, 560] } },
//       "when": { "upright": { "components": { "Rectangle": { "size": [760, 700] } } } },
//       "children": [ { "name": "Answer", "template": "club/ui/text" } ] } ] } ] }
//
// Sizes count on a screen that is 900 high (upright: 900 wide); how much there is in the other direction, anchors and layouts take care of.
// What has to grow with the shape of the screen uses SubscriptionRoot::GetDynamicSize and the components of aspect.h. The looks that all
// screens share are templates in content/templates/club/ui; its README shows them.
//
// A screen that is another one altogether when it is held upright may have a file of its own, popups/portrait/NAME. It goes first.

#include <string>

#include "engine/engine.h"

namespace Quillon::Subscription {

struct Screens {
  // By its resource name: "Popups/HelpPopup", "Views/Portrait/HelpView", "ToastMessagePrefab". None when there is no such screen; the log
  // says so.
  static engine::Object* Make(const std::string& resource, engine::Object* parent = nullptr);
  // The component that the screen is about.
  template <class T>
  static T* Make(const std::string& resource, engine::Object* parent = nullptr) {
    engine::Object* screen = Make(resource, parent);
    T* found = screen ? screen->GetInChildren<T>(true) : nullptr;
    if (screen && !found) {
      engine::Log::Error("The screen has no " + std::string(engine::TypeName<T>()), resource);
      screen->Destroy();
    }
    return found;
  }
  static std::string TemplateOf(const std::string& resource);  // "" when there is none
  static void FixForms();                                      // once it is known how the screen is held
};

}  // namespace Quillon::Subscription
