#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_settings.h"

namespace game {

/// Holds all sound of the game.
struct AudioListenerPause {
  static void Pause() { AudioListener::Pause = true; }
  static void Resume() { AudioListener::Pause = false; }
};

}  // namespace game
