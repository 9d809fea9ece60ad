/*
 * Looks the text up and sets it before activating the object, so it does not appear with an old
 * text.
 */
#include "ui/text/localized_text_view.h"

#include "platform/ui/text.h"

namespace game {

void LocalizedTextView::Show() {
  Label->SetContent(Key.Text());
  GetGameObject()->SetActive(true);
}

}  // namespace game
