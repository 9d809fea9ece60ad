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

/// Shows something at its object's place, with a material for each part.
///
/// Each slot knows whether its material is the renderer's own. It becomes so by assigning one that was made at run
/// time, by `New` or `Instantiate`; an asset, what is assigned while a prefab is built, and what a clone brings along
/// do not.
class Renderer : public Component {
 public:
  bool Enabled = true, ReceiveShadows = true;
  int ShadowCastingMode = ShadowCasting::On;
  int LightProbeUsage = 1, ReflectionProbeUsage = 1;
  Ref<Transform> ProbeAnchor;
  int LightmapIndex = -1;
  Vector4 LightmapScaleOffset = {1, 1, 0, 0};
  bool IsPartOfStaticBatch = false;

  /// Replace each slot that is not the renderer's own by a copy first, named like its source plus " (own)".
  Ref<platform::Material> Material();  // of the first slot; none without one
  std::vector<Ref<platform::Material>> Materials();
  void SetMaterial(const Ref<platform::Material>& value) { SetSharedMaterial(value); }
  void SetMaterials(const std::vector<Ref<platform::Material>>& value) { SetSharedMaterials(value); }

  Ref<platform::Material> SharedMaterial() const;
  std::vector<Ref<platform::Material>> SharedMaterials() const { return materials; }
  void SetSharedMaterial(const Ref<platform::Material>& value);
  void SetSharedMaterials(const std::vector<Ref<platform::Material>>& value);

  virtual platform::Bounds LocalBounds() const { return {}; }
  virtual platform::Bounds Bounds() const;  // of the world, at the object's present place
  virtual Matrix4x4 LocalToWorldMatrix() const;
  Matrix4x4 WorldToLocalMatrix() const;

  void VisitFields(FieldVisitor& visitor) override;

 private:
  void Own(std::size_t slot);
  void Assign(std::size_t slot, const Ref<platform::Material>& value);

  std::vector<Ref<platform::Material>> materials;
  std::vector<bool> isOwn;  // of each slot
};

/// Shows the mesh of the MeshFilter on its object.
class MeshRenderer final : public Renderer {
 public:
  platform::Bounds LocalBounds() const override;
};

}  // namespace platform
