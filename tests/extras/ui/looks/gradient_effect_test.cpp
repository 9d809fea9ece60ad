/*
 * Applies the default gradient to a white rectangle and to one without width.
 */
#include "extras/ui/looks/gradient_effect.h"

#include "ui/menu_views.h"

namespace game {
namespace {

struct Gradients : MenuViews {};

TEST_F(Gradients, AGradientColoursFromLeftToRight) {
  auto effect = Make<GradientEffect>();
  VertexHelper mesh;
  mesh.AddRect({0, 0, 10, 10}, {0, 0, 1, 1}, Color32(255, 255, 255));
  effect->ModifyMesh(mesh);
  // Red runs from 0 at the left edge to 255 at the right one.
  for (auto& vertex : mesh.Vertices()) EXPECT_EQ(vertex.Color.R, vertex.Position.X == 0 ? 0 : 255);
  VertexHelper line;
  // With a width of 0 a position can't be expressed as a share of the extent, so the start colour
  // is used.
  line.AddRect({3, 0, 0, 10}, {0, 0, 1, 1}, Color32(255, 255, 255));
  effect->ModifyMesh(line);
  EXPECT_EQ(line.Vertices()[0].Color.R, 0) << "no extent: its start";
}

}  // namespace
}  // namespace game
