/*
 * Builds and caches meshes with one sprite for each pixel, split into several meshes when the
 * picture has more pixels than one mesh may hold. GetMeshes reuses the cache while the size stays
 * the same and otherwise releases and rebuilds it. The cache is static, so all users of one
 * template instance share it.
 */
#include "extras/render/postfx/standalone/sprite_meshes.h"

namespace game {
// A single lost mesh makes the whole set count as missing, so GetMeshes then rebuilds all of it.
template <int Corners, int SpritesPerMesh>
bool SpriteMeshes<Corners, SpritesPerMesh>::HasMeshes() {
  const auto& meshes = built->Meshes;
  return !meshes.empty() && std::ranges::none_of(meshes, [](const Ref<Mesh>& mesh) { return !mesh; });
}

// The returned list is the cache itself. A call with another size destroys the meshes in it, so
// callers must not keep them.
template <int Corners, int SpritesPerMesh>
const std::vector<Ref<Mesh>>& SpriteMeshes<Corners, SpritesPerMesh>::GetMeshes(int width, int height) {
  if (HasMeshes() && built->Size == FxSize{width, height}) return built->Meshes;
  Release();
  built->Size = {width, height};
  const int pixelCount = width * height;
  // The last mesh takes the rest: 200 x 100 pixels as quads give meshes of 10833 and 9167 sprites.
  for (int first = 0; first < pixelCount; first += SpritesPerMesh) {
    built->Meshes.push_back(BuildMesh(std::min(pixelCount - first, SpritesPerMesh), first, width, height));
  }
  return built->Meshes;
}

template <int Corners, int SpritesPerMesh>
Ref<Mesh> SpriteMeshes<Corners, SpritesPerMesh>::BuildMesh(int count, int firstPixel, int width, int height) {
  // A triangle takes the first three corners, a quad all four.
  constexpr Vector2 spriteCorners[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
  std::vector<Vector3> vertices;
  std::vector<Vector2> corners, places;
  std::vector<int> indices;
  for (int sprite = 0; sprite < count; ++sprite) {
    const int pixel = firstPixel + sprite, first = sprite * Corners;
    // In a 4 x 2 picture, pixel 5 is in column 1 of row 1. Its place is (0.25, 0.5), and its
    // vertices are at (-0.5, 0).
    const Vector2 place(static_cast<float>(pixel % width) / width, static_cast<float>(pixel / width) / height);
    vertices.insert(vertices.end(), Corners, Vector3(place * 2 - Vector2::One, 1));
    places.insert(places.end(), Corners, place);
    corners.insert(corners.end(), spriteCorners, spriteCorners + Corners);
    // Reads the corners as a strip: a quad gives the triangles 0, 1, 2 and 1, 2, 3.
    for (int i = first; i < first + Corners - 2; ++i) indices.insert(indices.end(), {i, i + 1, i + 2});
  }
  Ref<Mesh> mesh = New<Mesh>();
  mesh->HideFlags = FxHideFlags::NotSaved;
  mesh->SetVertices(std::move(vertices));
  mesh->SetTriangles(std::move(indices));
  mesh->SetUv(std::move(corners));
  mesh->SetUv2(std::move(places));
  return mesh;
}

template <int Corners, int SpritesPerMesh>
void SpriteMeshes<Corners, SpritesPerMesh>::Release() {
  for (Ref<Mesh>& mesh : built->Meshes) FxGraphicsUtil::DestroyNow(mesh);
  built->Meshes.clear();
}

// Both kinds come to 64998 indexes for each full mesh: 10833 * 6 and 21666 * 3.
template struct SpriteMeshes<4, 10833>;
template struct SpriteMeshes<3, 21666>;

}  // namespace game
