/*
 * Measures text and turns it into quads. The setters go through Set, which drops the cached sizes
 * and marks the mesh and layout as dirty. Drawing starts from a new Layout: Characters places its
 * letters in pixels, Vertices builds four corners for each, and OnPopulateMesh scales them back to
 * canvas units.
 */
#include "platform/ui/text.h"

#include "platform/ui/canvas.h"
#include "platform/ui/mesh_effect.h"
#include "platform/ui/rect_transform.h"

namespace platform {

void Text::SetContent(std::string_view value) {
  ++writeCount;
  Set(content, std::string(value));
}
void Text::SetFont(const Ref<platform::Font>& value) { Set(font, value); }
void Text::SetFontSize(float value) { Set(fontSize, value); }
void Text::SetFontStyle(platform::FontStyle value) { Set(fontStyle, value); }
void Text::SetAlignment(TextAnchor value) { Set(alignment, value); }
void Text::SetRichText(bool value) { Set(richText, value); }
void Text::SetLineBreaks(bool value) { Set(lineBreaks, value); }
void Text::SetBreaksWords(bool value) { Set(breaksWords, value); }

LetterLook Text::PlainLook() const {
  const bool isBold = fontStyle == platform::FontStyle::Bold || fontStyle == platform::FontStyle::BoldAndItalic;
  return {fontSize, isBold ? LetterFace::Bold : LetterFace::Regular};
}

TextLayout Text::Layout() const {
  const float room = GetRectTransform()->Rect().Width;
  TextLayout layout(content, PlainLook(), richText, lineBreaks ? room : 0, breaksWords);
  // Fits after breaking, so only lines that could not be broken shrink the text. In a room of 80,
  // a line of 100 shrinks to 0.8; one of 200 stops at 0.6, is still 120 wide and gets an ellipsis.
  if (!breaksWords && room > 0) layout.Fit(room);
  return layout;
}

float Text::PreferredWidth() const {
  if (unbroken.X < 0) unbroken = GetPreferredValues(content);
  return unbroken.X;
}

float Text::PreferredHeight() const {
  float width = GetRectTransform()->Rect().Width;
  // PreferredWidth must run first, because it fills the cached size whose height is returned here.
  if (PreferredWidth() <= width || !lineBreaks) return unbroken.Y;
  // Stores the new width and lays the text out again only if it differs from the last one; Set
  // resets it to -1, which forces this.
  if (std::exchange(brokenFor, width) != width) brokenHeight = Layout().Height();
  return brokenHeight;
}

Vector2 Text::GetPreferredValues(std::string_view text) const {
  TextLayout layout(text, PlainLook(), richText);
  return {layout.Width(), layout.Height()};
}

float Text::PixelsPerUnit() const {
  Ref<Canvas> canvas = GetCanvas();
  return canvas ? canvas->ScaleFactor : 1;
}

Text::LineRange Text::ShownLines(const TextLayout& layout) const { return {0, static_cast<int>(layout.Lines.size())}; }

std::vector<TextCharacter> Text::Characters() const {
  // Must stay alive during the loop, because the placed letters point into it.
  TextLayout layout = Layout();
  LineRange shown = ShownLines(layout);
  float scale = PixelsPerUnit();
  std::vector<TextCharacter> characters;
  for (auto& [corner, letter] : layout.Place(GetRectTransform()->Rect(), alignment, shown.First, shown.End)) {
    characters.push_back({corner * scale, letter->Width * scale, letter->Code, letter->Link, letter->Look});
  }
  return characters;
}

std::vector<UIVertex> Text::Vertices() const {
  const std::vector<TextCharacter> characters = Characters();
  VertexHelper quads;
  for (const TextCharacter& c : characters) {
    platform::Color color = c.Look.Tint ? platform::Color(*c.Look.Tint) : Color();
    // A tint replaces the colour but still fades with the text: 0.5 in both gives 0.25.
    if (c.Look.Tint) color.A *= Color().A;
    // The font size in the look is still in canvas units, unlike the position and width.
    float height = TextLayout::LineHeight(c.Look.FontSize) * PixelsPerUnit();
    quads.AddRect({c.CursorPosition.X, c.CursorPosition.Y - height, c.Width, height}, {0, 0, 1, 1}, Color32(color));
  }
  std::vector<UIVertex> vertices = quads.Vertices();
  for (std::size_t i = 0; i < vertices.size(); ++i) {
    // Relies on four vertices per character in the same order: vertices 4 to 7 belong to character
    // 1.
    const TextCharacter& c = characters[i / 4];
    vertices[i].Uv1 = {static_cast<float>(c.Code), static_cast<float>(c.Look.Face), 0, 0};
  }
  return vertices;
}

// Meshes of texts are large, but hardly any code reads them. So the mesh is only built on request, unless a subclass or
// a mesh effect changes it.
void Text::UpdateGeometry() {
  if (&Class() != &ClassOf<Text>() || GetComponent<BaseMeshEffect>()) return MaskableGraphic::UpdateGeometry();
  // The callback reads the text when the mesh is requested, so it shows the state at that time.
  GetCanvasRenderer()->SetMesh([text = Ref<Text>(this)](VertexHelper& mesh) {
    if (text) text->OnPopulateMesh(mesh);
  });
}

void Text::OnPopulateMesh(VertexHelper& mesh) {
  mesh.Clear();
  std::vector<UIVertex> vertices = Vertices();
  float unitsPerPixel = 1 / PixelsPerUnit();
  for (UIVertex& vertex : vertices) vertex.Position *= unitsPerPixel;
  for (std::size_t i = 0; i < vertices.size(); i += 4) {
    mesh.AddUIVertexQuad(std::span<const UIVertex, 4>(&vertices[i], 4));
  }
}

}  // namespace platform
