/*
 * Checks which modes a rule opens to a user: mode 0 is not listed and stays open, mode 1 opens
 * with the tester marker, and mode 2 once the full marker is added as well.
 */
#include "model/battle/mode_rules.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

struct ModeAvailability : testing::Test, NavigationWorld {};

TEST_F(ModeAvailability, AClosedModeIsOpenForPlayersWithThePrivilege) {
  AvailabilityRule rule;
  rule.Modes = {{1, 1}, {2, 2}};
  const auto allowed = [&] { return std::vector{rule.Allows(0, User), rule.Allows(1, User), rule.Allows(2, User)}; };
  EXPECT_THAT(allowed(), ElementsAre(true, false, false));
  User.AddComponentOf<TesterPrivilegeMarker>();
  EXPECT_THAT(allowed(), ElementsAre(true, true, false));
  User.AddComponentOf<FullPrivilegeMarker>();
  EXPECT_THAT(allowed(), ElementsAre(true, true, true));
}

}  // namespace
}  // namespace game
