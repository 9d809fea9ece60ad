#include "platform/ui/text_layout.h"

#include <algorithm>
#include <array>
#include <span>

#include "platform/core/text.h"

namespace platform {
namespace {

constexpr float LargestFontSize = 1000;  // largest size that markup can set
constexpr float Rounding = 1 + 1e-5f;    // tolerance, because widths are rounded

float WidthOf(char32_t code, const LetterLook& look) {
  if (code == '\n') return 0;
  return Typeface::WidthOf(code == '\t' ? U' ' : code, look.Face) * look.FontSize;
}

/// Removes a known markup tag from the start of the text. Returns the tag without its angle brackets, as in "b",
/// "/color" or "link=7".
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

/// Returns the font size for a value such as "30", "+4" or "150%".
float SizeFrom(std::string_view value, float fontSize) {
  const bool isShare = value.ends_with('%'), isChange = value.starts_with('+') || value.starts_with('-');
  if (isShare) value.remove_suffix(1);
  float number = 0;
  if (!TryParseFloat(value, number)) return fontSize;
  return std::clamp(isShare ? fontSize * number / 100 : isChange ? fontSize + number : number, 0.0f, LargestFontSize);
}

/// Tracks the look of letters while markup tags open and close.
class Looks {
 public:
  explicit Looks(const LetterLook& plain) : Present(plain) {}
  LetterLook Present;

  void Follow(std::string_view tag) {
    if (tag.starts_with('/')) return Close(tag.substr(1));
    const std::string_view name = tag.substr(0, tag.find('='));
    const std::string_view value = Unquoted(tag.substr(std::min(name.size() + 1, tag.size())));
    open.emplace_back(name, Present);
    Color tint;
    if (name == "b") {
      Present.Face = LetterFace::Bold;
    } else if (name == "size") {
      Present.FontSize = SizeFrom(value, Present.FontSize);
    } else if (ColorUtility::TryParseHtmlString(name == "color" ? value : tag, tint)) {
      Present.Tint = Color32(tint);
    }
  }

 private:
  void Close(std::string_view name) {
    auto opened = std::find_if(open.rbegin(), open.rend(), [&](auto& tag) { return tag.first == name; });
    if (opened == open.rend()) return;
    Present = opened->second;
    open.erase(std::prev(opened.base()), open.end());
  }

  std::vector<std::pair<std::string_view, LetterLook>> open;  // open tags, each with the look before the tag
};

constexpr std::u32string_view Brackets = U"()[]{}<>";

bool IsRightToLeft(char32_t code) {
  constexpr std::pair<char32_t, char32_t> scripts[] = {
      // Hebrew, Arabic and related scripts, without digits
      {0x590, 0x65F}, {0x66A, 0x6EF}, {0x6FA, 0x8FF}, {0xFB1D, 0xFDFF}, {0xFE70, 0xFEFF}, {0x10800, 0x10FFF}};
  return code >= 0x590 &&
         std::ranges::any_of(scripts, [=](auto& script) { return code >= script.first && code <= script.second; });
}

/// Returns the direction of each letter in a line. 1 is right to left, as in Hebrew. 2 is left to right inside such a
/// text, and 0 is left to right elsewhere. Signs between two runs of the same direction have that direction. Other
/// signs have the direction of the first letter. The result is empty if all letters go from left to right.
std::vector<int> LevelsOf(const TextLine& line, const std::vector<Letter>& letters) {
  const std::span own(letters.begin() + line.First, letters.begin() + line.End);
  if (std::ranges::none_of(own, &IsRightToLeft, &Letter::Code)) return {};
  enum class Kind { Left, Right, Digit, Between };
  std::vector<Kind> kinds;
  bool isAfterLatin = false;
  for (const Letter& letter : own) {
    const char32_t code = letter.Code;
    const bool isDigit = (code >= '0' && code <= '9') || (code >= 0x660 && code <= 0x6F9);
    const bool isLatin = (code >= 'A' && code <= 'Z') || (code >= 'a' && code <= 'z');
    const bool isSign = !isLatin && (code < 0xAA || (code >= 0x2000 && code < 0x2C00));
    const Kind digit = isAfterLatin ? Kind::Left : Kind::Digit;  // keeps the order of "Level 12"
    kinds.push_back(IsRightToLeft(code) ? Kind::Right : isDigit ? digit : isSign ? Kind::Between : Kind::Left);
    if (kinds.back() == Kind::Left || kinds.back() == Kind::Right) isAfterLatin = kinds.back() == Kind::Left;
  }
  const auto isStrong = [](Kind kind) { return kind == Kind::Left || kind == Kind::Right; };
  const Kind whole = *std::ranges::find_if(kinds, isStrong);
  Kind before = whole;
  std::vector<int> levels;
  std::vector<std::pair<char32_t, Kind>> open;  // open brackets: the closing bracket and the direction
  for (auto at = kinds.begin(); at != kinds.end(); ++at) {
    Kind kind = *at;
    if (isStrong(kind)) before = kind;
    if (kind == Kind::Between) {
      const char32_t code = own[static_cast<std::size_t>(at - kinds.begin())].Code;
      const auto next = std::find_if(at, kinds.end(), isStrong);
      kind = next != kinds.end() && *next == before ? before : whole;
      if (!open.empty() && open.back().first == code) {  // both brackets of a pair have one direction
        kind = open.back().second;
        open.pop_back();
      } else if (const std::size_t bracket = Brackets.find(code); bracket != Brackets.npos) {
        open.emplace_back(Brackets[bracket ^ 1], kind);
      }
    }
    const bool isWithinRight = whole == Kind::Right || (kind == Kind::Digit && before == Kind::Right);
    levels.push_back(kind == Kind::Right ? 1 : isWithinRight ? 2 : 0);
  }
  return levels;
}

/// Mirrors the brackets in text that goes from right to left.
void TurnBrackets(const TextLine& line, std::vector<Letter>& letters) {
  const std::vector<int> levels = LevelsOf(line, letters);
  for (std::size_t i = 0; i < levels.size(); ++i) {
    char32_t& code = letters[static_cast<std::size_t>(line.First) + i].Code;
    const std::size_t bracket = Brackets.find(code);
    if (levels[i] == 1 && bracket != Brackets.npos) code = Brackets[bracket ^ 1];
  }
}

/// Returns the position of each letter, measured from the left end of the line.
std::vector<float> PlacesOf(const TextLine& line, const std::vector<Letter>& letters) {
  const std::vector<int> levels = LevelsOf(line, letters);
  std::vector<float> places;
  for (int i = line.First; i < line.End; ++i) places.push_back(letters[static_cast<std::size_t>(i)].X);
  if (levels.empty()) return places;
  std::vector<std::size_t> order;  // indexes of the letters from left to right
  for (std::size_t i = 0; i < levels.size(); ++i) order.push_back(i);
  for (int level : {2, 1}) {
    const auto isTurned = [&](std::size_t i) { return levels[i] >= level; };
    for (auto begin = order.begin(); begin != order.end();) {
      const auto end = std::find_if_not(begin, order.end(), isTurned);
      std::reverse(begin, end);
      begin = std::find_if(end, order.end(), isTurned);
    }
  }
  float x = 0;
  for (std::size_t i : order) {
    places[i] = x;
    x += letters[static_cast<std::size_t>(line.First) + i].Width;
  }
  return places;
}

}  // namespace

TextLayout::TextLayout(std::string_view text, const LetterLook& look, bool richText, float room, bool breaksWords) {
  Read(text, look, richText);
  Break(look.FontSize, room, breaksWords);
}

void TextLayout::Read(std::string_view text, const LetterLook& look, bool richText) {
  Letters.reserve(text.size());
  Looks looks(look);
  int link = -1;
  while (!text.empty()) {
    if (std::string_view tag = richText && text[0] == '<' ? TakeTag(text) : std::string_view(); !tag.empty()) {
      if (tag.starts_with("link=")) {
        link = static_cast<int>(LinkIds.size());
        LinkIds.emplace_back(Unquoted(tag.substr(5)));
      } else if (tag == "/link") {
        link = -1;
      } else {
        looks.Follow(tag);
      }
      continue;
    }
    char32_t code = NextCharacter(text);
    Letters.push_back({code, 0, WidthOf(code, looks.Present), link, looks.Present});
  }
}

void TextLayout::Fit(float room) {
  const float width = Width();
  if (width <= room * Rounding) return;
  const float share = std::max(room / width, SmallestShare);
  for (Letter& letter : Letters) {
    letter.Look.FontSize *= share;
    letter.Width *= share;
    letter.X *= share;
  }
  for (TextLine& line : Lines) {
    line.FontSize *= share;
    line.Width *= share;
  }
  Cut(room);
}

void TextLayout::Cut(float room) {
  constexpr char32_t ellipsis = U'\u2026';
  for (TextLine& line : Lines) {
    if (line.Width <= room * Rounding) continue;
    int last = line.End - 1;
    const auto endOf = [&] {
      const Letter& letter = Letters[static_cast<std::size_t>(last)];
      return letter.X + WidthOf(ellipsis, letter.Look);
    };
    while (last > line.First && endOf() > room * Rounding) --last;
    line.Width = endOf();
    line.End = last + 1;
    Letter& letter = Letters[static_cast<std::size_t>(last)];
    letter.Code = ellipsis;
    letter.Width = line.Width - letter.X;
  }
}

void TextLayout::Break(float fontSize, float room, bool breaksWords) {
  room *= Rounding;
  int first = 0, blank = -1;  // last position where the line can be broken
  float x = 0, widthToBlank = 0, widthToLetter = 0;
  auto endLine = [&](int end, float width) {
    float largest = first == end ? fontSize : 0;
    for (int i = first; i < end; ++i) largest = std::max(largest, Letters[static_cast<std::size_t>(i)].Look.FontSize);
    Lines.push_back({first, end, width, largest});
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
    const bool canEnd = blank >= 0 || (breaksWords && i > first);
    if (room > 0 && !isBlank && canEnd && x + letter.Width > room) {
      // Moves the last word to the next line; without a space in the line, the word is cut here.
      if (blank >= 0) i = blank + 1;
      endLine(i, blank >= 0 ? widthToBlank : x);
      --i;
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
  for (const TextLine& line : Lines) TurnBrackets(line, Letters);
}

float TextLayout::Width() const {
  float width = 0;
  for (const TextLine& line : Lines) width = std::max(width, line.Width);
  return width;
}

std::vector<PlacedLetter> TextLayout::Place(const Rect& area, TextAnchor alignment, int first, int end) const {
  int anchor = static_cast<int>(alignment);
  float right = static_cast<float>(anchor % 3) * 0.5f, down = static_cast<float>(anchor / 3) * 0.5f;
  float y = area.YMax() - (area.Height - Height(first, end)) * down;
  std::vector<PlacedLetter> placed;
  for (int i = first; i < end; ++i) {
    const TextLine& line = Lines[static_cast<std::size_t>(i)];
    float x = area.X + (area.Width - line.Width) * right;
    const std::vector<float> places = PlacesOf(line, Letters);
    for (int j = line.First; j < line.End; ++j) {
      const Letter& letter = Letters[static_cast<std::size_t>(j)];
      const float from = places[static_cast<std::size_t>(j - line.First)];
      float drop = (line.FontSize - letter.Look.FontSize) * Typeface::BaseLine;  // places all letters on one base line
      placed.push_back({{x + from, y - drop}, &letter});
    }
    y -= LineHeight(line.FontSize);
  }
  return placed;
}

float TextLayout::Height(int first, int end) const {
  float height = 0;
  for (int i = first; i < end; ++i) height += LineHeight(Lines[static_cast<std::size_t>(i)].FontSize);
  return height;
}

}  // namespace platform
