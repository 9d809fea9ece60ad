#include "platform/ui/text_layout.h"

#include <algorithm>
#include <array>

#include "platform/core/text.h"

namespace platform {
namespace {

float WidthOf(char32_t code, float fontSize) {
  if (code == '\n') return 0;
  return (0.45f + 0.01f * static_cast<float>((code + 3) % 10)) * fontSize;
}

/// Takes a tag that is known as markup off a text that begins with "<": "b" of "<b>", "/color", "link=7".
std::string_view TakeTag(std::string_view& text) {
  constexpr std::array<std::string_view, 22> known{
      "b",     "i",      "u",       "s",           "size",  "color", "alpha",  "material", "quad", "font", "link",
      "align", "sprite", "noparse", "line-height", "style", "mark",  "indent", "margin",   "nobr", "sub",  "sup"};
  std::size_t end = text.find_first_of("<>", 1);
  if (end == text.npos || text[end] == '<') return {};
  std::string_view tag = text.substr(1, end - 1);
  std::string_view name = tag.substr(tag.starts_with('/') ? 1 : 0);
  name = name.substr(0, name.find_first_of("= "));
  bool isColor = tag.starts_with('#');
  if (!isColor && std::find(known.begin(), known.end(), name) == known.end()) return {};
  text.remove_prefix(end + 1);
  return tag;
}

std::string_view Unquoted(std::string_view value) {
  return value.size() > 1 && value.front() == '"' && value.back() == '"' ? value.substr(1, value.size() - 2) : value;
}

}  // namespace

TextLayout::TextLayout(std::string_view text, float fontSize, bool richText, float room) {
  Letters.reserve(text.size());
  int link = -1;
  while (!text.empty()) {
    if (std::string_view tag = richText && text[0] == '<' ? TakeTag(text) : std::string_view(); !tag.empty()) {
      if (tag.starts_with("link=")) {
        link = static_cast<int>(LinkIds.size());
        LinkIds.emplace_back(Unquoted(tag.substr(5)));
      } else if (tag == "/link") {
        link = -1;
      }
      continue;
    }
    char32_t code = NextCharacter(text);
    Letters.push_back({code, 0, WidthOf(code, fontSize), link});
  }

  room *= 1 + 1e-5f;          // what just fits is not broken because its width was rounded on the way
  int first = 0, blank = -1;  // the latest place in the line where it can be broken
  float x = 0, widthToBlank = 0, widthToLetter = 0;
  auto endLine = [&](int end, float width) {
    Lines.push_back({first, end, width});
    first = end;
    blank = -1;
    x = widthToLetter = 0;
  };
  for (int i = 0; i < static_cast<int>(Letters.size()); ++i) {
    Letter& letter = Letters[static_cast<std::size_t>(i)];
    if (letter.Code == '\n') {
      letter.X = x;
      endLine(i + 1, x);
      continue;
    }
    bool isBlank = letter.Code == ' ' || letter.Code == '\t';
    if (room > 0 && !isBlank && blank >= 0 && x + letter.Width > room) {
      int next = blank + 1;
      endLine(next, widthToBlank);
      i = next - 1;  // the started word moves to the new line
      continue;
    }
    letter.X = x;
    x += letter.Width;
    if (!isBlank) {
      widthToLetter = x;
    } else if (widthToLetter > 0) {
      blank = i;
      widthToBlank = widthToLetter;
    }
  }
  if (!Letters.empty()) endLine(static_cast<int>(Letters.size()), x);
}

float TextLayout::Width() const {
  float width = 0;
  for (const TextLine& line : Lines) width = std::max(width, line.Width);
  return width;
}

}  // namespace platform
