/*
 * Sets the menu's screen three times, one of them a repeat, and reads from NoteSystem that a
 * repeat sends nothing.
 */
#include "ui/menu/text_change_tracker.h"

#include "ui/menu/screen_state.h"
#include "ui/menu_views.h"

namespace game {
namespace {

struct TrackedTexts : MenuViews {};

TEST_F(TrackedTexts, AChangedScreenSendsItsNameOnce) {
  TextChangeTracker::Reset();
  world.Menu->SetState(ScreenState::RoomList);
  world.Menu->SetState(ScreenState::RoomList);
  world.Run(2.5f);
  world.Menu->SetState(ScreenState::Home);
  ASSERT_EQ(NoteSystem::Notes.size(), 2u);
  EXPECT_EQ(NoteSystem::Notes[0], "Room List 0");
  // Comparing a prefix leaves the decimals of the elapsed time open.
  EXPECT_EQ(NoteSystem::Notes[1].substr(0, 6), "Home 2");
}

}  // namespace
}  // namespace game
