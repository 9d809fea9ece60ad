/*
 * Draws a list of triangles into a picture on the processor. `Setup` cuts triangles at the near
 * plane, projects them and computes how their values change per pixel. `Draw` then sorts them into
 * bands of rows, which workers fill independently, keeping the order of the list within a band
 * because blending depends on it. For each row, `Band` finds the covered pixels and calls the
 * function that `Drawers` holds for the blending. A coarse list is drawn first by a second
 * rasteriser and enlarged as the background.
 */
#include "platform/picture/rasteriser.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <optional>
#include <random>
#include <utility>

#include "platform/core/float4.h"
#include "platform/machine/workers.h"
#include "platform/picture/enlarger.h"

namespace platform {
namespace {

/// A corner on the target. Values divided by w can be interpolated linearly there.
struct Corner {
  double X, Y;
  // Nearness is 1 - z / w: 0 at the far plane and 2 at the near plane. Like 1 / w, it changes
  // linearly across the target, so constant steps are exact enough for a row.
  Float4 Place;  // nearness, 1 / w, and the texture coordinates in pixels / w
  Float4 Tint;   // divided by w
};

struct PixelArea {
  int Left, Bottom, Right, Top;
  bool IsEmpty() const { return Left >= Right || Bottom >= Top; }
};

struct Triangle {
  const DrawBatch* Batch;
  const Picture* Texture;  // null: only the tint is drawn
  std::array<Corner, 3> Corners;
  Float4 PlaceStep, TintStep;  // change from one pixel to the next
  // The sign depends on the winding. The weights are divided by it, so triangles of both windings
  // get correct values.
  double Size;                 // twice the area in pixels
  bool IsPlain;                // whether the tint is the same everywhere
  PixelArea Area;
};

// ---- triangles

constexpr float SmallestW = 1e-6f;

// Positive in front of the near plane.
float InFront(const DrawVertex& vertex) { return vertex.Place.Z + vertex.Place.W; }

/// Returns where an edge crosses the near plane. It always starts from the visible end, so that triangles with a common
/// edge get the same point.
DrawVertex MeetNearPlane(const DrawVertex& visible, const DrawVertex& hidden) {
  // With 3 in front and -1 behind, the share is 3 / 4. The divisor is positive, because one end is
  // in front and the other is not.
  float share = InFront(visible) / (InFront(visible) - InFront(hidden));
  return {visible.Place + (hidden.Place - visible.Place) * share, visible.Uv + (hidden.Uv - visible.Uv) * share,
          visible.Tint + (hidden.Tint - visible.Tint) * share};
}

PixelArea AreaOf(const ClipArea& clip, int width, int height) {
  auto pixel = [](float place, int size) {
    // Both borders of an area are rounded in the same way, so areas that touch in clip space share
    // no pixel and leave no gap. With 640 pixels, -0.5 becomes 160.
    return std::clamp(static_cast<int>(std::lround((std::clamp(place, -1.0f, 1.0f) + 1) / 2 * size)), 0, size);
  };
  return {pixel(clip.Left, width), pixel(clip.Bottom, height), pixel(clip.Right, width), pixel(clip.Top, height)};
}

/// Returns the first pixel whose centre is at or after a position.
int FirstPixel(double place, int low, int high) {
  // For a right or upper edge, this is the first pixel that is no longer covered: 10.5 gives 10,
  // and 10.6 gives 11. Clamping before the conversion also handles the infinite results of `Cut`.
  return static_cast<int>(std::ceil(std::clamp(place - 0.5, static_cast<double>(low), static_cast<double>(high))));
}

/// Prepares the triangles of a list for a target.
struct Setup {
  std::vector<Triangle>& Triangles;
  int Width, Height;

  // The triangles keep pointers to the batches and textures, so the list must stay unchanged until
  // the drawing ends. Vertices that do not fill a whole triangle at the end of a batch are
  // ignored.
  void Add(const DrawList& list) {
    for (const DrawBatch& batch : list.Batches) {
      PixelArea clip = AreaOf(batch.Clip, Width, Height);
      if (clip.IsEmpty()) continue;
      for (std::size_t i = batch.First; i + 3 <= batch.First + batch.Count; i += 3)
        AddClipped(batch, clip, &list.Vertices[i]);
    }
  }

  void AddClipped(const DrawBatch& batch, const PixelArea& clip, const DrawVertex* corners) {
    // Cutting with one plane leaves at most four corners: one hidden corner is replaced by two
    // crossing points. Two hidden corners leave three, and three leave none.
    std::array<DrawVertex, 4> inside;
    std::size_t count = 0;
    for (int i = 0; i < 3; ++i) {
      const DrawVertex &from = corners[i], &to = corners[(i + 1) % 3];
      bool isVisible = InFront(from) > 0;
      if (isVisible) inside[count++] = from;
      if (isVisible != (InFront(to) > 0))
        inside[count++] = isVisible ? MeetNearPlane(from, to) : MeetNearPlane(to, from);
    }
    // Splits the remaining shape into a fan around its first corner: four corners give two
    // triangles.
    for (std::size_t i = 2; i < count; ++i) AddTriangle(batch, clip, {&inside[0], &inside[i - 1], &inside[i]});
  }

  void AddTriangle(const DrawBatch& batch, const PixelArea& clip, const std::array<const DrawVertex*, 3>& corners) {
    double x[3], y[3];
    for (int i = 0; i < 3; ++i) {
      const Vector4& place = corners[i]->Place;
      // The negated comparison also rejects a w that is not a number.
      if (!(place.W > SmallestW)) return;
      x[i] = (double{place.X} / place.W + 1) / 2 * Width;
      y[i] = (double{place.Y} / place.W + 1) / 2 * Height;
    }
    double size = (x[1] - x[0]) * (y[2] - y[0]) - (x[2] - x[0]) * (y[1] - y[0]);
    // Triangles without an area would cause a division by zero in `SetSteps` and `Draw`.
    if (!(std::fabs(size) > 0) || !std::isfinite(size)) return;
    // Left and bottom are included, right and top are not. A thin triangle that contains no pixel
    // centre in one direction ends up empty here.
    PixelArea area = {FirstPixel(std::min({x[0], x[1], x[2]}), clip.Left, clip.Right),
                      FirstPixel(std::min({y[0], y[1], y[2]}), clip.Bottom, clip.Top),
                      FirstPixel(std::max({x[0], x[1], x[2]}), clip.Left, clip.Right),
                      FirstPixel(std::max({y[0], y[1], y[2]}), clip.Bottom, clip.Top)};
    if (area.IsEmpty()) return;

    Triangle& triangle = Triangles.emplace_back();
    triangle.Batch = &batch;
    triangle.Texture = FittingTexture(batch, corners, std::fabs(size));
    triangle.Area = area;
    triangle.Size = size;
    const Color& tint = corners[0]->Tint;
    // Compares the tints before they are divided by w, since afterwards even equal tints differ
    // between corners.
    triangle.IsPlain = tint == corners[1]->Tint && tint == corners[2]->Tint;
    // The texture must be chosen before this, because the corners hold positions in pixels of that
    // version. The steps in turn need the finished corners.
    for (int i = 0; i < 3; ++i) triangle.Corners[i] = MakeCorner(triangle, *corners[i], x[i], y[i]);
    SetSteps(triangle);
  }

  /// Returns the smallest version of the texture that has a pixel for each pixel of the target.
  static const Picture* FittingTexture(const DrawBatch& batch, const std::array<const DrawVertex*, 3>& corners,
                                       double size) {
    const Picture* texture = batch.Texture.get();
    if (!texture) return nullptr;
    Vector2 a = corners[1]->Uv - corners[0]->Uv, b = corners[2]->Uv - corners[0]->Uv;
    // Twice the triangle's area in the texture, where the whole texture has an area of 1. The size
    // is doubled too, so the factors cancel out.
    double share = std::fabs(double{a.X} * b.Y - double{a.Y} * b.X);
    // Accepts a texture with a quarter of the width and height. If a square of 100 pixels shows a
    // whole texture of 256, the loop stops at 128 when sharp, but at 32 when not.
    if (!batch.IsSharp) size /= 16;
    while (texture->Half && share * texture->Width * texture->Height > 3 * size) texture = texture->Half.get();
    return texture;
  }

  static Corner MakeCorner(const Triangle& triangle, const DrawVertex& vertex, double x, double y) {
    const bool isMirror = triangle.Texture && triangle.Batch->IsMirror;
    float perW = 1 / vertex.Place.W;
    // Nearness is nearly proportional to 1 / distance when the far plane is far away, so a factor
    // moves the surface by a share of its distance.
    float nearness = (vertex.Place.W - vertex.Place.Z) * perW * (1 + triangle.Batch->DepthOffset);
    // A mirror takes its texture position from the place on the target: -1 to 1 becomes 0 to 1.
    const Vector2 uv = isMirror ? (Vector2(vertex.Place.X, vertex.Place.Y) * perW + Vector2::One) / 2 : vertex.Uv;
    if (isMirror) perW = 1;  // a mirror's texture is flat on the target
    float width = triangle.Texture ? static_cast<float>(triangle.Texture->Width) : 0;
    float height = triangle.Texture ? static_cast<float>(triangle.Texture->Height) : 0;
    // With a texture, the tint's factor 1 / 256 cancels the 256 of the texel: a tint of 1 and a
    // byte of 200 give 51200 / 256 = 200. Without one, the tint itself is scaled to bytes.
    float scale = triangle.Texture ? perW / 256 : perW * 255;  // Texel returns 256 times the bytes of a colour
    const Color& tint = vertex.Tint;
    return {x, y, _mm_setr_ps(nearness, perW, uv.X * width * perW, uv.Y * height * perW),
            _mm_setr_ps(tint.R * scale, tint.G * scale, tint.B * scale, tint.A * scale)};
  }

  static void SetSteps(Triangle& triangle) {
    const auto& [a, b, c] = triangle.Corners;
    // How much the weights of corners b and c change when x grows by 1. They are the derivatives
    // of the weights in `Band::Draw`, so both formulas must change together.
    Float4 toB(static_cast<float>((c.Y - a.Y) / triangle.Size)), toC(static_cast<float>((a.Y - b.Y) / triangle.Size));
    triangle.PlaceStep = (b.Place - a.Place) * toB + (c.Place - a.Place) * toC;
    triangle.TintStep = (b.Tint - a.Tint) * toB + (c.Tint - a.Tint) * toC;
  }
};

// ---- pixels

template <int lane>
Float4 Spread(Float4 v) {
  // Copies one lane to all four, so that a single value can be combined with four pixels.
  return _mm_shuffle_ps(v.V, v.V, _MM_SHUFFLE(lane, lane, lane, lane));
}
template <int lane>
float Lane(Float4 v) {
  return _mm_cvtss_f32(Spread<lane>(v).V);
}

// All bits are set in the alpha's lane, which makes it a mask for `WithAlpha`.
const Float4 AlphaLane = _mm_castsi128_ps(_mm_setr_epi32(0, 0, 0, -1));
const Float4 OnlyAlpha = _mm_setr_ps(0, 0, 0, 255);
const Float4 GreyParts = _mm_setr_ps(0.3f, 0.59f, 0.11f, 0);
Float4 WithAlpha(Float4 color, Float4 alpha) {
  return _mm_or_ps(_mm_andnot_ps(AlphaLane.V, color.V), _mm_and_ps(AlphaLane.V, alpha.V));
}

__m128i Bytes(const Color32& color) { return _mm_cvtsi32_si128(std::bit_cast<int>(color)); }

Float4 Unpacked(const Color32& color) {
  __m128i zero = _mm_setzero_si128();
  return _mm_cvtepi32_ps(_mm_unpacklo_epi16(_mm_unpacklo_epi8(Bytes(color), zero), zero));
}

Color32 Packed(Float4 color) {  // clamps each channel
  // Rounds to the nearest integer, and the packing saturates: 300 becomes 255, and -20 becomes 0.
  __m128i words = _mm_packs_epi32(_mm_cvtps_epi32(color.V), _mm_setzero_si128());
  return std::bit_cast<Color32>(_mm_cvtsi128_si32(_mm_packus_epi16(words, words)));
}

int Wrapped(int place, int size, bool isRepeated) {
  // As an unsigned number, a negative place is huge, so one comparison checks both ends.
  if (static_cast<unsigned>(place) < static_cast<unsigned>(size)) return place;
  if (!isRepeated) return place < 0 ? 0 : size - 1;
  // The remainder keeps the sign of the place: with a size of 8, -1 gives -1, which becomes 7.
  int rest = place % size;
  return rest < 0 ? rest + size : rest;
}

/// Texture positions of four neighbouring pixels: a texel, the next ones, and the weights between them in 256 steps.
struct TexelPlaces {
  alignas(16) std::array<int, 4> X, Y, Right, Above;

  TexelPlaces(Float4 u, Float4 v) {
    Set(u, X, Right);
    Set(v, Y, Above);
  }

 private:
  static void Set(Float4 place, std::array<int, 4>& pixel, std::array<int, 4>& share) {
    constexpr float Far = 1 << 22;  // limits invalid numbers
    // Texel centres are at halves, so a position of 3.75 is 3.25 texels after the first centre:
    // pixel 3, with a weight of 64 for the next one.
    place = Float4::Max(Float4::Min(place - Float4(0.5f), Float4(Far)), Float4(-Far));
    // The conversion cuts off the fraction, which rounds negative numbers up: -0.25 becomes 0. The
    // comparison corrects this to -1, and the weight becomes 0.75 * 256 = 192.
    const __m128i towardsZero = _mm_cvttps_epi32(place.V);
    const __m128i below =
        _mm_castps_si128((place < Float4(_mm_cvtepi32_ps(towardsZero))).V);  // -1 where the number was rounded up
    const __m128i whole = _mm_add_epi32(towardsZero, below);
    const Float4 rest = (place - Float4(_mm_cvtepi32_ps(whole))) * Float4(256);
    _mm_store_si128(reinterpret_cast<__m128i*>(pixel.data()), whole);
    _mm_store_si128(reinterpret_cast<__m128i*>(share.data()), _mm_cvttps_epi32(rest.V));
  }
};

/// Interpolates between the four nearest texels. Returns 256 times their bytes.
Float4 Texel(const Picture& texture, const TexelPlaces& places, std::size_t lane, bool isRepeated) {
  const int x = places.X[lane], y = places.Y[lane];
  const auto right = static_cast<short>(places.Right[lane]), above = static_cast<short>(places.Above[lane]);
  // Then both texels are next to each other in memory and are loaded at once. At the edges, they
  // are fetched separately, as the right one may be at the other end of the row.
  const bool isInside = static_cast<unsigned>(x) < static_cast<unsigned>(texture.Width - 1);
  const int x0 = isInside ? x : Wrapped(x, texture.Width, isRepeated);
  const int x1 = isInside ? x + 1 : Wrapped(x + 1, texture.Width, isRepeated);
  auto row = [&](int place) {
    auto start =
        static_cast<std::size_t>(Wrapped(place, texture.Height, isRepeated)) * static_cast<std::size_t>(texture.Width);
    const Color32* pixels = texture.Pixels.data() + start;
    const __m128i pair = isInside ? _mm_loadl_epi64(reinterpret_cast<const __m128i*>(pixels + x0))
                                  : _mm_unpacklo_epi32(Bytes(pixels[x0]), Bytes(pixels[x1]));
    return _mm_unpacklo_epi8(pair, _mm_setzero_si128());
  };
  __m128i column = row(y);
  // Without a share of the upper row, mixing would change nothing, so that row is not read.
  if (above != 0) {
    column = _mm_srli_epi16(_mm_add_epi16(_mm_mullo_epi16(column, _mm_set1_epi16(256 - above)),
                                          _mm_mullo_epi16(row(y + 1), _mm_set1_epi16(above))),
                            8);
  }
  // Bytes of 100 and 200 with a right weight of 64 give 100 * 192 + 200 * 64 = 32000, which is 256
  // * 125. Sums reach at most 65280, so they fit into 16 bits if read as unsigned, as the last
  // step does.
  const short left = 256 - right;
  __m128i parts = _mm_mullo_epi16(column, _mm_unpacklo_epi64(_mm_set1_epi16(left), _mm_set1_epi16(right)));
  __m128i sum = _mm_add_epi16(parts, _mm_srli_si128(parts, 8));
  return _mm_cvtepi32_ps(_mm_unpacklo_epi16(sum, _mm_setzero_si128()));
}

/// A part of a row, from its left edge.
struct Row {
  // Both pointers belong to column 0 of the target, not to `Left`, so they are indexed by the
  // target's x.
  Color32* Colors;
  float* Depths;  // nearness: 0 is the far plane
  int Left, Right;
  const Color32* Above;  // the next row, or this one if the next is not available
};

template <Blending blending>
void Put(Color32& pixel, Float4 color) {
  if constexpr (blending == Blending::Solid) {
    pixel = Packed(color);
  } else if constexpr (blending == Blending::Graded) {
    const Float4 before = Unpacked(pixel), parts = before * GreyParts, share = color * Float4(1 / 255.0f);
    // A saturation of 0 gives this grey, 1 keeps the colour, and values between mix the two. The
    // tint is applied after that, and the target's alpha stays.
    const Float4 grey = Spread<0>(parts) + Spread<1>(parts) + Spread<2>(parts);
    pixel = Packed(WithAlpha((grey + (before - grey) * Spread<3>(share)) * share, before));
  } else {
    Float4 before = Unpacked(pixel);
    Float4 limited = Float4::Min(color, Float4(255)), share = Spread<3>(limited) * Float4(1 / 255.0f);
    if constexpr (blending == Blending::Blended) {
      // With an alpha of 255 as its goal, the target's alpha rises by the share of what is
      // missing: half opacity turns 0 into about 128.
      pixel = Packed(before + (WithAlpha(limited, OnlyAlpha) - before) * share);
    } else {
      // The colour is not limited before it is multiplied by the share, so a bright tint still
      // counts when its alpha is low. The zero keeps the target's alpha.
      pixel = Packed(before + WithAlpha(color, Float4(0)) * share);
    }
  }
}

/// Calls `draw` for each group of four pixels, with a mask of the visible ones. Their depths are written before.
template <class Draw>
void ForEachFour(const Triangle& triangle, Float4 place, const Row& row, const Draw& draw) {
  const DrawBatch& batch = *triangle.Batch;
  const Float4 nearness = Spread<0>(place), step = Spread<0>(triangle.PlaceStep), four(_mm_setr_ps(0, 1, 2, 3));
  for (int x = row.Left; x < row.Right; x += 4) {
    const Float4 steps = Float4(static_cast<float>(x - row.Left)) + four, depth = nearness + step * steps;
    const Float4 before = _mm_loadu_ps(row.Depths + x);
    // A group can reach up to three pixels beyond the right end. This mask excludes them.
    Float4 isSeen = steps < Float4(static_cast<float>(row.Right - row.Left));
    // Equal depths pass, so a later surface at the same depth covers an earlier one.
    if (batch.TestsDepth) isSeen = isSeen & (before <= depth);
    const int seen = isSeen.Mask();
    if (seen == 0) continue;
    // Stores four depths at once, so the hidden lanes must get their old values back.
    if (batch.WritesDepth)
      _mm_storeu_ps(row.Depths + x, _mm_or_ps(_mm_and_ps(isSeen.V, depth.V), _mm_andnot_ps(isSeen.V, before.V)));
    draw(x, seen, steps);
  }
}

template <class Draw>
void ForEachSeen(int seen, const Draw& draw) {
  if (seen == 15) {
    for (int lane = 0; lane < 4; ++lane) draw(lane);
  } else {
    // Clears the lowest set bit each time: a mask of 1010 in binary calls lane 1, then lane 3.
    for (; seen != 0; seen &= seen - 1) draw(std::countr_zero(static_cast<unsigned>(seen)));
  }
}

/// Whether triangles fade where they enter a solid object, like smoke, fire and light. Marks do not.
bool IsSoft(const DrawBatch& batch) {
  // Lies above the offset of 0.002 that `MeshLook` gives to marks, so that they keep their full
  // opacity.
  constexpr float leastOffset = 0.01f;
  return batch.DepthOffset > leastOffset && batch.TestsDepth && !batch.WritesDepth;
}

/// Returns the opacity of four pixels: 1 in front of the solid object, falling to 0 at the largest depth behind it that
/// is still drawn.
Float4 ShareInFront(Float4 depth, Float4 solid, float offset) {
  // The depth already contains the offset. With an offset of 0.25 and a depth of 0.5, a solid at
  // 0.4 is level with the unmoved triangle and gives 1; 0.45 gives 0.5, and 0.5 gives 0.
  return Float4::Min((depth - solid) / (depth * Float4(offset / (1 + offset))), Float4(1));
}

template <Blending blending, bool hasTexture>
void DrawRow(const Triangle& triangle, Float4 place, Float4 tint, const Row& row) {
  if (!hasTexture && triangle.IsPlain) {
    // The tint is the same everywhere, so dividing by 1 / w at the first pixel restores it for the
    // whole row.
    const Float4 color = tint * (Float4(1) / Spread<1>(place));
    return ForEachFour(triangle, place, row, [&](int x, int seen, Float4) {
      ForEachSeen(seen, [&](int lane) { Put<blending>(row.Colors[x + lane], color); });
    });
  }
  const Float4 step = triangle.PlaceStep, plain = triangle.IsPlain ? tint * (Float4(1) / Spread<1>(place)) : Float4(0);
  const bool isSoft = IsSoft(*triangle.Batch);
  ForEachFour(triangle, place, row, [&](int x, int seen, Float4 steps) {
    alignas(16) std::array<float, 4> ws, shares;
    if (isSoft) {
      const Float4 depth = Spread<0>(place) + Spread<0>(step) * steps;
      // The stored depths are still those of the solid objects, because soft batches do not write
      // depths.
      _mm_store_ps(shares.data(), ShareInFront(depth, _mm_loadu_ps(row.Depths + x), triangle.Batch->DepthOffset).V);
    }
    // Dividing by the interpolated 1 / w restores true values in perspective. It is done once for
    // four pixels and used for both the tint and the texture.
    const Float4 w = Float4(1) / (Spread<1>(place) + Spread<1>(step) * steps);
    _mm_store_ps(ws.data(), w.V);
    const TexelPlaces texels((Spread<2>(place) + Spread<2>(step) * steps) * w,
                             (Spread<3>(place) + Spread<3>(step) * steps) * w);
    ForEachSeen(seen, [&](int lane) {
      const auto index = static_cast<std::size_t>(lane);
      Float4 color = plain;
      if (!triangle.IsPlain)
        color = (tint + triangle.TintStep * Float4(static_cast<float>(x - row.Left + lane))) * Float4(ws[index]);
      if constexpr (hasTexture) {
        Float4 texel = Texel(*triangle.Texture, texels, index, triangle.Batch->IsRepeated);
        // Replaces the texture's alpha by full opacity, on the scale of a texel, so that the
        // written alpha comes from the tint alone.
        if constexpr (blending == Blending::Solid) texel = WithAlpha(texel, Float4(255 * 256));
        color = color * texel;
      }
      // Fading the alpha is enough, because mixing and adding both use it as their share.
      if (isSoft) color = color * Float4(_mm_setr_ps(1, 1, 1, shares[index]));
      Put<blending>(row.Colors[x + lane], color);
    });
  });
}

__m128i LoadFour(const Color32* pixels) { return _mm_loadu_si128(reinterpret_cast<const __m128i*>(pixels)); }
void StoreFour(Color32* pixels, __m128i values) { _mm_storeu_si128(reinterpret_cast<__m128i*>(pixels), values); }

/// Copies a channel from a later pixel of the row, which has not been changed yet.
void DrawFringe(const Triangle& triangle, Float4, Float4 tint, const Row& row) {
  // The tint is used without undoing the division by w, so the triangles of this effect need a w
  // of 1.
  const float first = Lane<0>(tint), step = Lane<0>(triangle.TintStep);
  // Only whole groups are changed, so up to three pixels at the right end stay as they are.
  for (int x = row.Left; x + 4 <= row.Right; x += 4) {
    const float way = first + step * static_cast<float>(x - row.Left);
    const int pixels = static_cast<int>(std::fabs(way) + 0.5f);
    if (pixels == 0) continue;
    // Red is the lowest byte and blue the third. A way of -2.6 thus takes blue from 3 pixels
    // further right.
    const __m128i moved = _mm_set1_epi32(way > 0 ? 0xff : 0xff0000);
    // The limit keeps the load inside the row. Near the right end, pixels therefore copy from a
    // shorter distance.
    const __m128i here = LoadFour(row.Colors + x), later = LoadFour(row.Colors + std::min(x + pixels, row.Right - 4));
    StoreFour(row.Colors + x, _mm_or_si128(_mm_andnot_si128(moved, here), _mm_and_si128(moved, later)));
  }
}

/// Uses four sequences of random numbers (xorshift), each for every fourth pixel.
void DrawGrain(const Triangle&, Float4, Float4 tint, const Row& row) {
  constexpr int most = 7;
  // The bits of the interpolated red are the seed, so the same list always gives the same noise,
  // and rows differ only if the red does.
  std::minstd_rand seed(std::bit_cast<unsigned>(Lane<0>(tint)));
  seed.discard(2);  // without this, neighbouring rows look alike
  const auto next = [&] { return static_cast<int>(seed()); };
  // This generator never returns 0, which matters because xorshift would stay at 0 forever.
  __m128i random = _mm_setr_epi32(next(), next(), next(), next());
  for (int x = row.Left; x + 4 <= row.Right; x += 4) {
    random = _mm_xor_si128(random, _mm_slli_epi32(random, 13));
    random = _mm_xor_si128(random, _mm_srli_epi32(random, 17));
    random = _mm_xor_si128(random, _mm_slli_epi32(random, 5));
    // Takes a number from 0 to 7 for each pixel. The same number goes to red, green and blue, so
    // the grain is grey and the alpha stays.
    const __m128i one = _mm_and_si128(random, _mm_set1_epi32(most));
    const __m128i light = _mm_or_si128(_mm_or_si128(one, _mm_slli_epi32(one, 8)), _mm_slli_epi32(one, 16));
    // Subtracting 3 afterwards makes the change range from -3 to 4, so the brightness hardly
    // shifts. Both operations saturate instead of wrapping around.
    const __m128i mean = _mm_set1_epi32(most / 2 * 0x010101);
    StoreFour(row.Colors + x, _mm_subs_epu8(_mm_adds_epu8(LoadFour(row.Colors + x), light), mean));
  }
}

/// Mixes a pixel with its right and upper neighbour if they differ. These have not been changed yet.
void DrawSmoothed(const Triangle&, Float4, Float4, const Row& row) {
  const __m128i least = _mm_set1_epi8(20);
  // Stops earlier than the other effects, because the right neighbours include pixel x + 4.
  for (int x = row.Left; x + 4 < row.Right; x += 4) {
    const __m128i here = LoadFour(row.Colors + x), right = LoadFour(row.Colors + x + 1),
                  above = LoadFour(row.Above + x);
    // Saturated subtraction gives 0 in one of the two directions, so both together yield the
    // difference beyond 20: 100 and 130 give 10, while 100 and 115 give 0.
    const auto beyond = [&](__m128i one, __m128i other) { return _mm_subs_epu8(_mm_subs_epu8(one, other), least); };
    const __m128i steps = _mm_or_si128(_mm_or_si128(beyond(here, right), beyond(right, here)),
                                       _mm_or_si128(beyond(here, above), beyond(above, here)));
    // A pixel counts as even only if none of its four channels differs by more than the limit.
    const __m128i isEven = _mm_cmpeq_epi32(steps, _mm_setzero_si128());
    if (_mm_movemask_epi8(isEven) == 0xffff) continue;
    // The pixel itself has a weight of a half, and each neighbour has a quarter.
    const __m128i soft = _mm_avg_epu8(here, _mm_avg_epu8(right, above));
    StoreFour(row.Colors + x, _mm_or_si128(_mm_and_si128(isEven, here), _mm_andnot_si128(isEven, soft)));
  }
}

/// Mixes four pixels with a colour. The shares are from 0 to 256.
void Mix(Color32* pixels, __m128i color, __m128i shares) {
  // Placing 128 below each byte gives 256 times the byte plus a half for rounding. With 100
  // before, a colour of 200 and a share of 64, this is 25728 + 6400 = 32128, and the shift gives
  // 125.
  const __m128i zero = _mm_setzero_si128(), half = _mm_set1_epi8(-128), here = LoadFour(pixels);
  shares = _mm_packs_epi32(shares, shares);
  shares = _mm_unpacklo_epi16(shares, shares);  // twice for each pixel
  // Parts of the sum can overflow, but the sum itself cannot.
  const auto mixed = [&](__m128i before, __m128i scaled, __m128i share) {
    return _mm_srli_epi16(_mm_add_epi16(scaled, _mm_mullo_epi16(_mm_sub_epi16(color, before), share)), 8);
  };
  StoreFour(pixels, _mm_packus_epi16(mixed(_mm_unpacklo_epi8(here, zero), _mm_unpacklo_epi8(half, here),
                                           _mm_shuffle_epi32(shares, _MM_SHUFFLE(1, 1, 0, 0))),
                                     mixed(_mm_unpackhi_epi8(here, zero), _mm_unpackhi_epi8(half, here),
                                           _mm_shuffle_epi32(shares, _MM_SHUFFLE(3, 3, 2, 2)))));
}

/// Adds fog to what was drawn before. Its opacity is x / (1 + x), with x = density * (distance - start). For thin fog,
/// this is close to 1 - exp(-x).
void DrawFog(const Triangle& triangle, Float4, Float4 tint, const Row& row) {
  const DepthFog& fog = triangle.Batch->Fog;
  const __m128i color =
      _mm_unpacklo_epi8(_mm_set1_epi32(std::bit_cast<int>(Color32(fog.Look.Color))), _mm_setzero_si128());
  const Float4 density(fog.Look.Density), start(fog.Look.Density * fog.Look.Start), most(fog.Look.HighestOpacity * 256);
  // Turns nearness into 1 / depth: 0 gives the value of the far plane, and 2 that of the near
  // plane.
  const Float4 farthest(fog.InverseFar), perNearness((fog.InverseNear - fog.InverseFar) / 2);
  const Float4 four(_mm_setr_ps(0, 1, 2, 3)), perByte(1 / 255.0f);
  const Float4 right = Spread<0>(tint) * perByte, step = Spread<0>(triangle.TintStep) * perByte;
  // The upward direction is read once, so it must be constant along a row.
  const Float4 up = Spread<1>(tint) * perByte, rest = Float4(1) + up * up;
  for (int x = row.Left; x < row.Right; x += 4) {
    const Float4 side = right + step * (Float4(static_cast<float>(x - row.Left)) + four);
    // Rays to the side are longer than their depth. With 0.75 to the side and 0 up, a depth of 1
    // is a distance of 1.25, so the inverse is multiplied by about 0.8.
    const Float4 perDepth = _mm_rsqrt_ps((rest + side * side).V);
    const Float4 inverse = (farthest + Float4(_mm_loadu_ps(row.Depths + x)) * perNearness) * perDepth;
    // Working with 1 / distance avoids a division. With a density of 0.01, a start of 20 and a
    // distance of 120, x is 1 and the opacity a half, or 128 of 256.
    const Float4 thickness = Float4::Max(density - start * inverse, Float4(0));  // x, divided by the distance
    if ((Float4(0) < thickness).Mask() == 0) continue;
    const Float4 opacity = thickness * _mm_rcp_ps((inverse + thickness).V);
    const __m128i shares = _mm_cvtps_epi32(Float4::Min(opacity * Float4(256), most).V);
    if (const int count = row.Right - x; count >= 4) {
      Mix(row.Colors + x, color, shares);
    } else {
      // `Mix` changes four pixels at once. The copy protects those beyond the right end, which may
      // belong to a band that another worker is drawing.
      std::array<Color32, 4> last;
      std::copy_n(row.Colors + x, count, last.begin());
      Mix(last.data(), color, shares);
      std::copy_n(last.begin(), count, row.Colors + x);
    }
  }
}

/// Returns the pixels of a row whose centres are inside. Only the edges decide, so neighbouring triangles leave no gap
/// and do not overlap.
std::pair<double, double> Cut(const std::array<Corner, 3>& corners, double y) {
  double left = INFINITY, right = -INFINITY;
  for (int i = 0; i < 3; ++i) {
    const Corner *low = &corners[i], *high = &corners[(i + 1) % 3];
    // Always computes from the lower end, so two triangles with a common edge get exactly the same
    // x.
    if (low->Y > high->Y) std::swap(low, high);
    // The lower end is included and the upper is not, so a corner is not counted twice. This also
    // skips level edges, which would divide by zero. If no edge is left, the infinite limits give
    // an empty row.
    if (y < low->Y || y >= high->Y) continue;
    double x = low->X + (y - low->Y) * ((high->X - low->X) / (high->Y - low->Y));
    left = std::min(left, x), right = std::max(right, x);
  }
  return {left, right};
}

using RowDrawer = void (*)(const Triangle&, Float4, Float4, const Row&);
// The rows must follow the order of `Blending`, which is used as the index. The second column is
// for triangles with a texture; the last four effects ignore it.
constexpr RowDrawer Drawers[8][2] = {
    {DrawRow<Blending::Solid, false>, DrawRow<Blending::Solid, true>},
    {DrawRow<Blending::Blended, false>, DrawRow<Blending::Blended, true>},
    {DrawRow<Blending::Added, false>, DrawRow<Blending::Added, true>},
    {DrawRow<Blending::Graded, false>, DrawRow<Blending::Graded, true>},
    {DrawFringe, DrawFringe},
    {DrawGrain, DrawGrain},
    {DrawSmoothed, DrawSmoothed},
    {DrawFog, DrawFog},
};

/// A group of rows of the target.
struct Band {
  int Bottom, Top, Width;
  Color32* Colors;
  float* Depths;

  void Draw(const Triangle& triangle) {
    const auto& [a, b, c] = triangle.Corners;
    RowDrawer draw = Drawers[static_cast<int>(triangle.Batch->Blend)][triangle.Texture != nullptr];
    for (int y = std::max(Bottom, triangle.Area.Bottom); y < std::min(Top, triangle.Area.Top); ++y) {
      auto [from, to] = Cut(triangle.Corners, y + 0.5);
      int left = FirstPixel(from, triangle.Area.Left, triangle.Area.Right);
      int right = FirstPixel(to, triangle.Area.Left, triangle.Area.Right);
      if (left >= right) continue;
      // Computes the weights of b and c at the centre of the first pixel, relative to a. The row
      // drawers continue from there with the steps.
      double dx = left + 0.5 - a.X, dy = y + 0.5 - a.Y;
      Float4 toB(static_cast<float>((dx * (c.Y - a.Y) - (c.X - a.X) * dy) / triangle.Size));
      Float4 toC(static_cast<float>(((b.X - a.X) * dy - dx * (b.Y - a.Y)) / triangle.Size));
      auto start = static_cast<std::ptrdiff_t>(y - Bottom) * Width;
      // The last row of a band passes itself as the one above, since the next row belongs to
      // another band and may be changing.
      draw(triangle, a.Place + (b.Place - a.Place) * toB + (c.Place - a.Place) * toC,
           a.Tint + (b.Tint - a.Tint) * toB + (c.Tint - a.Tint) * toC,
           {Colors + start, Depths + start, left, right, Colors + (y + 1 < Top ? start + Width : start)});
    }
  }
};

}  // namespace

// Kept between calls, so that drawing pictures of a similar size needs few new allocations.
struct Rasteriser::Memory {
  Picture Drawn;
  std::vector<Triangle> Triangles;
  std::vector<float> Depths;
  std::vector<std::vector<const Triangle*>> Bands;  // triangles in each band
};

Rasteriser::Rasteriser() : memory(std::make_unique<Memory>()) {}
Rasteriser::~Rasteriser() = default;

// The result belongs to the rasteriser, and the next call overwrites it.
Picture& Rasteriser::Draw(const DrawList& list, int width, int height) {
  std::optional<Enlarger> below;
  if (list.Coarse) {
    // Needs its own memory, because `below` refers to its picture while this one is being filled.
    if (!coarse) coarse = std::make_unique<Rasteriser>();
    const auto fewer = [&](int size) {
      return std::max(1, static_cast<int>(static_cast<float>(size) * list.Coarse->Scale));
    };
    below.emplace(coarse->Draw(list.Coarse->List, fewer(width), fewer(height)), width, height);
  }
  constexpr int bandHeight = 32;  // small enough for the processor's cache
  auto& [picture, triangles, depths, bands] = *memory;
  const std::size_t size = static_cast<std::size_t>(width) * static_cast<std::size_t>(height);
  picture.Width = width, picture.Height = height;
  picture.Pixels.resize(size);
  triangles.clear();
  Setup{triangles, width, height}.Add(list);
  // Rounds up: 100 rows need 4 bands, and the last one has 4 rows.
  const int count = (height + bandHeight - 1) / bandHeight;
  constexpr std::ptrdiff_t spare = 3;  // depths are accessed four at a time, also beyond the end of a band
  // Each band has its own spare depths at its end, so workers never write to each other's. With a
  // width of 100, band 2 starts at 6400 + 6.
  depths.resize(size + static_cast<std::size_t>(spare * count));
  bands.resize(static_cast<std::size_t>(count));
  for (auto& band : bands) band.clear();
  // Starts after all triangles have been added, because a growing vector would move them and break
  // these pointers. Rows 30 to 69 belong to bands 0, 1 and 2.
  for (const Triangle& triangle : triangles) {
    for (int band = triangle.Area.Bottom / bandHeight; band * bandHeight < triangle.Area.Top; ++band)
      bands[static_cast<std::size_t>(band)].push_back(&triangle);
  }
  Workers::ForEach(count, [&](int number) {
    const int bottom = number * bandHeight, top = std::min(bottom + bandHeight, height);
    const auto start = static_cast<std::ptrdiff_t>(bottom) * width, end = static_cast<std::ptrdiff_t>(top) * width;
    Band band = {bottom, top, width, picture.Pixels.data() + start, depths.data() + start + spare * number};
    // The enlarged picture covers all pixels of the band, so it replaces the clearing. Its depths
    // are not taken over: this list starts with everything at the far plane.
    if (below) {
      for (int row = bottom; row < top; ++row) below->Fill(row, band.Colors + std::ptrdiff_t{row - bottom} * width);
    } else {
      std::fill_n(band.Colors, end - start, Color32(0, 0, 0, 0));
    }
    std::fill_n(band.Depths, end - start, 0.0f);
    for (const Triangle* triangle : bands[static_cast<std::size_t>(number)]) band.Draw(*triangle);
  });
  return picture;
}

Picture Rasterise(const DrawList& list, int width, int height) {
  // Moves the picture out of the temporary rasteriser, since returning the reference itself would
  // copy all pixels.
  return std::move(Rasteriser().Draw(list, width, height));
}

}  // namespace platform
