#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/color.h"
#include "platform/core/geometry.h"
#include "platform/ui/font.h"
#include "platform/ui/typeface.h"

namespace platform {

/// What markup changes about a letter.
struct LetterLook {
  float FontSize;
  LetterFace Face = LetterFace::Regular;
  std::optional<Color32> Tint = {};  // none: that of its text
};

/// One shown character.
struct Letter {
  char32_t Code;
  float X, Width;  // in its line
  int Link;        // the place of its link among those of the text, -1 for none
  LetterLook Look;
};

struct TextLine {
  int First, End;  // letters; a line break belongs to the line that it ends
  float Width;     // without the blanks where it was broken
  float FontSize;  // of its largest letter
};

struct PlacedLetter {
  Vector2 Corner;  // the upper left one
  const platform::Letter* Letter;
};

/// A text without its markup, broken into lines.
struct TextLayout {
  std::vector<Letter> Letters;
  std::vector<TextLine> Lines;
  std::vector<std::string> LinkIds;

  static constexpr float SmallestShare = 0.6f;  // of their size that letters keep when they have to fit

  /// Breaks at blanks before `room` is exceeded, and inside of longer words if told to; 0: at line breaks only.
  TextLayout(std::string_view text, const LetterLook& look, bool richText, float room = 0, bool breaksWords = false);

  void Fit(float room);  // makes all letters smaller until the longest line fits, or ends in an ellipsis

  float Width() const;                     // of the widest line
  float Height(int first, int end) const;  // of some lines
  float Height() const { return Height(0, static_cast<int>(Lines.size())); }
  /// Some lines in a rectangle. It lives as long as the layout.
  std::vector<PlacedLetter> Place(const Rect& area, TextAnchor alignment, int first, int end) const;
  static float LineHeight(float fontSize) { return Typeface::LineHeight * fontSize; }

 private:
  void Read(std::string_view text, const LetterLook& look, bool richText);
  void Break(float fontSize, float room, bool breaksWords);
  void Cut(float room);
};

}  // namespace platform
