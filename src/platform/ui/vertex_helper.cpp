/*
 * Collects vertices and triangle indices in two lists, which can be loaded from a mesh, edited and
 * written back with `FillMesh`. Effects can take the triangles as a flat stream, change it, call
 * `Clear` and add the stream again. Without `Clear` the new triangles are appended to the old
 * ones.
 */
#include "platform/ui/vertex_helper.h"

#include "platform/core/errors.h"
#include "platform/graphics/mesh.h"

namespace platform {

VertexHelper::VertexHelper(const Ref<Mesh>& mesh) {
  const MeshData& data = mesh->Data();
  vertices.resize(data.Vertices.size());
  // A mesh can lack a channel, which is then empty. Its vertices keep the defaults of `UIVertex`,
  // such as the normal (0, 0, -1).
  for (std::size_t i = 0; i < vertices.size(); ++i) {
    UIVertex& vertex = vertices[i];
    vertex.Position = data.Vertices[i];
    if (!data.Normals.empty()) vertex.Normal = data.Normals[i];
    if (!data.Tangents.empty()) vertex.Tangent = data.Tangents[i];
    if (!data.Colors.empty()) vertex.Color = Color32(data.Colors[i]);
    if (!data.Uv.empty()) vertex.Uv0 = {data.Uv[i].X, data.Uv[i].Y};
    if (!data.Uv2.empty()) vertex.Uv1 = {data.Uv2[i].X, data.Uv2[i].Y};
  }
  indices = mesh->Triangles();
}

void VertexHelper::Clear() {
  vertices.clear();
  indices.clear();
}

void VertexHelper::AddVert(const Vector3& position, const Color32& color, const Vector4& uv0) {
  UIVertex vertex;
  vertex.Position = position;
  vertex.Color = color;
  vertex.Uv0 = uv0;
  vertices.push_back(vertex);
}

void VertexHelper::AddTriangle(int a, int b, int c) { indices.insert(indices.end(), {a, b, c}); }

void VertexHelper::AddUIVertexQuad(std::span<const UIVertex, 4> corners) {
  // Taken before the insertion, so that it is the index of the first corner. After 8 vertices the
  // quad gets the indices 8 9 10 10 11 8.
  int first = CurrentVertCount();
  vertices.insert(vertices.end(), corners.begin(), corners.end());
  indices.insert(indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
}

void VertexHelper::AddRect(const Rect& place, const Rect& uv, const Color32& color) {
  UIVertex corners[4];
  auto set = [&](int i, float x, float y, float u, float v) {
    corners[i].Position = {x, y};
    corners[i].Color = color;
    corners[i].Uv0 = {u, v};
  };
  set(0, place.X, place.Y, uv.X, uv.Y);
  set(1, place.X, place.YMax(), uv.X, uv.YMax());
  set(2, place.XMax(), place.YMax(), uv.XMax(), uv.YMax());
  set(3, place.XMax(), place.Y, uv.XMax(), uv.Y);
  AddUIVertexQuad(corners);
}

void VertexHelper::AddUIVertexTriangleStream(std::span<const UIVertex> stream) {
  // Drops an incomplete triangle at the end: 7 vertices give 7 / 3 * 3 = 6. The stream must not
  // point into `vertices` itself, because the insertion can move them.
  int first = CurrentVertCount(), whole = static_cast<int>(stream.size() / 3 * 3);
  vertices.insert(vertices.end(), stream.begin(), stream.begin() + whole);
  for (int i = 0; i < whole; ++i) indices.push_back(first + i);
}

// A vertex is repeated for each triangle that uses it, so a quad of 4 vertices yields 6.
std::vector<UIVertex> VertexHelper::GetUIVertexStream() const {
  std::vector<UIVertex> stream;
  stream.reserve(indices.size());
  for (int index : indices) stream.push_back(At(vertices, index));
  return stream;
}

void VertexHelper::PopulateUIVertex(UIVertex& vertex, int index) const { vertex = At(vertices, index); }
void VertexHelper::SetUIVertex(const UIVertex& vertex, int index) { At(vertices, index) = vertex; }

void VertexHelper::FillMesh(const Ref<Mesh>& mesh) const {
  std::vector<Vector3> positions, normals;
  std::vector<Vector4> tangents;
  std::vector<Color> colors;
  std::vector<Vector2> uv, uv2;
  // Each list gets one value per vertex, so all channels have equal length. Only X and Y of `Uv0`
  // and `Uv1` are kept; `Uv2` and `Uv3` are not written.
  for (const UIVertex& vertex : vertices) {
    positions.push_back(vertex.Position);
    normals.push_back(vertex.Normal);
    tangents.push_back(vertex.Tangent);
    colors.push_back(vertex.Color);
    uv.push_back(static_cast<Vector2>(vertex.Uv0));
    uv2.push_back(static_cast<Vector2>(vertex.Uv1));
  }
  mesh->Clear();
  mesh->SetVertices(std::move(positions));
  mesh->SetNormals(std::move(normals));
  mesh->SetTangents(std::move(tangents));
  mesh->SetColors(std::move(colors));
  mesh->SetUv(std::move(uv));
  mesh->SetUv2(std::move(uv2));
  mesh->SetTriangles(indices);
}

}  // namespace platform
