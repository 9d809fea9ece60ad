/*
 * Shows a notice that holds the back action for as long as it is open. Showing it registers Hide
 * with BackOverride, so the back action and the button polled in LateUpdate both end in Hide,
 * which also gives the override back.
 */
#include "ui/popups/notice_popup.h"

#include "platform/animation/animator.h"
#include "services/application/input_names.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_ext.h"
#include "ui/menu/back_override.h"

namespace game {

void NoticePopup::Show(bool withDetail) {
  BackOverride::Take(this, &NoticePopup::Hide);
  UiExt::SetActive(Detail, withDetail);
  GetGameObject()->SetActive(true);
  GetComponent<Animator>()->SetBool(ShownFlag, true);
}

void NoticePopup::Hide() {
  GetComponent<Animator>()->SetBool(ShownFlag, false);
  GetGameObject()->SetActive(false);
  BackOverride::Leave(*this);
}

void NoticePopup::HideOnButton2() {
  if (InputNames::Button2Down()) Hide();
}

}  // namespace game
