/*
 * Adds the components of a sweep to a hull and marks a turret as its part.
 */
#include "render/environment/sweep_prefabs.h"

#include "render/environment/sweep_systems.h"

namespace game {

void SweepPrefabs::AddToHull(GameObject& hull) {
  Ref<MarkedSweepKit> kit = hull.AddComponent<MarkedSweepKit>();
  // The builder finds the sweep with GetComponent, so both have to be on the same object.
  kit->Builder = hull.AddComponent<SweepBuilder>();
  kit->Sweep = hull.AddComponent<MaterialSweep>();
  kit->Sweep->DurationOverride = 2;
}

void SweepPrefabs::AddToTurret(GameObject& turret) { turret.AddComponent<SweptPartComponent>(); }

}  // namespace game
