/*
 * Forwards simple calls to a sound player or an audio source.
 */
#include "extras/audio/players/sound_switches.h"

#include "audio/players/sound_player.h"

namespace game {

REGISTER(SoundFadeSwitch);
REGISTER(SoundPlaySwitch);

void SoundFadeSwitch::FadeIn() { Player->FadeIn(); }
void SoundFadeSwitch::FadeOut() { Player->FadeOut(); }
void SoundPlaySwitch::Play() { Player->PlayNow(); }
void SoundPlaySwitch::SetStartDelay(float seconds) { Player->StartDelay = seconds; }

// Awake and Start pass opposite conditions, so only one of them can start the source.
void AudioStartOnce::PlayIf(bool isItsTurn) const {
  if (isItsTurn && !Source->IsPlaying()) Source->Play();
}

}  // namespace game
