#include "render/sweeps/sweep_prefabs.h"

#include "render/materials/drawn_texture.h"
#include "render/sweeps/vehicle_sweeps.h"

namespace game {

/// A bright band that fades to nothing at its edges.
static Color LightAt(float, float y) {
  const float strength = std::sin(y * Mathf::Pi);
  return {0.45f, 0.85f, 1, 0.9f * strength * strength};
}

void SweepPrefabs::AddToHull(GameObject& hull) {
  Ref<MarkedSweepKit> kit = hull.AddComponent<MarkedSweepKit>();
  kit->Builder = hull.AddComponent<SweepBuilder>();
  kit->Sweep = hull.AddComponent<MaterialSweep>();
  kit->Sweep->DurationOverride = 2;
  kit->Texture = DrawnTexture(1, 32, &LightAt);
  kit->Sound = hull.Child("SweepSound")->AddComponent<AudioSource>();
  kit->Sound->Clip = New<AudioClip>("VehicleSweep", 2);
}

void SweepPrefabs::AddToTurret(GameObject& turret) { turret.AddComponent<SweptPartComponent>(); }

}  // namespace game
