#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_settings.h"

namespace game {

/// Pauses all sounds of the game.
struct AudioListenerPause {
  static void Pause() { AudioListener::Pause = true; }
  static void Resume() { AudioListener::Pause = false; }
};

}  // namespace game
