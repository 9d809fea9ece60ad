#pragma once

#include "audio/mixing/audio_fader.h"
#include "framework/component.h"
#include "platform/physics/collider.h"

namespace game {

class SoundZoneManager;

/// A sound that its manager knows of while it is heard.
class ZoneSound : public SimpleAudioFader {
 public:
  Ref<SoundZoneManager> Owner;
  FIELDS(SimpleAudioFader, Owner)

  void Play();
  void FadeOut() { FadeOutAndStop(); }
  void OnFadedOut() override;
};

/// Sounds inside of its colliders, which nothing collides with.
class SoundZone : public ZoneSound {
 public:
  std::vector<Ref<Collider>> Colliders;
  FIELDS(ZoneSound, Colliders)

  void PrepareColliders();  // they stay where they are when the manager moves
  void DestroyColliders();
  bool Contains(const Transform& place) const;
};

/// Follows a listener through the zones of a map, and plays that in which it is.
class SoundZoneManager : public Behaviour {
 public:
  std::vector<Ref<SoundZone>> Zones;  // the first one counts where they overlap
  Ref<SoundZone> DefaultZone;         // outside of all
  FIELDS(Behaviour, Zones, DefaultZone)

  void Init(const Ref<Transform>& listener);
  void Shutdown();  // goes when the last sound has faded out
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

// Entities.

/// In the scene of a map, beside its EntityBehaviour.
struct SoundZonePrefab : Behaviour, IComponent {
  Ref<SoundZoneManager> Prefab;
  FIELDS(Behaviour, Prefab)
};
/// On the camera that hears it.
struct SoundZoneComponent : PlainComponent {
  Ref<SoundZoneManager> Manager;
  FIELDS(PlainComponent, Manager)
};

/// On the prefab of a battle object that hums.
struct AttachedFaderPrefab : Behaviour {
  Ref<AudioFader> Prefab;
  FIELDS(Behaviour, Prefab)
};
struct AttachedFaderComponent : PlainComponent {
  Ref<AudioFader> Fader;
  FIELDS(PlainComponent, Fader)
};

}  // namespace game
