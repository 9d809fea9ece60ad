/*
 * Switches the player to Playing and directly afterwards to FadingOut.
 */
#include "extras/audio/players/sound_hook.h"

namespace game {

void SoundHook::PlayThenFade() const {
  Player->SetState(SoundPlayerState::Playing);
  Player->SetState(SoundPlayerState::FadingOut);
}

}  // namespace game
