#include "render/sweeps/sweep_prefabs.h"

#include "audio/players/sound_prefabs.h"
#include "framework/scene/entity_behaviour.h"
#include "render/materials/drawn_texture.h"
#include "render/sweeps/vehicle_sweeps.h"

namespace game {

/// Returns a texture with a bright band that fades to nothing at its edges.
static Ref<Texture> Band(const Color& light) {
  return DrawnTexture(1, 32, [=](float, float y) {
    const float strength = std::sin(y * Mathf::Pi);
    return Color(light.R, light.G, light.B, light.A * strength * strength);
  });
}

/// Adds a kit whose sweep is on another object, because an entity can have only one component of each kind.
template <class Kit>
static Ref<Kit> AddKit(GameObject& hull, const char* name, const Color& light) {
  const Ref<Kit> kit = hull.AddComponent<Kit>();
  hull.Child(name, [&](GameObject& object) {
    object.AddComponent<EntityBehaviour>();  // keeps the sweep out of the vehicle's entity
    kit->Builder = object.AddComponent<SweepBuilder>();
    kit->Sweep = object.AddComponent<MaterialSweep>();
  });
  kit->Texture = Band(light);
  return kit;
}

void SweepPrefabs::AddToHull(GameObject& hull) {
  const Ref<MarkedSweepKit> appearance = AddKit<MarkedSweepKit>(hull, "AppearanceSweep", {0.45f, 0.85f, 1, 0.9f});
  appearance->Sweep->DurationOverride = 2;
  appearance->Sound = AddSound(*hull.Child("SweepSound"), {"VehicleSweep", 2, GameMixers::Get().BattleSounds});
  AddKit<TimedSweepKit>(hull, "StrengthSweep", {1, 0.6f, 0.15f, 0.9f});  // for vehicles whose shots are stronger
}

void SweepPrefabs::AddToTurret(GameObject& turret) { turret.AddComponent<SweptPartComponent>(); }

}  // namespace game
