/*
 * Checks that PolygonClipper keeps a polygon inside a unit square, cuts one that crosses its side
 * and drops one outside.
 */
#include "render/decals/polygon_clipper.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

// All values depend on x and y, so a corner made by a cut shows whether they were interpolated.
ClipVertex Corner(float x, float y, int kind = 0) { return {{x, y}, {{x, y, x + y}, {x, 0, 0}, kind}}; }

// Clockwise, so the inside is on the right.
const std::array square{ClipEdge{{0, 0}, {0, 1}}, ClipEdge{{0, 1}, {1, 1}}, ClipEdge{{1, 1}, {1, 0}},
                        ClipEdge{{1, 0}, {0, 0}}};

}  // namespace

TEST(PolygonClipper, RemovesThePartOutsideTheEdges) {
  PolygonClipper clipper;
  const std::vector inside{Corner(0.2f, 0.2f), Corner(0.8f, 0.2f), Corner(0.5f, 0.8f)};
  auto same = clipper.Clip(inside, square);
  ASSERT_EQ(same.size(), 3u);
  for (int i = 0; i < 3; ++i) EXPECT_EQ(same[i].Point, inside[i].Point);

  auto cut = clipper.Clip({Corner(0.5f, 0.25f, 1), Corner(1.5f, 0.5f, 2), Corner(0.5f, 0.75f, 3)}, square);
  ASSERT_EQ(cut.size(), 4u);
  // The side from (0.5, 0.25) to (1.5, 0.5) crosses x = 1 halfway, at y = 0.375. The kind is not
  // blended but taken from the corner where the side starts, here 1.
  EXPECT_EQ(cut[1].Point, Vector2(1, 0.375f));
  EXPECT_EQ(cut[1].Vertex.Position, Vector3(1, 0.375f, 1.375f));
  EXPECT_EQ(cut[1].Vertex.Normal, Vector3(1, 0, 0));
  EXPECT_EQ(cut[1].Vertex.SurfaceKind, 1);
  EXPECT_EQ(cut[2].Point, Vector2(1, 0.625f));
  EXPECT_EQ(cut[2].Vertex.SurfaceKind, 2);

  EXPECT_TRUE(clipper.Clip({Corner(2, 2), Corner(3, 2), Corner(2, 3)}, square).empty());
  EXPECT_TRUE(clipper.Clip({}, square).empty());
  EXPECT_FALSE(PolygonClipper::IsKept(square[0], {0, 0.5f}));  // a point on the line is outside
  ClipVertex crossing;
  // The side runs parallel to the line, so there is no crossing.
  EXPECT_FALSE(PolygonClipper::IntersectEdge(Corner(0, 1), Corner(0, 2), {1, 0}, {1, 5}, crossing));
}
