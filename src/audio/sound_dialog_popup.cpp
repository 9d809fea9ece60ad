/*
 * Opens the dialog, then plays the popup sound from its start if menu sounds are enabled.
 */
#include "audio/sound_dialog_popup.h"

#include "audio/menu_sounds.h"

namespace game {

void SoundDialogPopup::Open() {
  DialogPopup::Open();
  Ref<MenuSoundSet> sounds = MenuSoundSet::Get();
  if (!sounds->Enabled()) return;
  sounds->PopupOpens()->Stop();
  sounds->PopupOpens()->Play();
}

}  // namespace game
