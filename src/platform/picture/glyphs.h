#pragma once

#include <memory>

#include "platform/core/geometry.h"
#include "platform/ui/typeface.h"

namespace platform {

struct Picture;

/// A letter in the texture, and its place beside the point where it begins on its base line.
struct Glyph {
  std::shared_ptr<const Picture> Texture;
  Rect Uv, Place;  // the place in pixels
};

/// The letters that were drawn so far. They share one texture; when it is full, a new one takes its place, and lists
/// that were made before keep the old one.
struct Glyphs {
  static constexpr float LargestSize = 200;  // of the font, in pixels: larger letters are stretched
  /// Four places within a pixel keep letters sharp and evenly apart: `shift` is how far it lies right of one.
  static const Glyph& Find(char32_t code, LetterFace face, float fontSize, float shift);
};

}  // namespace platform
