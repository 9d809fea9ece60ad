#pragma once

#include "framework/entity.h"
#include "framework/event.h"

namespace platform {
class Animator;
class AudioSource;
class ParticleSystem;
}  // namespace platform

namespace game {

struct EffectPlayedEvent : EcsEvent {};

/// Plays an effect of particles, a sound and an animation. `PlayEnd` plays its closing sound and animation.
class OneShotEffectPlayer : public Behaviour {
 public:
  static constexpr std::string_view StartTrigger = "Start", EndTrigger = "End";

  Ref<platform::Animator> Animator;
  std::vector<Ref<ParticleSystem>> Particles;
  Ref<AudioSource> StartSound, EndSound;
  std::string EndStateA, EndStateB;
  FIELDS(Behaviour, Animator, Particles, StartSound, EndSound, EndStateA, EndStateB)

  std::shared_ptr<IEntity> Target;

  void Play();
  void PlayEnd();
  bool IsEnding() const;
  void PlayParticles();
  void SendSignal();

 private:
  void Fire(std::string_view trigger);
};

}  // namespace game
