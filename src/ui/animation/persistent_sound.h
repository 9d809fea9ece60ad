#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_source.h"

namespace game {

/// Holds the object that is kept when the scene changes.
struct PersistentRoot {
  static Ref<Transform> Get();  // created by the first call
};

/// Plays a menu sound that continues while its screen is hidden: the sound's source is below the persistent root. The
/// source is destroyed with this behaviour.
class PersistentSound : public Behaviour {
 public:
  Ref<AudioClip> Clip;
  Ref<AudioSource> SourcePrefab;
  FIELDS(Behaviour, Clip, SourcePrefab)

  Ref<AudioSource> Source;

  void Replay();  // plays the sound from the beginning

  void Start() override;
  void OnApplicationQuit() override { destroyWithOwner = false; }
  void OnDestroy() override;

 protected:
  virtual std::string NameSuffix() const = 0;
  void EnsureSource();

 private:
  bool destroyWithOwner = false;
};

}  // namespace game
