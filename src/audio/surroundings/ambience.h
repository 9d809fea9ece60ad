#pragma once

#include "audio/mixing/audio_fader.h"
#include "framework/component.h"
#include "framework/event.h"

namespace game {

/// The background sound of a place: an optional intro, then a loop.
struct AmbientAudioProfile : Described {
  Ref<AudioClip> IntroClip, LoopClip;
  FIELDS(Described, IntroClip, LoopClip)

  bool IsAssigned() const { return static_cast<bool>(LoopClip); }
};

/// The profile for the current lighting of the map.
struct AmbientAudioProfiles {
  static const std::shared_ptr<AmbientAudioProfile>& Current();  // can be null
  static void SetCurrent(std::shared_ptr<AmbientAudioProfile> profile);
  static EngineEvent<>& Changed();
};

/// Plays the clips of the current profile. Without a profile, it plays its own clips.
class AmbientLoopPlayer : public Behaviour {
 public:
  Ref<AudioFader> IntroFader, LoopFader;
  Ref<AudioFader> LayerFader;  // plays together with a loop that starts without an intro
  FIELDS(Behaviour, IntroFader, LoopFader, LayerFader)

  void Play(bool withIntro);
  void Stop();

  void Awake() override;
  void OnDestroy() override;

 private:
  void ApplyProfileClips();
  void OnProfileChanged();
  static void SetClip(AudioSource& source, const Ref<AudioClip>& clip);

  enum class State : std::int32_t { New, Playing, Stopped };
  State state = State::New;
  Ref<AudioClip> defaultIntroClip, defaultLoopClip;
};

/// On the root of an ambient prefab. Destroys its object after `MainFader` and `LoopPlayer` were destroyed.
class AmbientSoundController : public Behaviour {
 public:
  Ref<AudioFader> MainFader;
  Ref<AmbientLoopPlayer> LoopPlayer;
  FIELDS(Behaviour, MainFader, LoopPlayer)

  void Play(bool withIntro);
  void Stop();
  void Update() override { DestroyWhenEmpty(); }

 private:
  void DestroyWhenEmpty();
};

/// On the entity with the scene's mixer.
struct AmbientSoundSettings : PlainComponent {
  Ref<AmbientSoundController> MapPrefab, MenuPrefab;
  int FirstSnapshot = 0, SecondSnapshot = 1;                  // for clear and for muffled sound
  float TransitionTime = 1, FlagDelay = 0.2f, StopDelay = 0;  // seconds
  std::string LightingMode;                                   // for maps, if the player has not chosen a mode
  FIELDS(PlainComponent, MapPrefab, MenuPrefab, FirstSnapshot, SecondSnapshot, TransitionTime, FlagDelay, StopDelay,
         LightingMode)
};

/// On a map or a menu: its background sound.
struct AmbientSoundComponent : PlainComponent {
  Ref<AmbientSoundController> Controller;
  FIELDS(PlainComponent, Controller)
};
struct AmbienceWantedMarker : PlainComponent {};  // removed when the ambience starts
struct AmbiencePlayingMarker : PlainComponent {};
struct AmbienceIntroMarker : PlainComponent {};  // the intro was already played

/// To a map or a menu: ends its ambience.
struct AmbienceEndEvent : EcsEvent {};
/// To the settings: whether the scene sounds clear or muffled.
struct SoundClarityEvent : EcsEvent {
  explicit SoundClarityEvent(bool isClear = true) : IsClear(isClear) {}
  bool IsClear;
  FIELDS(EcsEvent, IsClear)
};

}  // namespace game
