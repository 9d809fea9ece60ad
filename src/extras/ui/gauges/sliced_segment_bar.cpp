/*
 * Builds the mesh of a segmented bar from one bordered sprite. OnPopulateMesh works out widths,
 * borders and tile size, then goes from left to right and has a SegmentPainter draw each segment.
 * The painter holds the measures shared by the whole bar, and Draw gets what differs: the
 * rectangle, the fill and the colour. Frame pieces take the sprite's border texture, and the area
 * inside them is a plain quad.
 */
#include "extras/ui/gauges/sliced_segment_bar.h"

#include "platform/graphics/sprite.h"
#include "platform/ui/canvas.h"
#include "platform/ui/vertex_helper.h"

namespace game {
namespace {

/// Sizes or positions of the four edges.
struct Edges {
  float Left, Bottom, Right, Top;
  // Not explicit, so that sprite borders and texture coordinates, both ordered left, bottom,
  // right, top, convert directly.
  Edges(const Vector4& v) : Left(v.X), Bottom(v.Y), Right(v.Z), Top(v.W) {}
};

// Keeps the ratio of both borders: 30 and 10 in a room of 20 become 15 and 5.
void ShrinkToFit(float& low, float& high, float room) {
  float sum = low + high;
  if (sum <= room || sum == 0) return;
  low *= room / sum;
  high *= room / sum;
}

/// A sprite that consists only of borders has no tile to repeat, so its tile is as long as the bar.
float TileLength(float tile, float whole) { return tile > whole / 1000 ? tile : whole; }

/// Draws the segments of one bar.
struct SegmentPainter {
  VertexHelper& Mesh;
  Rect Bar;
  Edges Border, Outer, Inner;
  Vector2 Tile;
  const PaletteColorRef& FrameColour;

  void AddQuad(float left, float bottom, float right, float top, float u0, float v0, float u1, float v1,
               const Color& color) {
    Mesh.AddRect(Rect::MinMaxRect(left, bottom, right, top), Rect::MinMaxRect(u0, v0, u1, v1), Color32(color));
  }

  /// Adds one side of the frame, without the corners.
  void AddCap(const Rect& segment, float left, float right, float u0, float u1) {
    float end = segment.YMax() - Border.Top;
    // TileLength makes the step longer than a thousandth of the bar's height, which bounds the
    // number of quads.
    for (float y = segment.Y + Border.Bottom; y < end; y += Tile.Y) {
      float top = std::fmin(y + Tile.Y, end);
      // The last piece can be shorter than a tile, and its texture is cut in proportion: 4 units
      // of a 10 unit tile use 40% of the inner height.
      float v1 = std::fmin(Inner.Top, Inner.Bottom + (top - y) / Tile.Y * (Inner.Top - Inner.Bottom));
      AddQuad(left, y, right, top, u0, Inner.Bottom, u1, v1, FrameColour.Color());
    }
  }
  void AddLeftCap(const Rect& segment) { AddCap(segment, segment.X, segment.X + Border.Left, Outer.Left, Inner.Left); }
  void AddRightCap(const Rect& segment) {
    AddCap(segment, segment.XMax() - Border.Right, segment.XMax(), Inner.Right, Outer.Right);
  }

  /// Adds the lower and upper frame. The pattern continues from one segment to the next.
  void AddRows(const Rect& segment) {
    const float perUnit = (Inner.Right - Inner.Left) / Tile.X;
    // A segment 50 units into the bar, with tiles of 20, gets an offset of half a tile. With
    // perUnit 0 the divisor would be 0 too, and fmod would return NaN.
    const float start = perUnit == 0 ? 0 : std::fmod((segment.X - Bar.X) * perUnit, Tile.X * perUnit);
    for (float x = segment.X; x < segment.XMax(); x += Tile.X) {
      float end = std::fmin(x + Tile.X, segment.XMax());
      float u1 = std::fmin(Outer.Right, (end - x) * perUnit + start);
      AddQuad(x, segment.Y, end, segment.Y + Border.Bottom, start, Outer.Bottom, u1, Inner.Bottom, FrameColour.Color());
      AddQuad(x, segment.YMax() - Border.Top, end, segment.YMax(), start, Inner.Top, u1, Outer.Top,
              FrameColour.Color());
    }
  }

  void Draw(const Rect& segment, float fill, const Color& color) {
    constexpr float Tolerance = 2;
    // Positions are sums of rounded floats, so an edge within the tolerance counts as lying on the
    // end of the bar.
    const bool isFirst = std::fabs(segment.X - Bar.X) < Tolerance;
    const bool isLast = !isFirst && std::fabs(segment.XMax() - Bar.XMax()) < Tolerance;
    if (isFirst) AddLeftCap(segment);
    AddRows(segment);
    // A partly filled segment gets a right side even in the middle of the bar.
    if (isLast || fill < 1) AddRightCap(segment);
    AddFillQuad(segment, isFirst ? Border.Left : 0, isLast ? Border.Right : 0, fill, color);
  }

  /// Adds the area inside the borders.
  void AddFillQuad(const Rect& segment, float leftInset, float rightInset, float fill, const Color& color) {
    // The unfilled part is taken from the full segment width: for a width of 100, an inset of 5
    // and a fill of 0.7, the quad ends at 65.
    const float right = segment.XMax() - rightInset - segment.Width * (1 - fill);
    AddQuad(segment.X + leftInset, segment.Y + Border.Bottom, right, segment.YMax() - Border.Top, 0, 0, 0, 0, color);
  }
};

}  // namespace

Ref<Texture> SlicedSegmentBar::MainTexture() const {
  return Sprite ? Ref<Texture>(Sprite->Texture()) : MaskableGraphic::MainTexture();
}

float SlicedSegmentBar::PixelsPerUnit() const {
  auto canvas = GetCanvas();
  // A missing sprite or canvas counts as 100. A sprite with 200 on a canvas with 100 gives 2, so a
  // border of 20 is drawn 10 wide.
  return (Sprite ? Sprite->PixelsPerUnit() : 100) / (canvas ? canvas->ReferencePixelsPerUnit : 100);
}

void SlicedSegmentBar::UpdateMaterial() {
  MaskableGraphic::UpdateMaterial();
  GetCanvasRenderer()->SetAlphaTexture({});  // sprites contain their own transparency
}

void SlicedSegmentBar::OnPopulateMesh(VertexHelper& mesh) {
  mesh.Clear();
  // The mesh is already cleared here, so nothing is drawn in these cases.
  if (SegmentCount <= 0 || !Sprite) return;
  const Rect bar = GetPixelAdjustedRect();
  const float perUnit = PixelsPerUnit(), gap = SegmentSpacing / perUnit;
  const float others = static_cast<float>(SegmentCount - 1);
  // The current segment counts CurrentWidthFactor times. A bar of 320 with 3 segments, gaps of 10
  // and factor 2 gives 300 / 4 = 75, and the current one gets 150.
  const float width = (bar.Width - others * gap) / (others + CurrentWidthFactor);

  Edges border = Sprite->Border() / perUnit;
  // Borders are shrunk before the tile size is derived from them and before the painter copies
  // them.
  ShrinkToFit(border.Left, border.Right, bar.Width);
  ShrinkToFit(border.Bottom, border.Top, bar.Height);
  const Vector2 tile{TileLength((Sprite->Rect().Width - border.Left - border.Right) / perUnit, bar.Width),
                     TileLength((Sprite->Rect().Height - border.Bottom - border.Top) / perUnit, bar.Height)};
  SegmentPainter painter{mesh, bar, border, Sprite->OuterUv(), Sprite->InnerUv(), tile, FrameColour};

  float x = bar.X;
  for (int i = 0; i < SegmentCount && x < bar.XMax(); ++i) {
    float own = i == CurrentIndex ? width * CurrentWidthFactor : width;
    // FullCount is tested first. With FullCount 2 and CurrentIndex 3, segments 0 and 1 are full, 2
    // and 3 have the current colour, and 4 is empty.
    const PaletteColorRef& colour = i < FullCount ? ColourFull : i > CurrentIndex ? ColourEmpty : ColourCurrent;
    painter.Draw(Rect::MinMaxRect(x, bar.Y, std::fmin(bar.XMax(), x + own), bar.YMax()),
                 i == CurrentIndex ? CurrentFill : 1, colour.Color());
    x += own + gap;
  }
}

}  // namespace game
