#pragma once

#include <string>
#include <string_view>

#include "platform/ui/font.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/maskable_graphic.h"
#include "platform/ui/text_layout.h"
#include "platform/ui/vertex_helper.h"

namespace platform {

struct TextCharacter {
  Vector2 CursorPosition;  // upper left corner of the character
  float Width;
  char32_t Code;
  int Link;         // index of the character's link, or -1
  LetterLook Look;  // its font size is in canvas units, not in pixels
};

/// Shows text.
///
/// Letters have the widths of `Typeface`, whatever the font is. A line is 1.2 * font size high. Markup takes no space.
/// If a line is too wide, the letters get smaller. If they still do not fit, the line ends in an ellipsis. Measuring
/// another text does not change the shown text.
class Text : public MaskableGraphic, public ILayoutElement {
  std::string content;
  Ref<platform::Font> font;
  float fontSize = 14;
  platform::FontStyle fontStyle = platform::FontStyle::Normal;
  TextAnchor alignment = TextAnchor::UpperLeft;
  bool richText = true, lineBreaks = true, breaksWords = false;

 public:
  FIELDS(MaskableGraphic, content, font, fontSize, fontStyle, alignment, richText, lineBreaks, breaksWords)

  const std::string& Content() const { return content; }  // includes the markup
  void SetContent(std::string_view value);
  Ref<platform::Font> Font() const { return font; }
  void SetFont(const Ref<platform::Font>& value);
  float FontSize() const { return fontSize; }
  void SetFontSize(float value);
  platform::FontStyle FontStyle() const { return fontStyle; }
  void SetFontStyle(platform::FontStyle value);
  TextAnchor Alignment() const { return alignment; }
  void SetAlignment(TextAnchor value);
  bool RichText() const { return richText; }  // markup is interpreted and not shown
  void SetRichText(bool value);
  bool LineBreaks() const { return lineBreaks; }  // breaks long lines at spaces
  void SetLineBreaks(bool value);
  /// Breaks long words and keeps the size of the letters; for texts by players.
  bool BreaksWords() const { return breaksWords; }
  void SetBreaksWords(bool value);

  float PreferredWidth() const override;                    // without breaking lines
  float PreferredHeight() const override;                   // for the current width
  Vector2 GetPreferredValues(std::string_view text) const;  // of another text, without breaking lines
  float PixelsPerUnit() const;

  /// Returns the visible characters, without markup. Positions are relative to the current rectangle, in pixels.
  std::vector<TextCharacter> Characters() const;
  /// Returns four vertices for each character, around its whole space in the line. Uv0 goes from 0 to 1 in this space.
  /// Uv1 has the code and the face of the character.
  std::vector<UIVertex> Vertices() const;

  int WriteCount() const { return writeCount; }  // number of SetContent calls

  void OnPopulateMesh(VertexHelper& mesh) override;

 protected:
  LetterLook PlainLook() const;
  TextLayout Layout() const;  // for the current rectangle
  struct LineRange {
    int First, End;
  };
  virtual LineRange ShownLines(const TextLayout& layout) const;
  void UpdateGeometry() override;

 private:
  template <class T>
  void Set(T& field, const T& value) {
    if (field == value) return;
    field = value;
    unbroken.X = brokenFor = -1;
    SetVerticesDirty();
    SetLayoutDirty();
  }

  int writeCount = 0;
  mutable Vector2 unbroken{-1, 0};                 // size without breaking lines; negative: not measured yet
  mutable float brokenHeight = 0, brokenFor = -1;  // height for the width `brokenFor`
};

}  // namespace platform
