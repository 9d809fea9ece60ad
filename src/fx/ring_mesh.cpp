/*
 * Builds a closed band of triangles by turning two points around an axis in 32 equal steps.
 */
#include "fx/ring_mesh.h"

#include "platform/graphics/mesh.h"

namespace game {

Ref<Mesh> RingMesh(const Vector3& axis, const Vector3& first, const Vector3& second, const Color& firstTint,
                   const Color& secondTint) {
  constexpr int corners = 32;
  std::vector<Vector3> places;
  std::vector<Color> colors;
  std::vector<int> triangles;
  for (int i = 0; i < corners; ++i) {
    const Quaternion turn = Quaternion::AngleAxis(360.0f * i / corners, axis);
    places.insert(places.end(), {turn * first, turn * second});
    colors.insert(colors.end(), {firstTint, secondTint});
    // The first point's copies have even indices, the second's odd ones. The remainder closes the
    // ring: for i = 31, low is 62 and next is 0.
    const int low = 2 * i, next = 2 * ((i + 1) % corners);
    triangles.insert(triangles.end(), {low, low + 1, next + 1, low, next + 1, next});
  }
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices(places);
  mesh->SetColors(colors);
  mesh->SetTriangles(triangles);
  return mesh;
}

}  // namespace game
