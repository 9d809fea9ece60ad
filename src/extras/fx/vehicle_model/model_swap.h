#pragma once

#include "render/sweeps/material_sweep.h"

namespace game {

/// Prepares two models for taking each other's place: their shader works within the bounds of each.
class ModelSwapMaterialSetup : public MaterialSweep {
 public:
  static constexpr float Duration = 4;  // seconds
  FIELDS(MaterialSweep)

  ModelSwapMaterialSetup();
  void Init(const SweepTarget& outgoing, const SweepTarget& incoming, const Ref<Transform>& soundParent) override;

  static void ApplySettings(const Ref<Material>& material);
  static void ApplyBounds(const Ref<Material>& material, const Vector3& extents, const Vector3& centre);
};

}  // namespace game
