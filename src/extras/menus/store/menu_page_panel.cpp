/*
 * Runs the base preparation first, then rebuilds an optional item grid and passes the highlight
 * flag to the animator.
 */
#include "extras/menus/store/menu_page_panel.h"

#include "menus/containers/container_screen.h"
#include "platform/animation/animator.h"

namespace game {

void MenuPagePanel::PrepareShow() {
  AnimatedPanel::PrepareShow();
  if (auto grid = GetComponent<ItemGridScreen>()) grid->Rebuild();
  FlagAnimator->SetBool(HighlightParameter, HighlightFlag);
}

}  // namespace game
