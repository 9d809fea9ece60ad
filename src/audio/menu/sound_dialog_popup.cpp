/*
 * Opens the dialog as its base class does, then plays the popup sound shared by all menus.
 */
#include "audio/menu/sound_dialog_popup.h"

#include "audio/menu/menu_sounds.h"

namespace game {

void SoundDialogPopup::Open() {
  DialogPopup::Open();
  MenuSoundSet::Get()->AnnouncePopup();
}

}  // namespace game
