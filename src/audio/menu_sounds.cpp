/*
 * Replays click and hover sounds under their conditions, and keeps the menus' shared sources on
 * the persistent root, where Get creates them once and finds them afterwards.
 */
#include "audio/menu_sounds.h"

#include "audio/sound_prefabs.h"
#include "platform/machine/input.h"
#include "ui/building/ui_ext.h"

namespace game {

REGISTER(ClickSound);
REGISTER(HoverSound);
REGISTER(MenuSoundSet);

void ClickSound::PlayIfInteractable() {
  if (UiExt::IsButtonInteractable(*this)) Replay();
}

void HoverSound::PlayWhenKey() {
  if (Input::GetKey(KeyCode::Home)) Replay();
}
void HoverSound::PlayWhenFlagAndKey() {
  if (Flag) PlayWhenKey();
}

Ref<MenuSoundSet> MenuSoundSet::Get() {
  GameObject& root = *PersistentRoot::Get()->GetGameObject();
  if (Ref<MenuSoundSet> set = root.GetComponent<MenuSoundSet>()) return set;
  Ref<MenuSoundSet> set = root.AddComponent<MenuSoundSet>();
  const Ref<AudioMixerGroup>& group = GameMixers::Get().MenuSounds;
  root.Child("MenuSounds", [&](GameObject& sounds) {
    // The order must match the accessors: PopupOpens reads entry 0 and Selection entry 1.
    set->Sounds = {AddSound(sounds, {"PopupOpens", 0.6f, group}), AddSound(sounds, {"Selection", 0.3f, group})};
  });
  return set;
}

}  // namespace game
