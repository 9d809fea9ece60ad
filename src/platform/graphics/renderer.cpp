/*
 * Keeps a list of materials and, beside it, a flag for each slot that tells whether the renderer
 * owns the material there. The setters decide the flag through Assign, and the getters without
 * "Shared" in their name call Own, which swaps a shared material for a copy at first access. The
 * flags are not among the visited fields, so code that indexes them resizes them first. The world
 * bounds are computed on each call from the local bounds and the transform.
 */
#include "platform/graphics/renderer.h"

#include "platform/core/game_object.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh_filter.h"

namespace platform {

void Renderer::VisitFields(FieldVisitor& visitor) {
  Component::VisitFields(visitor);
  visitor.Each(
      "Enabled, ReceiveShadows, ShadowCastingMode, LightProbeUsage, ReflectionProbeUsage, ProbeAnchor, LightmapIndex, "
      "LightmapScaleOffset, IsPartOfStaticBatch, SharedMaterials",
      Enabled, ReceiveShadows, ShadowCastingMode, LightProbeUsage, ReflectionProbeUsage, ProbeAnchor, LightmapIndex,
      LightmapScaleOffset, IsPartOfStaticBatch, materials);
}

// Later calls return early, so repeated reads give the same copy. An empty slot stays null.
void Renderer::Own(std::size_t slot) {
  isOwn.resize(materials.size());  // the list can be shorter: a clone owns no materials
  auto& material = materials[slot];
  if (isOwn[slot] || !material) return;
  // Read before the next line, because `material` refers to the slot and then names the copy.
  std::string name = material->Name() + " (own)";
  material = New<platform::Material>(material);
  material->SetName(name);
  isOwn[slot] = true;
}

Ref<Material> Renderer::Material() {
  if (materials.empty()) return {};
  Own(0);
  return materials.front();
}

std::vector<Ref<Material>> Renderer::Materials() {
  for (std::size_t slot = 0; slot < materials.size(); ++slot) Own(slot);
  return materials;
}

Ref<Material> Renderer::SharedMaterial() const {
  return materials.empty() ? Ref<platform::Material>() : materials.front();
}

// Both lists must already reach the slot. A run-time material counts as owned, so Material returns
// it without a copy.
void Renderer::Assign(std::size_t slot, const Ref<platform::Material>& value) {
  materials[slot] = value;
  isOwn[slot] = value && !value->IsContent() && !GetGameObject()->IsPrefab();
}

void Renderer::SetSharedMaterial(const Ref<platform::Material>& value) {
  if (materials.empty()) materials.resize(1);
  // Only the first slot changes, and the others keep their materials and flags.
  isOwn.resize(materials.size());
  Assign(0, value);
}

void Renderer::SetSharedMaterials(const std::vector<Ref<platform::Material>>& value) {
  materials.resize(value.size());
  isOwn.resize(value.size());
  for (std::size_t slot = 0; slot < value.size(); ++slot) Assign(slot, value[slot]);
}

Matrix4x4 Renderer::LocalToWorldMatrix() const { return GetTransform()->LocalToWorldMatrix(); }
Matrix4x4 Renderer::WorldToLocalMatrix() const { return LocalToWorldMatrix().Inverse(); }

Bounds Renderer::Bounds() const {
  Matrix4x4 matrix = LocalToWorldMatrix();
  platform::Bounds local = LocalBounds(), world;
  // Absolute values keep the terms from cancelling: with extents of 1 and a turn of 45 degrees
  // about z, x reaches 0.71 + 0.71 = 1.41, not 0.
  auto reach = [&](float x, float y, float z) {  // half the size of the box along one axis of the world
    const Vector3& e = local.Extents;
    return std::fabs(x) * e.X + std::fabs(y) * e.Y + std::fabs(z) * e.Z;
  };
  world.Center = matrix.MultiplyPoint3x4(local.Center);
  world.Extents = {reach(matrix.M00, matrix.M01, matrix.M02), reach(matrix.M10, matrix.M11, matrix.M12),
                   reach(matrix.M20, matrix.M21, matrix.M22)};
  return world;
}

Bounds MeshRenderer::LocalBounds() const {
  // Without a filter or a mesh the bounds are the default ones.
  auto filter = GetComponent<MeshFilter>();
  return filter && filter->SharedMesh() ? filter->SharedMesh()->Bounds() : platform::Bounds();
}

}  // namespace platform
