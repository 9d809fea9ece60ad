/*
 * Merges small, nearby sub-meshes that share a material and lightmap into fewer meshes, to save
 * draws. Analysis collects world-space parts, scores how closely they are surrounded, sorts them,
 * and grows groups greedily from the best seeds without exceeding the size limit. Building then
 * bakes each group into a new child object and removes the merged sub-meshes from their sources.
 * Analysis must come first, because building works from the stored groups, and the new meshes must
 * exist before the sources are taken apart.
 */
#include "render/scenery/mesh_combiner.h"

#include <algorithm>

#include "platform/graphics/gizmos.h"

namespace game {

REGISTER(MeshCombiner);

namespace {

// Puts high scores first, so that closely surrounded parts become seeds before isolated ones.
struct PartScoreComparer {
  bool operator()(const SubmeshPart& a, const SubmeshPart& b) const { return a.Score > b.Score; }
};

struct PartDistanceComparer {
  Vector3 Reference;

  // Adds the squared half diagonal to the squared distance, so small boxes win over large ones
  // equally far away. Distance 3 and half diagonal 2 give 9 + 4 = 13.
  float Reach(const Bounds& box) const { return (box.Center - Reference).SqrMagnitude() + box.Extents.SqrMagnitude(); }
  bool operator()(const SubmeshPart* a, const SubmeshPart* b) const { return Reach(a->Bounds) < Reach(b->Bounds); }
};

/// Returns the diameter of a sphere that contains the spheres around both boxes.
float Span(const Bounds& a, const Bounds& b) {
  return Vector3::Distance(a.Center, b.Center) + a.Extents.Magnitude() + b.Extents.Magnitude();
}

// Rates how little the neighbour enlarges the part, relative to the part's own radius, so swapping
// the arguments can change the result. With radii 2 and 0.2 and centres 2.1 apart, the span is
// 4.3, the growth 0.3 / 2 = 0.15, and the score 5.
int Closeness(const Bounds& part, const Bounds& neighbour) {
  const float radius = part.Extents.Magnitude();
  const double growth = (Span(part, neighbour) - 2 * radius) / radius;
  return growth <= 0.1 ? 10 : growth <= 0.2 ? 5 : growth <= 0.3 ? 3 : 1;
}

// Needs at least one candidate, each of which already fits the seed alone. Candidates are tried
// from their common centre outwards, which favours the densest spot over the seed's own position.
CombineGroup FormGroup(SubmeshPart& seed, std::vector<SubmeshPart*>& candidates, float limit) {
  Vector3 sum;
  for (const SubmeshPart* candidate : candidates) sum += candidate->Bounds.Center;
  SafeSort(candidates, PartDistanceComparer{sum / static_cast<float>(candidates.size())});
  seed.Used = true;
  CombineGroup group{{seed}, seed.Bounds};
  for (SubmeshPart* candidate : candidates) {
    // The first candidate needs no test, as the group is still just the seed; a group therefore
    // has at least two parts. Later ones are tested against the grown box. One that fails is
    // skipped, not final, since a smaller one may still fit, and it stays free for another seed.
    if (candidate != candidates.front() && !MeshCombiner::Fits(group.Bounds, candidate->Bounds, limit)) continue;
    candidate->Used = true;
    group.Bounds.Encapsulate(candidate->Bounds);
    group.Parts.push_back(*candidate);
  }
  return group;
}

template <class T>
void PadTo(std::vector<T>& list, std::size_t count, const T& value) {
  if (list.size() < count) list.resize(count, value);
}

// Degenerate directions, such as those flattened by a zero scale, would otherwise lead to a
// division by nearly zero.
Vector3 UnitOr(const Vector3& direction, const Vector3& fallback) {
  const float length = direction.Magnitude();
  return length < 1e-6f ? fallback : direction / length;
}

// Turns the fraction of each translation coordinate into a byte: 2.25 gives 0.25 * 256 = 64.
// Negative values wrap around, so -0.25 becomes -64 and then 192.
Color PositionColor(const Matrix4x4& matrix) {
  auto byte = [](float place) { return static_cast<std::uint8_t>(TruncToInt32(std::fmod(place, 1.0f) * 256)); };
  return Color32(byte(matrix.M03), byte(matrix.M13), byte(matrix.M23));
}

/// The channels of a combined mesh. If only some parts have a channel, the vertices of the others get its default.
class CombinedChannels {
 public:
  CombinedChannels(const Vector3& origin, bool hasColors) : origin(origin), hasColors(hasColors) {}

  void Append(const SubmeshPart& part) {
    toWorld = part.Renderer->LocalToWorldMatrix();
    // Normals need the inverse transpose to stay perpendicular to their surface under uneven
    // scaling.
    normalsToWorld = part.Renderer->WorldToLocalMatrix().Transpose();
    lightmap = part.Renderer->LightmapScaleOffset;
    std::unordered_map<int, int> remap;
    for (int index : part.Mesh->GetTriangles(part.SubmeshIndex)) {
      // Copies a shared vertex once, and only if this sub-mesh uses it. With 4 vertices present,
      // the source indices 7, 9, 7 become 4, 5, 4.
      auto [place, isNew] = remap.try_emplace(index, static_cast<int>(data.Vertices.size()));
      if (isNew) AppendVertex(part.Mesh->Data(), index);
      indices.push_back(place->second);
    }
  }

  Ref<Mesh> ToMesh() {
    const std::size_t count = data.Vertices.size();
    // Fills up for parts at the end that lacked a channel. A channel that no part had stays empty
    // and is not invented.
    if (!data.Uv2.empty()) PadTo(data.Uv2, count, Vector2::Zero);
    if (!data.Normals.empty()) PadTo(data.Normals, count, Vector3::Forward);
    if (!data.Tangents.empty()) PadTo(data.Tangents, count, DefaultTangent);
    Ref<Mesh> mesh = New<Mesh>();
    mesh->SetVertices(data.Vertices);
    mesh->SetUv(data.Uv);
    mesh->SetUv2(data.Uv2);
    mesh->SetNormals(data.Normals);
    mesh->SetTangents(data.Tangents);
    mesh->SetTriangles(indices);
    mesh->SetColors(data.Colors);
    return mesh;
  }

 private:
  static constexpr Vector4 DefaultTangent{1, 0, 0, 1};

  void AppendVertex(const MeshData& source, int index) {
    // Taken before the new vertex is added, so padding covers just the earlier vertices and each
    // channel stays aligned with the positions.
    const std::size_t count = data.Vertices.size();
    data.Vertices.push_back(toWorld.MultiplyPoint3x4(source.Vertices[index]) - origin);
    data.Uv.push_back(source.Uv.empty() ? Vector2::Zero : source.Uv[index]);
    if (!source.Uv2.empty()) {
      PadTo(data.Uv2, count, Vector2::Zero);
      // Bakes the renderer's lightmap scale and offset into the coordinates, because one combined
      // renderer cannot hold a different pair per part. Scale 0.5 and offset 0.25 move 0.5 to 0.5
      // * 0.5 + 0.25 = 0.5.
      data.Uv2.push_back(Vector2(lightmap) * source.Uv2[index] + Vector2(lightmap.Z, lightmap.W));
    }
    if (!source.Tangents.empty()) {
      PadTo(data.Tangents, count, DefaultTangent);
      const Vector4& tangent = source.Tangents[index];
      // W is the handedness of the tangent space, not a direction, so it is copied untransformed.
      data.Tangents.emplace_back(UnitOr(toWorld.MultiplyVector(Vector3(tangent)), Vector3::Right), tangent.W);
    }
    if (!source.Normals.empty()) {
      PadTo(data.Normals, count, Vector3::Forward);
      data.Normals.push_back(UnitOr(normalsToWorld.MultiplyVector(source.Normals[index]), Vector3::Forward));
    }
    if (hasColors) data.Colors.push_back(PositionColor(toWorld));
  }

  const Vector3 origin;
  const bool hasColors;
  MeshData data;
  std::vector<int> indices;
  Matrix4x4 toWorld, normalsToWorld;  // matrices of the part that is being appended
  Vector4 lightmap;
};

// Surplus sub-meshes use the last material: with two materials, sub-mesh 3 gets material 1. The
// list must not be empty, or the subtraction would wrap around.
const Ref<Material>& MaterialOf(const std::vector<Ref<Material>>& materials, int submesh) {
  return materials[std::min<std::size_t>(submesh, materials.size() - 1)];
}

}  // namespace

void MeshCombiner::Combine() {
  Analyse();
  Build();
}

void MeshCombiner::Analyse() {
  // CollectParts adds to this count, so a repeated analysis must start from zero.
  SubmeshCount = 0;
  Groups = GroupParts(CollectParts(*GetGameObject(), MaxGroupSize), MaxGroupSize);
  CombinedDrawCount = SubmeshCount;
  // A group of n parts saves n - 1 draws: 10 sub-meshes with groups of 4 and 3 leave 10 - 3 - 2 =
  // 5.
  for (const CombineGroup& group : Groups) CombinedDrawCount += 1 - static_cast<int>(group.Parts.size());
}

void MeshCombiner::Build() {
  BuildGroups(Groups);
  DisableOriginals(Groups);
}

std::vector<SubmeshPart> MeshCombiner::CollectParts(const GameObject& root, float limit) {
  std::vector<SubmeshPart> parts;
  for (const Ref<Renderer>& renderer : root.GetComponentsInChildren<Renderer>()) {
    Ref<MeshFilter> filter = renderer->GetComponent<MeshFilter>();
    if (!renderer->Enabled || renderer->IsPartOfStaticBatch || !filter || !filter->SharedMesh()) continue;
    // Counts sub-meshes that turn out too large as well, since they still cost a draw.
    SubmeshCount += filter->SharedMesh()->SubMeshCount();
    AddSubmeshParts(parts, filter->SharedMesh(), renderer, limit);
  }
  return parts;
}

void MeshCombiner::AddSubmeshParts(std::vector<SubmeshPart>& parts, const Ref<Mesh>& mesh,
                                   const Ref<Renderer>& renderer, float limit) {
  const std::vector<Ref<Material>> materials = renderer->SharedMaterials();
  if (materials.empty()) return;
  for (int i = 0; i < mesh->SubMeshCount(); ++i) {
    const Bounds bounds = SubmeshBounds(mesh->Data().Vertices, mesh->GetTriangles(i), renderer->LocalToWorldMatrix());
    // Compares the diagonal of the box, not its longest side: with limit 10, a cube of side 6 has
    // a diagonal of about 10.4 and is left out.
    if (limit >= 2 * bounds.Extents.Magnitude()) {
      parts.push_back({.Bounds = bounds,
                       .Material = MaterialOf(materials, i),
                       .Mesh = mesh,
                       .SubmeshIndex = i,
                       .Renderer = renderer});
    }
  }
}

Bounds MeshCombiner::SubmeshBounds(const std::vector<Vector3>& vertices, const std::vector<int>& indices,
                                   const Matrix4x4& matrix) {
  if (indices.empty()) return {};
  // Starts as a point on the first vertex, because a default box would pull the world origin into
  // the bounds.
  Bounds bounds(matrix.MultiplyPoint3x4(At(vertices, indices.front())), Vector3::Zero);
  for (int index : indices) bounds.Encapsulate(matrix.MultiplyPoint3x4(At(vertices, index)));
  return bounds;
}

bool MeshCombiner::Fits(const Bounds& a, const Bounds& b, float limit) { return limit >= Span(a, b); }

// Visits each pair once and gives the points to its earlier part. Material plays no role yet;
// GroupParts checks it.
void MeshCombiner::ScoreNeighbours(std::vector<SubmeshPart>& parts, float limit) {
  for (auto part = parts.begin(); part != parts.end(); ++part) {
    for (auto later = part + 1; later != parts.end(); ++later) {
      if (Fits(part->Bounds, later->Bounds, limit)) part->Score += Closeness(part->Bounds, later->Bounds);
    }
  }
  SafeSort(parts, PartScoreComparer());
}

std::vector<CombineGroup> MeshCombiner::GroupParts(std::vector<SubmeshPart> parts, float limit) {
  ScoreNeighbours(parts, limit);
  std::vector<CombineGroup> groups;
  // Points into `parts`, which must not be resized or sorted again while groups are formed.
  std::vector<SubmeshPart*> candidates;
  for (auto seed = parts.begin(); seed != parts.end(); ++seed) {
    if (seed->Used || seed->Score == 0) continue;
    candidates.clear();
    for (auto later = seed + 1; later != parts.end(); ++later) {
      // The combined renderer has a single material and lightmap index, so both must match.
      const bool looksAlike = later->Material == seed->Material && later->LightmapIndex() == seed->LightmapIndex();
      if (!later->Used && looksAlike && Fits(seed->Bounds, later->Bounds, limit)) candidates.push_back(&*later);
    }
    if (!candidates.empty()) groups.push_back(FormGroup(*seed, candidates, limit));
  }
  return groups;
}

Ref<Mesh> MeshCombiner::CombineParts(const std::vector<SubmeshPart>& parts, const Bounds& bounds) const {
  CombinedChannels channels(bounds.Center, PositionColors);
  for (const SubmeshPart& part : parts) channels.Append(part);
  Ref<Mesh> mesh = channels.ToMesh();
  // Vertices are relative to the group's centre, so the box is centred on zero.
  mesh->SetBounds({Vector3::Zero, bounds.Size()});
  return mesh;
}

void MeshCombiner::BuildGroups(const std::vector<CombineGroup>& groups) {
  for (const CombineGroup& group : groups) {
    std::string name = "Combined " + (group.Material() ? group.Material()->Name() : "");
    if (group.LightmapIndex() >= 0) name += ", lightmap " + std::to_string(group.LightmapIndex());
    Ref<GameObject> object = GameObject::Create(name);
    object->Layer = GetGameObject()->Layer;
    object->AddComponent<MeshFilter>()->SetSharedMesh(CombineParts(group.Parts, group.Bounds));
    Ref<MeshRenderer> renderer = object->AddComponent<MeshRenderer>();
    renderer->SetSharedMaterial(group.Material());
    renderer->LightmapIndex = group.LightmapIndex();
    renderer->ShadowCastingMode = CastShadows ? ShadowCasting::On : ShadowCasting::Off;
    renderer->ReceiveShadows = ReceiveShadows;
    renderer->LightProbeUsage = UseLightProbes ? 1 : 0;
    renderer->ProbeAnchor = ProbeAnchor;
    // Makes up for the origin that AppendVertex subtracted. The object needs no rotation or scale
    // of its own, as the vertices are already oriented and sized as in the world.
    object->GetTransform()->SetPosition(group.Bounds.Center);
    object->GetTransform()->SetParent(GetTransform());
  }
}

void MeshCombiner::DisableOriginals(const std::vector<CombineGroup>& groups) {
  // One renderer can lose sub-meshes to several groups, so they are gathered first and each source
  // is handled once.
  OrderedMap<Ref<Renderer>, std::vector<SubmeshPart>> takenFrom;
  for (const CombineGroup& group : groups) {
    for (const SubmeshPart& part : group.Parts) takenFrom[part.Renderer].push_back(part);
  }
  for (const auto& [renderer, taken] : takenFrom) {
    Ref<MeshFilter> filter = renderer->GetComponent<MeshFilter>();
    if (filter->SharedMesh()->SubMeshCount() != std::ssize(taken)) {
      RebuildRemaining(*filter, *renderer, taken);
      continue;
    }
    Destroy(filter);
    Destroy(renderer);
    Ref<GameObject> object = renderer->GetGameObject();
    // Deactivating would also switch off children and other components, so it happens only if
    // there are none. The filter and renderer just destroyed do not count.
    if (object->GetTransform()->ChildCount() == 0 && !HasOtherComponents(*object)) object->SetActive(false);
  }
}

void MeshCombiner::RebuildRemaining(MeshFilter& filter, Renderer& renderer, const std::vector<SubmeshPart>& taken) {
  const std::vector<Ref<Material>> materials = renderer.Materials();
  std::vector<MeshPart> remaining;
  std::vector<Ref<Material>> kept;
  // Both lists grow together because sub-meshes are renumbered: if 0 of three is taken, 1 and 2
  // become 0 and 1, and their materials must move along.
  for (int i = 0; i < filter.SharedMesh()->SubMeshCount(); ++i) {
    if (ContainsSubmesh(taken, i)) continue;
    remaining.push_back({filter.SharedMesh(), i});
    kept.push_back(MaterialOf(materials, i));
  }
  Ref<Mesh> mesh = New<Mesh>();
  // Keeps the sub-meshes separate, one for each kept material, and in local space, as the object
  // keeps its transform.
  mesh->CombineMeshes(remaining, false, false, false);
  filter.SetMesh(mesh);
  renderer.SetMaterials(kept);
}

bool MeshCombiner::ContainsSubmesh(const std::vector<SubmeshPart>& parts, int submesh) {
  return std::ranges::find(parts, submesh, &SubmeshPart::SubmeshIndex) != parts.end();
}

bool MeshCombiner::HasOtherComponents(const GameObject& object) {
  return std::ranges::any_of(object.Components(), [](Component* component) {
    return !dynamic_cast<Transform*>(component) && !dynamic_cast<MeshFilter*>(component) &&
           !dynamic_cast<Renderer*>(component);
  });
}

void MeshCombiner::OnDrawGizmos() const {
  if (!Enabled()) return;
  for (const CombineGroup& group : Groups) DrawWireBox(group.Bounds, Color::Yellow, nullptr);
}

void MeshCombiner::DrawWireBox(const Bounds& bounds, const Color& color, const Ref<Transform>& space) {
  auto corner = [&](int i) {
    // The lowest three bits choose the side on x, y and z: corner 5 lies at +x, -y, +z.
    const Vector3 point =
        bounds.Center + Vector3::Scale(bounds.Extents, Vector3(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1));
    return space ? space->TransformPoint(point) : point;
  };
  Gizmos::Color = color;
  for (int i = 0; i < 8; ++i) {
    for (int axis : {1, 2, 4}) {
      // Draws only from a clear bit to a set one, so each of the 12 edges appears once instead of
      // twice.
      if (!(i & axis)) Gizmos::DrawLine(corner(i), corner(i | axis));
    }
  }
}

}  // namespace game
