#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_source.h"

namespace game {

/// The object that scene changes leave alone.
struct PersistentRoot {
  static Ref<Transform> Get();  // made when it is first asked for
};

/// A sound of the menus. Its source stands below the persistent root, so that it goes on when the screen closes.
class PersistentSound : public Behaviour {
 public:
  Ref<AudioClip> Clip;
  Ref<AudioSource> SourcePrefab;
  FIELDS(Behaviour, Clip, SourcePrefab)

  Ref<AudioSource> Source;

  void Replay();  // from the beginning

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
