#pragma once

#include "audio/mixing/audio_fader.h"
#include "framework/component.h"
#include "framework/event.h"

namespace game {

/// The background sound of a place: an intro, if any, then a loop.
struct AmbientAudioProfile : Described {
  Ref<AudioClip> IntroClip, LoopClip;
  FIELDS(Described, IntroClip, LoopClip)

  bool IsAssigned() const { return static_cast<bool>(LoopClip); }
};

/// The one that the present lighting of the map asks for.
struct AmbientAudioProfiles {
  static const std::shared_ptr<AmbientAudioProfile>& Current();  // may be none
  static void SetCurrent(std::shared_ptr<AmbientAudioProfile> profile);
  static EngineEvent<>& Changed();
};

/// Plays the clips of the current profile, its own where there is none.
class AmbientLoopPlayer : public Behaviour {
 public:
  Ref<AudioFader> IntroFader, LoopFader;
  Ref<AudioFader> LayerFader;  // beside a loop that starts without intro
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

/// On the root of an ambient prefab. Goes when both of its parts have gone.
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

// Entities.

/// Beside the scene's mixer.
struct AmbientSoundSettings : PlainComponent {
  Ref<AmbientSoundController> MapPrefab, MenuPrefab;
  int FirstSnapshot = 0, SecondSnapshot = 1;                  // clear, and muffled
  float TransitionTime = 1, FlagDelay = 0.2f, StopDelay = 0;  // seconds
  std::string LightingMode;                                   // of maps whose player has not chosen one
  FIELDS(PlainComponent, MapPrefab, MenuPrefab, FirstSnapshot, SecondSnapshot, TransitionTime, FlagDelay, StopDelay,
         LightingMode)
};

/// On a map or a menu.
struct AmbientSoundComponent : PlainComponent {
  Ref<AmbientSoundController> Controller;
  FIELDS(PlainComponent, Controller)
};
struct AmbienceWantedMarker : PlainComponent {};  // goes with the start
struct AmbiencePlayingMarker : PlainComponent {};
struct AmbienceIntroMarker : PlainComponent {};  // the intro was played

/// Ends the ambience of the map or menu that it goes to.
struct AmbienceEndEvent : EcsEvent {};
/// To the settings: whether the scene sounds clear or muffled.
struct SoundClarityEvent : EcsEvent {
  explicit SoundClarityEvent(bool isClear = true) : IsClear(isClear) {}
  bool IsClear;
  FIELDS(EcsEvent, IsClear)
};

}  // namespace game
