/*
 * Turns the UI canvases and the immediate GUI drawings into batches of triangles in a draw list.
 * For each pass, a Collector walks the object trees of the canvases and gathers visible graphics
 * as parts, with the opacity, clipping and sorting order that they inherit. DrawCanvas sorts the
 * parts, and a Painter appends their vertices in clip space, starting a new batch when the
 * picture, the repeat mode or the clipping changes. Text takes its own path: each letter is
 * measured in target pixels and drawn from a glyph rendered for about that size. The parts point
 * to live graphics, so they must not outlast the pass.
 */
#include "platform/picture/canvas_picture.h"

#include <algorithm>
#include <cmath>

#include "platform/core/game_object.h"
#include "platform/core/time.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/camera_view.h"
#include "platform/graphics/material.h"
#include "platform/graphics/render_texture.h"
#include "platform/graphics/texture.h"
#include "platform/machine/screen.h"
#include "platform/machine/text_entry.h"
#include "platform/picture/draw_list.h"
#include "platform/picture/glyphs.h"
#include "platform/picture/texture_picture.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/event_system.h"
#include "platform/ui/gui.h"
#include "platform/ui/input_field.h"
#include "platform/ui/mesh_text.h"
#include "platform/ui/rect_transform.h"

namespace platform {
namespace {

/// How a canvas is mapped to the target.
struct Surface {
  Matrix4x4 FromWorld;  // from world space to the target's clip space
  Vector2 Pixels;
  bool IsInWorld = false;  // other objects can hide it, and it has no pixel grid
};

Vector2 SizeOfScreen() { return {static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())}; }

/// Returns the surface of canvases that are measured in pixels of the screen.
Surface Overlay() {
  const Vector2 size = SizeOfScreen();
  // Maps pixels to the range from -1 to 1: at a width of 1920, x = 960 becomes 960 * 2 / 1920 - 1
  // = 0. Depth is flattened to 0.
  return {Matrix4x4::Translate({-1, -1, 0}) * Matrix4x4::Scale({2 / size.X, 2 / size.Y, 0}), size};
}

ClipArea Common(const ClipArea& a, const ClipArea& b) {
  // Areas that do not overlap give a left side beyond the right one, or a bottom above the top.
  // AddGraphic drops such parts.
  return {std::max(a.Left, b.Left), std::max(a.Bottom, b.Bottom), std::min(a.Right, b.Right), std::min(a.Top, b.Top)};
}

/// Returns the part of the target that contains a rectangle.
ClipArea AreaOf(const Rect& rect, const Matrix4x4& toTarget) {
  // Starts inside out, so that the corners push the sides apart. All four corners are needed, as
  // the rectangle may be rotated on the target.
  ClipArea area{1, 1, -1, -1};
  for (const Vector2& corner : {rect.Min(), rect.Max(), Vector2{rect.X, rect.YMax()}, Vector2{rect.XMax(), rect.Y}}) {
    const Vector4 place = toTarget * Vector4(corner.X, corner.Y, 0, 1);
    // Dividing by such a W would give a meaningless place, so the result is the default area, the
    // same that a canvas starts with.
    if (!(place.W > 0)) return {};  // a corner is behind the camera
    area = {std::min(area.Left, place.X / place.W), std::min(area.Bottom, place.Y / place.W),
            std::max(area.Right, place.X / place.W), std::max(area.Top, place.Y / place.W)};
  }
  return area;
}

bool IsSame(const ClipArea& a, const ClipArea& b) {
  return a.Left == b.Left && a.Bottom == b.Bottom && a.Right == b.Right && a.Top == b.Top;
}

/// A graphic, with the opacity and clipping that it gets from its parents.
struct Part {
  // Null in the values that are passed down the tree; AddGraphic fills it in.
  const Graphic* Drawn;
  float Opacity;
  ClipArea Clip;
  // From the root canvas, or from the closest canvas above or on the object that overrides
  // sorting.
  int SortingOrder;
};

/// Collects the visible graphics of a canvas.
class Collector {
 public:
  Collector(const Surface& surface, std::vector<Part>& parts) : surface(surface), parts(parts) {}

  void Add(const Canvas& root) {
    // Kept for the whole walk, because clip rectangles of renderers are measured in the space of
    // the root canvas, not of the graphic.
    canvasToTarget = surface.FromWorld * root.GetTransform()->LocalToWorldMatrix();
    Add(*root.GetGameObject(), {nullptr, 1, {}, root.SortingOrder});
  }

 private:
  // Takes the inherited values as a copy, so that changes for this object reach its children but
  // not its siblings.
  void Add(const GameObject& object, Part inherited) {
    if (!object.ActiveSelf()) return;
    const Graphic* graphic = nullptr;
    const Mask* mask = nullptr;
    // Looks at all components before anything is drawn, because a group or canvas may come after
    // the graphic in the list and still affects it.
    for (Component* component : object.Components()) {
      const ClassInfo& type = component->Class();
      if (type.Is(ClassOf<Graphic>())) {
        graphic = static_cast<const Graphic*>(component);
      } else if (type.Is(ClassOf<CanvasGroup>())) {
        Fade(static_cast<const CanvasGroup&>(*component), inherited.Opacity);
      } else if (type.Is(ClassOf<Mask>())) {
        mask = static_cast<const Mask*>(component);
      } else if (type.Is(ClassOf<Canvas>())) {
        const auto& canvas = static_cast<const Canvas&>(*component);
        // A disabled canvas hides its whole subtree, as the children are visited only at the end.
        if (!canvas.Enabled()) return;
        if (canvas.OverrideSorting) inherited.SortingOrder = canvas.SortingOrder;
      }
    }
    const bool isMasked = mask && mask->Enabled();
    // Must come before the clip changes below: the mask limits the children, not the graphic on
    // its own object.
    if (graphic && graphic->Depth() >= 0 && !(isMasked && !mask->ShowMaskGraphic)) AddGraphic(*graphic, inherited);
    const Transform& transform = *object.GetTransform();
    if (isMasked) {
      const Rect hole = mask->GetRectTransform()->Rect();
      // Nested masks narrow the area further. The clip is an upright box around the mask's
      // rectangle, whatever the mask's shape or rotation.
      inherited.Clip = Common(inherited.Clip, AreaOf(hole, surface.FromWorld * transform.LocalToWorldMatrix()));
    }
    for (int i = 0; i < transform.ChildCount(); ++i) Add(*transform.GetChild(i)->GetGameObject(), inherited);
  }

  static void Fade(const CanvasGroup& group, float& opacity) {
    // Groups multiply: 0.5 inside of 0.5 gives 0.25. If the inner one ignores its parents, it
    // stays at 0.5.
    if (group.Enabled()) opacity = (group.IgnoreParentGroups ? 1 : opacity) * group.Alpha;
  }

  void AddGraphic(const Graphic& graphic, Part part) {
    constexpr float invisible = 1 / 512.0f;
    part.Drawn = &graphic;
    // Written as a negation so that NaN is skipped as well. Opacity 0.5 with a colour alpha of
    // 0.003 gives 0.0015, which is below the limit.
    if (!(part.Opacity * graphic.Color().A > invisible)) return;
    const CanvasRenderer& renderer = *graphic.GetCanvasRenderer();
    if (renderer.HasRectClipping()) part.Clip = Common(part.Clip, AreaOf(renderer.ClipRect(), canvasToTarget));
    if (part.Clip.Left < part.Clip.Right && part.Clip.Bottom < part.Clip.Top) parts.push_back(part);
  }

  const Surface& surface;
  std::vector<Part>& parts;
  Matrix4x4 canvasToTarget;
};

/// Adds graphics to a draw list.
class Painter {
 public:
  Painter(DrawList& list, const Surface& surface) : list(list), surface(surface) {
    const Ref<EventSystem> events = EventSystem::Current();
    const Ref<GameObject> selected = events ? events->CurrentSelectedGameObject() : nullptr;
    // Looked up once per painter. Null without an event system, a selection or an input field on
    // the selected object.
    typing = selected ? selected->GetComponent<InputField>() : nullptr;
  }

  void Draw(const Part& part) {
    const CanvasRenderer& renderer = *part.Drawn->GetCanvasRenderer();
    const Matrix4x4 toTarget = surface.FromWorld * part.Drawn->GetTransform()->LocalToWorldMatrix();
    const VertexHelper& mesh = renderer.Geometry();
    const Ref<Material> material = renderer.GetMaterial();
    // Begin compares and stores this clip, so it has to be set before anything of the part is
    // drawn.
    clip = part.Clip;
    tint = ColorOf(material) * Color(1, 1, 1, part.Opacity);
    if (part.Drawn->Class().Is(ClassOf<Text>())) {
      const bool isTyped = typing && typing->IsFocused() && typing->TextComponent.Pointer() == part.Drawn;
      // Comes first, so that the letters lie on top of the selection.
      if (isTyped) DrawSelection(static_cast<const Text&>(*part.Drawn), toTarget);
      DrawLetters(mesh, toTarget);
      return;
    }
    const Ref<Texture> texture = renderer.GetTexture();
    // White needs no picture, as multiplying by it changes nothing. The texture is still passed on
    // for its wrap mode.
    Begin(texture == Texture2D::White() ? nullptr : PictureOf(texture), texture);
    const Vector2 scale = material ? material->MainTextureScale() : Vector2::One;
    const Vector2 offset = material ? material->MainTextureOffset() : Vector2::Zero;
    // The list has no indexes of its own, so shared vertices are written out once for each use.
    for (int index : mesh.Indices()) {
      const UIVertex& vertex = mesh.Vertices()[static_cast<std::size_t>(index)];
      Add(toTarget * Vector4(vertex.Position, 1), Vector2(vertex.Uv0.X, vertex.Uv0.Y) * scale + offset,
          Color(vertex.Color) * tint);
    }
  }

  void Draw(const GuiDrawing& drawing) {
    // Surface coordinates count from the bottom. With a height of 1080, an area at Y = 10 with
    // height 20 has its top at 1070 and starts at 1050.
    const float top = surface.Pixels.Y - drawing.Area.Y;  // GUI areas count from the top
    const Rect area(drawing.Area.X, top - drawing.Area.Height, drawing.Area.Width, drawing.Area.Height);
    clip = {};
    tint = Color::White;
    if (drawing.Texture) return DrawRect(area, surface.FromWorld, drawing.Color, drawing.Texture);
    if (drawing.Style.Background) DrawRect(area, surface.FromWorld, Color::White, drawing.Style.Background);
    constexpr float usualSize = 13;
    const float size = drawing.Style.FontSize > 0 ? static_cast<float>(drawing.Style.FontSize) : usualSize;
    const bool isMono = drawing.Style.Font && drawing.Style.Font->Name() == Font::Monospace;
    // Bold wins over the monospaced face if both are asked for.
    const LetterFace face = drawing.Style.FontStyle == FontStyle::Bold ? LetterFace::Bold
                            : isMono                                   ? LetterFace::Mono
                                                                       : LetterFace::Regular;
    const TextLayout layout(drawing.Text, {size, face}, true, drawing.Style.WordWrap ? area.Width : 0, true);
    for (auto& [corner, letter] :
         layout.Place(area, drawing.Style.Alignment, 0, static_cast<int>(layout.Lines.size()))) {
      const float height = TextLayout::LineHeight(letter->Look.FontSize);
      // Here y counts downwards from the top left corner of the letter, so the line's height leads
      // to the bottom.
      auto at = [&](float x, float y) { return surface.FromWorld * Vector4(corner.X + x, corner.Y - y, 0, 1); };
      DrawLetter({at(0, height), at(0, 0), at(letter->Width, height), letter->Code, letter->Look.Face,
                  letter->Look.Tint ? Color(*letter->Look.Tint) : drawing.Color});
    }
  }

 private:
  /// Corners of a letter's cell in its line.
  struct Cell {
    // Three corners are enough: DrawLetter derives each other point from the two edges that meet
    // at the bottom left.
    Vector4 BottomLeft, TopLeft, BottomRight;
    char32_t Code;
    LetterFace Face;
    Color Tint;
  };

  /// Returns the tint of a material. Materials that cover the background have a property for it; others have a colour.
  static Color ColorOf(const Ref<Material>& material) {
    static const PropertyId cover = "_TintColor";
    if (!material) return Color::White;
    return material->HasProperty(cover) ? material->GetColor(cover) : material->Color();
  }

  // Continues the last batch if it looks the same, otherwise appends one. Only the last is
  // compared, since joining an earlier one would change the drawing order. Has to be called before
  // Add, which counts its vertices in the last batch.
  void Begin(const std::shared_ptr<const Picture>& picture, const Ref<Texture>& texture = {}) {
    const bool isRepeated = texture && texture->WrapMode == WrapMode::Repeat;
    // The first batch of a painter is its own even if the previous one matches, because that one
    // may have other depth settings.
    if (hasBegun) {
      const DrawBatch& last = list.Batches.back();
      if (last.Texture == picture && last.IsRepeated == isRepeated && IsSame(last.Clip, clip)) return;
    }
    hasBegun = true;
    list.Batches.push_back({.First = list.Vertices.size(),
                            .Texture = picture,
                            .Blend = Blending::Blended,
                            .TestsDepth = surface.IsInWorld,
                            .WritesDepth = false,
                            .IsRepeated = isRepeated,
                            .Clip = clip});
  }

  void Add(const Vector4& place, const Vector2& uv, const Color& color) {
    list.Vertices.push_back({place, uv, color});
    ++list.Batches.back().Count;
  }

  // Neighbours in `corners` share an edge of the quad.
  void AddQuad(const std::array<Vector4, 4>& corners, const Rect& uv, const Color& color) {
    const std::array<Vector2, 4> places{uv.Min(), Vector2{uv.X, uv.YMax()}, uv.Max(), Vector2{uv.XMax(), uv.Y}};
    // Two triangles that share the diagonal from the bottom left to the top right corner.
    for (std::size_t i : {0, 1, 2, 2, 3, 0}) Add(corners[i], places[i], color);
  }

  void DrawRect(const Rect& area, const Matrix4x4& toTarget, const Color& color, const Ref<Texture>& texture = {}) {
    auto at = [&](float x, float y) { return toTarget * Vector4(x, y, 0, 1); };
    Begin(PictureOf(texture), texture);
    AddQuad({at(area.X, area.Y), at(area.X, area.YMax()), at(area.XMax(), area.YMax()), at(area.XMax(), area.Y)},
            {0, 0, 1, 1}, color * tint);
  }

  void DrawLetters(const VertexHelper& mesh, const Matrix4x4& toTarget) {
    const std::vector<int>& indices = mesh.Indices();
    for (std::size_t i = 0; i + 6 <= indices.size(); i += 6) {  // one quad per letter
      auto vertex = [&](std::size_t corner) -> const UIVertex& {
        return mesh.Vertices()[static_cast<std::size_t>(indices[i + corner])];
      };
      auto at = [&](std::size_t corner) { return toTarget * Vector4(vertex(corner).Position, 1); };
      // Indexes 0, 1 and 4 of the quad are its bottom left, top left and bottom right, in the same
      // order that AddQuad uses. The second texture coordinate carries the character code and the
      // face instead of a place in a texture.
      DrawLetter({at(0), at(1), at(4), static_cast<char32_t>(vertex(0).Uv1.X), static_cast<LetterFace>(vertex(0).Uv1.Y),
                  Color(vertex(0).Color) * tint});
    }
  }

  /// Draws the selection of the text field with the focus, or its caret.
  void DrawSelection(const Text& text, const Matrix4x4& toTarget) {
    const std::vector<TextCharacter> characters = text.Characters();
    const float scale = 1 / text.PixelsPerUnit(), height = TextLayout::LineHeight(text.FontSize());
    auto [from, to] = std::minmax(typing->SelectionAnchorPosition(), typing->SelectionFocusPosition());
    // Unfinished input stands directly behind the selection's end, and the caret goes after it.
    const int unfinishedEnd = to + TextLength(typing->Unfinished());
    Vector2 corner = StartOf(text);
    int position = 0;  // in UTF-16 units
    for (const TextCharacter& letter : characters) {
      // Character positions are in the text's pixels; the scale brings them to local units.
      const Vector2 place = letter.CursorPosition * scale;
      if (position >= from && position < to) {
        DrawRect({place.X, place.Y - height, letter.Width * scale, height}, toTarget, typing->SelectionColor);
      }
      // Underlines unfinished input with a bar at the bottom of the line: 2 units thick at a line
      // height of 32.
      if (position >= to && position < unfinishedEnd)
        DrawRect({place.X, place.Y - height, letter.Width * scale, height / 16}, toTarget, text.Color());
      // The last letter before the end decides where the caret stands. Letters of right-to-left
      // scripts such as Hebrew and Arabic lie in this range, and there the caret belongs at the
      // left edge, so no width is added.
      if (position < unfinishedEnd)
        corner = place + Vector2((letter.Code >= 0x590 && letter.Code < 0x900) ? 0 : letter.Width * scale, 0);
      // Characters above 0xFFFF take two UTF-16 units, and the selection positions count units.
      position += letter.Code > 0xFFFF ? 2 : 1;
    }
    // Stored before the return below, so the position is current even while the caret is dark or a
    // selection replaces it.
    TextEntry::Caret = PixelOf(toTarget * Vector4(corner.X, corner.Y - height, 0, 1));
    const float rate = typing->CaretBlinkRate;
    // Lit for the first half of each period: a rate of 2 gives a quarter of a second on and a
    // quarter off. A rate of 0 means no blinking.
    const bool isLit = !(rate > 0) || std::fmod(Time::UnscaledTime() * rate, 1.0f) < 0.5f;
    if (from < to || !isLit) return;
    DrawRect({corner.X, corner.Y - height, static_cast<float>(typing->CaretWidth), height}, toTarget,
             typing->CustomCaretColor ? typing->CaretColor : text.Color());
  }

  /// Returns where the first letter of the text is, or would be.
  static Vector2 StartOf(const Text& text) {
    // Lays out a lone line break, so that there is a place even if the text is empty.
    const TextLayout line("\n", {text.FontSize()}, false);
    return line.Place(text.GetRectTransform()->Rect(), text.Alignment(), 0, 1)[0].Corner;
  }

  Vector2 PixelOf(const Vector4& place) const {
    // Dividing by W gives -1 to 1, which becomes 0 to the size in pixels: 0 lies at 960 of 1920.
    return (Vector2(place.X, place.Y) / place.W + Vector2::One) * 0.5f * surface.Pixels;
  }

  /// Rounds the size of letters in the world. They change it constantly when they move, and each new size has to be
  /// rendered.
  static float SizeInWorld(float size) {
    // Doubles from 12 until it covers the size: 30 becomes 48 if the largest glyph size allows it,
    // otherwise 24.
    float drawn = 12;
    while (drawn < size && drawn * 2 <= Glyphs::LargestSize) drawn *= 2;
    return drawn;
  }

  void DrawLetter(const Cell& cell) {
    const float advance = Typeface::WidthOf(cell.Code, cell.Face);
    // Blanks and control characters have nothing to draw. With W at 0 or below, the division in
    // PixelOf would give no usable position.
    if (cell.Code <= ' ' || !(advance > 0) || !(cell.BottomLeft.W > 0 && cell.TopLeft.W > 0)) return;
    const Vector2 bottom = PixelOf(cell.BottomLeft), top = PixelOf(cell.TopLeft), right = PixelOf(cell.BottomRight);
    // The font size in target pixels, measured along the cell's left edge so that it also holds
    // for rotated text.
    const float size = (top - bottom).Magnitude() / Typeface::LineHeight;
    constexpr float smallest = 2, straight = 0.01f;
    if (!(size >= smallest)) return;
    const float drawnSize = surface.IsInWorld ? SizeInWorld(size) : std::min(size, Glyphs::LargestSize);

    // The letter's origin on its base line, and the positions one pixel to the right and one pixel up.
    const float lineAboveBottom = 1 - Typeface::BaseLine / Typeface::LineHeight;
    Vector4 start = cell.BottomLeft + (cell.TopLeft - cell.BottomLeft) * lineAboveBottom;
    // One step is one pixel of the rendered glyph, not of the target. With an advance of 0.5 and a
    // drawn size of 24, the cell is 12 steps wide. Glyphs drawn at another size than they appear
    // are stretched by this.
    Vector4 across = (cell.BottomRight - cell.BottomLeft) / (advance * drawnSize);
    Vector4 up = (cell.TopLeft - cell.BottomLeft) / (Typeface::LineHeight * drawnSize);
    float shift = 0;
    const bool isStraight = std::fabs(top.X - bottom.X) < straight && std::fabs(right.Y - bottom.Y) < straight;
    if (!surface.IsInWorld && isStraight && right.X > bottom.X && top.Y > bottom.Y) {  // aligns it to the pixel grid
      const Vector2 begin = PixelOf(start);
      // The whole pixel goes into the position and the rest into the glyph: an x of 10.3 gives 10
      // and a shift of 0.3. The height is rounded, so that a line's letters share a base line. A
      // pixel is 2 / width in clip space, times W because the division by W comes later.
      const float x = std::floor(begin.X), y = std::round(begin.Y), w = start.W, pixels = 2 * w * size / drawnSize;
      shift = begin.X - x;
      start = {(2 * x / surface.Pixels.X - 1) * w, (2 * y / surface.Pixels.Y - 1) * w, start.Z, w};
      across = {pixels / surface.Pixels.X, 0, 0, 0};
      up = {0, pixels / surface.Pixels.Y, 0, 0};
    }
    const Glyph& glyph = Glyphs::Find(cell.Code, cell.Face, drawnSize, shift);
    // The glyph's texture decides the batch, so it has to be found first.
    Begin(glyph.Texture);
    auto at = [&](float x, float y) { return start + across * x + up * y; };
    const Rect& place = glyph.Place;
    AddQuad(
        {at(place.X, place.Y), at(place.X, place.YMax()), at(place.XMax(), place.YMax()), at(place.XMax(), place.Y)},
        glyph.Uv, cell.Tint);
  }

  DrawList& list;
  const Surface& surface;
  Ref<InputField> typing;  // the text field with the focus
  ClipArea clip;
  Color tint;
  bool hasBegun = false;  // whether this painter has added a batch
};

void DrawCanvas(DrawList& list, const Surface& surface, std::vector<Part>& parts) {
  std::sort(parts.begin(), parts.end(), [](const Part& a, const Part& b) {
    // The sorting order comes first, and the depth decides among graphics with the same order.
    // Later parts cover earlier ones.
    return std::pair(a.SortingOrder, a.Drawn->Depth()) < std::pair(b.SortingOrder, b.Drawn->Depth());
  });
  Painter painter(list, surface);
  for (const Part& part : parts) painter.Draw(part);
}

/// Returns the size of the camera's target texture, or of the screen.
Vector2 SizeOfTarget(const CameraView& view) {
  const Ref<RenderTexture> target = view.Camera ? view.Camera->TargetTexture : nullptr;
  // Letters are sized in pixels of this target, so a camera that renders to a texture must not use
  // the screen's size.
  return target ? Vector2(static_cast<float>(target->Width()), static_cast<float>(target->Height())) : SizeOfScreen();
}

}  // namespace

void AddCanvases(DrawList& list, const CameraView& view) {
  // Canvases in the world come first, so that the camera's own canvases cover them.
  for (const bool isInWorld : {true, false}) {
    const Surface surface{view.WorldToTarget(), SizeOfTarget(view), isInWorld};
    std::vector<Part> parts;
    for (const Ref<Canvas>& canvas : Canvas::Roots()) {
      const bool isOwn = canvas->RenderMode == RenderMode::ScreenSpaceCamera && canvas->WorldCamera == view.Camera;
      // Without the check for a camera, a canvas and a view that both lack one would count as a
      // match.
      const bool isShown = isInWorld ? canvas->RenderMode == RenderMode::WorldSpace : isOwn && view.Camera;
      if (isShown && view.Shows(canvas->GetGameObject()->Layer)) Collector(surface, parts).Add(*canvas);
    }
    DrawCanvas(list, surface, parts);
  }
}

void AddOverlays(DrawList& list) {
  const Surface surface = Overlay();
  std::vector<Part> parts;
  for (const Ref<Canvas>& canvas : Canvas::Roots()) {
    // Takes the canvases that no camera draws, including those meant for a camera if they have no
    // event camera.
    if (canvas->RenderMode != RenderMode::WorldSpace && !canvas->EventCamera()) Collector(surface, parts).Add(*canvas);
  }
  DrawCanvas(list, surface, parts);
  // GUI drawings come after the canvases and so cover them, in the order of their list.
  Painter painter(list, surface);
  for (const GuiDrawing& drawing : Gui::Drawings()) painter.Draw(drawing);
}

}  // namespace platform
