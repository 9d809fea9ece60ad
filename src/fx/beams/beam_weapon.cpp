/*
 * Gives each beam weapon a beam effect and steers it while the trigger is held. A beam is created
 * once both the weapon and its shown vehicle exist, in either order, and BeamReadyMarker keeps the
 * weapon from getting a second one. ShowBeam, UpdateBeam and HideBeam follow the firing state, and
 * AimBeam turns the aim point into a ray and the ray into the end points of the effect. BeamGroup
 * keeps the beams and the last direction between frames.
 */
#include "fx/beams/beam_weapon.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/barrels/gun_elevation.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/targeting/ray_targeting.h"
#include "framework/system.h"
#include "fx/beams/beam_effect.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "render/decals/render_queue.h"

namespace game {

REGISTER(BeamGroup);
REGISTER(BeamStartAnchor);
REGISTER(BeamTint);

void BeamGroup::Add(const Ref<BeamEffect>& beam) {
  // Released beams destroy themselves later, so their references turn empty while still in the
  // list. They are dropped here.
  std::erase_if(Beams, [](const Ref<BeamEffect>& old) { return !old; });
  Beams.push_back(beam);
}
void BeamGroup::ReleaseAll() {
  for (const Ref<BeamEffect>& beam : Beams) {
    if (beam) beam->Release();
  }
  Beams.clear();
}

namespace {

/// Shows the beams of weapons while their trigger is held.
class BeamWeaponEffectSystem : public EntityLookup {
 public:
  struct OwnerNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<SceneObjectComponent> Model;
  };
  struct WeaponNode : Node {
    Has<BeamGroup> Group;
  };
  struct NewNode : WeaponNode {
    Has<BeamStartAnchor> Anchor;
    Has<BeamTint> Tint;
    Lacks<BeamReadyMarker> IsNew;
  };
  struct FiringNode : WeaponNode {
    Has<BeamReadyMarker> IsReady;
    Has<TriggerFiringState> IsHeld;
  };
  struct AimingNode : FiringNode {
    Has<BeamStartAnchor> Anchor;
    Has<MuzzlePoints> Muzzles;
    Has<RayTargeting> Targeting;
  };

  BeamWeaponEffectSystem() {
    On<&BeamWeaponEffectSystem::CreateBeam>();
    On<&BeamWeaponEffectSystem::CreateBeamOfNew>();
    On<&BeamWeaponEffectSystem::ShowBeam>();
    On<&BeamWeaponEffectSystem::UpdateBeam>();
    On<&BeamWeaponEffectSystem::HideBeam>();
    On<&BeamWeaponEffectSystem::ReleaseBeams>();
  }

  void CreateBeam(ComponentAddedEvent&, OwnerNode& vehicle, Each<Joined<VehicleGroupComponent, NewNode>> weapon) {
    Create(vehicle, *weapon);
  }
  void CreateBeamOfNew(ComponentAddedEvent&, NewNode& weapon, Joined<VehicleGroupComponent, OwnerNode> vehicle) {
    Create(*vehicle, weapon);
  }

  void ShowBeam(ComponentAddedEvent&, AimingNode& weapon) {
    const Vector3 muzzle = MuzzleOf(weapon);
    // Aims straight at the point, without smoothing, so the beam does not swing over from the
    // direction of the last shot. AimBeam also stores the direction from which UpdateBeam
    // continues.
    AimBeam(weapon, muzzle, (PointOf(weapon) - muzzle).Normalized())->Show();
  }

  /// Moves the beam towards the aim point, with a delay.
  void UpdateBeam(LateFrameEvent&, AimingNode& weapon) {
    const Vector3 muzzle = MuzzleOf(weapon), wanted = (PointOf(weapon) - muzzle).Normalized();
    const BeamGroup& group = *weapon.Group;
    // With the default share of 0.333, about 0.667 of the gap remains after one update and 0.3
    // after three. Blending shortens the vector, so it is normalised again.
    AimBeam(weapon, muzzle, Vector3::Lerp(group.LastDirection, wanted, group.DirectionSmoothing).Normalized());
  }

  void HideBeam(ComponentRemovedEvent&, FiringNode& weapon) { weapon.Group->First()->Hide(); }

  void ReleaseBeams(ComponentRemovedEvent&, WeaponNode& weapon) {
    // Without the marker the weapon can match NewNode again and get a new beam.
    weapon.Entity->RemoveComponentIfPresent<BeamReadyMarker>();
    for (const Ref<BeamEffect>& beam : weapon.Group->Beams) {
      if (beam) beam->Release();
    }
  }

 private:
  static void Create(const OwnerNode& vehicle, NewNode& weapon) {
    if (!vehicle.Model->GameObject) return;
    Ref<GameObject> object = Object::Instantiate(weapon.Group->BeamPrefab);
    Ref<BeamEffect> beam = object->GetComponent<BeamEffect>();
    weapon.Group->Add(beam);
    RenderQueue::SetInChildren(object, RenderQueue::Effects);
    const Transform& anchor = *weapon.Anchor->GetTransform();
    object->GetTransform()->SetPose(anchor.Position(), anchor.Rotation());
    beam->Awake();  // initialises the beam again, because its materials have changed
    // Comes after Awake, which sets the alpha to 0: the tint is applied with that alpha, so the
    // beam stays invisible until it is shown.
    beam->SetColor(weapon.Tint->Tint);
    // Added last because it lets the weapon match FiringNode, whose handlers expect a beam in the
    // group.
    weapon.Entity->AddComponentOf<BeamReadyMarker>();
  }
  /// Players publish the aim point of guns that can be raised and lowered. All other guns aim along the muzzle.
  static Vector3 PointOf(const AimingNode& weapon) {
    if (const auto* own = weapon.Entity->TryGetComponentOf<AimPoint>()) return own->Point;
    if (const auto* published = weapon.Entity->TryGetComponentOf<PublishedAimPoint>()) return published->Point;
    return weapon.Muzzles->Current()->Position() + weapon.Muzzles->Current()->Forward();
  }
  static Vector3 MuzzleOf(AimingNode& weapon) { return IndexedTransformList{*weapon.Muzzles}.CurrentPosition(); }

  static Ref<BeamEffect> AimBeam(AimingNode& weapon, const Vector3& origin, const Vector3& wanted) {
    BeamGroup& group = *weapon.Group;
    const Vector3 left = IndexedTransformList{*weapon.Muzzles}.CurrentLeft();
    const Vector3 ahead = weapon.Muzzles->Current()->Forward();
    Vector3 direction = Vector3::ProjectOnPlane(wanted, left).Normalized();  // the barrel can only move up and down
    // The turret has turned away since the aim point was sent.
    if (Vector3::Dot(direction, ahead) <= 0) direction = ahead;
    const RayTargetingResult& ray =
        weapon.Targeting->CastRay(origin, direction, group.MaxDistance, LayerMasks::SurfacesAndShapes);
    const auto* published = weapon.Entity->TryGetComponentOf<PublishedAimPoint>();
    const bool hits = ray.HasAnyHit(), isHidden = published && published->Several;
    const Vector3 end = hits ? ray.EndPoint() : origin + direction * group.MaxDistance;
    // A hit at 5 m shows only the spot, a hit at 20 m shows both, and no hit shows only the lines,
    // up to MaxDistance. A published aim point with Several set hides everything.
    const bool showsLines = !hits || ray.EndDistance() >= group.LinesMinDistance;
    Ref<BeamEffect> beam = group.First();
    // Shifts the drawn start by the offset between the two muzzle transforms; the ray itself is
    // cast without it.
    const Vector3 lag = weapon.Muzzles->CurrentSeen()->Position() - weapon.Muzzles->Current()->Position();
    beam->SetEndpoints(weapon.Anchor->GetTransform()->Position() + lag, end, showsLines && !isHidden,
                       hits && !isHidden);
    // Stored after the projection and the fallback, so smoothing continues from the direction that
    // was drawn.
    group.LastDirection = direction;
    return beam;
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, BeamWeaponEffectSystem);

}  // namespace game
