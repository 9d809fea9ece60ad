#pragma once

#include "platform/audio/audio_settings.h"
#include "framework/framework.h"

namespace game {

/// Holds all sound of the game.
struct AudioListenerPause {
  static void Pause() { AudioListener::Pause = true; }
  static void Resume() { AudioListener::Pause = false; }
};

}  // namespace game
