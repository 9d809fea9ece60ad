/*
 * Shows a message while holding a lock on the ScreenStateManager. Show takes the lock and Close,
 * which the button calls, releases it.
 */
#include "extras/ui/popups/locking_notice.h"

#include "platform/animation/animator.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "ui/animation/clips.h"
#include "ui/menu/screen_state_manager.h"

namespace game {

void LockingNotice::Start() { CloseButton->OnClick.AddListener(this, &LockingNotice::Close); }

void LockingNotice::Show() {
  ScreenStateManager::Instance()->Lock();
  // Looked up on each Show, so a changed MessageKey takes effect the next time.
  Text->SetContent(MessageKey.Text());
  GetGameObject()->SetActive(true);
  GetComponent<Animator>()->SetBool(ShownFlag, true);
}

void LockingNotice::Close() {
  ScreenStateManager::Instance()->Unlock();
  // Only the flag changes here; the object stays active so that its animation can play.
  GetComponent<Animator>()->SetBool(ShownFlag, false);
}

void LockingNotice::Hide() {
  GetGameObject()->SetActive(false);
  GetComponent<Animator>()->SetBool(ShownFlag, false);
}

}  // namespace game
