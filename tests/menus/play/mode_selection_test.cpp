/*
 * Checks that a mode is picked by an event only if it carries a condition, and that the room
 * button follows the user's lock marker.
 */
#include "menus/play/mode_selection.h"

#include "menus/navigation/navigation_world.h"
#include "model/battle/battle_search.h"

namespace game {
namespace {

class ModeSelection : public testing::Test, protected NavigationWorld {
 protected:
  ModeSelection() : NavigationWorld({"MenuSelectionFlowSystem"}) {}
};

TEST_F(ModeSelection, ServerPicksTheModeOfAPartyOnlyWithACondition) {
  IEntity& mode = With(EntryRangeComponent(), EntryThresholdComponent(), EntryOrderComponent());
  ConditionalPickEvent pick;
  pick.Target = User.Share();
  Send(pick, mode);
  EXPECT_FALSE(mode.HasComponentOf<PickedComponent>());
  // The rest of the event stays as it was, so the condition alone makes the difference.
  pick.Condition = User.Share();
  Send(pick, mode);
  EXPECT_TRUE(mode.HasComponentOf<PickedComponent>());
  EXPECT_EQ(Count("EntryActivatedEvent"), 1);
}

TEST_F(ModeSelection, RoomButtonSaysLockedOnlyWhileTheLockExists) {
  SetText("navRooms", "Rooms"), SetText("navLocked", "Locked");
  Make({1600, 900}, [](GameObject& screen) {
    Ui::OwnEntity(screen);
    BuildModeScreen(screen);
    return Ref(&screen);
  });
  Give(User, LockedMarkerComponent());
  // Clicked while the marker is on the user, so the button shows the locked text.
  Push("Rooms/List");
  EXPECT_EQ(TextOf("Rooms/List"), "Locked");
  // Removing the marker must bring the name back without another click.
  User.RemoveComponentOf<LockedMarkerComponent>();
  EXPECT_EQ(TextOf("Rooms/List"), "Rooms");
}

}  // namespace
}  // namespace game
