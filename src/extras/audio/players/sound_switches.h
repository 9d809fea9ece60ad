#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_source.h"

namespace game {

class SoundPlayer;

// Components whose methods start and fade a sound. Events of prefabs call these methods.

class SoundFadeSwitch : public Behaviour {
 public:
  Ref<SoundPlayer> Player;
  FIELDS(Behaviour, Player)

  void FadeIn();
  void FadeOut();
};
class SoundPlaySwitch : public Behaviour {
 public:
  Ref<SoundPlayer> Player;
  FIELDS(Behaviour, Player)

  void Play();
  void SetStartDelay(float seconds);
};

/// Starts a sound, unless the sound is already playing: in `Awake`, or in `Start` if `UseSecondEntry` is set.
class AudioStartOnce : public Behaviour {
 public:
  Ref<AudioSource> Source;
  bool UseSecondEntry = false;
  FIELDS(Behaviour, Source, UseSecondEntry)

  void Awake() override { PlayIf(!UseSecondEntry); }
  void Start() override { PlayIf(UseSecondEntry); }

 private:
  void PlayIf(bool isItsTurn) const;
};

}  // namespace game
