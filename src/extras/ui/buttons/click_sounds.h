#pragma once

#include "framework/component.h"
#include "platform/ui/event_handlers.h"

namespace platform {
class AudioSource;
struct PointerEventData;
}  // namespace platform

namespace game {

class PersistentSound;

/// Plays one of its sounds at random. Stops the previous sound first.
class RandomSound : public Behaviour, public IComponent, public IPointerClickHandler {
 public:
  std::vector<Ref<AudioSource>> Sources;
  FIELDS(Behaviour, Sources)

  void Play();
  void OnPointerClick(PointerEventData*) override { Play(); }

 private:
  Ref<AudioSource> current;
};

/// Has a method for buttons that plays a sound from the beginning.
class SoundButtonView : public Behaviour {
 public:
  Ref<PersistentSound> Sound;
  FIELDS(Behaviour, Sound)

  void Play();
};

/// Plays the sound when its entity is clicked.
class PanelSoundComponent : public Behaviour, public IComponent {
 public:
  Ref<PersistentSound> Sound;
  FIELDS(Behaviour, Sound)
};

}  // namespace game
