#pragma once

#include <span>
#include <vector>

#include "platform/core/color.h"
#include "platform/core/geometry.h"
#include "platform/core/ref.h"

namespace platform {

class Mesh;

struct UIVertex {
  Vector3 Position;
  Vector3 Normal{0, 0, -1};
  Vector4 Tangent{1, 0, 0, -1};
  Color32 Color{255, 255, 255, 255};
  Vector4 Uv0, Uv1, Uv2, Uv3;
};

/// Holds the vertices and triangles of a graphic while the graphic and its effects build them.
class VertexHelper {
 public:
  VertexHelper() = default;
  explicit VertexHelper(const Ref<Mesh>& mesh);

  void Clear();
  int CurrentVertCount() const { return static_cast<int>(vertices.size()); }
  int CurrentIndexCount() const { return static_cast<int>(indices.size()); }
  void AddVert(const UIVertex& vertex) { vertices.push_back(vertex); }
  void AddVert(const Vector3& position, const Color32& color, const Vector4& uv0);
  void AddTriangle(int a, int b, int c);
  void AddUIVertexQuad(std::span<const UIVertex, 4> corners);  // bottom left, top left, top right, bottom right
  void AddRect(const Rect& place, const Rect& uv, const Color32& color);

  /// A triangle stream has three vertices for each triangle. A quad has six: 0 1 2 2 3 0.
  void AddUIVertexTriangleStream(std::span<const UIVertex> stream);
  std::vector<UIVertex> GetUIVertexStream() const;

  void PopulateUIVertex(UIVertex& vertex, int index) const;  // reads a vertex; throws IndexError
  void SetUIVertex(const UIVertex& vertex, int index);
  void FillMesh(const Ref<Mesh>& mesh) const;  // replaces the whole content of the mesh

  const std::vector<UIVertex>& Vertices() const { return vertices; }
  const std::vector<int>& Indices() const { return indices; }

 private:
  std::vector<UIVertex> vertices;
  std::vector<int> indices;
};

}  // namespace platform
