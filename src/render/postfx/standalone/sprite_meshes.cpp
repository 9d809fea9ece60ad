/*
 * Holds rectangle drawing for image effects and a cache of meshes with one small sprite for each
 * pixel of a picture. GetMeshes returns the cached list while the size matches and the meshes
 * still exist; otherwise it releases them and has BuildMesh make new ones. The list and its size
 * are shared state in built, so a request for another size destroys the meshes that earlier
 * callers received.
 */
#include "render/postfx/standalone/sprite_meshes.h"

namespace game {
namespace {

void AddQuad(DrawnShape& shape, Vector2 low, Vector2 high, float z = 0.1f) {
  shape.Vertices.insert(shape.Vertices.end(), {{{low.X, low.Y, z}, {0, 1}},
                                               {{high.X, low.Y, z}, {1, 1}},
                                               {{high.X, high.Y, z}, {1, 0}},
                                               {{low.X, high.Y, z}, {0, 0}}});
}

void DrawEachPass(const DrawnShape& shape, const Ref<RenderTexture>& destination, const Ref<Material>& material) {
  RenderTexture::SetActive(destination);
  // The passes go onto the same target, later ones over the result of earlier ones.
  for (int pass = 0; pass < material->PassCount(); ++pass) Graphics::DrawShape(material, pass, shape);
}

}  // namespace

void LegacyFxDrawing::DrawRectQuad(float x1, float x2, float y1, float y2, const Ref<Texture>& source,
                                   const Ref<RenderTexture>& destination, const Ref<Material>& material) {
  DrawnShape shape;
  AddQuad(shape, {x1, y1}, {x2, y2});
  material->SetMainTexture(source);
  DrawEachPass(shape, destination, material);
}

void LegacyFxDrawing::DrawCameraPlaneQuad(float distance, const Ref<Texture>& source,
                                          const Ref<RenderTexture>& destination, const Ref<Material>& material,
                                          const Ref<Camera>& camera) {
  const float up = distance * std::tan(camera->FieldOfView * 0.5f * Mathf::Deg2Rad);
  const Vector2 corner(up * camera->Aspect(), up);
  DrawnShape shape{.Projection = camera->ProjectionMatrix()};
  AddQuad(shape, -corner, corner, -distance);
  material->SetMainTexture(source);
  DrawEachPass(shape, destination, material);
}

void LegacyFxDrawing::DrawEdgeStrips(const Ref<RenderTexture>& destination, const Ref<Material>& material) {
  const Vector2 texel = destination->TexelSize();
  DrawnShape shape;
  AddQuad(shape, {0, 0}, {texel.X, 1});
  AddQuad(shape, {1 - texel.X, 0}, {1, 1});
  AddQuad(shape, {0, 0}, {1, texel.Y});
  AddQuad(shape, {0, 1 - texel.Y}, {1, 1});
  DrawEachPass(shape, destination, material);
}

void LegacyFxDrawing::LogNotice() { Debug::Log("The drawing functions of the image effects are not a component"); }

// Counts as missing as soon as one mesh is gone, for example after something else destroyed it, so
// the whole set is rebuilt.
template <int Corners, int SpritesPerMesh>
bool SpriteMeshes<Corners, SpritesPerMesh>::HasMeshes() {
  const auto& meshes = built->Meshes;
  return !meshes.empty() && std::ranges::none_of(meshes, [](const Ref<Mesh>& mesh) { return !mesh; });
}

template <int Corners, int SpritesPerMesh>
const std::vector<Ref<Mesh>>& SpriteMeshes<Corners, SpritesPerMesh>::GetMeshes(int width, int height) {
  if (HasMeshes() && built->Size == FxSize{width, height}) return built->Meshes;
  Release();
  built->Size = {width, height};
  const int pixelCount = width * height;
  // A picture of 1920 by 1080 has 2073600 pixels, which makes 192 meshes of 10833 sprites, the
  // last with only 4497. A picture without pixels gives an empty list.
  for (int first = 0; first < pixelCount; first += SpritesPerMesh) {
    built->Meshes.push_back(BuildMesh(std::min(pixelCount - first, SpritesPerMesh), first, width, height));
  }
  return built->Meshes;
}

template <int Corners, int SpritesPerMesh>
Ref<Mesh> SpriteMeshes<Corners, SpritesPerMesh>::BuildMesh(int count, int firstPixel, int width, int height) {
  constexpr Vector2 spriteCorners[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
  std::vector<Vector3> vertices;
  std::vector<Vector2> corners, places;
  std::vector<int> indices;
  for (int sprite = 0; sprite < count; ++sprite) {
    const int pixel = firstPixel + sprite, first = sprite * Corners;
    // In a picture 4 wide and 2 high, pixel 6 is column 2 of row 1, so its place is (0.5, 0.5) and
    // its vertex lands at (0, 0).
    const Vector2 place(static_cast<float>(pixel % width) / width, static_cast<float>(pixel / width) / height);
    // The corners of a sprite share one position, so the triangles have no area until a shader
    // moves them apart with the corner coordinates.
    vertices.insert(vertices.end(), Corners, Vector3(place * 2 - Vector2::One, 1));
    places.insert(places.end(), Corners, place);
    corners.insert(corners.end(), spriteCorners, spriteCorners + Corners);
    // Four corners give the triangles 0, 1, 2 and 1, 2, 3; three corners give just the first.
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
  // The empty list is what makes the next GetMeshes build again, even for the same size.
  built->Meshes.clear();
}

// The bodies are in this source file, so another combination needs its own line here. Both sizes
// come to 64998 indices in a full mesh, which keeps index and vertex counts below 65536.
template struct SpriteMeshes<4, 10833>;
template struct SpriteMeshes<3, 21666>;

}  // namespace game
