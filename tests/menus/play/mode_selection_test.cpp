#include "menus/play/mode_selection.h"

#include "menus/navigation/navigation_world.h"
#include "menus/play/battle_search.h"

namespace game {
namespace {

class ModeSelection : public testing::Test, protected NavigationWorld {
 protected:
  ModeSelection() : NavigationWorld({"MenuSelectionFlowSystem"}) {}
};

TEST_F(ModeSelection, TheLeaderOfAPartyPicksThroughTheServer) {
  IEntity& mode = With(EntryRangeComponent(), EntryThresholdComponent(), EntryOrderComponent());
  ConditionalPickEvent pick;
  pick.Target = User.Share();
  Send(pick, mode);
  EXPECT_FALSE(mode.HasComponentOf<PickedComponent>());
  pick.Condition = User.Share();
  Send(pick, mode);
  EXPECT_TRUE(mode.HasComponentOf<PickedComponent>());
  EXPECT_EQ(Count("EntryActivatedEvent"), 1);
}

}  // namespace
}  // namespace game
