/*
 * Shows effects at the muzzle and at the far end of a stream, with three independent systems. The
 * first spawns a short-lived effect for each shot. The second creates one particle system per
 * weapon and switches it with the firing state. The third keeps two effects per weapon, one for
 * surfaces and one for targets, and moves them to the current hit in each late frame. The last two
 * share Switch, which turns particles and their companion on or off together.
 */
#include "fx/weapons/muzzle_effects.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/sight.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/world/effects/effect_placement.h"
#include "framework/system.h"
#include "fx/particles/particle_reach.h"
#include "model/groups.h"
#include "model/vehicle/weapon_state.h"
#include "platform/graphics/light.h"
#include "render/decals/render_queue.h"
#include "services/math/math_util.h"
#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(MuzzleEffectSettings);
REGISTER(MuzzleParticleSettings);
REGISTER(TwoEndedEffect);

static void Play(const Ref<ParticleSystem>& particles) {
  // A scaler on the same object takes over the start, so callers should use this function instead
  // of starting the particles directly.
  const auto reach = particles->GetComponent<ParticleReachScaler>();
  reach ? reach->Play() : particles->Play();
}
static void Switch(const Ref<ParticleSystem>& particles, const Ref<Behaviour>& companion, bool on) {
  // Either part may be missing. TwoEndedEffectSystem calls this with `on` in each late frame, so
  // starting must also work for particles that already run.
  if (particles) on ? Play(particles) : particles->Stop();
  if (companion) companion->SetEnabled(on);
}

void TwoEndedEffect::Init(const Ref<Transform>& muzzle) {
  EndA = Instantiate(PrefabA);
  EndB = Instantiate(PrefabB);
  // The companion is optional: Switch skips it if the prefab has no Light.
  CompanionA = EndA->GetComponent<Light>();
  CompanionB = EndB->GetComponent<Light>();
  EndA->GetTransform()->SetParent(muzzle);
  EndB->GetTransform()->SetParent(muzzle);
  // Both ends start switched off, so nothing shows at the muzzle before the first hit has been
  // placed.
  Switch(EndA, CompanionA, false);
  Switch(EndB, CompanionB, false);
}

namespace {

class MuzzleEffectSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<MuzzlePoints> Muzzles;
    Has<MuzzleEffectSettings> Effect;
  };

  MuzzleEffectSystem() { On<&MuzzleEffectSystem::SpawnMuzzleEffect>(); }

  void SpawnMuzzleEffect(BarrelDirectionEvent&, WeaponNode& weapon) {
    Ref<GameObject> effect = EffectPlacement::Request(*this, weapon.Effect->Prefab, weapon.Effect->Lifetime);
    // A request can yield nothing; the shot then simply has no muzzle effect.
    if (!effect) return;
    // Attached to the muzzle before activation, so the effect doesn't appear at its previous place
    // first.
    SceneObjectUtil::AttachAndReset(effect->GetTransform(), weapon.Muzzles->CurrentSeen());
    RenderQueue::SetInChildren(effect, RenderQueue::Effects, true);
    effect->SetActive(true);
  }
};

class MuzzleParticleSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<MuzzlePoints> Muzzles;
    Has<MuzzleParticleSettings> Settings;
  };
  struct FiringNode : NewNode {
    Has<TriggerFiringState> Fires;
  };
  struct SightNode : NewNode {
    Has<SightState> Sight;
  };

  MuzzleParticleSystem() {
    On<&MuzzleParticleSystem::Setup>();
    OnLate<&MuzzleParticleSystem::Start>();  // late, because it needs the particles that `Setup` creates
    On<&MuzzleParticleSystem::StartAgain>();
    On<&MuzzleParticleSystem::Stop>();
    On<&MuzzleParticleSystem::FadeInSight>();
  }

  void Setup(ComponentAddedEvent&, NewNode& weapon) {
    Ref<GameObject> effect = Object::Instantiate(weapon.Settings->Prefab);
    SceneObjectUtil::AttachAndReset(effect->GetTransform(), weapon.Muzzles->CurrentSeen());
    // Kept in the settings component, where Start, Stop and FadeInSight find them. They rely on
    // Setup having run for this weapon.
    weapon.Settings->Particles = effect->GetComponent<ParticleSystem>();
    weapon.Settings->Companion = effect->GetComponent<Light>();
  }
  void Start(ComponentAddedEvent&, FiringNode& weapon) {
    Switch(weapon.Settings->Particles, weapon.Settings->Companion, true);
  }
  /// Starts the effect when the vehicle appears, because it was invisible until then.
  void StartAgain(ComponentAddedEvent& event, NodeWith<PartsShownMarker>&,
                  Each<Joined<VehicleGroupComponent, FiringNode>> weapon) {
    Start(event, *weapon);
  }
  void Stop(ComponentRemovedEvent&, FiringNode& weapon) {
    Switch(weapon.Settings->Particles, weapon.Settings->Companion, false);
  }
  void FadeInSight(FrameEvent&, SightNode& weapon) {
    const auto reach = weapon.Settings->Particles->GetComponent<ParticleReachScaler>();
    if (!reach) return;
    const IEntity& gun = *weapon.Entity;
    // Counts as in sight from the start of entering until the end of leaving, so the value doesn't
    // drop between the phases.
    reach->IsInSight = gun.HasComponentOf<SightEnteringMarker>() || gun.HasComponentOf<SightHoldingMarker>() ||
                       gun.HasComponentOf<SightLeavingMarker>();
  }
};

/// On a weapon whose TwoEndedEffect is initialised.
struct TwoEndedReadyMarker : PlainComponent {};

/// To the target of a stream: shows the particles there. The position of the hit is relative to the target's body.
struct TwoEndedHitEvent : EcsEvent {
  Ref<ParticleSystem> Particles;
  Ref<Behaviour> Companion;
  HitSnapshot Target;
  float Distance = 0;
};

class TwoEndedEffectSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<MuzzlePoints> Muzzles;
    Has<TwoEndedEffect> Effect;
    // Together with the marker that Setup adds, this makes Init run once per weapon. A second run
    // would create another pair of ends and lose the references to the first.
    Lacks<TwoEndedReadyMarker> IsNew;
  };
  struct AimingNode : Node {
    Has<TwoEndedEffect> Effect;
    Has<CurrentTarget> Aim;
    Has<TriggerFiringState> Fires;
  };
  struct TargetNode : Node {
    Has<RigidbodyComponent> Body;
  };

  TwoEndedEffectSystem() {
    On<&TwoEndedEffectSystem::Setup>();
    On<&TwoEndedEffectSystem::StopAll>();
    On<&TwoEndedEffectSystem::Update>();
    On<&TwoEndedEffectSystem::ShowOnTarget>();
  }

  void Setup(ComponentAddedEvent&, NewNode& weapon) {
    weapon.Effect->Init(weapon.Muzzles->CurrentSeen());
    weapon.Entity->AddComponentOf<TwoEndedReadyMarker>();
  }
  void StopAll(ComponentRemovedEvent&, AimingNode& weapon) {
    const TwoEndedEffect& effect = *weapon.Effect;
    // Either end may be lit, depending on what the stream has hit, so both are switched off.
    Switch(effect.EndA, effect.CompanionA, false);
    Switch(effect.EndB, effect.CompanionB, false);
  }

  void Update(LateFrameEvent&, AimingNode& weapon) {
    const TwoEndedEffect& effect = *weapon.Effect;
    // Until Setup has added the marker, the ends may not exist, and the code below uses them
    // without a check.
    if (!weapon.Entity->HasComponentOf<TwoEndedReadyMarker>()) return;
    if (const std::optional<StaticHit>& aim = weapon.Aim->Surface) {
      // Lifts the effect off the surface along its normal and turns it to face outwards. With a
      // Distance of 0.5 and a floor at height 0, it hovers at 0.5 and points up. The world pose is
      // set anew in each late frame because the end is a child of the muzzle and would otherwise
      // move with it.
      effect.EndA->GetTransform()->SetPose(aim->Point + aim->Normal * effect.Distance,
                                           Quaternion::LookRotation(aim->Normal));
      Switch(effect.EndA, effect.CompanionA, true);
    } else if (const std::optional<HitSnapshot>& target = weapon.Aim->Target; target && target->Entity) {
      TwoEndedHitEvent hit;
      hit.Particles = effect.EndB;
      hit.Companion = effect.CompanionB;
      hit.Target = *target;
      hit.Distance = effect.Distance;
      // The hit point is relative to the target's body, which this node doesn't have. The event
      // goes to the target's entity, where ShowOnTarget can read the body; a target without a
      // RigidbodyComponent shows nothing.
      ScheduleEvent(hit, *target->Entity);
    }
  }
  void ShowOnTarget(TwoEndedHitEvent& hit, TargetNode& target) {
    const Vector3 direction = hit.Target.Direction;
    // Converted with the body's current pose, so the effect stays on the same spot of a moving
    // target. The direction is used as it is, without conversion.
    const Vector3 point = MathUtil::TransformPoint(hit.Target.Point, target.Body->Rigidbody->GetGameObject());
    // Steps back against the direction of the shot, so the effect sits in front of the hit. For a
    // shot along z that hits at z = 20 with a Distance of 0.5, it lands at z = 19.5 and looks
    // along the shot, unlike the surface effect, which faces away from the surface.
    hit.Particles->GetTransform()->SetPose(point - direction * hit.Distance, Quaternion::LookRotation(direction));
    Switch(hit.Particles, hit.Companion, true);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, MuzzleEffectSystem);
INSTALL("EffectsInstaller.Install", 500, MuzzleParticleSystem);
INSTALL("EffectsInstaller.Install", 500, TwoEndedEffectSystem);

}  // namespace game
