#pragma once

#include "audio/mixing/audio_fader.h"

namespace game {

/// A sound of an effect. Its object is destroyed shortly after the sound has faded out.
class SoundInstance : public SimpleAudioFader {
 public:
  FIELDS(SimpleAudioFader)
  void OnFadedOut() override { StopAndDestroy(); }
  void StopAndDestroy() {
    constexpr float afterglow = 0.3f;  // seconds
    Source->Stop();
    Object::Destroy(GetGameObject(), afterglow);
    StopFade();
  }
};

}  // namespace game
