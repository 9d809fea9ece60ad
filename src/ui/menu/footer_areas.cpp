/*
 * Divides the footer by cutting pieces from the left for chat and notices, then from the right for
 * the play controls and the room button.
 */
#include "ui/menu/footer_areas.h"

#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"

namespace game {

FooterAreas::FooterAreas() {
  constexpr float aroundControls = 8, rewardSign = 28;
  UiArea rest = UiArea().CutBottom(MenuScene::FooterHeight);
  Chat = rest.CutLeft(ChatWidth, Gap::Edge);
  // Cut from a copy, so `rest` keeps this space. `left` is a copy too: cutting it up leaves
  // `Question` whole.
  UiArea left = Question = UiArea(rest).CutLeft(424);
  Waiting = left.CutLeft(216, rewardSign);
  Rewards = left.CutLeft(160).Inset(0, aroundControls);

  rest = rest.Inset(Gap::Edge, aroundControls);
  Play = rest.CutRight(400, Gap::Small);
  Rooms = rest.CutRight(216);
}

}  // namespace game
