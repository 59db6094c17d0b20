#pragma once
// The club's links and small texts: links inside a text, addresses that open in a page over the game or outside it, a code that can be
// copied, and a line of the club's benefits.

#include <map>
#include <string>
#include <vector>

#include "engine/engine.h"

namespace Quillon::Subscription {

struct LinkOpener {
  // Paths lead to the club's service. Whatever isn't a web address opens nothing.
  static void TryOpen(const std::string& link, bool forceOpenExternally);
  static void OpenOutside(const std::string& url);  // or says that nothing here can
  // Once a grown-up has done a sum.
  static void AskAndOpen(const std::string& link, bool forceOpenExternally);
};

struct TextURLLinkData {
  std::string id;
  engine::Signal<> on_pointer_click_event;
  FIELDS(id, on_pointer_click_event)
};
// What a tap on each link of its own text does. Beside the links, the text belongs to the box to tick that it stands on, if there is one.
class TextURLLink : public engine::Component {
 public:
  std::vector<TextURLLinkData> links;
  FIELDS(links)
  void OnCreated() override;
  void OnPointerClick(engine::PointerEvent& event) override;
};

class QuillclubTabBenefit : public engine::Component {
 public:
  engine::Ref<engine::Text> text;
  FIELDS(text)
  void Setup(const std::string& rawString);
};

namespace UI {
// For a text that needs no answer; the account's number says in a toast that it was copied.
class CopyToClipboardUtility : public engine::Component {
 public:
  engine::Ref<engine::Text> text;
  FIELDS(text)
  void CopyCodeToClipboard();
};
}  // namespace UI

}  // namespace Quillon::Subscription
