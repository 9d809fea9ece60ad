/*
 * Plays the contact sounds of a vehicle: two loops for rolling and scraping, and one sound for
 * crashes. Attach creates the players and adds a ContactRecorder and a VehicleImpactSound to the
 * hull. The recorder stores the last touched collider during physics callbacks, UpdateRolling
 * turns it into a crossfade of the loops after a fixed step, and ContactEvent fades them out.
 * Crashes take a shorter way, from OnCollisionEnter straight to the player, with velocities
 * sampled in earlier steps. Both components are switched off while the vehicle is destroyed.
 */
#include "audio/vehicle/contact_sounds.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/effects/surface_effects.h"
#include "framework/system.h"
#include "model/scenes/scene_constants.h"
#include "model/vehicle/model_objects.h"
#include "platform/core/mathf.h"
#include "platform/physics/physics.h"
#include "services/boot/engine_access.h"
#include "services/math/game_layers.h"
#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(VehicleSoundPlayers);
REGISTER(ContactRecorder);
REGISTER(VehicleImpactSound);

static constexpr int ContactLayer = ObjectLayers::ContactSounds, GroundLayer = ObjectLayers::Ground,
                     VehicleLayer = ObjectLayers::Vehicles;

void ContactRecorder::Record(const Ref<Collider>& other) {
  // A disabled recorder ignores contacts, so that a destroyed vehicle does not start its loops
  // again.
  if (!Enabled()) return;
  Pending = true;
  Other = other;
}
void ContactRecorder::OnTriggerExit(const Ref<Collider>& other) {
  // Leaving any collider but the last recorded one changes nothing. If the vehicle still touches
  // something else after this exit, the next OnTriggerStay sets `Pending` again and the loops
  // return.
  if (Pending && Other == other) SendAndClear();
}
void ContactRecorder::SendAndClear() {
  Pending = false;
  // The shared pointer keeps the entity in memory but not in the game, so it may have been removed
  // by now.
  if (Entity->IsAlive()) EngineAccess::SendEvent(ContactEvent(), *Entity);
}

void VehicleImpactSound::Setup(const Ref<SoundPlayer>& newPlayer, const Ref<Rigidbody>& newBody, float newHalfLength,
                               float newMinSq, float newMaxSq) {
  player = newPlayer;
  body = newBody;
  halfLength = newHalfLength;
  minSq = newMinSq;
  maxSq = newMaxSq;
}
void VehicleImpactSound::SampleVelocities() {
  // Two samples are kept because a collision has already changed the body's velocity when its
  // callback runs. Both are zero after OnEnable, so a contact in the first step, such as on
  // appearing, has no speed to make a sound from.
  previous = current;
  current = {body->Velocity(), body->AngularVelocity()};
}

float VehicleImpactSound::VolumeForSpeed(const Vector3& velocity, float minSq, float maxSq) {
  // The volume grows with the square of the speed. With limits of 25 and 225, 5 m/s is silent, 10
  // m/s gives (100 - 25) / 200 = 0.375, and 15 m/s or more gives 1.
  return Mathf::Clamp01((velocity.SqrMagnitude() - minSq) / (maxSq - minSq));
}

void VehicleImpactSound::OnCollisionEnter(const Collision& collision) {
  if (!Enabled() || !player) return;
  const bool wasPlaying = player->Source->IsPlaying();
  // A crash with a volume of 0.1 or more is left to finish. A quieter one may still give way to a
  // louder one, which PlayImpact decides once the new volume is known.
  if (wasPlaying && player->MaxVolume >= 0.1f) return;
  const Vector3 velocity = previous.Linear + previous.Angular * halfLength;
  if (auto normal = FindNormal(collision, velocity)) PlayImpact(velocity, *normal, wasPlaying);
}

/// Returns the normal of the surface that was hit most directly. Other vehicles have priority over walls.
std::optional<Vector3> VehicleImpactSound::FindNormal(const Collision& collision, const Vector3& velocity) const {
  struct Candidate {
    std::optional<Vector3> Normal;
    float Angle = 0;
    void Offer(const Vector3& normal, float angle) {
      // The smaller angle wins, and of equal ones the first.
      if (!Normal || angle < Angle) *this = {normal, angle};
    }
  } vehicle, wall;
  // The angle to this direction is 0 degrees for a surface hit head-on and near 90 for one that is
  // only scraped.
  const Vector3 against = -velocity.Normalized(), place = GetTransform()->Position();
  for (int i = 0; i < std::min(collision.ContactCount(), 2); ++i) {
    const CollisionContact& contact = collision.Contacts[i];
    const Ref<Collider>& other = contact.OtherCollider;
    if (!other) continue;
    // The ray runs from the vehicle to the contact and 0.25 m beyond, to be sure to reach the
    // surface: for a contact 3 m away, it is 3.25 m long.
    const Vector3 way = contact.Point - place;
    RaycastHit hit;
    // The ray misses contacts on an edge of the collider, such as those between hulls of the same height.
    const bool isHit = other->Raycast(Ray(place, way), hit, way.Magnitude() + 0.25f);
    const Vector3 normal = isHit ? hit.Normal : contact.Normal;
    const int layer = other->GetGameObject()->Layer;
    const float angle = Vector3::Angle(against, normal);
    // Ground counts as a wall only if its normal is at least 45 degrees from upright. A slope of
    // 30 degrees therefore makes no crash, while a vertical wall, at 90 degrees, does.
    if (layer == VehicleLayer) {
      vehicle.Offer(normal, angle);
    } else if (layer == GroundLayer && !other->GetGameObject()->CompareTag(SceneConstants::ObjectTag) &&
               Vector3::Angle(normal, Vector3::Up) >= 45) {
      wall.Offer(normal, angle);
    }
  }
  // Empty if no contact qualified, in which case no crash is played.
  return vehicle.Normal ? vehicle.Normal : wall.Normal;
}

void VehicleImpactSound::PlayImpact(const Vector3& velocity, const Vector3& normal, bool wasPlaying) {
  // Only the part of the velocity along the normal counts: a vehicle that scrapes along a wall at
  // 20 m/s and moves towards it at 2 m/s crashes with 2 m/s, a squared speed of 4.
  const float volume = VolumeForSpeed(Vector3::Project(velocity, normal), minSq, maxSq);
  // Written this way, the test also rejects NaN, which the division in VolumeForSpeed can yield
  // when both limits are equal.
  if (!(volume > 0) || (wasPlaying && player->MaxVolume >= volume)) return;
  player->StopNow();
  player->SetMaxVolume(volume);
  player->PlayNow();
}

namespace {

class VehicleContactSoundSystem : public EntityLookup {
 public:
  struct ShownNode : Node {
    Has<VehicleSoundPlayers> Sounds;
    Has<PartsShownMarker> IsThere;
    Has<SceneObjectComponent> Model;
    Has<BodyObjectComponent> Hull;
    Has<BodyCollidersComponent> Colliders;
    Has<RigidbodyComponent> Body;
  };
  struct RollingNode : Node {
    Has<VehicleSoundPlayers> Sounds;
    Has<ContactSoundLink> Link;
    Has<RigidbodyComponent> Body;
  };
  // Includes the link, so Disable and Enable run only for vehicles that Attach has finished.
  struct DeadNode : RollingNode {
    Has<DestroyedComponent> IsDead;
  };

  VehicleContactSoundSystem() {
    On<&VehicleContactSoundSystem::Attach>();
    On<&VehicleContactSoundSystem::UpdateRolling>();
    On<&VehicleContactSoundSystem::EndContact>();
    On<&VehicleContactSoundSystem::Disable>();
    On<&VehicleContactSoundSystem::Enable>();
  }

  void Attach(ComponentAddedEvent&, ShownNode& vehicle) {
    VehicleSoundPlayers& sounds = *vehicle.Sounds;
    const Ref<Transform> place = vehicle.Model->GameObject->GetTransform();
    sounds.FirstLoop = InstantiateUnder(sounds.FirstLoopPrefab, place);
    sounds.SecondLoop = InstantiateUnder(sounds.SecondLoopPrefab, place);
    sounds.Impact = InstantiateUnder(sounds.ImpactPrefab, place);

    const BoxCollider& bounds = *vehicle.Colliders->BoundsCollider;
    Ref<ContactRecorder> recorder = AddRecorder(*vehicle.Hull->GameObject, bounds);
    // Needed before the first contact ends, because SendAndClear uses the entity without a check.
    recorder->Entity = vehicle.Entity->Share();
    Ref<VehicleImpactSound> impact = vehicle.Hull->GameObject->AddComponent<VehicleImpactSound>();
    // Must follow the creation directly, since FixedUpdate reads the body without a check.
    impact->Setup(sounds.Impact, vehicle.Body->Rigidbody, bounds.Size.Z / 2, sounds.ImpactMinSq, sounds.ImpactMaxSq);
    vehicle.Entity->AddComponentOf<ContactSoundLink>([&](auto& link) {
      link.Recorder = recorder;
      link.ImpactSound = impact;
    });
  }

  void UpdateRolling(AfterFixedStepEvent&, RollingNode& vehicle) {
    const Ref<ContactRecorder>& recorder = vehicle.Link->Recorder;
    // `Pending` stays set as long as the contact lasts, so the loop and its volume follow the
    // surface and speed in every step.
    if (!recorder || !recorder->Pending) return;
    VehicleSoundPlayers& sounds = *vehicle.Sounds;
    // If the touched object was destroyed, `Other` is empty and the kind is 0, so the loops fade
    // out even though `Pending` is still set.
    const int surface = recorder->Other ? SurfaceKind(*recorder->Other, *vehicle.Link) : 0;
    if (surface == 4) {
      SwitchLoop(sounds.FirstLoop, sounds.SecondLoop, sounds, vehicle.Body->Rigidbody->Velocity());
    } else if (surface == 5) {
      SwitchLoop(sounds.SecondLoop, sounds.FirstLoop, sounds, vehicle.Body->Rigidbody->Velocity());
    } else {
      FadeOutLoops(sounds);
    }
  }
  void EndContact(ContactEvent&, RollingNode& vehicle) { FadeOutLoops(*vehicle.Sounds); }

  void Disable(ComponentAddedEvent&, DeadNode& vehicle) {
    FadeOutLoops(*vehicle.Sounds);
    Switch(*vehicle.Link, false);
  }
  void Enable(ComponentRemovedEvent&, DeadNode& vehicle) { Switch(*vehicle.Link, true); }

 private:
  static Ref<SoundPlayer> InstantiateUnder(const Ref<SoundPlayer>& prefab, const Ref<Transform>& parent) {
    Ref<SoundPlayer> player = Object::Instantiate(prefab);
    SceneObjectUtil::AttachAndReset(player->GetTransform(), parent);
    return player;
  }

  /// Adds a trigger that is a little larger than the hull, so that it touches the ground.
  static Ref<ContactRecorder> AddRecorder(GameObject& hull, const BoxCollider& bounds) {
    Ref<ContactRecorder> recorder;
    hull.Child("Contacts", [&](GameObject& object) {
      object.Layer = ContactLayer;
      Ref<BoxCollider> box = object.AddComponent<BoxCollider>();
      box->IsTrigger = true;
      box->Center = bounds.Center;
      // Adds 0.1 m to each dimension, so the trigger reaches 0.05 m beyond each face.
      box->Size = bounds.Size + Vector3::One * 0.1f;
      recorder = object.AddComponent<ContactRecorder>();
    });
    return recorder;
  }

  /// Returns 4 for hard surfaces and other vehicles, 5 for soft ground, or another kind that has no sound.
  static int SurfaceKind(const Collider& other, ContactSoundLink& link) {
    // AddRecorder puts its triggers on this layer, so vehicles that touch recognise each other by
    // them.
    if (other.GetGameObject()->Layer == ContactLayer) return 4;
    // The search runs once per vehicle and its result is kept. While there is no table, it is
    // repeated at the next check and the kind is 0.
    if (!link.Surfaces) link.Surfaces = Object::FindObjectOfType<SurfaceEffectTable>();
    Ref<SurfaceEffectVariant> surface = link.Surfaces ? link.Surfaces->Select(other.GetTransform(), {}) : nullptr;
    return surface ? surface->Kind : 0;
  }

  static void SwitchLoop(const Ref<SoundPlayer>& in, const Ref<SoundPlayer>& out, const VehicleSoundPlayers& sounds,
                         const Vector3& velocity) {
    if (!in || !out) return;
    // Runs again in each step of a contact, so the volume follows the speed. At or below LoopMinSq
    // the loop goes on at volume 0.
    in->SetMaxVolume(VehicleImpactSound::VolumeForSpeed(velocity, sounds.LoopMinSq, sounds.LoopMaxSq));
    in->FadeIn();
    out->FadeOut();
  }
  static void FadeOutLoops(const VehicleSoundPlayers& sounds) {
    if (sounds.FirstLoop) sounds.FirstLoop->FadeOut();
    if (sounds.SecondLoop) sounds.SecondLoop->FadeOut();
  }
  static void Switch(const ContactSoundLink& link, bool on) {
    if (link.ImpactSound) link.ImpactSound->SetEnabled(on);
    if (link.Recorder) link.Recorder->SetEnabled(on);
    // A disabled recorder no longer clears this by itself in time, and UpdateRolling would start
    // the loops again from the old contact.
    if (link.Recorder && !on) link.Recorder->Pending = false;
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, VehicleContactSoundSystem);

}  // namespace game
