/*
 * Checks that a waiting popup is held back while another key waits, and that its start event
 * follows the release after a delay.
 */
#include "menus/navigation/popup_queue.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

class PopupQueue : public testing::Test, protected NavigationWorld {
 protected:
  PopupQueue() : NavigationWorld({"PopupSequenceSystem"}) {}
};

TEST_F(PopupQueue, PopupIsReleasedOnlyIfNoOtherKeyWaits) {
  IEntity &waiting = With(PopupPendingMarker(), Of<PopupKeyComponent>(1)),
          &other = With(PopupPendingMarker(), Of<PopupKeyComponent>(2));
  PopupKeyEvent release = Of<PopupKeyEvent>(1);
  Send(release, User);
  EXPECT_FALSE(release.Handled);
  Engine().DeleteEntity(other);
  Send(release, User);
  EXPECT_TRUE(release.Handled && !waiting.HasComponentOf<PopupPendingMarker>());
  // No start event may come within 0.25 seconds, but one must have come by 0.35.
  Pass(0.25f);
  EXPECT_EQ(Count("PopupStartEvent"), 0);
  Pass(0.1f);
  EXPECT_EQ(Count("PopupStartEvent"), 1);
}

}  // namespace
}  // namespace game
