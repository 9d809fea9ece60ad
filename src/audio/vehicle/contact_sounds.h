#pragma once

#include "audio/players/sound_player.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "platform/physics/contacts.h"
#include "platform/physics/rigidbody.h"

namespace game {

class SurfaceEffectTable;

/// On a vehicle's model: the sounds of rolling, scraping and crashing. All limits are squared speeds in m/s.
struct VehicleSoundPlayers : Behaviour, IComponent {
  float LoopMinSq = 0, LoopMaxSq = 0;      // for silence and for full volume of the loops
  float ImpactMinSq = 0, ImpactMaxSq = 0;  // for silence and for full volume of crashes
  Ref<SoundPlayer> FirstLoopPrefab;        // on hard surfaces and other vehicles
  Ref<SoundPlayer> SecondLoopPrefab;       // on soft ground
  Ref<SoundPlayer> ImpactPrefab;
  FIELDS(Behaviour, LoopMinSq, LoopMaxSq, ImpactMinSq, ImpactMaxSq, FirstLoopPrefab, SecondLoopPrefab, ImpactPrefab)

  Ref<SoundPlayer> FirstLoop, SecondLoop, Impact;  // instances of the prefabs
};

/// To a vehicle: it no longer touches the object that it touched last.
struct ContactEvent : EcsEvent {};

/// On the same object as a trigger around the vehicle: stores what the trigger touches.
class ContactRecorder : public Behaviour, public ContactListener {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Entity;
  bool Pending = false;
  Ref<Collider> Other;

  void OnTriggerEnter(const Ref<Collider>& other) override { Record(other); }
  void OnTriggerStay(const Ref<Collider>& other) override { Record(other); }
  void OnTriggerExit(const Ref<Collider>& other) override;

 private:
  void Record(const Ref<Collider>& other);
  void SendAndClear();
};

/// On the vehicle's body: plays a crash. Its volume depends on the vehicle's speed towards the obstacle.
class VehicleImpactSound : public Behaviour, public ContactListener {
 public:
  FIELDS(Behaviour)
  void Setup(const Ref<SoundPlayer>& player, const Ref<Rigidbody>& body, float halfLength, float minSq, float maxSq);

  void OnEnable() override { ResetVelocities(); }
  void FixedUpdate() override { SampleVelocities(); }
  void OnCollisionEnter(const Collision& collision) override;

  static float VolumeForSpeed(const Vector3& velocity, float minSq, float maxSq);

 private:
  struct Velocities {
    Vector3 Linear, Angular;
  };
  void ResetVelocities() { current = previous = {}; }
  void SampleVelocities();
  std::optional<Vector3> FindNormal(const Collision& collision, const Vector3& velocity) const;
  void PlayImpact(const Vector3& velocity, const Vector3& normal, bool wasPlaying);

  Ref<SoundPlayer> player;
  Ref<Rigidbody> body;
  float halfLength = 0, minSq = 0, maxSq = 0;
  Velocities current, previous;  // in the last two steps
};

struct ContactSoundLink : PlainComponent {
  Ref<ContactRecorder> Recorder;
  Ref<VehicleImpactSound> ImpactSound;
  Ref<SurfaceEffectTable> Surfaces;  // the surfaces of the current map
  FIELDS(PlainComponent, Recorder, ImpactSound, Surfaces)
};

}  // namespace game
