/*
 * Plays the sounds of clicks, popups and the Home key in menus. MenuSoundSet::Get builds one set
 * of sources on the persistent root, and later calls find it there again. A ClickSound without a
 * prefab or source borrows its click from that set at the first play. AddClick, registered as the
 * ClickedControls::Built hook, gives controls such a component.
 */
#include "audio/menu/menu_sounds.h"

#include "audio/players/sound_prefabs.h"
#include "battle/input/cursor_rules.h"
#include "framework/system.h"
#include "platform/machine/input.h"
#include "platform/ui/selectable.h"
#include "ui/building/clicked_controls.h"
#include "ui/building/ui_ext.h"

namespace game {

REGISTER(ClickSound);
REGISTER(HoverSound);
REGISTER(MenuSoundSet);

static void AddClick(GameObject& control) { control.AddComponent<ClickSound>(); }
// The comma operator assigns the hook while static objects are initialized, and then yields true.
// The variable exists only for this effect.
[[maybe_unused]] static const bool isClickHeard = (ClickedControls::Built = &AddClick, true);

// Without a prefab there is nothing to set up yet, because Play fetches the shared click.
void ClickSound::Start() {
  if (SourcePrefab) PersistentSound::Start();
}
void ClickSound::Play() {
  if (!SourcePrefab && !Source) Source = MenuSoundSet::Get()->Click();
  Replay();
}
void ClickSound::PlayIfInteractable() {
  if (UiExt::IsButtonInteractable(*this)) Play();
}
/// Plays no sound for a disabled control.
void ClickSound::OnPointerClick(PointerEventData*) {
  const Ref<Selectable> control = GetComponent<Selectable>();
  if (!Muted && (!control || control->IsInteractable())) Play();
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
    // The order must match PopupOpens, Selection and Click, which read entries 0, 1 and 2.
    set->Sounds = {AddSound(sounds, {"PopupOpens", 0.6f, group}), AddSound(sounds, {"Selection", 0.3f, group}),
                   AddSound(sounds, {"Click", 0.2f, group})};
  });
  return set;
}

void MenuSoundSet::AnnouncePopup() const {
  if (!Enabled()) return;
  PopupOpens()->Stop();
  PopupOpens()->Play();
}

namespace {

/// Plays the sound of a new dialog when the game asks whether to leave the battle.
class LeaveQuestionSoundSystem : public EntityLookup {
 public:
  LeaveQuestionSoundSystem() { On<&LeaveQuestionSoundSystem::Announce>(); }
  void Announce(ComponentAddedEvent&, NodeWith<DialogOpenMarker>&) { MenuSoundSet::Get()->AnnouncePopup(); }
};

}  // namespace

INSTALL("AudioInstaller.Install", 500, LeaveQuestionSoundSystem);

}  // namespace game
