/*
 * Looks the text up at each Show, so a changed Key takes effect at the next call.
 */
#include "ui/popups/localized_text_popup.h"

#include "ui/popups/text_popup.h"

namespace game {

void LocalizedTextPopup::Show() { GetComponent<TextPopupView>()->ShowText(Key.Text()); }

}  // namespace game
