#pragma once

#include "render/sweeps/material_sweep.h"

namespace game {

/// Prepares the materials of two models for an effect in which one replaces the other. The shader needs the bounds of
/// each model.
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
