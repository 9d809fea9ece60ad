#pragma once

#include "audio/players/sound_player.h"
#include "framework/component.h"
#include "framework/entities/state_machine.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/graphics/property_values.h"

namespace game {

// To the entity of a global effect, when the effect enters the state in the event's name.
struct GlobalEffectOffEvent : EcsEvent {};
struct GlobalEffectAppearEvent : EcsEvent {};
struct GlobalEffectFullEvent : EcsEvent {};
struct GlobalEffectPulseEvent : EcsEvent {};
struct GlobalEffectVanishEvent : EcsEvent {};

/// An effect that spreads over the world from one place. All shaders can read its strength, radius, centre and flashes.
class GlobalShaderEffect : public Behaviour, public IComponent {
 public:
  enum : int { Off, Appearing, Full, Pulsing, Vanishing };

  float MaxRadius = 3000;  // metres
  float GrowSeconds = 15;
  float FadeInSeconds = 0.5f, FadeOutSeconds = 1.5f;
  float PulseMin = 0.25f;  // lowest strength while the effect pulses
  float FirstFlashDelay = 1, FlashRampStart = 0;
  float PulseSeconds = 20, PulsePeriod = 2;
  float TopPause = -1, BottomPause = 0.1f;  // seconds; a negative value means no pause
  float FlashHold = 0.5f, FlashRampSeconds = 1;
  float GlobalConstant = 1.1f;
  Ref<SoundPlayer> FlashSound, RampSound, EndSound, StartSound;
  FIELDS(Behaviour, MaxRadius, GrowSeconds, FadeInSeconds, FadeOutSeconds, PulseMin, FirstFlashDelay, FlashRampStart,
         PulseSeconds, PulsePeriod, TopPause, BottomPause, FlashHold, FlashRampSeconds, GlobalConstant, FlashSound,
         RampSound, EndSound, StartSound)

  static inline const PropertyId StrengthId = "_WorldEffectStrength", FlashId = "_WorldEffectFlash",
                                 PositionId = "_WorldEffectCentre", RadiusId = "_WorldEffectRadius",
                                 ConstantId = "_WorldEffectConstant";
  static inline PerRun<bool> AnyActive = false;

  std::shared_ptr<IEntity> Target;
  Ref<Transform> Centre;
  int State = Off;
  float Strength = 0, Radius = 0, FlashValue = 0;

  void Init(IEntity& target, const Ref<Transform>& centre);
  void Begin();
  void StartPulse() { SetState(Pulsing); }
  void StartVanish() { SetState(Vanishing); }
  void SetState(int state);

  void SetStrength(float value);  // clamps to 0..1
  void SetFlash(float value);     // clamps to 0..1
  void SetRadius(float value);    // clamps to 0..MaxRadius
  void PublishCentre();
  void StopFlashSounds();
  void Flash();

  void OnDisable() override;
  void Update() override;

 private:
  void Grow();
  void UpdateFlashes();
  void UpdatePulse();

  bool flashing = false, firstFlashPending = false, rising = false;
  float flashTimer = 0, pulseElapsed = 0, pauseTimer = 0;  // seconds
};

/// Shows an object while any global effect runs.
class GlobalEffectObjectSwitch : public Behaviour {
 public:
  Ref<GameObject> Object;
  FIELDS(Behaviour, Object)
  void Update() override;
};

/// Enlarges the bounds of an object's mesh, so that the object is always drawn.
class BoundsEnlarger : public Behaviour {
 public:
  Ref<GameObject> Object;
  FIELDS(Behaviour, Object)
  void Start() override;
};

// On the device, from the server.
struct WorldEffectOn : PlainComponent, SharedMarker {};
struct WorldEffectEnding : PlainComponent, SharedMarker {};

struct WorldEffectReady : PlainComponent {};
struct GlobalEffectStateComponent : StateMachineComponent {};
struct WorldEffectOffState : PlainComponent {};
struct WorldEffectAppearingState : PlainComponent {};
struct WorldEffectFullState : PlainComponent {};
struct WorldEffectPulsingState : PlainComponent {};
struct WorldEffectVanishingState : PlainComponent {};

}  // namespace game
