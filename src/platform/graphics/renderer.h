#pragma once

#include <vector>

#include "platform/core/component.h"
#include "platform/core/geometry.h"
#include "platform/core/transform.h"

namespace platform {

class Material;

struct ShadowCasting {
  enum : int { Off, On, TwoSided, ShadowsOnly };
};

/// Shows something at its object's position, with a material for each part.
///
/// A renderer owns the materials that were created at run time, by `New` or `Instantiate`, and then assigned. It shares
/// assets, materials assigned while a prefab is built, and those that a clone copies.
class Renderer : public Component {
 public:
  bool Enabled = true, ReceiveShadows = true;
  int ShadowCastingMode = ShadowCasting::On;
  int LightProbeUsage = 1, ReflectionProbeUsage = 1;
  Ref<Transform> ProbeAnchor;
  int LightmapIndex = -1;
  Vector4 LightmapScaleOffset = {1, 1, 0, 0};
  bool IsPartOfStaticBatch = false;

  /// Replace each shared material by a copy first, named like its source plus " (own)".
  Ref<platform::Material> Material();  // material of the first slot; null without slots
  std::vector<Ref<platform::Material>> Materials();
  void SetMaterial(const Ref<platform::Material>& value) { SetSharedMaterial(value); }
  void SetMaterials(const std::vector<Ref<platform::Material>>& value) { SetSharedMaterials(value); }

  Ref<platform::Material> SharedMaterial() const;
  std::vector<Ref<platform::Material>> SharedMaterials() const { return materials; }
  void SetSharedMaterial(const Ref<platform::Material>& value);
  void SetSharedMaterials(const std::vector<Ref<platform::Material>>& value);

  virtual platform::Bounds LocalBounds() const { return {}; }
  virtual platform::Bounds Bounds() const;  // in world space, at the object's current position
  virtual Matrix4x4 LocalToWorldMatrix() const;
  Matrix4x4 WorldToLocalMatrix() const;

  void VisitFields(FieldVisitor& visitor) override;

 private:
  void Own(std::size_t slot);
  void Assign(std::size_t slot, const Ref<platform::Material>& value);

  std::vector<Ref<platform::Material>> materials;
  std::vector<bool> isOwn;  // for each slot
};

/// Shows the mesh of the MeshFilter on the same object.
class MeshRenderer final : public Renderer {
 public:
  platform::Bounds LocalBounds() const override;
};

}  // namespace platform
