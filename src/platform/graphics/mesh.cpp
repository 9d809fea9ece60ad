/*
 * Stores and edits the geometry of a mesh, and merges several meshes into one. Two rules hold the
 * data together: a per-vertex channel is either empty or as long as the vertices, and indices
 * refer to existing vertices. Setters that would break a rule log an error and change nothing.
 * Changes to the data or bounds also raise the version, in some methods only through
 * RecalculateBounds, which ends in SetBounds. Vertices come first, because channels and indices
 * are checked against them.
 */
#include "platform/graphics/mesh.h"

#include <algorithm>

#include "platform/core/debug.h"

namespace platform {

REGISTER(Mesh);

namespace {

// Does not round tiny vectors to zero, such as cross products of small faces.
Vector3 UnitOf(const Vector3& direction) {
  // A zero vector stays zero, which avoids a division by zero.
  float length = direction.Magnitude();
  return length > 0 ? direction / length : Vector3();
}

}  // namespace

Object* Mesh::CloneAsset() {
  auto* copy = new Mesh;
  copy->data = data;
  copy->bounds = bounds;
  copy->isReadable = isReadable;
  return copy;
}

void Mesh::SetVertices(std::vector<Vector3> value) {
  for (const SubMesh& part : data.SubMeshes) {
    // Refuses to shrink below what the indices use: with a highest index of 3, at least 4 vertices
    // are needed. The check precedes all changes, so a refused call leaves the mesh as it was.
    if (!part.Indices.empty() && *std::max_element(part.Indices.begin(), part.Indices.end()) >= std::ssize(value)) {
      Debug::LogError("The indices of " + ToText() + " need more than " + std::to_string(value.size()) + " vertices",
                      this);
      return;
    }
  }
  // Cuts or extends the channels in use to the new count, filling new places with a neutral value.
  // Empty channels stay empty, which means that the mesh lacks them. Bounds are not updated here.
  auto fit = [count = value.size()](auto& channel, const auto& filler) {
    if (!channel.empty()) channel.resize(count, filler);
  };
  fit(data.Normals, Vector3());
  fit(data.Tangents, Vector4());
  fit(data.Colors, Color::White);
  fit(data.Uv, Vector2());
  fit(data.Uv2, Vector2());
  fit(data.BoneWeights, BoneWeight());
  data.Vertices = std::move(value);
  ++version;
}

// Shared by the per-vertex setters, with a member pointer to choose the channel. An empty value
// passes the check and removes the channel.
template <class T>
void Mesh::SetChannel(std::vector<T> MeshData::* channel, std::vector<T> value, const char* name) {
  if (!value.empty() && value.size() != data.Vertices.size()) {
    Debug::LogError(ToText() + " has " + std::to_string(VertexCount()) + " vertices, but was given " +
                        std::to_string(value.size()) + " " + name,
                    this);
    return;
  }
  data.*channel = std::move(value);
  ++version;
}

void Mesh::SetNormals(std::vector<Vector3> value) { SetChannel(&MeshData::Normals, std::move(value), "normals"); }
void Mesh::SetTangents(std::vector<Vector4> value) { SetChannel(&MeshData::Tangents, std::move(value), "tangents"); }
void Mesh::SetColors(std::vector<Color> value) { SetChannel(&MeshData::Colors, std::move(value), "colours"); }
void Mesh::SetUv(std::vector<Vector2> value) { SetChannel(&MeshData::Uv, std::move(value), "texture coordinates"); }
void Mesh::SetUv2(std::vector<Vector2> value) { SetChannel(&MeshData::Uv2, std::move(value), "texture coordinates"); }
void Mesh::SetBoneWeights(std::vector<BoneWeight> value) {
  SetChannel(&MeshData::BoneWeights, std::move(value), "bone weights");
}
// Bind poses do not belong to vertices, so their number is not compared with the vertex count.
void Mesh::SetBindposes(std::vector<Matrix4x4> value) {
  data.Bindposes = std::move(value);
  ++version;
}

void Mesh::SetSubMeshCount(int count) {
  data.SubMeshes.resize(static_cast<std::size_t>(std::max(count, 0)));
  ++version;
}

std::vector<int> Mesh::Triangles() const {
  std::vector<int> all;
  for (const SubMesh& part : data.SubMeshes) {
    if (part.Topology == Topology::Triangles) all.insert(all.end(), part.Indices.begin(), part.Indices.end());
  }
  return all;
}

std::vector<int> Mesh::GetTriangles(int subMesh) const {
  const SubMesh& part = At(data.SubMeshes, subMesh);
  return part.Topology == Topology::Triangles ? part.Indices : std::vector<int>();
}

void Mesh::SetTriangles(std::vector<int> indices) {
  // Checked before the sub-meshes are cut down to one, so refused indices do not cost the mesh its
  // other sub-meshes.
  if (!CanHold(indices, Topology::Triangles)) return;
  SetSubMeshCount(1);
  SetIndices(std::move(indices), Topology::Triangles, 0);
}

void Mesh::SetTriangles(std::vector<int> indices, int subMesh) {
  SetIndices(std::move(indices), Topology::Triangles, subMesh);
}

void Mesh::SetIndices(std::vector<int> indices, Topology topology, int subMesh) {
  SubMesh& part = At(data.SubMeshes, subMesh);
  if (!CanHold(indices, topology)) return;
  part = {std::move(indices), topology};
  // Also raises the version, which this method does not do itself.
  RecalculateBounds();
}

bool Mesh::CanHold(const std::vector<int>& indices, Topology topology) {
  // Topologies other than triangles and lines count in groups of 1, so they always pass this
  // check. Seven triangle indices fail, because one is left over.
  std::size_t group = topology == Topology::Triangles ? 3 : topology == Topology::Lines ? 2 : 1;
  bool isWhole = indices.size() % group == 0;
  // Runs even if the list is incomplete, so that both problems are logged at once.
  bool isInside = std::all_of(indices.begin(), indices.end(), [&](int i) { return i >= 0 && i < VertexCount(); });
  if (!isWhole) Debug::LogError("The last face or line of " + ToText() + " is not complete", this);
  if (!isInside) Debug::LogError("Some indices of " + ToText() + " do not belong to a vertex", this);
  return isWhole && isInside;
}

void Mesh::SetBounds(const platform::Bounds& value) {
  bounds = value;
  ++version;
}

void Mesh::RecalculateBounds() {
  platform::Bounds box;
  // Starts at a vertex, because a box starting at the origin would keep it inside: vertices at x =
  // 5 and 7 would give 0 to 7 instead of 5 to 7.
  if (!data.Vertices.empty()) box.Center = data.Vertices.front();
  for (const Vector3& vertex : data.Vertices) box.Encapsulate(vertex);
  SetBounds(box);
}

void Mesh::RecalculateNormals() {
  std::vector<Vector3> normals(data.Vertices.size());
  for (const SubMesh& part : data.SubMeshes) {
    if (part.Topology != Topology::Triangles) continue;
    // Reading three indices per step stays inside the list, because CanHold admits only multiples
    // of 3 for triangles.
    for (std::size_t i = 0; i < part.Indices.size(); i += 3) {
      auto corner = [&](std::size_t k) { return static_cast<std::size_t>(part.Indices[i + k]); };
      const Vector3& a = data.Vertices[corner(0)];
      // The length of the cross product is twice the area of the face, so large faces weigh more
      // in the sum at a shared vertex. Vertices without a triangle end with a zero normal.
      Vector3 face = Vector3::Cross(data.Vertices[corner(1)] - a, data.Vertices[corner(2)] - a);
      for (std::size_t k = 0; k < 3; ++k) normals[corner(k)] += face;
    }
  }
  for (Vector3& normal : normals) normal = UnitOf(normal);
  SetNormals(std::move(normals));
}

// Drops sub-meshes and bind poses along with the vertices, but leaves isReadable as it is.
void Mesh::Clear() {
  data = {};
  bounds = {};
  ++version;
}

namespace {

constexpr int notUsed = -1;

/// Returns the index of each vertex in the combined mesh. Only vertices that the sub-mesh uses get one, in their order.
std::vector<int> PlacesOfUsed(const MeshData& mesh, const SubMesh& part, int firstPlace) {
  // Marks the used vertices first and numbers them in a second pass, so their order is that of the
  // source and not of the indices. With 5 vertices, indices 4, 1, 2 and firstPlace 10, the result
  // is -1, 10, 11, -1, 12.
  std::vector<int> places(mesh.Vertices.size(), notUsed);
  for (int index : part.Indices) places[static_cast<std::size_t>(index)] = 0;
  for (int& place : places) {
    if (place != notUsed) place = firstPlace++;
  }
  return places;
}

// Keeps a channel as long as the vertices even if only some parts have it. If a first part with 3
// vertices has no colours and the second does, the resize adds 3 fillers before the second part's
// colours. A later part without colours adds one filler per used vertex. If no part has the
// channel, it stays empty.
template <class T, class Convert>
void Append(std::vector<T>& to, const std::vector<T>& from, const std::vector<int>& places, std::size_t before,
            const T& filler, const Convert& convert) {
  if (from.empty() && to.empty()) return;
  to.resize(before, filler);
  for (std::size_t i = 0; i < places.size(); ++i) {
    if (places[i] != notUsed) to.push_back(from.empty() ? filler : convert(from[i]));
  }
}

}  // namespace

// Builds the result separately and moves it into place at the end, so this mesh can itself be one
// of the parts. Each part contributes one sub-mesh, with only the vertices it uses. Bone weights
// and bind poses are not taken over.
void Mesh::CombineMeshes(const std::vector<MeshPart>& parts, bool merge, bool useMatrices, bool useLightmaps) {
  MeshData combined;
  combined.SubMeshes.resize(merge ? 1 : parts.size());
  for (std::size_t i = 0; i < parts.size(); ++i) {
    const MeshPart& part = parts[i];
    // Without merging, a part with a null mesh still keeps its empty sub-mesh, so sub-mesh i
    // belongs to part i.
    if (!part.Mesh) continue;
    const MeshData& source = part.Mesh->data;
    const SubMesh& subMesh = At(source.SubMeshes, part.SubMesh);
    // Taken before the vertices are appended, because the other channels need the old count for
    // their fillers.
    std::size_t before = combined.Vertices.size();
    std::vector<int> places = PlacesOfUsed(source, subMesh, static_cast<int>(before));

    Matrix4x4 matrix = useMatrices ? part.Transform : Matrix4x4::Identity;
    // The inverse transpose keeps normals perpendicular under uneven scale: scaling X by 2
    // multiplies the X of a normal by 0.5 before it is brought back to unit length.
    Matrix4x4 forNormals = matrix.Inverse().Transpose();
    // This is the determinant of the matrix's 3x3 part. A scale of (-1, 1, 1) gives -1, so the
    // part is mirrored.
    bool isMirrored = Vector3::Dot(Vector3::Cross(matrix.MultiplyVector({1, 0, 0}), matrix.MultiplyVector({0, 1, 0})),
                                   matrix.MultiplyVector({0, 0, 1})) < 0;
    // X and Y scale, Z and W shift. With (0.5, 0.5, 0.5, 0), the coordinate (0.5, 0.5) becomes
    // (0.75, 0.25); the default changes nothing.
    Vector4 lightmap = useLightmaps ? part.LightmapScaleOffset : Vector4(1, 1, 0, 0);
    auto asIs = [](const auto& value) { return value; };

    Append(combined.Vertices, source.Vertices, places, before, {}, [&](auto& v) { return matrix.MultiplyPoint3x4(v); });
    Append(combined.Normals, source.Normals, places, before, {},
           [&](auto& n) { return UnitOf(forNormals.MultiplyVector(n)); });
    // Tangents lie in the surface, so they use the matrix itself. W holds the side of the
    // bitangent and changes sign when mirrored.
    Append(combined.Tangents, source.Tangents, places, before, {},
           [&](auto& t) { return Vector4(UnitOf(matrix.MultiplyVector(Vector3(t))), isMirrored ? -t.W : t.W); });
    Append(combined.Colors, source.Colors, places, before, Color::White, asIs);
    Append(combined.Uv, source.Uv, places, before, {}, asIs);
    Append(combined.Uv2, source.Uv2, places, before, {},
           [&](auto& uv) { return uv * Vector2(lightmap.X, lightmap.Y) + Vector2(lightmap.Z, lightmap.W); });

    SubMesh& target = combined.SubMeshes[merge ? 0 : i];
    if (target.Indices.empty()) target.Topology = subMesh.Topology;
    // Marks where this part begins, so that the reversal below leaves the triangles of earlier
    // parts alone.
    std::size_t first = target.Indices.size();
    // No index maps to notUsed, because PlacesOfUsed numbered every vertex that this sub-mesh
    // refers to.
    for (int index : subMesh.Indices) target.Indices.push_back(places[static_cast<std::size_t>(index)]);
    // Reverses the triangles, because mirroring turns them inside out.
    if (isMirrored && subMesh.Topology == Topology::Triangles) {
      for (std::size_t k = first; k < target.Indices.size(); k += 3) {
        std::swap(target.Indices[k + 1], target.Indices[k + 2]);
      }
    }
  }
  data = std::move(combined);
  RecalculateBounds();
}

}  // namespace platform
