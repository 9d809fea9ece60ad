#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/core/vector.h"

namespace platform {

/// One shown character.
struct Letter {
  char32_t Code;
  float X, Width;  // in its line
  int Link;        // the place of its link among those of the text, -1 for none
};

struct TextLine {
  int First, End;  // letters; a line break belongs to the line that it ends
  float Width;     // without the blanks where it was broken
};

/// A text without its markup, broken into lines.
struct TextLayout {
  std::vector<Letter> Letters;
  std::vector<TextLine> Lines;
  std::vector<std::string> LinkIds;

  /// Breaks at blanks before `room` is exceeded; 0: at line breaks only.
  TextLayout(std::string_view text, float fontSize, bool richText, float room);

  float Width() const;  // of the widest line
  static float LineHeight(float fontSize) { return 1.2f * fontSize; }
  float Height(float fontSize) const { return static_cast<float>(Lines.size()) * LineHeight(fontSize); }
};

}  // namespace platform
