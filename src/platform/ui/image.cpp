/*
 * Builds the meshes for sprites and bare textures and works out their sizes for the layout. The
 * setters mark the graphic as dirty only when a value really changes, and OnPopulateMesh later
 * rebuilds the whole mesh from the fields. For an Image it picks a helper by type: nine slices,
 * tiles, a partial fill or one plain rectangle. Drawing and measuring both use the override sprite
 * where there is one, and PixelsPerUnit converts its pixels to canvas units.
 */
#include "platform/ui/image.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "platform/core/mathf.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/vertex_helper.h"

namespace platform {

void Image::SetSprite(const Ref<platform::Sprite>& value) {
  if (sprite == value) return;
  sprite = value;
  SetAllDirty();
}

void Image::SetOverrideSprite(const Ref<platform::Sprite>& value) {
  if (overrideSprite == value) return;
  overrideSprite = value;
  SetAllDirty();
}

// Marks everything and not just the vertices, because NaturalSize, which the layout reads, also
// depends on the type.
void Image::SetType(ImageType value) {
  if (std::exchange(type, value) != value) SetAllDirty();
}
void Image::SetFillMethod(platform::FillMethod value) {
  if (std::exchange(fillMethod, value) != value) SetVerticesDirty();
}
void Image::SetFillOrigin(int value) {
  if (std::exchange(fillOrigin, value) != value) SetVerticesDirty();
}
void Image::SetFillAmount(float value) {
  value = value > 0 ? std::min(value, 1.0f) : 0;  // NaN becomes 0
  if (std::exchange(fillAmount, value) != value) SetVerticesDirty();
}
void Image::SetPreserveAspect(bool value) {
  if (std::exchange(preserveAspect, value) != value) SetVerticesDirty();
}

Ref<Texture> Image::MainTexture() const {
  Ref<platform::Sprite> shown = OverrideSprite();
  // A sprite without a texture is treated like no sprite here.
  return shown && shown->Texture() ? Ref<Texture>(shown->Texture()) : Graphic::MainTexture();
}

// A sprite with 200 pixels per unit on a canvas with 100 gives 2, so 64 of its pixels cover 32
// canvas units. Without a sprite or a canvas, 100 stands in for the missing value.
float Image::PixelsPerUnit() const {
  Ref<platform::Sprite> shown = OverrideSprite();
  Ref<Canvas> canvas = GetCanvas();
  return (shown ? shown->PixelsPerUnit() : 100) / (canvas ? canvas->ReferencePixelsPerUnit : 100);
}

Vector2 Image::NaturalSize() const {
  Ref<platform::Sprite> shown = OverrideSprite();
  if (!shown) return {};
  Vector4 border = shown->Border();
  bool isStretched = type == ImageType::Sliced || type == ImageType::Tiled;  // only the border has a natural size
  Vector2 pixels = isStretched ? Vector2(border.X + border.Z, border.Y + border.W) : shown->Rect().Size();
  return pixels / PixelsPerUnit();
}

void Image::SetNativeSize() {
  Ref<platform::Sprite> shown = OverrideSprite();
  if (!shown) return;
  Ref<RectTransform> rect = GetRectTransform();
  // With equal anchors the parent's size adds nothing, so the size delta set next is the whole
  // size.
  rect->SetAnchorMax(rect->AnchorMin());
  rect->SetSizeDelta(shown->Rect().Size() / PixelsPerUnit());
}

namespace {

Rect UvOf(const Vector4& edges) { return Rect::MinMaxRect(edges.X, edges.Y, edges.Z, edges.W); }

// Fits `size` into the place and shares out the spare room by the pivot: a size of 50 x 50 in 200
// x 100 is scaled by 2 to 100 x 100, and a pivot of 0.5 moves it right by 50. An empty size would
// divide by zero, so the place is returned unchanged.
Rect KeepingAspect(const Rect& place, const Vector2& pivot, const Vector2& size) {
  if (!(size.X > 0 && size.Y > 0)) return place;
  float scale = std::min(place.Width / size.X, place.Height / size.Y);
  Vector2 kept = size * scale;
  return {place.Position() + (place.Size() - kept) * pivot, kept};
}

/// Returns the four edges of a sliced sprite along one axis. Borders that do not fit are shrunk in proportion.
std::array<float, 4> Cuts(float start, float length, float near, float far) {
  // Borders of 20 and 40 on a length of 30 are halved to 10 and 20, which leaves no middle part.
  // The second test prevents a division by zero when the length is negative and there are no
  // borders.
  if (near + far > length && near + far > 0) {
    float scale = length / (near + far);
    near *= scale;
    far *= scale;
  }
  return {start, start + near, start + length - far, start + length};
}

// Draws up to nine parts. The cuts in the place and in the texture have the same order, so corners
// keep their size while the edges and the middle stretch.
void AddSliced(VertexHelper& mesh, const Rect& place, const platform::Sprite& sprite, float pixelsPerUnit,
               const Color32& color) {
  Vector4 border = sprite.Border() / pixelsPerUnit, outer = sprite.OuterUv(), inner = sprite.InnerUv();
  auto x = Cuts(place.X, place.Width, border.X, border.Z), y = Cuts(place.Y, place.Height, border.Y, border.W);
  std::array<float, 4> u{outer.X, inner.X, inner.Z, outer.Z}, v{outer.Y, inner.Y, inner.W, outer.W};
  for (std::size_t i = 0; i < 3; ++i) {
    for (std::size_t j = 0; j < 3; ++j) {
      // Skips empty parts, for example those of a border that is 0 wide.
      if (x[i + 1] <= x[i] || y[j + 1] <= y[j]) continue;
      mesh.AddRect(Rect::MinMaxRect(x[i], y[j], x[i + 1], y[j + 1]), Rect::MinMaxRect(u[i], v[j], u[i + 1], v[j + 1]),
                   color);
    }
  }
}

void AddTiled(VertexHelper& mesh, const Rect& place, const Vector2& tile, const Rect& uv, const Color32& color) {
  constexpr float mostTiles = 16384;  // above this limit, one tile is stretched over the whole image
  float columns = std::ceil(place.Width / tile.X), rows = std::ceil(place.Height / tile.Y);
  // The limit is tested on floats before any conversion to int, so a huge count cannot overflow.
  // The negated form also catches NaN.
  if (!(tile.X > 0 && tile.Y > 0 && columns * rows <= mostTiles)) return mesh.AddRect(place, uv, color);
  for (int i = 0; i < static_cast<int>(columns); ++i) {
    for (int j = 0; j < static_cast<int>(rows); ++j) {
      Vector2 corner = place.Position() + tile * Vector2(static_cast<float>(i), static_cast<float>(j));
      // The last tile is cut, and its texture part with it: a width of 250 with tiles of 100 gives
      // three columns, the third 50 wide with half of the texture.
      Vector2 size = Vector2::Min(tile, place.Max() - corner);
      mesh.AddRect({corner, size}, {uv.Position(), uv.Size() * (size / tile)}, color);
    }
  }
}

/// Returns the part of the unit square that a clock hand has passed, starting at `origin`: 0 bottom, 1 right, 2 top, 3
/// left.
std::vector<Vector2> SweptBy(float amount, int origin) {
  // The centre comes first, because AddSwept uses point 0 as the common corner of all its
  // triangles.
  std::vector<Vector2> points{{0.5f, 0.5f}};
  auto onEdge = [origin](float turn) {  // quarter turns clockwise from the origin
    // Turns count from the middle of an edge but sides from a corner, hence the half. For origin
    // 0, turn 0 gives side 0 and (0.5, 0), the middle of the bottom edge.
    float way = Mathf::Repeat(turn + 0.5f, 4);
    int side = static_cast<int>(way);
    float along = way - static_cast<float>(side);
    // Sides go clockwise as bottom, left, top, right, but origins are numbered the other way
    // round, so origin 1 (right) becomes side 3.
    switch ((side + (4 - origin) % 4) % 4) {
      case 0:
        return Vector2{1 - along, 0};
      case 1:
        return Vector2{0, along};
      case 2:
        return Vector2{along, 1};
      default:
        return Vector2{1, 1 - along};
    }
  };
  float end = amount * 4;
  points.push_back(onEdge(0));
  // Adds each corner that the hand has passed, or the outline would cut across it. An amount of
  // 0.5 ends at turn 2 and passes the corners at 0.5 and 1.5, which makes five points and three
  // triangles.
  for (float corner = 0.5f; corner < end; ++corner) points.push_back(onEdge(corner));
  points.push_back(onEdge(end));
  return points;
}

void AddSwept(VertexHelper& mesh, const Rect& place, const Rect& uv, float amount, int origin, const Color32& color) {
  std::vector<Vector2> points = SweptBy(amount, origin);
  for (Vector2 point : points) {
    mesh.AddVert(place.Position() + place.Size() * point, color, Vector3(uv.Position() + uv.Size() * point));
  }
  for (int i = 2; i < static_cast<int>(points.size()); ++i) mesh.AddTriangle(0, i - 1, i);
}

// Called with the same amount for the place and for the texture, so the sprite is cropped and not
// squeezed.
Rect Part(const Rect& whole, platform::FillMethod method, bool fromFarEnd, float amount) {
  Rect part = whole;
  float& start = method == platform::FillMethod::Horizontal ? part.X : part.Y;
  float& length = method == platform::FillMethod::Horizontal ? part.Width : part.Height;
  // Must come before the length is scaled, because it needs the whole length: 200 with an amount
  // of 0.25 starts at 150 and is 50 long.
  if (fromFarEnd) start += length * (1 - amount);
  length *= amount;
  return part;
}

}  // namespace

void Image::OnPopulateMesh(VertexHelper& mesh) {
  Ref<platform::Sprite> shown = OverrideSprite();
  Rect place = GetPixelAdjustedRect();
  Color32 color(Color());
  Rect uv = shown ? UvOf(shown->OuterUv()) : Rect(0, 0, 1, 1);
  // Cleared before the early returns, so that a fill amount of 0 leaves an empty mesh.
  mesh.Clear();
  if (shown && preserveAspect && (type == ImageType::Simple || type == ImageType::Filled)) {
    place = KeepingAspect(place, GetRectTransform()->Pivot(), shown->Rect().Size());
  }
  // A full image needs no cutting and takes the plain rectangle at the end, whatever the fill
  // method.
  if (type == ImageType::Filled && fillAmount < 1) {
    if (fillAmount == 0) return;
    if (fillMethod == platform::FillMethod::Radial360) {
      return AddSwept(mesh, place, uv, fillAmount, fillOrigin, color);
    }
    bool fromFarEnd = fillOrigin == 1;
    return mesh.AddRect(Part(place, fillMethod, fromFarEnd, fillAmount), Part(uv, fillMethod, fromFarEnd, fillAmount),
                        color);
  }
  if (shown && type == ImageType::Sliced) return AddSliced(mesh, place, *shown, PixelsPerUnit(), color);
  if (shown && type == ImageType::Tiled) {
    return AddTiled(mesh, place, shown->Rect().Size() / PixelsPerUnit(), uv, color);
  }
  // Also reached by Sliced and Tiled without a sprite, which gives a rectangle in the plain
  // colour.
  mesh.AddRect(place, uv, color);
}

void RawImage::SetTexture(const Ref<platform::Texture>& value) {
  if (texture == value) return;
  texture = value;
  // The vertices change too, because OnPopulateMesh adds none while there is no texture.
  SetVerticesDirty();
  SetMaterialDirty();
}

void RawImage::SetUvRect(const Rect& value) {
  if (uvRect == value) return;
  uvRect = value;
  SetVerticesDirty();
}

void RawImage::SetNativeSize() {
  if (!texture) return;
  Ref<RectTransform> rect = GetRectTransform();
  rect->SetAnchorMax(rect->AnchorMin());
  // Only the visible part counts: a texture 256 wide with a UV width of 0.5 gives 128.
  rect->SetSizeDelta(Vector2(static_cast<float>(texture->Width()), static_cast<float>(texture->Height())) *
                     uvRect.Size());
}

Ref<Texture> RawImage::MainTexture() const { return texture ? texture : Graphic::MainTexture(); }

void RawImage::OnPopulateMesh(VertexHelper& mesh) {
  mesh.Clear();
  // Unlike Image, this draws nothing without a texture.
  if (texture) mesh.AddRect(GetPixelAdjustedRect(), uvRect, Color32(Color()));
}

}  // namespace platform
