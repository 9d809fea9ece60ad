#pragma once

#include <cstdint>
#include <vector>

namespace platform {

/// Holds the picture of a letter. The position is relative to the start of the letter on its base line. The top row is
/// the first.
struct LetterShape {
  int Left = 0, Top = 0, Width = 0, Height = 0;  // in pixels; `Top` is above the base line
  std::vector<std::uint8_t> Coverage = {};
};

enum class LetterFace : std::uint8_t { Regular, Bold, Mono };  // all letters of `Mono` have the same width

/// Measures and draws letters of DejaVu Sans, which has every character of the game's texts. The font is part of the
/// program, so texts have the same layout on every machine and at any time. Texts by players may need another font of
/// this machine.
struct Typeface {
  /// Distances from the top of a line, for a font size of 1.
  static constexpr float LineHeight = 1.2f, BaseLine = 0.945f;
  static float WidthOf(char32_t code, LetterFace face);
  /// `shift` moves the letter to the right, in pixels.
  static LetterShape Draw(char32_t code, LetterFace face, float fontSize, float shift);
};

}  // namespace platform
