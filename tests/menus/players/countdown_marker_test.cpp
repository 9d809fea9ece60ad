/*
 * Checks the marker that counts down an invitation on the user: its text with name and seconds,
 * its end, and its reuse for the next invitation.
 */
#include "menus/players/countdown_marker.h"

#include <gtest/gtest.h>

#include "framework/entity.h"
#include "menus/navigation/navigation_world.h"
#include "services/loop/game_time.h"

namespace game {
namespace {

struct Invitation : testing::Test, NavigationWorld {
  Invitation() : NavigationWorld({"CountdownMarkerSystem"}) {
    SetText("panelsInvitation", "{0}: [seconds]");
    BuildCountdownMarker(*Menu->GetGameObject());
    From("Bo");
  }
  // The end lies 2.5 seconds ahead and the label drops the fraction, so it reads 2 here and 1 a
  // second later.
  void From(const char* name) {
    Give(User, Of<CountdownSourceComponent>(GameTime::Now() + 2.5f, Named(name).Id()));
    Frames(2);
  }
};

TEST_F(Invitation, CountsDownAndExpiresOnce) {
  EXPECT_EQ(TextOf("Invitation/Text"), "Bo: 2");
  Pass(1);
  EXPECT_EQ(TextOf("Invitation/Text"), "Bo: 1");
  // Runs far past the end, so an expiry sent again in later frames would raise the count.
  Pass(5);
  EXPECT_FALSE(Shown("Invitation"));
  EXPECT_EQ(Count("CountdownExpiredEvent"), 1);
}

TEST_F(Invitation, ExpiredInvitationDoesNotHideTheNextOne) {
  Pass(6);
  User.RemoveComponentOf<CountdownSourceComponent>();
  From("Cy");
  EXPECT_EQ(TextOf("Invitation/Text"), "Cy: 2");
}

}  // namespace
}  // namespace game
