#pragma once

#include "audio/mixing/audio_fader.h"
#include "framework/component.h"
#include "platform/physics/collider.h"

namespace game {

class SoundZoneManager;

/// A sound that is registered with its manager while it is audible.
class ZoneSound : public SimpleAudioFader {
 public:
  Ref<SoundZoneManager> Owner;
  FIELDS(SimpleAudioFader, Owner)

  void Play();
  void FadeOut() { FadeOutAndStop(); }
  void OnFadedOut() override;
};

/// A sound for the area inside its colliders. Nothing collides with them.
class SoundZone : public ZoneSound {
 public:
  std::vector<Ref<Collider>> Colliders;
  FIELDS(ZoneSound, Colliders)

  void PrepareColliders();  // detaches them, so that they do not move with the manager
  void DestroyColliders();
  bool Contains(const Transform& place) const;
};

/// Follows a listener through the zones of a map, and plays the sound of the current zone.
class SoundZoneManager : public Behaviour {
 public:
  std::vector<Ref<SoundZone>> Zones;  // if zones overlap, the first one counts
  Ref<SoundZone> DefaultZone;         // used outside all zones
  FIELDS(Behaviour, Zones, DefaultZone)

  void Init(const Ref<Transform>& listener);
  void Shutdown();  // destroys the manager when the last sound has faded out
  const Ref<SoundZone>& Current() const { return current; }

  void Register(const Ref<ZoneSound>& sound) { active.Add(sound); }
  void Unregister(const Ref<ZoneSound>& sound) { active.Remove(sound); }
  void DestroyIfDone();

  void Update() override;

 private:
  Ref<SoundZone> FindZone() const;

  Ref<Transform> tracked;
  Ref<SoundZone> current;
  bool shuttingDown = false;
  OrderedSet<Ref<ZoneSound>> active;
};

/// In the scene of a map, on the same object as its EntityBehaviour.
struct SoundZonePrefab : Behaviour, IComponent {
  Ref<SoundZoneManager> Prefab;
  FIELDS(Behaviour, Prefab)
};
/// On the camera: the manager of the zones that it hears.
struct SoundZoneComponent : PlainComponent {
  Ref<SoundZoneManager> Manager;
  FIELDS(PlainComponent, Manager)
};

/// On the prefab of a battle object: its humming sound.
struct AttachedFaderPrefab : Behaviour {
  Ref<AudioFader> Prefab;
  FIELDS(Behaviour, Prefab)
};
struct AttachedFaderComponent : PlainComponent {
  Ref<AudioFader> Fader;
  FIELDS(PlainComponent, Fader)
};

}  // namespace game
