/*
 * Keeps an effect at a weapon's muzzle pointed at what the weapon aims at. Create replaces the
 * prefab in the settings with a copy at the muzzle, which is shown only while the vehicle is
 * controlled and its parts are visible. In each late frame, AimForward either sets a point
 * straight ahead or passes the work to AimAtTarget, which may in turn ask the target's entity.
 * Each path ends by writing LocalTarget, in the effect's own space.
 */
#include "fx/weapons/aimed_effect.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/targeting/current_target.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/weapon_state.h"
#include "services/math/math_util.h"
#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(AimedEffectSettings);
REGISTER(AimedEffectTarget);

namespace {

// Marks weapons whose `Effect` is already the copy. It takes them out of NewNode, so the copy is
// not instantiated again.
struct AimedEffectReadyMarker : PlainComponent {};
/// To a weapon with a target: turns its effect towards the target.
struct AimedEffectUpdateEvent : EcsEvent {};
/// To a target: turns `Effect` towards a point that moves with the target's body.
struct AimRequestEvent : EcsEvent {
  Ref<GameObject> Effect;
  Vector3 LocalPoint;  // relative to the target's body
};

class AimedEffectSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<AimedEffectSettings> Settings;
    Has<MuzzlePoints> Muzzles;
    Lacks<AimedEffectReadyMarker> IsNew;
  };
  struct WeaponNode : Node {
    Has<AimedEffectSettings> Settings;
    Has<AimedEffectReadyMarker> IsReady;
  };
  struct AimingNode : WeaponNode {
    Has<CurrentTarget> Aim;
  };
  struct VehicleNode : Node {
    Has<ControlEnabledComponent> Drives;
    Has<PartsShownMarker> IsThere;
  };
  struct TargetNode : Node {
    Has<RigidbodyComponent> Body;
  };
  using Weapons = Joined<VehicleGroupComponent, NodeList<WeaponNode>>;

  AimedEffectSystem() {
    On<&AimedEffectSystem::Create>();
    On<&AimedEffectSystem::Show>();
    On<&AimedEffectSystem::ShowNew>();
    On<&AimedEffectSystem::Hide>();
    On<&AimedEffectSystem::AimForward>();
    On<&AimedEffectSystem::AimAtTarget>();
    On<&AimedEffectSystem::OnAimRequest>();
  }

  void Create(ComponentAddedEvent&, NewNode& weapon) {
    AimedEffectSettings& settings = *weapon.Settings;
    Ref<GameObject> effect = Object::Instantiate(settings.Effect);
    Transform& place = *effect->GetTransform();
    // Attaching resets the local position, so the forward offset must be added afterwards. With
    // the default 0.5, the effect ends up half a metre in front of the muzzle.
    SceneObjectUtil::AttachAndReset(place, weapon.Muzzles->CurrentSeen());
    // Hidden until Show or ShowNew finds that the vehicle is there.
    effect->SetActive(false);
    place.SetLocalPosition(place.LocalPosition() + settings.ForwardOffset * Vector3::Forward);
    settings.Effect = effect;
    weapon.Entity->AddComponentOf<AimedEffectReadyMarker>();
  }

  void Show(ComponentAddedEvent&, VehicleNode&, Weapons weapons) { SetActive(weapons, true); }
  // Covers a weapon that is created when its vehicle is already shown, where Show has run too
  // early. The unnamed join is only a condition.
  void ShowNew(ComponentAddedEvent&, WeaponNode& weapon, Joined<VehicleGroupComponent, VehicleNode>) {
    weapon.Settings->Effect->SetActive(true);
  }
  void Hide(ComponentRemovedEvent&, VehicleNode&, Weapons weapons) { SetActive(weapons, false); }

  void AimForward(LateFrameEvent&, WeaponNode& weapon) {
    if (weapon.Entity->HasComponentOf<CurrentTarget>()) {
      // The event leads to AimAtTarget, whose node gives access to CurrentTarget; the node used
      // here does not have it.
      ScheduleEventOfTypeOnNode<AimedEffectUpdateEvent>(weapon);
    } else if (weapon.Settings->Effect) {
      TargetOf(weapon.Settings->Effect) = {0, 0, weapon.Settings->AimDistance};
    }
  }
  void AimAtTarget(AimedEffectUpdateEvent&, AimingNode& weapon) {
    const Ref<GameObject>& effect = weapon.Settings->Effect;
    if (!effect) return;
    const CurrentTarget& aim = *weapon.Aim;
    // A surface that was hit takes precedence over a target, and its point is already in world
    // space. If neither is usable, LocalTarget keeps its last value.
    if (aim.Surface) {
      TargetOf(effect) = MathUtil::InverseTransformPoint(aim.Surface->Point, effect);
    } else if (aim.Target && aim.Target->Entity && aim.Target->Entity->IsAlive()) {
      AimRequestEvent request;
      request.Effect = effect;
      request.LocalPoint = aim.Target->Point;
      // The point is relative to the target's body, which only the target's own node provides, so
      // the request is sent to that entity.
      ScheduleEvent(request, *aim.Target->Entity);
    }
  }
  void OnAimRequest(AimRequestEvent& request, TargetNode& target) {
    // Converts from the body to the world and then to the effect. With nothing rotated or scaled,
    // a body at (10, 0, 0) and a local point (0, 1, 0) give (10, 1, 0) in the world; for an effect
    // at (0, 1, 0) that is (10, 0, 0).
    const Vector3 point = MathUtil::TransformPoint(request.LocalPoint, target.Body->Rigidbody->GetGameObject());
    TargetOf(request.Effect) = request.Effect->GetTransform()->InverseTransformPoint(point);
  }

 private:
  static Vector3& TargetOf(const Ref<GameObject>& effect) {
    return effect->GetComponent<AimedEffectTarget>()->LocalTarget;
  }
  static void SetActive(const Weapons& weapons, bool value) {
    for (WeaponNode& weapon : weapons) {
      // The copy hangs on the muzzle and can be destroyed before the weapon's entity, so it is
      // checked first.
      if (weapon.Settings->Effect) weapon.Settings->Effect->SetActive(value);
    }
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, AimedEffectSystem);

}  // namespace game
