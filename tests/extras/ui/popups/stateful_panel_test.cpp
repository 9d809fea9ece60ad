/*
 * Adds a panel to an entity, which thereby gets a state machine, and checks that a state marker
 * plays the animation of that state.
 */
#include "extras/ui/popups/stateful_panel.h"

#include "framework/entities/state_machine.h"
#include "ui/menu_views.h"

namespace game {
namespace {

struct StatefulPanels : MenuViews {};

TEST_F(StatefulPanels, APanelPlaysTheAnimationOfItsState) {
  auto panel = Make<StatefulPanelView>();
  IEntity& entity = With(panel);
  EXPECT_TRUE(entity.HasComponentOf<StateMachineComponent>());
  entity.AddComponentOf<PanelWaitingMarker>();
  EXPECT_THAT(Triggers(panel), ElementsAre("Waiting"));
}

}  // namespace
}  // namespace game
