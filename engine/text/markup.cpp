/*
 * Reads a marked-up text from front to back and gives each letter the number of the newest style.
 * The styles are a growing list: opening a tag adds a changed copy of the current one, closing it
 * adds again the style from before the tag. Tags that aren't understood become letters.
 */
#include "engine/text/markup.h"

#include <unicode/utf8.h>

#include <charconv>

namespace engine {
namespace {

class MarkupReader {
 public:
  MarkupReader(std::string_view text, bool tags, bool bold, const std::vector<Asset<Sprite>>& sprites) : text_(text), sprites_(sprites) {
    result_.styles.push_back({.bold = bold});
    // ReadTag leaves at_ alone when it refuses a tag, so the '<' is then read as a letter and the
    // rest follows it.
    while (at_ < text_.size())
      if (!tags || text_[at_] != '<' || !ReadTag()) ReadLetter();
  }
  MarkedText Take() { return std::move(result_); }

 private:
  void ReadLetter() {
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(text_.data());
    const std::size_t start = at_;
    UChar32 code = 0;
    // Broken bytes become U+FFFD, and at_ moves on by at least one byte, so the loop ends.
    U8_NEXT_OR_FFFD(bytes, at_, text_.size(), code);
    if (code != '\r') Add(static_cast<char32_t>(code), start);
  }
  void Add(char32_t code, std::size_t byte) {
    result_.letters.push_back({code, static_cast<std::uint32_t>(byte), static_cast<std::uint32_t>(result_.styles.size() - 1)});
  }

  bool ReadTag() {
    const std::size_t end = text_.find('>', at_);
    if (end == text_.npos) return false;
    // From color="#ff0000" come the tag color and the value #ff0000, without its quotes.
    std::string_view tag = text_.substr(at_ + 1, end - at_ - 1), value;
    if (const std::size_t equals = tag.find('='); equals != tag.npos) {
      value = tag.substr(equals + 1);
      tag = tag.substr(0, equals);
      if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
    }
    if (!Apply(tag, std::string(value))) return false;
    at_ = end + 1;
    return true;
  }

  bool Apply(std::string_view tag, const std::string& value) {
    if (tag.starts_with('/')) return Close(tag.substr(1));
    LetterStyle style = result_.styles.back();
    const bool isTinted = value.ends_with(", tint=1");
    if (tag == "b") {
      style.bold = true;
    } else if (tag == "color") {
      style.colored = true;
      style.color = Color::FromHex(value.c_str());
    } else if (tag == "link") {
      style.link = static_cast<int>(result_.links.size());
      result_.links.push_back(value);
    } else if (tag == "icon") {
      return AddIcon(Asset<Sprite>(value.substr(0, value.find(','))), isTinted);
    } else if (tag == "sprite") {
      // Reading stops at the first character that isn't a digit: "0, tint=1" gives 0.
      std::size_t number = 0;
      std::from_chars(value.data(), value.data() + value.size(), number);
      return number < sprites_.size() && AddIcon(sprites_[number], isTinted);
    } else {
      return false;
    }
    // The tag is a view into the text, which outlives this reader.
    open_.emplace_back(tag, result_.styles.back());
    result_.styles.push_back(style);
    return true;
  }

  bool AddIcon(const Asset<Sprite>& icon, bool tinted) {
    // A copy, since adding to styles may move the list.
    const LetterStyle around = result_.styles.back();
    LetterStyle style = around;
    style.icon = static_cast<int>(result_.icons.size());
    style.tinted = tinted;
    result_.icons.push_back(icon);
    result_.styles.push_back(style);
    // at_ still points at the tag's first character, which becomes the icon's place in the source.
    Add(kIconLetter, at_);
    result_.styles.push_back(around);
    return true;
  }

  bool Close(std::string_view tag) {
    // Searches from the innermost tag outwards and also ends what was opened inside the match:
    // after b, color, /b the colour is over too, and a later /color finds nothing and vanishes.
    for (std::size_t i = open_.size(); i-- > 0;) {
      if (open_[i].first != tag) continue;
      result_.styles.push_back(open_[i].second);
      open_.resize(i);
      return true;
    }
    return tag == "b" || tag == "color" || tag == "link";  // closed before it was opened: means nothing
  }

  std::string_view text_;
  const std::vector<Asset<Sprite>>& sprites_;
  std::size_t at_ = 0;
  std::vector<std::pair<std::string_view, LetterStyle>> open_;  // tags, with the style before each
  MarkedText result_;
};

}  // namespace

MarkedText ReadMarkup(std::string_view text, bool tags, bool bold, const std::vector<Asset<Sprite>>& sprites) {
  return MarkupReader(text, tags, bold, sprites).Take();
}

}  // namespace engine
