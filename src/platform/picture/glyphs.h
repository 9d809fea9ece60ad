#pragma once

#include <memory>

#include "platform/core/geometry.h"
#include "platform/ui/typeface.h"

namespace platform {

struct Picture;

/// A letter in the texture, and its position relative to its origin on the base line.
struct Glyph {
  std::shared_ptr<const Picture> Texture;
  Rect Uv, Place;  // `Place` is in pixels
};

/// All letters that were drawn so far. They share one texture. When it is full, a new one replaces it; older lists keep
/// the old one.
struct Glyphs {
  static constexpr float LargestSize = 200;  // in pixels; larger letters are stretched
  /// `shift` is how far the letter is to the right of a pixel. Four steps keep letters sharp and evenly spaced.
  static const Glyph& Find(char32_t code, LetterFace face, float fontSize, float shift);
};

}  // namespace platform
