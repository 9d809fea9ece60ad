#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "platform/core/color.h"
#include "platform/core/geometry.h"
#include "platform/core/object.h"

namespace platform {

/// How indices form lines or faces.
enum class Topology { Triangles = 0, Lines = 3, Points, TriangleStrip, Quads };

struct BoneWeight {
  std::array<float, 4> Weights = {};
  std::array<int, 4> Indices = {};  // indices of bones
  bool operator==(const BoneWeight&) const = default;
};

struct SubMesh {
  std::vector<int> Indices;
  platform::Topology Topology = Topology::Triangles;
};

/// The data of a mesh. A channel is either empty or has a value for each vertex. Every index refers to an existing
/// vertex.
struct MeshData {
  std::vector<Vector3> Vertices, Normals;
  std::vector<Vector4> Tangents;
  std::vector<Color> Colors;
  std::vector<Vector2> Uv, Uv2;
  std::vector<BoneWeight> BoneWeights;
  std::vector<Matrix4x4> Bindposes;  // one matrix for each bone
  std::vector<SubMesh> SubMeshes = std::vector<SubMesh>(1);
};

class Mesh;

/// A mesh to be combined with others.
struct MeshPart {
  Ref<platform::Mesh> Mesh;
  int SubMesh = 0;
  Matrix4x4 Transform = {};
  Vector4 LightmapScaleOffset = {1, 1, 0, 0};
};

/// Triangles or lines. The normal of a face a, b, c is (b - a) × (c - a) and points outwards.
///
/// Getters return copies. Values that do not match the vertices are ignored, and an error is logged.
class Mesh final : public Object {
 public:
  std::vector<Vector3> Vertices() const { return data.Vertices; }
  std::vector<Vector3> Normals() const { return data.Normals; }
  std::vector<Vector4> Tangents() const { return data.Tangents; }
  std::vector<Color> Colors() const { return data.Colors; }
  std::vector<Vector2> Uv() const { return data.Uv; }
  std::vector<Vector2> Uv2() const { return data.Uv2; }
  std::vector<BoneWeight> BoneWeights() const { return data.BoneWeights; }
  std::vector<Matrix4x4> Bindposes() const { return data.Bindposes; }

  void SetVertices(std::vector<Vector3> value);  // changing the count cuts or fills the other channels
  void SetNormals(std::vector<Vector3> value);
  void SetTangents(std::vector<Vector4> value);
  void SetColors(std::vector<Color> value);
  void SetUv(std::vector<Vector2> value);
  void SetUv2(std::vector<Vector2> value);
  void SetBoneWeights(std::vector<BoneWeight> value);
  void SetBindposes(std::vector<Matrix4x4> value);

  int VertexCount() const { return static_cast<int>(data.Vertices.size()); }
  int SubMeshCount() const { return static_cast<int>(data.SubMeshes.size()); }
  void SetSubMeshCount(int count);
  std::vector<int> Triangles() const;  // of all sub-meshes
  std::vector<int> GetTriangles(int subMesh) const;
  void SetTriangles(std::vector<int> indices);  // leaves a single sub-mesh and updates the bounds
  void SetTriangles(std::vector<int> indices, int subMesh);
  void SetIndices(std::vector<int> indices, Topology topology, int subMesh);

  platform::Bounds Bounds() const { return bounds; }
  void SetBounds(const platform::Bounds& value);
  void RecalculateBounds();
  void RecalculateNormals();  // averages the normals of the faces at each vertex, weighted by their size

  /// Replaces the whole mesh. With `merge` all parts become one sub-mesh, otherwise each becomes its own.
  void CombineMeshes(const std::vector<MeshPart>& parts, bool merge = true, bool useMatrices = true,
                     bool useLightmaps = false);
  void Clear();
  void UploadMeshData(bool noLongerReadable) { isReadable = isReadable && !noLongerReadable; }
  bool IsReadable() const { return isReadable; }  // informative only: the data stays readable

  const MeshData& Data() const { return data; }      // without a copy, for the engine
  std::uint32_t Version() const { return version; }  // changes with every change of the mesh

 private:
  Object* CloneAsset() override;
  bool CanHold(const std::vector<int>& indices, Topology topology);
  template <class T>
  void SetChannel(std::vector<T> MeshData::* channel, std::vector<T> value, const char* name);

  MeshData data;
  platform::Bounds bounds;
  bool isReadable = true;
  std::uint32_t version = 1;
};

}  // namespace platform
