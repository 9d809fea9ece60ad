#include "platform/ui/typeface.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <array>
#include <span>
#include <unordered_map>

#include "platform/core/errors.h"

// The files of the package fonts-dejavu-core.
asm(R"(
  .pushsection .rodata
  .hidden DejaVuSans, DejaVuSansEnd, DejaVuSansBold, DejaVuSansBoldEnd
  .global DejaVuSans, DejaVuSansEnd, DejaVuSansBold, DejaVuSansBoldEnd
  .balign 16
  DejaVuSans: .incbin "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"
  DejaVuSansEnd:
  .balign 16
  DejaVuSansBold: .incbin "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf"
  DejaVuSansBoldEnd:
  .popsection
)");
extern "C" {
[[gnu::visibility("hidden")]] extern const unsigned char DejaVuSans[], DejaVuSansEnd[], DejaVuSansBold[],
    DejaVuSansBoldEnd[];
}

namespace platform {
namespace {

/// One file, and the widths that were asked for.
class Face {
 public:
  Face(FT_Library library, const unsigned char* data, const unsigned char* end) {
    if (FT_New_Memory_Face(library, data, end - data, 0, &face) != 0) {
      throw InvalidOperationError("the letters cannot be read");
    }
    common.fill(-1);
  }

  float WidthOf(char32_t code) {
    float& width = code < common.size() ? common[code] : others.try_emplace(code, -1.0f).first->second;
    if (width < 0) width = Measure(code);
    return width;
  }

  LetterShape Draw(char32_t code, float fontSize, float shift) {
    FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(fontSize * 64), 0, 0);
    if (FT_Load_Char(face, code, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return {};
    FT_Outline_Translate(&face->glyph->outline, static_cast<FT_Pos>(shift * 64), 0);
    if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0) return {};
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    LetterShape shape{face->glyph->bitmap_left, face->glyph->bitmap_top, static_cast<int>(bitmap.width),
                      static_cast<int>(bitmap.rows)};
    for (int row = 0; row < shape.Height; ++row) {
      const unsigned char* start = bitmap.buffer + row * bitmap.pitch;
      shape.Coverage.insert(shape.Coverage.end(), start, start + shape.Width);
    }
    return shape;
  }

 private:
  float Measure(char32_t code) {
    if (FT_Load_Char(face, code, FT_LOAD_NO_SCALE) != 0) return 0;
    return static_cast<float>(face->glyph->metrics.horiAdvance) / static_cast<float>(face->units_per_EM);
  }

  FT_Face face = nullptr;
  std::array<float, 0x500> common;  // Latin, Greek, Cyrillic; below 0: not asked for yet
  std::unordered_map<char32_t, float> others;
};

Face& FaceFor(bool isBold) {
  static const FT_Library library = [] {
    FT_Library opened = nullptr;
    if (FT_Init_FreeType(&opened) != 0) throw InvalidOperationError("letters cannot be drawn");
    return opened;
  }();
  static Face regular(library, DejaVuSans, DejaVuSansEnd), bold(library, DejaVuSansBold, DejaVuSansBoldEnd);
  return isBold ? bold : regular;
}

}  // namespace

float Typeface::WidthOf(char32_t code, bool isBold) { return FaceFor(isBold).WidthOf(code); }

LetterShape Typeface::Draw(char32_t code, bool isBold, float fontSize, float shift) {
  return FaceFor(isBold).Draw(code, fontSize, shift);
}

}  // namespace platform
