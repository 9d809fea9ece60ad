/*
 * Turns a shot into one mesh that holds a mark for each pellet that leaves one. Three handlers
 * cover the ways in which a shot can arrive; two of them first store a frame number as the seed of
 * the spread pattern, from which the shared routine then generates the directions. That routine
 * projects one probe along the shot, clips a mark for each direction and hands the combined mesh
 * over for ageing.
 */
#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/scattered_shots.h"
#include "battle/weapons/targeting/spread_pattern.h"
#include "framework/system.h"
#include "model/groups.h"
#include "render/decals/decal_context.h"
#include "render/decals/decal_settings.h"

namespace game {

namespace {

/// Creates a decal for each pellet of a shot, all in one object.
class SpreadDecalSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<SpreadPattern> Pattern;
    Has<MuzzlePoints> Muzzles;
    Has<ExtendedDecalSettings> Settings;
  };
  struct OwnerNode : Node {
    Has<DecalContext> Context;
    Has<DecalLimits> Limits;
  };

  SpreadDecalSystem() {
    On<&SpreadDecalSystem::OnSeededShot>();
    On<&SpreadDecalSystem::OnShot>();
    On<&SpreadDecalSystem::OnShotOfOthers>();
  }

  void OnSeededShot(StampedDirectionEvent& shot, WeaponNode& weapon, Joined<VehicleGroupComponent, OwnerNode> owner) {
    weapon.Pattern->Seed = shot.Frame;
    SprayDecals(shot.Direction, weapon, *owner->Context, *owner->Limits);
  }
  void OnShot(BarrelDirectionEvent& shot, ScatteredShots::Unstamped<WeaponNode>& weapon,
              Joined<VehicleGroupComponent, OwnerNode> owner) {
    SprayDecals(shot.Direction, weapon, *owner->Context, *owner->Limits);
  }
  void OnShotOfOthers(BarrelDirectionEvent& shot, ScatteredShots::Stamped<WeaponNode>& weapon,
                      Joined<VehicleGroupComponent, ScatteredShots::OfOthers<OwnerNode>> owner) {
    weapon.Pattern->Seed = weapon.Stamp->Frame;
    SprayDecals(shot.Direction, weapon, *owner->Context, *owner->Limits);
  }

 private:
  static void SprayDecals(const Vector3& shot, WeaponNode& weapon, DecalContext& context, const DecalLimits& limits) {
    if (!limits.Enabled || limits.MaxSprayDecals < 1) return;
    const ExtendedDecalSettings& settings = *weapon.Settings;
    // The start is moved back by the whole shot vector, so the length of the vector matters here,
    // while the probe uses only its direction.
    const Vector3 origin = IndexedTransformList{*weapon.Muzzles}.CurrentLocalOffset() - shot;
    DecalMeshGenerator& generator = context.Generator;
    generator.ClearAll();
    DecalRequest probe{.Position = origin,
                       .Direction = shot.Normalized(),
                       .Size = settings.ExtraValue,
                       .MaxDistance = settings.MaxDistance};
    // The probe runs once per shot; if it hits nothing, no pellet is tried.
    if (!generator.Raycast(probe) || !generator.Project(probe)) return;

    const Transform& muzzle = *weapon.Muzzles->Current();
    std::vector<Vector3> directions =
        weapon.Pattern->GenerateDirections(muzzle.Rotation(), muzzle.InverseTransformVector(shot));
    // Only the first directions are kept: with a limit of 8, a pattern of 12 gives 8 marks at
    // most. The check at the top ensures that the limit is positive here.
    if (std::ssize(directions) > limits.MaxSprayDecals) directions.resize(limits.MaxSprayDecals);
    std::vector<MeshPart> marks;
    for (const Vector3& direction : directions) {
      DecalRequest request = settings.RequestFor(origin, direction);
      Ref<Mesh> mark;
      // A pellet that fails at one of these steps is left out without affecting the others.
      if (generator.Raycast(request) && generator.Clip(request) && generator.BuildMesh(mark)) marks.push_back({mark});
    }
    if (marks.empty()) return;

    Ref<Mesh> combined = New<Mesh>();
    // The marks are merged into one submesh, so that a single material covers them, and no
    // matrices are applied to the parts.
    combined->CombineMeshes(marks, true, false, false);
    combined->RecalculateBounds();
    context.Ageing->Add(combined, settings.Material, settings.Tint, settings.Lifetime);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, SpreadDecalSystem);

}  // namespace game
