/*
 * Writes two templates with variants under "when" and checks what each choice of words makes of
 * them. Templates::Make goes by the words that Forms::Set chose last, so a case sets them before
 * it makes anything. Variants of the inner template apply first, and the values of popup go over
 * them.
 */
#include "engine/scene/forms.h"

#include "support/world.h"

namespace engine {
namespace {

using FormsTest = World;

TEST_F(FormsTest, AScreenIsWrittenOnceAndSaysWhatOthersNeed) {
  // A key of two words counts when both are chosen, in any order: position 2 and the hidden Paw
  // appear for {"tablet", "upright"} although the key says "upright tablet".
  Write("templates/card.json", R"({ "name": "Card", "components": { "Rectangle": { "size": [8, 6], "position": [1, 1] } },
      "when": { "upright": { "components": { "Rectangle": { "size": [6, 8] } } },
                "upright tablet": { "components": { "Rectangle": { "position": [2, 2] } }, "children": [ { "name": "Paw", "active": false } ] } },
      "children": [ { "name": "Paw", "when": { "tablet": { "tag": "Large" } } }, { "name": "Ear" } ] })");
  Write("templates/popup.json", R"({ "template": "card", "components": { "Rectangle": { "size": [9, 9] } }, "children": [ { "name": "Paw" } ],
      "when": { "tablet": { "children": [ { "name": "More", "template": "card" }, { "name": "Ear", "scale": 2 }, { "name": "Tail", "new": true } ] } } })");
  Forms::Offer({"upright", "tablet"});
  Start();
  const auto shown = [](const char* name) {
    const Object& card = *Templates::Make(name);
    const Object& paw = *card.Find("Paw");
    std::string text = Format("{0} by {1} at {2}", card.Rectangle()->size.x, card.Rectangle()->size.y, card.Rectangle()->position.x);
    // An empty tag still leaves the space before it, hence the blanks at the end of some expected
    // texts.
    return text + " " + paw.Tag() + (paw.IsActive() ? "" : " hidden") + (card.Find("More/Paw") ? " more" : "");
  };
  const struct {
    std::vector<std::string> words;
    const char *card, *popup;
  } cases[] = {{{}, "8 by 6 at 1 ", "9 by 9 at 1 "},
               {{"upright"}, "6 by 8 at 1 ", "9 by 9 at 1 "},
               {{"tablet"}, "8 by 6 at 1 Large", "9 by 9 at 1 Large more"},
               {{"tablet", "upright"}, "6 by 8 at 2 Large hidden", "9 by 9 at 2 Large hidden more"}};
  for (const auto& one : cases) {
    Forms::Set(one.words);
    EXPECT_EQ(shown("card"), one.card);
    EXPECT_EQ(shown("popup"), one.popup) << "who uses a template has the last word";
  }
  Forms::Set({});
  EXPECT_TRUE(problems.empty()) << problems.front();
}

}  // namespace
}  // namespace engine
