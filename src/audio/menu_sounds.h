#pragma once

#include "platform/ui/event_handlers.h"
#include "ui/animation/persistent_sound.h"

namespace game {

/// Of buttons and whatever else is clicked.
class ClickSound : public PersistentSound, public IPointerClickHandler {
 public:
  bool Muted = false;
  FIELDS(PersistentSound, Muted)

  void Play() { Replay(); }
  void PlayIfInteractable();
  void OnPointerClick(PointerEventData*) override {
    if (!Muted) Replay();
  }

 protected:
  std::string NameSuffix() const override { return "click"; }
};

/// Sounds while the Home key is held.
class HoverSound : public PersistentSound {
 public:
  bool Flag = false;
  FIELDS(PersistentSound, Flag)

  void PlayWhenKey();
  void PlayWhenFlagAndKey();

 protected:
  std::string NameSuffix() const override { return "hover"; }
};

/// The sounds that all menus share, below the persistent root.
class MenuSoundSet : public Behaviour {
 public:
  std::vector<Ref<AudioSource>> Sounds;
  FIELDS(Behaviour, Sounds)

  const Ref<AudioSource>& PopupOpens() const { return At(Sounds, 0); }
  const Ref<AudioSource>& Selection() const { return At(Sounds, 1); }
  static Ref<MenuSoundSet> Get();  // made when it is first asked for
};

}  // namespace game
