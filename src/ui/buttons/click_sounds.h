#pragma once

#include "framework/component.h"
#include "platform/ui/event_handlers.h"

namespace platform {
class AudioSource;
struct PointerEventData;
}  // namespace platform

namespace game {

class PersistentSound;

/// Plays one of its sounds, never two at once.
class RandomSound : public Behaviour, public IComponent, public IPointerClickHandler {
 public:
  std::vector<Ref<AudioSource>> Sources;
  FIELDS(Behaviour, Sources)

  void Play();
  void OnPointerClick(PointerEventData*) override { Play(); }

 private:
  Ref<AudioSource> current;
};

/// Lets a button play its sound from the start.
class SoundButtonView : public Behaviour {
 public:
  Ref<PersistentSound> Sound;
  FIELDS(Behaviour, Sound)

  void Play();
};

/// A click on its entity plays the sound.
class PanelSoundComponent : public Behaviour, public IComponent {
 public:
  Ref<PersistentSound> Sound;
  FIELDS(Behaviour, Sound)
};

}  // namespace game
