#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/barrel_pose.h"
#include "battle/weapons/fire_events.h"
#include "battle/weapons/frame_stamp.h"
#include "battle/weapons/targeting/spread_pattern.h"
#include "battle/weapons/timestamped_event.h"
#include "battle/world/bots/bot_brain.h"
#include "framework/system.h"
#include "model/groups.h"
#include "render/decals/decal_context.h"
#include "render/decals/decal_settings.h"

namespace game {

namespace {

/// A shot of many pellets leaves a decal for each of them, all in one object.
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
  /// Shots of weapons with a stamp that are fired here come with it as StampedDirectionEvent.
  struct UnstampedNode : WeaponNode {
    Lacks<FrameStampComponent> HasNoStamp;
  };
  struct StampedNode : WeaponNode {
    Has<FrameStampComponent> Stamp;
  };
  struct OthersNode : OwnerNode {
    Lacks<DriveInputComponent> HasNoPerson;
    Lacks<BotBrain> HasNoBot;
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
  void OnShot(BarrelDirectionEvent& shot, UnstampedNode& weapon, Joined<VehicleGroupComponent, OwnerNode> owner) {
    SprayDecals(shot.Direction, weapon, *owner->Context, *owner->Limits);
  }
  void OnShotOfOthers(BarrelDirectionEvent& shot, StampedNode& weapon,
                      Joined<VehicleGroupComponent, OthersNode> owner) {
    SprayDecals(shot.Direction, weapon, *owner->Context, *owner->Limits);
  }

 private:
  static void SprayDecals(const Vector3& shot, WeaponNode& weapon, DecalContext& context, const DecalLimits& limits) {
    if (!limits.Enabled || limits.MaxSprayDecals < 1) return;
    const ExtendedDecalSettings& settings = *weapon.Settings;
    const Vector3 origin = IndexedTransformList{*weapon.Muzzles}.CurrentLocalOffset() - shot;
    DecalMeshGenerator& generator = context.Generator;
    generator.ClearAll();
    DecalRequest probe{.Position = origin,
                       .Direction = shot.Normalized(),
                       .Size = settings.ExtraValue,
                       .MaxDistance = settings.MaxDistance};
    if (!generator.Raycast(probe) || !generator.Project(probe)) return;

    const Transform& muzzle = *weapon.Muzzles->Current();
    std::vector<Vector3> directions =
        weapon.Pattern->GenerateDirections(muzzle.Rotation(), muzzle.InverseTransformVector(shot));
    if (std::ssize(directions) > limits.MaxSprayDecals) directions.resize(limits.MaxSprayDecals);
    std::vector<MeshPart> marks;
    for (const Vector3& direction : directions) {
      DecalRequest request = settings.RequestFor(origin, direction);
      Ref<Mesh> mark;
      if (generator.Raycast(request) && generator.Clip(request) && generator.BuildMesh(mark)) marks.push_back({mark});
    }
    if (marks.empty()) return;

    Ref<Mesh> combined = New<Mesh>();
    combined->CombineMeshes(marks, true, false, false);
    combined->RecalculateBounds();
    context.Ageing->Add(combined, settings.Material, settings.Tint, settings.Lifetime);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, SpreadDecalSystem);

}  // namespace game
