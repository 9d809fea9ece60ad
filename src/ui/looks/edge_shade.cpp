/*
 * Builds a ring of 48 segments, stretched to the shape of the area, whose colour fades in from a
 * clear inner rim to a full outer one.
 */
#include "ui/looks/edge_shade.h"

#include "framework/framework.h"
#include "platform/ui/vertex_helper.h"

namespace game {

void EdgeShade::OnPopulateMesh(VertexHelper& mesh) {
  constexpr int corners = 48;
  // The area's corners lie at about 1.41 on this scale, so the ring must reach beyond that to
  // cover them.
  constexpr float inside = 0.8f, outside = 1.5f;  // radii as fractions of half the screen
  mesh.Clear();
  const Rect area = GetPixelAdjustedRect();
  const platform::Color color = Color(), clear{color.R, color.G, color.B, 0};
  for (int i = 0; i < corners; ++i) {
    const float angle = 2 * Mathf::Pi * i / corners;
    const Vector2 way = Vector2{std::cos(angle), std::sin(angle)} * area.Size() * 0.5f;
    for (auto [share, tint] : {std::pair{inside, clear}, {outside, color}})
      mesh.AddVert(Vector3(area.Center() + way * share), Color32(tint), {});
    // Even vertices are inner, odd ones outer; the last segment, 94 and 95, wraps round to 0 and
    // 1.
    const int low = 2 * i, next = 2 * ((i + 1) % corners);
    mesh.AddTriangle(low, low + 1, next + 1);
    mesh.AddTriangle(low, next + 1, next);
  }
}

}  // namespace game
