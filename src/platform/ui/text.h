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
  Vector2 CursorPosition;  // its upper left corner
  float Width;
  char32_t Code;
  int Link;         // the place of its link among those of the text, -1 for none
  LetterLook Look;  // its font size is not scaled
};

/// Shows text.
///
/// Letters are as wide as in the `Typeface`, whatever the font; a line is 1.2 * font size high. Markup has no width.
/// What is wider than its rectangle gets smaller letters, and beyond that ends in an ellipsis.
/// Measuring another text does not touch the shown one.
class Text : public MaskableGraphic, public ILayoutElement {
  std::string content;
  Ref<platform::Font> font;
  float fontSize = 14;
  platform::FontStyle fontStyle = platform::FontStyle::Normal;
  TextAnchor alignment = TextAnchor::UpperLeft;
  bool richText = true, lineBreaks = true, breaksWords = false;

 public:
  FIELDS(MaskableGraphic, content, font, fontSize, fontStyle, alignment, richText, lineBreaks, breaksWords)

  const std::string& Content() const { return content; }  // with its markup
  void SetContent(std::string_view value);
  Ref<platform::Font> Font() const { return font; }
  void SetFont(const Ref<platform::Font>& value);
  float FontSize() const { return fontSize; }
  void SetFontSize(float value);
  platform::FontStyle FontStyle() const { return fontStyle; }
  void SetFontStyle(platform::FontStyle value);
  TextAnchor Alignment() const { return alignment; }
  void SetAlignment(TextAnchor value);
  bool RichText() const { return richText; }  // markup is carried out, not shown
  void SetRichText(bool value);
  bool LineBreaks() const { return lineBreaks; }  // at blanks, where a line would not fit
  void SetLineBreaks(bool value);
  bool BreaksWords() const { return breaksWords; }  // letters keep their size: for what people write
  void SetBreaksWords(bool value);

  float PreferredWidth() const override;                    // without breaking lines
  float PreferredHeight() const override;                   // at its present width
  Vector2 GetPreferredValues(std::string_view text) const;  // of another text, without breaking lines
  float PixelsPerUnit() const;

  /// What is shown, without markup, as it lies in the present rectangle; positions times `PixelsPerUnit`.
  std::vector<TextCharacter> Characters() const;
  /// Four for each character, around its whole place in the line. Uv0 goes from 0 to 1 there, Uv1 has its code and
  /// its face.
  std::vector<UIVertex> Vertices() const;

  int WriteCount() const { return writeCount; }  // calls of SetContent

  void OnPopulateMesh(VertexHelper& mesh) override;

 protected:
  LetterLook PlainLook() const;
  TextLayout Layout() const;  // in its present rectangle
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
  mutable Vector2 unbroken{-1, 0};                 // its size without breaking lines; below 0: to be measured
  mutable float brokenHeight = 0, brokenFor = -1;  // the height at a width
};

}  // namespace platform
