#pragma once

#include "audio/players/sound_player.h"

namespace game {

/// Has methods with which buttons and animation clips control a sound player.
class SoundHook : public Behaviour {
 public:
  Ref<SoundPlayer> Player;
  FIELDS(Behaviour, Player)
  void PlayThenFade() const;
  void Stop() const { Player->SetState(SoundPlayerState::Stopped); }
  void SetFadeOutTime(float seconds) const { Player->SetFadeOutTime(seconds); }
};

}  // namespace game
