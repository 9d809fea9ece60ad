/*
 * Instantiates a positioned sound for a shot, and for a vehicle that is destroyed while its parts
 * are shown. Place sets the source at the emitter, attaches it to the carrier and starts it at
 * once. The object of a shot sound is given a fixed lifetime, whereas a death sound gets an entity
 * of its own, on which a delayed SoundEndedEvent triggers the cleanup.
 */
#include "audio/weapons/point_sound.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(ShotSoundSettings);
REGISTER(StreamSoundMarker);
REGISTER(DeathSoundSettings);

namespace {

/// Plays the sounds of shots and of destroyed vehicles where they happen.
class PointSoundSystem : public EntityLookup {
 public:
  static constexpr float Margin = 0.3f;  // seconds after the end of the clip

  struct WeaponNode : Node {
    Has<ShotSoundSettings> Shot;
    Has<MuzzlePoints> Muzzles;
    Has<SceneObjectComponent> Turret;
  };
  struct DeadNode : Node {
    Has<DestroyedComponent> IsDead;
    Has<DeathSoundSettings> Death;
    Has<SceneObjectComponent> Model;
  };
  struct SoundNode : Node {
    Has<SoundEntityComponent> Sound;
  };

  PointSoundSystem() {
    On<&PointSoundSystem::PlayAt>();
    On<&PointSoundSystem::SpawnSoundEntity>();
    On<&PointSoundSystem::EndSoundEntity>();
  }

  void PlayAt(BarrelDirectionEvent&, WeaponNode& weapon) {
    Ref<AudioSource> sound = Place(weapon.Shot->Prefab, *weapon.Muzzles->Current(), *weapon.Turret);
    // The delay counts from now, so the object of a 1.2 s clip is destroyed after 1.5 s.
    Object::Destroy(sound->GetGameObject(), sound->Clip->Length + Margin);
  }

  /// Ignores wrecks that were already there when the player joined: their DestroyedComponent arrives before they are
  /// shown.
  void SpawnSoundEntity(ComponentAddedEvent&, DeadNode& vehicle, Self<NodeWith<PartsShownMarker>>) {
    Ref<AudioSource> sound = Place(vehicle.Death->Prefab, *vehicle.Model->GameObject->GetTransform(), *vehicle.Model);
    IEntity& entity = CreateEntity("Sound");
    entity.AddComponentOf<SoundEntityComponent>([&](auto& component) { component.Source = sound; });
    // EndSoundEntity matches only an entity with SoundEntityComponent, so that is added before the
    // event is scheduled. Margin is left out here because EndSoundEntity adds it.
    NewEventOfType<SoundEndedEvent>().Attach(entity).ScheduleDelayed(sound->Clip->Length);
  }
  void EndSoundEntity(SoundEndedEvent&, SoundNode& node) {
    const Ref<AudioSource>& sound = node.Sound->Source;
    // The source is a child of the vehicle's model and goes when the model is destroyed, so it can
    // be null by now. The entity has to be deleted in either case.
    if (sound) Object::Destroy(sound->GetGameObject(), Margin);
    DeleteEntityWithEvent(*node.Entity);
  }

 private:
  static Ref<AudioSource> Place(const Ref<AudioSource>& prefab, const Transform& emitter,
                                const SceneObjectComponent& carrier) {
    Ref<AudioSource> sound = Object::Instantiate(prefab, emitter.Position(), emitter.Rotation());
    // Attached after it has been placed, so the sound keeps its world position at the muzzle or
    // model and from then on moves with the carrier.
    sound->GetTransform()->SetParent(carrier.GameObject->GetTransform());
    sound->Play();
    return sound;
  }
};

}  // namespace

INSTALL("AudioInstaller.Install", 500, PointSoundSystem);

}  // namespace game
