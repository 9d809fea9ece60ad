#include "ui/popups/localized_text_popup.h"

#include "ui/popups/menu_notices.h"

namespace game {

void LocalizedTextPopup::Show() { GetComponent<TextPopupView>()->ShowText(Key.Text()); }

}  // namespace game
