#include "render/sweeps/sweep_prefabs.h"

#include "render/sweeps/vehicle_sweeps.h"

namespace game {

void SweepPrefabs::AddToHull(GameObject& hull) {
  Ref<MarkedSweepKit> kit = hull.AddComponent<MarkedSweepKit>();
  kit->Builder = hull.AddComponent<SweepBuilder>();
  kit->Sweep = hull.AddComponent<MaterialSweep>();
  kit->Sweep->DurationOverride = 2;
}

void SweepPrefabs::AddToTurret(GameObject& turret) { turret.AddComponent<SweptPartComponent>(); }

}  // namespace game
