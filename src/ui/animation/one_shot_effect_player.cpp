/*
 * Starts and ends an effect made of particles, two sounds and an animation. Play and PlayEnd each
 * stop the other's sound, so the two do not overlap, and then fire their own trigger.
 */
#include "ui/animation/one_shot_effect_player.h"

#include "platform/animation/animator.h"
#include "platform/audio/audio_source.h"
#include "platform/graphics/particles.h"
#include "services/boot/engine_access.h"

namespace game {

void OneShotEffectPlayer::Fire(std::string_view trigger) {
  Animator->ResetTrigger(trigger);
  Animator->SetTrigger(trigger);
}

void OneShotEffectPlayer::Play() {
  PlayParticles();
  StartSound->Play();
  EndSound->Stop();
  Fire(StartTrigger);
}

void OneShotEffectPlayer::PlayEnd() {
  // Ending an effect that is already in one of its end states would restart the closing sound.
  if (IsEnding()) return;
  StartSound->Stop();
  EndSound->Play();
  Fire(EndTrigger);
}

bool OneShotEffectPlayer::IsEnding() const {
  AnimatorStateInfo state = Animator->GetCurrentAnimatorStateInfo(0);
  return state.IsName(EndStateA) || state.IsName(EndStateB);
}

void OneShotEffectPlayer::PlayParticles() {
  for (auto& system : Particles) system->Play();
}

void OneShotEffectPlayer::SendSignal() { EngineAccess::SendEventToOwnEntity<EffectPlayedEvent>(Target); }

}  // namespace game
