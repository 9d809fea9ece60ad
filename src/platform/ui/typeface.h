#pragma once

#include <cstdint>
#include <vector>

namespace platform {

/// A letter as it is drawn, beside the point where it begins on its base line. Rows begin at the top.
struct LetterShape {
  int Left = 0, Top = 0, Width = 0, Height = 0;  // pixels; Top lies above the base line
  std::vector<std::uint8_t> Coverage = {};
};

enum class LetterFace : std::uint8_t { Regular, Bold, Mono };  // all letters of the last one are equally wide

/// DejaVu Sans, which has every sign of the game's texts. It lies inside of the program: texts have the same layout on
/// every machine, and before anything is loaded. What players write may need another font of this machine.
struct Typeface {
  static constexpr float LineHeight = 1.2f, BaseLine = 0.945f;  // from the top of a line; all for a font size of 1
  static float WidthOf(char32_t code, LetterFace face);
  static LetterShape Draw(char32_t code, LetterFace face, float fontSize, float shift);  // shift: right, in pixels
};

}  // namespace platform
