#include "platform/picture/rasteriser.h"

#include "platform/core/matrix.h"

namespace platform {
namespace {

Color32 At(const Picture& picture, int x, int y) {
  return picture.Pixels.at(static_cast<std::size_t>(y) * static_cast<std::size_t>(picture.Width) +
                           static_cast<std::size_t>(x));
}

/// Adds two triangles for four corners, which are given in their order around the centre.
void AddQuad(DrawList& list, const std::array<DrawVertex, 4>& corners, DrawBatch batch = {}) {
  batch.First = list.Vertices.size();
  batch.Count = 6;
  for (std::size_t i : {0, 1, 2, 0, 2, 3}) list.Vertices.push_back(corners[i]);
  list.Batches.push_back(std::move(batch));
}
void AddQuad(DrawList& list, float depth, const Color& tint, DrawBatch batch = {}, float size = 1) {
  AddQuad(list,
          {{{{-size, -size, depth, 1}, {0, 0}, tint},
            {{size, -size, depth, 1}, {1, 0}, tint},
            {{size, size, depth, 1}, {1, 1}, tint},
            {{-size, size, depth, 1}, {0, 1}, tint}}},
          std::move(batch));
}

std::shared_ptr<Picture> Chequered() {  // red and green at the bottom, blue and white at the top
  return std::make_shared<Picture>(Picture{2, 2, {{255, 0, 0}, {0, 255, 0}, {0, 0, 255}, {255, 255, 255}}});
}

TEST(Rasteriser, NeighboursLeaveNoGapAndNoOverlap) {
  // A half-transparent fan around an uneven centre. Each pixel must be drawn exactly once.
  DrawList list;
  Vector4 middle = {0.137f, -0.211f, 0, 1};
  constexpr int parts = 37;
  auto rim = [](int i) {
    float angle = 2 * Mathf::Pi * static_cast<float>(i % parts) / parts;
    return Vector4(3 * std::cos(angle), 3 * std::sin(angle), 0, 1);
  };
  Color half = {1, 1, 1, 0.5f};
  for (int i = 0; i < parts; ++i) {
    for (const Vector4& place : {middle, rim(i), rim(i + 1)}) list.Vertices.push_back({place, {}, half});
  }
  list.Batches.push_back({.Count = list.Vertices.size(), .Blend = Blending::Blended, .TestsDepth = false});
  Picture picture = Rasterise(list, 123, 77);
  for (const Color32& pixel : picture.Pixels) ASSERT_EQ(pixel, Color32(128, 128, 128, 128));
}

TEST(Rasteriser, AMirrorShowsItsPictureAtScreenPositions) {
  DrawList list;
  AddQuad(list,
          {{{{-1, -1, 0, 1}}, {{1, -1, 0, 1}}, {{30, 30, 0, 30}}, {{-30, 30, 0, 30}}}},  // the upper edge is far away
          {.Texture = Chequered(), .IsMirror = true});
  const Picture picture = Rasterise(list, 2, 2);
  EXPECT_EQ(picture.Pixels, Chequered()->Pixels);
}

TEST(Rasteriser, NearerTrianglesCoverOthers) {
  for (bool isNearFirst : {true, false}) {
    DrawList list;
    if (isNearFirst) AddQuad(list, -0.5f, Color::Red, {}, 0.5f);
    AddQuad(list, 0.5f, Color::Blue);
    if (!isNearFirst) AddQuad(list, -0.5f, Color::Red, {}, 0.5f);
    Picture picture = Rasterise(list, 8, 8);
    EXPECT_EQ(At(picture, 4, 4), Color32(255, 0, 0)) << isNearFirst;
    EXPECT_EQ(At(picture, 1, 4), Color32(0, 0, 255)) << isNearFirst;
  }
}

TEST(Rasteriser, ThreadsDoNotMixTheirDepths) {
  // Each pair of quads is nearer than the pair before. The second quad lies directly behind the first, so it must never
  // be visible. The width is not a multiple of four, and several threads share the rows.
  DrawList list;
  for (int i = 0; i < 5000; ++i) {
    const float depth = 0.9f - 0.0003f * static_cast<float>(i);
    AddQuad(list, depth, Color::Black, {.Blend = Blending::Added});
    AddQuad(list, depth + 0.0001f, Color::Blue, {.Blend = Blending::Added});
  }
  for (const Color32& pixel : Rasterise(list, 5, 256).Pixels) ASSERT_EQ(pixel.B, 0);
}

TEST(Rasteriser, DecalsAreVisibleOnTheirSurface) {
  DrawList list;
  AddQuad(list, 0.5f, Color::Blue);
  AddQuad(list, 0.501f, Color::Red, {.DepthOffset = 0.01f}, 0.5f);
  EXPECT_EQ(At(Rasterise(list, 8, 8), 4, 4), Color32(255, 0, 0));
}

TEST(Rasteriser, ColoursAreReplacedBlendedAndAdded) {
  struct Case {
    Blending Blend;
    Color32 Seen;
  };
  for (auto [blend, seen] : {Case{Blending::Solid, {200, 100, 0, 51}}, Case{Blending::Blended, {40, 100, 160, 255}},
                             Case{Blending::Added, {40, 120, 200, 255}}}) {
    DrawList list;
    AddQuad(list, 0, Color32(0, 100, 200));
    AddQuad(list, 0, Color32(200, 100, 0, 51), {.Blend = blend});
    EXPECT_EQ(At(Rasterise(list, 2, 2), 1, 1), seen) << static_cast<int>(blend);
  }
}

TEST(Rasteriser, TexturesAreUprightTintedAndRepeated) {
  DrawList list;
  AddQuad(list, 0, {1, 1, 0.5f}, {.Texture = Chequered()});
  Picture once = Rasterise(list, 2, 2);
  EXPECT_EQ(At(once, 0, 0), Color32(255, 0, 0));
  EXPECT_EQ(At(once, 1, 0), Color32(0, 255, 0));
  EXPECT_EQ(At(once, 0, 1), Color32(0, 0, 128));

  for (bool isRepeated : {true, false}) {
    DrawList twice;
    AddQuad(twice,
            {{{{-1, -1, 0, 1}, {-1, 0}}, {{1, -1, 0, 1}, {1, 0}}, {{1, 1, 0, 1}, {1, 1}}, {{-1, 1, 0, 1}, {-1, 1}}}},
            {.Texture = Chequered(), .IsRepeated = isRepeated});
    EXPECT_EQ(At(Rasterise(twice, 4, 2), 1, 0), isRepeated ? Color32(0, 255, 0) : Color32(255, 0, 0));
  }
}

TEST(Rasteriser, TexturesAreDrawnInPerspective) {
  // The far edge is three times as far away as the near edge. Therefore the middle of the texture appears above the
  // middle of the picture.
  DrawList list;
  auto texture = std::make_shared<Picture>(Picture{1, 256});
  for (int i = 0; i < 256; ++i) texture->Pixels.push_back(Color32(static_cast<std::uint8_t>(i), 0, 0));
  AddQuad(list, {{{{-1, -1, 0, 1}, {0, 0}}, {{1, -1, 0, 1}, {1, 0}}, {{3, 3, 0, 3}, {1, 1}}, {{-3, 3, 0, 3}, {0, 1}}}},
          {.Texture = texture});
  Picture picture = Rasterise(list, 64, 64);
  EXPECT_NEAR(At(picture, 32, 32).R, 64, 3);  // 1 / w is 2/3 here: w = 1.5, a quarter of the way
  EXPECT_NEAR(At(picture, 32, 48).R, 128, 3);
}

TEST(Rasteriser, TrianglesBehindTheCameraAreCutOff) {
  // A floor that reaches from far ahead to far behind the camera fills only the lower half.
  Matrix4x4 eye = Matrix4x4::Perspective(90, 1, 0.1f, 100);
  DrawList list;
  auto corner = [&](float x, float z) { return DrawVertex{eye * Vector4(x, -1, z, 1), {}, Color::Green}; };
  AddQuad(list, {corner(-1000, 99), corner(1000, 99), corner(1000, -99), corner(-1000, -99)});
  Picture picture = Rasterise(list, 20, 20);
  for (int y : {0, 5, 8, 11, 19}) EXPECT_EQ(At(picture, 10, y), y < 10 ? Color32(0, 255, 0) : Color32(0, 0, 0, 0)) << y;
}

TEST(Rasteriser, OnlyTheClipAreaIsChanged) {
  DrawList list;
  AddQuad(list, 0, Color::White, {.Clip = {-0.5f, -1, 0, 0.5f}});
  Picture picture = Rasterise(list, 8, 8);
  for (int y = 0; y < 8; ++y) {
    for (int x = 0; x < 8; ++x) EXPECT_EQ(At(picture, x, y).A == 255, x >= 2 && x < 4 && y < 6) << x << ", " << y;
  }
}

TEST(Rasteriser, InvalidNumbersDrawNothing) {
  for (float broken : {NAN, INFINITY, -INFINITY, 1e38f}) {
    DrawList list;
    for (const Vector4& place : {Vector4(-1, -1, 0, 1), Vector4(broken, 0, 0, 1), Vector4(0, broken, broken, broken)}) {
      list.Vertices.push_back({place, {broken, -broken}, {broken, 1, 1}});
    }
    list.Batches.push_back({.Count = 3, .Texture = Chequered(), .Blend = Blending::Blended});
    EXPECT_EQ(Rasterise(list, 9, 40).Pixels.size(), 360u);
  }
}

}  // namespace
}  // namespace platform
