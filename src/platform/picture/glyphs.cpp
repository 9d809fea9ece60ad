/*
 * Draws letters on demand and keeps them in one shared texture. A request is rounded to quarter
 * pixels in size and shift, then looked up; an unknown letter is drawn, placed to the right of the
 * last one or in a new row above, and remembered. A returned reference lasts until a later request
 * finds the texture full, because that clears the map.
 */
#include "platform/picture/glyphs.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "platform/picture/draw_list.h"

namespace platform {
namespace {

constexpr int Side = 2048;        // width and height of the texture
constexpr int SizesPerPixel = 4;  // smaller differences in size are invisible
constexpr int ShiftsPerPixel = 4;

/// A texture with rows of letters, one pixel apart.
class GlyphTexture {
 public:
  const Glyph& Find(char32_t code, LetterFace face, int size, int shift) {
    // The face takes the lowest two bits, the shift the next two, and the size the bits above; at
    // most 200 * 4 = 800, it stays clear of the code.
    const std::uint64_t key =
        (std::uint64_t{code} << 32) | static_cast<std::uint64_t>(size << 4 | shift << 2 | static_cast<int>(face));
    auto known = glyphs.find(key);
    if (known != glyphs.end()) return known->second;
    const LetterShape shape = Typeface::Draw(code, face, static_cast<float>(size) / SizesPerPixel,
                                             static_cast<float>(shift) / ShiftsPerPixel);
    MakeRoom(shape);
    return glyphs.emplace(key, Add(shape)).first->second;
  }

 private:
  void MakeRoom(const LetterShape& shape) {
    if (x + shape.Width + 1 > Side) {
      x = 1;
      y += rowHeight + 1;
      rowHeight = 0;
    }
    // Dropping the pointer does not free a texture that copies of its glyphs still hold.
    if (picture && y + shape.Height + 1 <= Side) return;
    *this = {};
    picture = std::make_shared<Picture>(Picture{Side, Side, std::vector<Color32>(Side * Side, {255, 255, 255, 0})});
  }

  Glyph Add(const LetterShape& shape) {
    for (int row = 0; row < shape.Height; ++row) {
      for (int column = 0; column < shape.Width; ++column) {
        // The shape's first row is its top one, but the picture's is at the bottom. The colour
        // stays white, so interpolation at the edges changes only the alpha.
        picture->Pixels[static_cast<std::size_t>((y + shape.Height - 1 - row) * Side + x + column)].A =
            shape.Coverage[static_cast<std::size_t>(row * shape.Width + column)];
      }
    }
    auto area = [](int left, int bottom, const LetterShape& shape) {
      return Rect(static_cast<float>(left), static_cast<float>(bottom), static_cast<float>(shape.Width),
                  static_cast<float>(shape.Height));
    };
    const Rect pixels = area(x, y, shape);
    x += shape.Width + 1;
    rowHeight = std::max(rowHeight, shape.Height);
    return {picture, Rect(pixels.Position() / Side, pixels.Size() / Side),
            area(shape.Left, shape.Top - shape.Height, shape)};
  }

  std::shared_ptr<Picture> picture;
  std::unordered_map<std::uint64_t, Glyph> glyphs;
  int x = 1, y = 1, rowHeight = 0;
};

GlyphTexture& Texture() {
  static GlyphTexture texture;
  return texture;
}

}  // namespace

const Glyph& Glyphs::Find(char32_t code, LetterFace face, float fontSize, float shift) {
  // For example, 12.3 becomes 49, which is drawn at 12.25 pixels.
  const int size = static_cast<int>(std::lround(std::clamp(fontSize, 1.0f, LargestSize) * SizesPerPixel));
  return Texture().Find(code, face, size, static_cast<int>(shift * ShiftsPerPixel) % ShiftsPerPixel);
}

}  // namespace platform
