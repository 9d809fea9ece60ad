/*
 * Fills a builder's uv, second uv and tangent lists on demand, and adjusts its normals and
 * colours. The Ensure methods return quietly if the output does not generate their channel;
 * otherwise they cut the list to the vertex count and generate the entries whose flag is not set.
 * The generators write only from an entry's FirstVertex to its LastVertex, inclusive. The
 * Regenerate methods ignore the flag and throw where a precondition fails.
 */
#include "extras/render/decals/projection/projection_builder.h"

namespace game {

template <class T>
static void Shorten(std::vector<T>& list, std::size_t size) {
  list.resize(std::min(list.size(), size));
}

template <class T>
static void MakeRoom(std::vector<T>& list, const ProjectionEntry& entry) {
  // Does not shrink the list, so regenerating an entry in the middle keeps the values of later
  // ones. A list of 40 grows to 100 for a LastVertex of 99.
  list.resize(std::max<std::size_t>(list.size(), entry.LastVertex + 1));
}

void ProjectionBuilder::EnsureUv() {
  if (!owner || !owner->Channels().GeneratesUv()) return;
  Shorten(uvList, Vertices.size());
  for (const auto& entry : entries) {
    if (!entry->UvDone) GenerateUv(*entry);
  }
}

void ProjectionBuilder::EnsureUv2() {
  if (!owner || !owner->Channels().GeneratesUv2()) return;
  Shorten(uv2List, Vertices.size());
  for (const auto& entry : entries) {
    if (!entry->Uv2Done) GenerateUv2(*entry);
  }
}

void ProjectionBuilder::EnsureTangents() {
  if (!owner || !owner->Channels().GeneratesTangents()) return;
  Shorten(tangentList, Vertices.size());
  for (const auto& entry : entries) {
    if (!entry->TangentsDone) GenerateTangents(*entry);
  }
}

void ProjectionBuilder::GenerateUv(ProjectionEntry& entry) {
  MapIntoRegion(entry, owner->GetUvRegions(), entry.UvRegionIndex(), uvList);
  entry.UvDone = true;
}

void ProjectionBuilder::GenerateUv2(ProjectionEntry& entry) {
  MapIntoRegion(entry, owner->GetUv2Regions(), entry.Uv2RegionIndex(), uv2List);
  entry.Uv2Done = true;
}

static Matrix4x4 OutputToBox(const ProjectionOutputBase& output, const ProjectionEntry& entry) {
  // Read from right to left: from the output's space to the world, then into the projector's box,
  // which spans -0.5 to 0.5 on each axis.
  return entry.GetInverseMatrix() * output.GetTransform()->LocalToWorldMatrix();
}

void ProjectionBuilder::MapIntoRegion(const ProjectionEntry& entry, const std::vector<UvRegion>* regions, int index,
                                      std::vector<Vector2>& list) const {
  if (!regions) throw NullReferenceError("the output has no uv regions");
  const UvRegion& region = At(*regions, index);
  const Matrix4x4 toBox = OutputToBox(*owner, entry);
  const bool wraps = owner->Channels().UvMode != UvSource::Projected;
  MakeRoom(list, entry);
  for (int i = entry.FirstVertex; i <= entry.LastVertex; ++i) {
    Vector3 point = toBox.MultiplyPoint3x4(At(Vertices, i));
    if (wraps) {
      // Slides the point along its normal by its height in the box, so slopes shift the uv
      // sideways. The point (0.1, 0.25, 0) with the normal (0.6, 0.8, 0) gets x = 0.1 - 0.15 =
      // -0.05. The clamp then keeps the uv inside the region.
      point -= toBox.MultiplyVector(At(Normals, i)) * point.Y;
      point = Vector3::Min(Vector3::Max(point, Vector3::One * -0.5f), Vector3::One * 0.5f);
    }
    // In a region that starts at 0.5 and is 0.5 wide, the centre of the box, x = 0, gives 0.5 *
    // 0.5 + 0.5 = 0.75.
    list[i] = Vector2(point.X + 0.5f, point.Z + 0.5f) * region.Size() + region.Min;
  }
}

void ProjectionBuilder::GenerateTangents(ProjectionEntry& entry) {
  const Matrix4x4 intoBox = MeshMath::NormalMatrix(OutputToBox(*owner, entry)),
                  outOfBox = MeshMath::NormalMatrix(BoxToOutput(entry));
  MakeRoom(tangentList, entry);
  for (int i = entry.FirstVertex; i <= entry.LastVertex; ++i) {
    Vector2 normal(intoBox.MultiplyVector(At(Normals, i)));
    // A normal along the box's z leaves nothing in x and y. Up then yields the tangent (1, 0, 0),
    // which is still perpendicular to it.
    if (VectorCompare::Approximately(normal, Vector2::Zero)) normal = Vector2::Up;
    tangentList[i] = {outOfBox.MultiplyVector({normal.Y, -normal.X, 0}).Normalized(), -1};
  }
  entry.TangentsDone = true;
}

void ProjectionBuilder::RegenerateUv(ProjectionEntry& entry) {
  if (!RequireOwner().GetUvRegions()) throw InvalidOperationError("the output has no uv regions");
  if (!owner->Channels().GeneratesUv()) throw InvalidOperationError("the output's uv is not projected");
  RequireContained(entry);
  GenerateUv(entry);
}

void ProjectionBuilder::RegenerateUv2(ProjectionEntry& entry) {
  if (!RequireOwner().GetUv2Regions()) throw InvalidOperationError("the output has no regions for the second uv");
  if (!owner->Channels().GeneratesUv2()) throw InvalidOperationError("the output's second uv is not projected");
  RequireContained(entry);
  GenerateUv2(entry);
}

void ProjectionBuilder::BendNormals(float amount) {
  const ProjectionEntry& entry = RequireCurrent();
  MeshMath::CheckedShare(amount, "the amount");
  const Vector3 up = ToOutput().MultiplyVector(entry.Rotation() * Vector3::Up).Normalized();
  for (int i = entry.FirstVertex; i <= entry.LastVertex; ++i)
    Normals[i] = Vector3::Lerp(At(Normals, i), up, amount).Normalized();
}

Color ProjectionBuilder::FinalColor(const ProjectionEntry& entry, const Color& raw) const {
  const float blend = entry.ColorBlend();
  // A blend of 0 gives the entry's colour and 1 the raw vertex colour; the output's tint
  // multiplies either.
  return (raw * blend + entry.GetColor() * (1 - blend)) * owner->TintColor;
}

void ProjectionBuilder::UpdateColors(const ProjectionEntry& entry) {
  RequireOwner();
  RequireContained(entry);
  // Starts from RawColors, so repeated calls do not apply the tint twice.
  for (int i = entry.FirstVertex; i <= entry.LastVertex; ++i) At(Colors, i) = FinalColor(entry, At(RawColors, i));
}

}  // namespace game
