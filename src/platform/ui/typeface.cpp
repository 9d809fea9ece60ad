/*
 * Finds a font for each letter, measures the letter and draws it with FreeType. `FaceFor` picks
 * one of three fonts embedded in the program, or asks the desktop through `fc-match` when the
 * embedded font lacks a letter from U+0500 on. Both public functions go through it, so the
 * measured width and the picture come from the same font. Fonts, widths and failed searches stay
 * in static caches.
 */
#include "platform/ui/typeface.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <array>
#include <cstdio>
#include <memory>
#include <span>
#include <unordered_map>
#include <unordered_set>

#include "platform/core/errors.h"
#include "platform/core/text.h"

// Font files of the package fonts-dejavu-core. They become part of the program.
asm(R"(
  .pushsection .rodata
  .hidden DejaVuSans, DejaVuSansEnd, DejaVuSansBold, DejaVuSansBoldEnd, DejaVuSansMono, DejaVuSansMonoEnd
  .global DejaVuSans, DejaVuSansEnd, DejaVuSansBold, DejaVuSansBoldEnd, DejaVuSansMono, DejaVuSansMonoEnd
  .balign 16
  DejaVuSans: .incbin "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"
  DejaVuSansEnd:
  .balign 16
  DejaVuSansBold: .incbin "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf"
  DejaVuSansBoldEnd:
  .balign 16
  DejaVuSansMono: .incbin "/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf"
  DejaVuSansMonoEnd:
  .popsection
)");
extern "C" {
[[gnu::visibility("hidden")]] extern const unsigned char DejaVuSans[], DejaVuSansEnd[], DejaVuSansBold[],
    DejaVuSansBoldEnd[], DejaVuSansMono[], DejaVuSansMonoEnd[];
}

namespace platform {
namespace {

/// Represents a font file, and remembers the widths of its letters.
class Face {
 public:
  static constexpr char32_t CommonEnd = 0x500;  // end of the Latin, Greek and Cyrillic letters

  // FreeType reads from `data` as long as the face exists and does not copy it. The embedded
  // arrays last as long as the program.
  Face(const unsigned char* data, const unsigned char* end) : Face() {
    if (FT_New_Memory_Face(Library(), data, end - data, 0, &face) != 0) {
      throw InvalidOperationError("cannot load the font");
    }
  }
  // A failed load is not reported here: `Has` checks `face`, and `SubstituteFor` drops a font
  // without the letter.
  Face(const std::string& file, long number) : Face() { FT_New_Face(Library(), file.c_str(), number, &face); }
  Face(const Face&) = delete;
  ~Face() { FT_Done_Face(face); }

  // Glyph 0 stands for a missing letter. Bitmap fonts are refused because `Measure` needs the em
  // size and `Draw` needs an outline.
  bool Has(char32_t code) const { return face && FT_IS_SCALABLE(face) && FT_Get_Char_Index(face, code) != 0; }

  float WidthOf(char32_t code) {
    float& width = code < common.size() ? common[code] : others.try_emplace(code, -1.0f).first->second;
    if (width < 0) width = Measure(code);
    return width;
  }

  LetterShape Draw(char32_t code, float fontSize, float shift) {
    // FreeType counts in 64ths: a size of 12.5 becomes 800. With a resolution of 0 it assumes 72
    // dpi, so one point is one pixel.
    FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(fontSize * 64), 0, 0);
    if (FT_Load_Char(face, code, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return {};
    // Moves the outline before it is rendered, so that a fraction of a pixel changes the coverage:
    // 0.25 becomes 16 of 64 parts.
    FT_Outline_Translate(&face->glyph->outline, static_cast<FT_Pos>(shift * 64), 0);
    if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0) return {};
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    LetterShape shape{face->glyph->bitmap_left, face->glyph->bitmap_top, static_cast<int>(bitmap.width),
                      static_cast<int>(bitmap.rows)};
    // Copies row by row, because `pitch` can be larger than the width. `Coverage` has no gaps
    // between rows.
    for (int row = 0; row < shape.Height; ++row) {
      const unsigned char* start = bitmap.buffer + row * bitmap.pitch;
      shape.Coverage.insert(shape.Coverage.end(), start, start + shape.Width);
    }
    return shape;
  }

 private:
  Face() { common.fill(-1); }

  static FT_Library Library() {
    static const FT_Library library = [] {
      FT_Library opened = nullptr;
      if (FT_Init_FreeType(&opened) != 0) throw InvalidOperationError("cannot start the font library");
      return opened;
    }();
    return library;
  }

  float Measure(char32_t code) {
    // Unscaled font units keep the width independent of the size that `Draw` set last. An advance
    // of 1024 in an em of 2048 gives 0.5. A failure gives 0, which is not negative and is
    // therefore remembered too.
    if (FT_Load_Char(face, code, FT_LOAD_NO_SCALE) != 0) return 0;
    return static_cast<float>(face->glyph->metrics.horiAdvance) / static_cast<float>(face->units_per_EM);
  }

  FT_Face face = nullptr;
  std::array<float, CommonEnd> common;  // negative: not measured yet
  std::unordered_map<char32_t, float> others;
};

/// Returns the font that the desktop chooses for a letter. This font may still lack the letter.
std::unique_ptr<Face> FaceOfDesktop(char32_t code) {
  const std::string question = FormatText("fc-match -f '%{{index}} %{{file}}' :charset={0:x} 2>/dev/null", int(code));
  std::unique_ptr<FILE, int (*)(FILE*)> answer(popen(question.c_str(), "r"), &pclose);
  long number = 0;
  char file[4096] = "";
  // The number comes first and the path takes the rest of the line, because a path may contain
  // spaces.
  if (!answer || std::fscanf(answer.get(), "%ld %4095[^\n]", &number, file) != 2) return nullptr;
  return std::make_unique<Face>(file, number);
}

/// Returns a font for a letter that the program's own font lacks, such as a Japanese one. Returns null if no font has
/// the letter.
Face* SubstituteFor(char32_t code) {
  constexpr int mostFaces = 8, mostVain = 30;  // limits the searches, because each one takes time
  static std::vector<std::unique_ptr<Face>> faces;
  static std::unordered_map<char32_t, Face*> known;
  // Blocks of 256 letters without a font; letters of a block mostly appear together.
  static std::unordered_set<char32_t> vainBlocks;
  // The entry starts as null and stays so on each failing return below, so a letter without a font
  // is searched once.
  const auto [entry, isNew] = known.try_emplace(code, nullptr);
  if (!isNew) return entry->second;
  const auto found = std::ranges::find_if(faces, [&](const auto& face) { return face->Has(code); });
  if (found != faces.end()) return entry->second = found->get();
  if (faces.size() >= mostFaces || vainBlocks.size() >= mostVain || vainBlocks.contains(code / 256)) return nullptr;
  auto face = FaceOfDesktop(code);
  if (!face || !face->Has(code)) return vainBlocks.insert(code / 256), nullptr;
  // The faces are held by pointer, so those in `known` stay valid when the vector grows.
  return entry->second = faces.emplace_back(std::move(face)).get();
}

Face& FaceFor(char32_t code, LetterFace face) {
  static Face regular(DejaVuSans, DejaVuSansEnd), bold(DejaVuSansBold, DejaVuSansBoldEnd),
      mono(DejaVuSansMono, DejaVuSansMonoEnd);
  Face& own = face == LetterFace::Regular ? regular : face == LetterFace::Bold ? bold : mono;
  // Letters below `CommonEnd` skip the search even if the font lacks them. Without a substitute,
  // the own font supplies its glyph for missing letters.
  Face* other = code < Face::CommonEnd || own.Has(code) ? nullptr : SubstituteFor(code);
  return other ? *other : own;
}

}  // namespace

float Typeface::WidthOf(char32_t code, LetterFace face) { return FaceFor(code, face).WidthOf(code); }

LetterShape Typeface::Draw(char32_t code, LetterFace face, float fontSize, float shift) {
  return FaceFor(code, face).Draw(code, fontSize, shift);
}

}  // namespace platform
