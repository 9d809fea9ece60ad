/*
 * Builds the mesh of a four-segment bar from sprites with extreme borders, and then without a
 * sprite, and inspects the vertices.
 */
#include "extras/ui/gauges/sliced_segment_bar.h"

#include "platform/graphics/sprite.h"
#include "platform/graphics/texture.h"
#include "ui/menu_views.h"

namespace game {
namespace {

struct SlicedSegments : MenuViews {};

TEST_F(SlicedSegments, ABarOfAnyBorderIsDrawn) {
  auto texture = New<Texture2D>(10, 10);
  auto bar = Make<SlicedSegmentBar>();
  auto palette = New<ColorPalette>();
  for (auto* colour : {&bar->ColourFull, &bar->ColourCurrent, &bar->ColourEmpty, &bar->FrameColour})
    *colour = {palette, 0};
  bar->GetComponent<RectTransform>()->SetSizeDelta({100, 20});
  bar->SegmentCount = 4;
  bar->CurrentWidthFactor = 1;
  bar->SegmentSpacing = 4;
  struct Case {
    Vector4 Border;
    int Quads;
  };
  // Each segment has three quads: its centre and two rows. The first and the last segment also have a cap.
  for (auto& [border, quads] : {Case{{5, 5, 5, 5}, 4 * 3 + 2}, Case{{10, 10, 10, 10}, 4 * 3}}) {
    bar->Sprite = Sprite::Create(texture, {0, 0, 10, 10}, {0.5f, 0.5f}, 100, border);
    VertexHelper mesh;
    bar->OnPopulateMesh(mesh);
    // A quad has four vertices, so the least numbers are 14 * 4 = 56 and 12 * 4 = 48.
    EXPECT_GE(mesh.CurrentVertCount(), quads * 4);
    float right = -1000;
    for (auto& vertex : mesh.Vertices()) {
      right = std::fmax(right, vertex.Position.X);
      EXPECT_TRUE(std::isfinite(vertex.Uv0.X));
    }
    // The bar is 100 wide around its middle, so it must end at 50 whatever the border.
    EXPECT_FLOAT_EQ(right, 50);
  }
  bar->Sprite = nullptr;
  VertexHelper mesh;
  bar->OnPopulateMesh(mesh);
  EXPECT_EQ(mesh.CurrentVertCount(), 0);
}

}  // namespace
}  // namespace game
