/*
 * Lowers the overlay flag only when both counts are zero; a negative count resets both to zero
 * first.
 */
#include "ui/core/screen_state_manager.h"

#include "platform/animation/animator.h"

namespace game {

void ScreenStateManager::ReleaseOverlay() {
  if (OverlayCountA < 0 || OverlayCountB < 0) OverlayCountA = OverlayCountB = 0;
  if (OverlayCountA == 0 && OverlayCountB == 0) GetComponent<Animator>()->SetBool(OverlayFlag, false);
}

}  // namespace game
