#pragma once

#include "platform/ui/event_handlers.h"
#include "ui/animation/persistent_sound.h"

namespace game {

/// Plays a sound when a control is clicked. Without a sound of its own, it plays the click of all menus.
class ClickSound : public PersistentSound, public IPointerClickHandler {
 public:
  bool Muted = false;
  FIELDS(PersistentSound, Muted)

  void Play();
  void PlayIfInteractable();
  void OnPointerClick(PointerEventData*) override;
  void Start() override;

 protected:
  std::string NameSuffix() const override { return "click"; }
};

/// Plays a sound, but only while the Home key is held.
class HoverSound : public PersistentSound {
 public:
  bool Flag = false;
  FIELDS(PersistentSound, Flag)

  void PlayWhenKey();
  void PlayWhenFlagAndKey();

 protected:
  std::string NameSuffix() const override { return "hover"; }
};

/// The sounds that all menus share. On the persistent root object.
class MenuSoundSet : public Behaviour {
 public:
  std::vector<Ref<AudioSource>> Sounds;
  FIELDS(Behaviour, Sounds)

  const Ref<AudioSource>& PopupOpens() const { return At(Sounds, 0); }
  const Ref<AudioSource>& Selection() const { return At(Sounds, 1); }
  const Ref<AudioSource>& Click() const { return At(Sounds, 2); }
  void AnnouncePopup() const;      // restarts the sound, unless the component is disabled
  static Ref<MenuSoundSet> Get();  // created at the first call
};

}  // namespace game
