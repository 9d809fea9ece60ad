#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_source.h"

namespace game {

/// Plays a sound from the beginning, without a fade.
struct AudioRestartExtensions {
  static void Restart(AudioSource& source) {
    source.Stop();
    source.Play();
  }
  /// For everything that has a `Source`, such as faders, players and the sounds of menus.
  template <class Sound>
  static void Restart(const Sound& sound) {
    Restart(*sound.Source);
  }
};

}  // namespace game
