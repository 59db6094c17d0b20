/*
 * Turns strings into letters, lines and glyphs and checks what comes out, first without a screen
 * and then on an element of a canvas. The early tests shape a string, break it to a width and turn
 * its glyphs or letters back into pieces of the string, so that an expectation can be written as
 * plain text. Those on markup look at the letters and the styles they point to. The last ones need
 * a rectangle, frames and taps, and so share a fixture with one text element in it.
 */
#include "engine/text/shape.h"
#include "support/interface.h"

namespace engine {
namespace {

using Strings = std::vector<std::string>;

// A letter knows only the byte at which it begins, so it ends where the next one begins, or with
// the text if it is the last. That keeps letters of several bytes whole.
std::string LetterAt(const ShapedText& shaped, const std::string& text, std::uint32_t letter) {
  const auto& letters = shaped.Source().letters;
  const std::size_t end = letter + 1 < letters.size() ? letters[letter + 1].byte : text.size();
  return text.substr(letters[letter].byte, end - letters[letter].byte);
}
// As it is read on the screen, from left to right.
std::string Seen(const std::string& text) {
  const ShapedText shaped(text, true, false);
  std::vector<TextLine> lines;
  shaped.Break(kInfinity, lines);
  std::string seen;
  // Glyphs come in the order of the screen, while glyph.letter points into the text as it was
  // written. Without a limit to its width the text is one line, so lines[0] has it whole.
  shaped.EachGlyph(lines[0], [&](const ShapedGlyph& glyph, float) { seen += LetterAt(shaped, text, glyph.letter); });
  return seen;
}
// Broken to lines of this part of its length.
Strings Broken(const std::string& text, float part = 1) {
  const ShapedText shaped(text, true, false);
  std::vector<TextLine> lines;
  // At part 1 the line is just wide enough, and only line feeds break the text.
  shaped.Break(shaped.NaturalWidth() * part, lines);
  Strings broken;
  for (const TextLine& line : lines) {
    broken.emplace_back();
    // line.to is one past the last letter. The space or line feed at which a line was broken lies
    // outside of the range, so "one two three" gives "one two" without a space at its end.
    for (std::uint32_t i = line.from; i < line.to; ++i) broken.back() += LetterAt(shaped, text, i);
  }
  return broken;
}

TEST(TextShape, ReadsInTheDirectionOfEachScript) {
  EXPECT_EQ(Seen("5 dogs"), "5 dogs");
  EXPECT_EQ(Seen("אבג 123!"), "!123 גבא") << "numbers keep their direction";
  EXPECT_EQ(Seen("ok אב גד ok"), "ok דג בא ok");
}

TEST(TextShape, BreaksWhereTheLanguageAllowsIt) {
  EXPECT_EQ(Broken("one two three", 0.65f), (Strings{"one two", "three"}));
  EXPECT_EQ(Broken("a\n\nb"), (Strings{"a", "", "b"}));
  EXPECT_EQ(Broken("我们一起玩吧", 0.5f), (Strings{"我们一", "起玩吧"}));
  // Three of the six letters fit in a line. "我们一" would fit too, but then the comma would begin
  // the next line, so the letter before it moves down with it.
  EXPECT_EQ(Broken("我们一，起玩", 0.5f), (Strings{"我们", "一，起", "玩"})) << "no comma begins a line";
  EXPECT_EQ(Broken("สวัสดีลูกหมา", 0.6f), (Strings{"สวัสดี", "ลูกหมา"})) << "Thai writes without spaces";
  // Cuts fall between letters, so two lines stay a little short of the whole and the rest takes a
  // third.
  EXPECT_EQ(Broken("Schifffahrt", 0.5f).size(), 3u) << "a word longer than the line is cut";
}

TEST(TextMarkup, PicturesComeByNameOrByNumber) {
  const std::vector<Asset<Sprite>> own = {Asset<Sprite>("one"), Asset<Sprite>("two")};
  // Gives the names of the pictures, with "!" after a tinted one, and then the number of letters.
  // A picture counts as one letter: "<sprite=0, tint=1>ab" has 3. A style without a picture has an
  // icon below 0.
  const auto read = [&](const std::string& text) {
    const MarkedText marked = ReadMarkup(text, true, false, own);
    std::string icons;
    for (const Letter& letter : marked.letters)
      if (const LetterStyle& style = marked.styles[letter.style]; style.icon >= 0)
        icons += marked.icons[static_cast<std::size_t>(style.icon)].Name() + (style.tinted ? "! " : " ");
    return icons + std::to_string(marked.letters.size());
  };
  EXPECT_EQ(read("<sprite=0, tint=1>ab"), "one! 3");
  EXPECT_EQ(read("<sprite=1><icon=ui/coin><icon=ui/coin, tint=1>"), "two ui/coin ui/coin! 3");
  EXPECT_EQ(read("<sprite=2>"), "10") << "what the element doesn't have is text like any other";
}

TEST(TextShape, EveryLanguageHasItsLetters) {
  for (const char* text : {"Žluťoučký kůň ğışçöü þðæ ẳẵặ", "Привет їґўђ", "Γειά σου", "مرحبا أيها", "שלום", "สวัสดี", "你好小狗遊戲",
                           "こんにちは漢字カナ", "안녕 강아지 뷁"}) {
    const ShapedText shaped(text, true, false);
    std::vector<TextLine> lines;
    shaped.Break(kInfinity, lines);
    // Glyph 0 is what a font gives for a letter it doesn't have.
    shaped.EachGlyph(lines[0],
                     [&](const ShapedGlyph& glyph, float) { EXPECT_NE(glyph.id, 0u) << "a box instead of a letter in " << text; });
  }
}

TEST(TextShape, TagsHoldForTheirLettersAndOthersAreText) {
  // The bold ends while the colour is still open, so tags need not be nested. "< 3 " and "<i>" are
  // no tags here and stay as letters.
  const auto marked = ReadMarkup("a<b>b<color=#ff0000>c</b>d<link=\"x\">e</link>< 3 <i>", true, false);
  std::string letters, bold;
  for (const Letter& letter : marked.letters) {
    letters += static_cast<char>(letter.code);
    if (marked.styles[letter.style].bold) bold += static_cast<char>(letter.code);
  }
  EXPECT_EQ(letters, "abcde< 3 <i>");
  EXPECT_EQ(bold, "bc");
  EXPECT_EQ(marked.links, Strings{"x"});
  // With false as second argument the tag isn't read, and its three characters are letters.
  EXPECT_EQ(ReadMarkup("<b>", false, false).letters.size(), 3u);
}

// --- on an element -----------------------------------------------------------------------------------

class TextTest : public InterfaceTest {
 protected:
  void SetUp() override {
    InterfaceTest::SetUp();
    Object& element = Object::Create("Text", canvas);
    element.Add<Rectangle>().SetSize({400, 100});
    text = &element.Add<Text>();
  }
  Text* text = nullptr;
};

TEST_F(TextTest, TakesTheSizeItNeeds) {
  text->Set("Wide enough");
  const Vec2 one = text->PreferredSize();
  EXPECT_FLOAT_EQ(one.y, 48);
  text->fontSize = 80;
  // Twice the width at 80 means that the size was 40 before, and a line is 1.2 times as high as
  // its letters: 48 at 40, 96 at 80.
  EXPECT_FLOAT_EQ(text->PreferredSize().x, one.x * 2);
  // At 80 the text needs 2 * one.x but gets 1.5, so it breaks. Two lines of 96 are then too high
  // for the 100 of the rectangle, which leaves fitDownTo something to do.
  text->object().Rectangle()->SetSize({one.x * 1.5f, 100});
  EXPECT_FLOAT_EQ(text->PreferredSize().y, 2 * 96) << "two lines now";
  text->fitDownTo = 10;
  EXPECT_LT(text->Glyphs()[0].corners[1].y - text->Glyphs()[0].corners[0].y, 50) << "shrunk until it fits";
}

TEST_F(TextTest, GlyphsCanBeBentUntilTheTextChanges) {
  text->Set("Hi there");
  auto& glyphs = text->Glyphs();
  ASSERT_EQ(glyphs.size(), 8u);
  EXPECT_FALSE(glyphs[2].visible) << "a space";
  EXPECT_NEAR(glyphs[0].corners[0].x + glyphs[7].corners[2].x, 0, 8) << "centred";
  const unsigned version = text->LayoutVersion();
  const float before = glyphs[0].corners[0].y;
  // Glyphs() hands out the corners themselves, not a copy. The change has to outlast the frames,
  // and only a new text lays the glyphs out again.
  glyphs[0].corners[0].y += 5;
  Frames(2);
  EXPECT_EQ(text->Glyphs()[0].corners[0].y, before + 5);
  EXPECT_EQ(text->LayoutVersion(), version);
  text->Set("Hi you");
  EXPECT_NE(text->LayoutVersion(), version);
  // Both texts begin with an H on a single line, so its corner is back at the old height.
  EXPECT_EQ(text->Glyphs()[0].corners[0].y, before);
}

TEST_F(TextTest, OnlyLinksCatchTaps) {
  struct Panel : Component {
    void OnPointerClick(PointerEvent&) override { ++taps; }
    int taps = 0;
  };
  Panel& panel = text->object().Parent()->Add<Panel>();
  Strings opened;
  text->onLink.Add(*text, [&](const std::string& id) { opened.push_back(id); });
  text->Set("no link here");
  Frames();
  Tap({960, 540});
  EXPECT_EQ(panel.taps, 1) << "a label lets taps pass to what it stands on";
  text->Set("<link=left>llllllll</link> <link=right>rrrrrrrr</link>");
  Frames();
  // The first two taps hit a link each. The third is 40 away from the middle of the line, where no
  // link is, and still doesn't get to the panel: a text with links catches taps beside its letters
  // too.
  Tap({900, 540}), Tap({1020, 540}), Tap({1020, 580});
  EXPECT_EQ(opened, (Strings{"left", "right"}));
  EXPECT_EQ(panel.taps, 1);
  text->Set("no link any more");
  Frames();
  Tap({960, 540});
  EXPECT_EQ(panel.taps, 2);
}

}  // namespace
}  // namespace engine
