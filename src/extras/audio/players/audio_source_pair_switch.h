/*
 * Stops one source before it starts the other, so that a switch replaces the sound. Both
 * references must be set before either method is called.
 */
#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_source.h"

namespace game {

/// Plays one of two sounds.
class AudioSourcePairSwitch : public Behaviour {
 public:
  Ref<AudioSource> First, Second;
  FIELDS(Behaviour, First, Second)

  void PlayFirst() { Switch(Second, First); }
  void PlaySecond() { Switch(First, Second); }

 private:
  static void Switch(const Ref<AudioSource>& from, const Ref<AudioSource>& to) {
    from->Stop();
    to->Play();
  }
};

}  // namespace game
