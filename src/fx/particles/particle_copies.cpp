/*
 * Shows pooled particle effects that last as long as a state or a shot delay. For copies, adding a
 * timed state spawns one for the remaining time, and removing the state releases it early; the
 * request component remembers one copy per kind of state, so each ends its own. For muzzles, a
 * delayed shot attaches an effect to the current muzzle and creates a helper entity that an event
 * deletes after the same delay.
 */
#include "fx/particles/particle_copies.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/world/effects/effect_placement.h"
#include "framework/system.h"
#include "fx/effect_timer.h"
#include "model/groups.h"
#include "render/decals/render_queue.h"
#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(MuzzleParticleEffectSettings);
REGISTER(ParticleCopyRequest);
REGISTER(ClockedParticleCopy);

namespace {

class ParticleCopyEffectSystem : public EntityLookup {
 public:
  struct ClockNode : Node {
    Has<ParticleCopyRequest> Copy;
    Has<ClockedParticleCopy> State;
    Has<PartsShownMarker> IsShown;

    // Both nodes offer Shown(), each with its own field, so that SpawnCopy and EndWith can serve
    // either state.
    Ref<GameObject>& Shown() { return Copy->TimedCopy; }
  };
  struct GameTimeNode : Node {
    Has<ParticleCopyRequest> Copy;
    Has<FadeDeadline> State;
    Has<PartsShownMarker> IsShown;

    Ref<GameObject>& Shown() { return Copy->CopyOnWreck; }
  };

  ParticleCopyEffectSystem() {
    On<&ParticleCopyEffectSystem::OnTimedByClock>();
    On<&ParticleCopyEffectSystem::OnTimedByGameTime>();
    On<&ParticleCopyEffectSystem::EndWith>();
  }

  void OnTimedByClock(ComponentAddedEvent&, ClockNode& node) {
    if (node.Copy->Enabled) SpawnCopy(node, node.State->Duration);
  }
  void OnTimedByGameTime(ComponentAddedEvent&, GameTimeNode& node) {
    // An end time is converted into the time left: an end 4 s from now gives a lifetime of 4.
    if (node.Copy->Enabled) SpawnCopy(node, GameTime::Difference(node.State->EndTime, GameTime::Now()));
  }
  /// Ends the effect early, for example when a wreck returns.
  void EndWith(ComponentRemovedEvent&, AnyOf<ClockNode, GameTimeNode> ended) {
    ended.Visit([](auto& node) {
      // The field is emptied while it is read, so a later removal cannot release the same copy
      // again.
      const Ref<GameObject> effect = std::exchange(node.Shown(), nullptr);
      // The pool may have given the object to another user meanwhile. It is released only while it
      // still hangs under this request's parent.
      if (effect && effect->GetTransform()->Parent() == node.Copy->Parent) EffectInstances::Release(effect);
    });
  }

 private:
  template <class N>
  void SpawnCopy(N& node, float lifetime) {
    // A state that has already run out shows nothing; the negated test also rejects NaN.
    if (!(lifetime > 0)) return;
    ParticleCopyRequest& copy = *node.Copy;
    Ref<GameObject> effect =
        EffectPlacement::Request(*this, copy.Source->GetGameObject(), std::min(lifetime, copy.Source->Main.Duration));
    if (!effect) return;
    Transform& place = *effect->GetTransform();
    // The parent is set first because the local position refers to it. The rotation is set in
    // world space, so the copy stands level even on a tilted parent.
    place.SetParent(copy.Parent);
    place.SetLocalPosition(copy.LocalPositionSource->LocalPosition());
    place.SetRotation(Quaternion::Identity);
    effect->SetActive(true);
    effect->GetComponent<ParticleSystem>()->Play();
    // The pool can return the copy that the other state has shown before.
    for (Ref<GameObject>* former : {&copy.TimedCopy, &copy.CopyOnWreck}) {
      // Without this, the end of the other state would release the copy that now belongs to this
      // one.
      if (*former == effect) *former = nullptr;
    }
    node.Shown() = effect;
  }
};

class MuzzleParticleEffectSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<MuzzlePoints> Muzzles;
    Has<MuzzleParticleEffectSettings> Effect;
    Has<ShotDelay> Delay;
  };
  struct VehicleNode : Node {
    Has<RigidbodyComponent> Body;
  };
  struct ExpiringNode : Node {
    Has<ExpiringEntityMarker> Expires;
  };

  MuzzleParticleEffectSystem() {
    On<&MuzzleParticleEffectSystem::Spawn>();
    On<&MuzzleParticleEffectSystem::DeleteExpired>();
  }

  void Spawn(AnyOf<DelayedFireEvent, FireReleasedEvent>, WeaponNode& weapon,
             Joined<VehicleGroupComponent, VehicleNode> vehicle) {
    const float duration = weapon.Delay->Seconds;
    Ref<GameObject> effect = EffectPlacement::Request(*this, weapon.Effect->Prefab, duration);
    if (!effect) return;
    RenderQueue::SetInChildren(effect, RenderQueue::Effects, true);
    Ref<ParticleSystem> particles = effect->GetComponent<ParticleSystem>();
    // Particles emitted at the start live as long as the shot is delayed.
    particles->Main.StartLifetime = duration;
    particles->Emission.Enabled = true;
    SceneObjectUtil::AttachAndReset(effect->GetTransform(), weapon.Muzzles->CurrentSeen());
    effect->SetActive(true);

    IEntity& entity = CreateEntity("Muzzle particles");
    // The helper entity joins the vehicle's group, which links it to the vehicle that fired.
    entity.JoinGroup<VehicleGroupComponent>(*vehicle->Entity);
    entity.AddComponentOf<ExpiringEntityMarker>();
    // The event is bound to the helper entity, whose marker makes it match DeleteExpired. With a
    // delay of 0.5 s it is deleted half a second from now.
    NewEventOfType<EffectExpiredEvent>().Attach(entity).ScheduleDelayed(duration);
  }
  void DeleteExpired(EffectExpiredEvent&, ExpiringNode& node) { DeleteEntityWithEvent(*node.Entity); }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ParticleCopyEffectSystem);
INSTALL("EffectsInstaller.Install", 500, MuzzleParticleEffectSystem);

}  // namespace game
