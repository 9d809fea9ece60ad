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

/// Holds everything that markup can change about a letter.
struct LetterLook {
  float FontSize;
  LetterFace Face = LetterFace::Regular;
  std::optional<Color32> Tint = {};  // null: the colour of the text
};

/// Represents a visible character.
struct Letter {
  char32_t Code;
  float X, Width;  // position and width in the line
  int Link;        // index of the letter's link, or -1
  LetterLook Look;
};

struct TextLine {
  int First, End;  // indexes of letters; a line break belongs to the line that it ends
  float Width;     // without the spaces at the end of a broken line
  float FontSize;  // size of the largest letter
};

struct PlacedLetter {
  Vector2 Corner;  // upper left corner
  const platform::Letter* Letter;
};

/// Holds a text without its markup, broken into lines.
struct TextLayout {
  std::vector<Letter> Letters;
  std::vector<TextLine> Lines;
  std::vector<std::string> LinkIds;

  static constexpr float SmallestShare = 0.6f;  // `Fit` shrinks the letters to no less than this part of their size

  /// Breaks lines at spaces, so that they fit into `room`. Breaks longer words only if `breaksWords` is set. If `room`
  /// is 0, only the line breaks of the text count.
  TextLayout(std::string_view text, const LetterLook& look, bool richText, float room = 0, bool breaksWords = false);

  /// Shrinks all letters until the longest line fits; a line that is still too long ends in an ellipsis.
  void Fit(float room);

  float Width() const;                     // width of the widest line
  float Height(int first, int end) const;  // height of the lines from `first` to `end`
  float Height() const { return Height(0, static_cast<int>(Lines.size())); }
  /// Places some of the lines in a rectangle. The result refers to this layout, which must outlive it.
  std::vector<PlacedLetter> Place(const Rect& area, TextAnchor alignment, int first, int end) const;
  static float LineHeight(float fontSize) { return Typeface::LineHeight * fontSize; }

 private:
  void Read(std::string_view text, const LetterLook& look, bool richText);
  void Break(float fontSize, float room, bool breaksWords);
  void Cut(float room);
};

}  // namespace platform
