/*
 * Switches the badge flag by the count: Show acts only above 0, Hide only at 0 or below.
 */
#include "ui/animation/screen_badge.h"

#include <algorithm>

#include "platform/animation/animator.h"

namespace game {

void ScreenBadge::Show() {
  if (BadgeCount > 0) GetComponent<Animator>()->SetBool(BadgeFlag, true);
}

void ScreenBadge::Hide() {
  if (BadgeCount > 0) return;
  GetComponent<Animator>()->SetBool(BadgeFlag, false);
  BadgeCount = 0;
}

}  // namespace game
