/*
 * Creates the visible and audible effects of impacts, in three independent ways. A behaviour on a
 * body emits surface particles straight from physics contacts, limited by a cooldown. One system
 * reacts to explosion events by creating copies of prefabs and setting a delayed end for them.
 * Another works in two steps: the weapon's hit list is turned into one request per hit entity, and
 * the entity that receives the request attaches the effect to its own body.
 */
#include "fx/hits/impact_effects.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/module_activation.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/world/effects/effect_placement.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(CollisionImpactEffect);
REGISTER(ImpactEffectPrefab);
REGISTER(BlastEffectSettings);
REGISTER(MeshBurstSettings);
REGISTER(AttachedHitEffectSettings);

void CollisionImpactEffect::Start() {
  if (!Table) Table = FindObjectOfType<SurfaceEffectTable>();
}
void CollisionImpactEffect::OnCollision(const Collision& collision) {
  if (!Table) return;
  // The variant is chosen before the cooldown is checked, so LastVariant follows the touched
  // surface during a pause too.
  LastVariant = Table->Select(collision.Transform, {});
  if (!LastVariant || Cooldown > 0) return;
  const float rate = LastVariant->Rate.Random();
  if (!(rate > 0)) return;  // no effect for this surface, but no pause for other surfaces either
  // The rate is in effects per second: a random rate of 4 gives a pause of 0.25 s. The check above
  // keeps zero out of this division. The pause is shared by all surfaces, but the contacts of this
  // one collision all emit.
  Cooldown = 1 / rate;
  for (const CollisionContact& contact : collision.Contacts) {
    LastVariant->EmitImpact(contact.Point, collision.RelativeVelocity);
  }
}

namespace {

class ImpactEffectSystem : public EntityLookup {
 public:
  struct BlastNode : Node {
    Has<AreaRadius> Size;
  };
  struct SourceNode : Node {
    Has<BlastEffectSettings> Effect;
  };
  struct ParentNode : Node {
    Has<SceneObjectComponent> Scene;
  };
  struct BurstNode : Node {
    Has<MeshBurstSettings> Burst;
  };
  ImpactEffectSystem() {
    On<&ImpactEffectSystem::SpawnImpactEffect>();
    On<&ImpactEffectSystem::SpawnMeshBurst>();
  }

  void SpawnImpactEffect(ActivationSignal&, BlastNode& blast, Self<SourceNode> source,
                         Self<Optional<ParentNode>> parent) {
    constexpr float rest = 0.5f;  // seconds
    const Transform& place = *source->Effect->GetTransform();
    // Objects on the map have no SceneObjectComponent, and are destroyed before the effect ends. Their effect has no
    // parent.
    const Ref<Transform> holder = parent ? parent->Scene->GameObject->GetTransform() : Ref<Transform>();
    Ref<ImpactEffectPrefab> effect =
        Object::Instantiate(source->Effect->Prefab, place.Position(), place.Rotation(), holder)
            ->GetComponent<ImpactEffectPrefab>();
    // The curve is scaled by the diameter of the blast, so a radius of 10 passes 20.
    ScaleSize(effect->Particles->SizeOverLifetime, 2 * blast.Size->Radius);
    // The sound leaves the effect before the effect's end is set, because destroying the effect
    // would take its children along. With particles of 1 s and a clip of 3 s, the effect goes
    // after 1.5 s and the sound after 3.5 s.
    effect->Sound->GetTransform()->SetParent({});
    effect->Sound->Play();
    effect->Particles->Play();
    Object::Destroy(effect->GetGameObject(), effect->Particles->Main.StartLifetime + rest);
    Object::Destroy(effect->Sound->GetGameObject(), effect->Sound->Clip->Length + rest);
  }

  void SpawnMeshBurst(VehicleExplodedEvent&, BurstNode& vehicle) {
    const Ref<Transform> place = vehicle.Burst->GetTransform();
    Ref<ParticleSystem> burst = Object::Instantiate(vehicle.Burst->Prefab, place->Position(), place->Rotation(), place);
    // The mesh is set on the new copy, so the prefab stays free for vehicles of another shape.
    burst->Shape.Mesh = vehicle.Burst->Mesh;
    Object::Destroy(burst->GetGameObject(), 2);
  }

 private:
  /// Scales the curve. Its first key stays small, because every effect begins with a spark.
  static void ScaleSize(ParticleSizeOverLifetime& size, float scale) {
    // The key is a copy, so the change takes effect only through MoveKey. A scale of 20 gives the
    // key 0.0608 and the multiplier 20.
    Keyframe first = At(size.Curve.Keys(), 0);
    first.Value = scale * 0.152f / 50;
    size.Curve.MoveKey(0, first);
    size.Multiplier = scale;
  }
};

/// Attaches effects to targets. The weapon has the prefab, the target has the position.
class AttachedEffectSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<AttachedHitEffectSettings> Effect;
  };
  struct CarrierNode : Node {
    Has<RigidbodyComponent> Body;
  };

  AttachedEffectSystem() {
    On<&AttachedEffectSystem::RelayAttachRequest>();
    On<&AttachedEffectSystem::AttachEffect>();
  }

  void RelayAttachRequest(HitListEvent& shot, WeaponNode& weapon) {
    for (const HitSnapshot& hit : shot.Hits) {
      // Hits without an entity have nobody to receive the request.
      if (!hit.Entity) continue;
      AttachEffectEvent request;
      request.Prefab = weapon.Effect->Prefab;
      request.LocalPosition = hit.Point;
      // The request goes to the target's entity, since the weapon's node has no access to the
      // target's body.
      ScheduleEvent(request, *hit.Entity);
    }
  }
  void AttachEffect(AttachEffectEvent& request, CarrierNode& carrier) {
    // The duration is read from the prefab, because it is needed before there is an instance.
    const float duration = request.Prefab->GetComponent<ParticleSystem>()->Main.Duration;
    Ref<GameObject> effect = EffectPlacement::Request(*this, request.Prefab, duration);
    if (!effect) return;
    effect->GetTransform()->SetParent(carrier.Body->Transform());
    // The position is relative to the parent, so it must follow SetParent. The effect is switched
    // on last and does not appear at an earlier place.
    effect->GetTransform()->SetLocalPosition(request.LocalPosition);
    effect->SetActive(true);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ImpactEffectSystem);
INSTALL("EffectsInstaller.Install", 500, AttachedEffectSystem);

}  // namespace game
