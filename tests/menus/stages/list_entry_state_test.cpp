/*
 * Runs a table of entry states through the status code and the notable flag that are derived from
 * them.
 */
#include "menus/stages/list_entry_state.h"

namespace game {
namespace {

TEST(ListEntryState, TheStatusIsThatOfTheFirstReward) {
  // A nonzero Code decides alone, and 8 or 16 there yields 0. With Code unset, RefA (8) goes
  // before RefB (16), then CountA (1), CountB (2) and CountC (4). Negative counts are no reward.
  const struct {
    ListEntryState State;
    int Status;
    bool IsNotable;
  } cases[] = {{{.Code = 1, .RefA = IdAmount()}, 1, false},
               {{.Code = 4}, 4, true},
               {{.Code = 3}, 3, false},
               {{.Code = 8}, 0, false},
               {{.Code = 16, .RefA = IdAmount()}, 0, false},
               {{.CountA = 1, .RefA = IdAmount(), .RefB = IdAmount()}, 8, true},
               {{.CountA = 1, .RefB = IdAmount()}, 16, true},
               {{.CountA = 1, .CountB = 3}, 1, false},
               {{.CountB = 3, .CountC = 1}, 2, true},
               {{.CountC = 1}, 4, true},
               {{.CountA = -1, .CountB = -1, .CountC = -1}, 0, false}};
  for (auto& [state, status, isNotable] : cases) {
    EXPECT_EQ(state.StatusCode(), status);
    EXPECT_EQ(state.IsNotable(), isNotable) << status;
  }
}

}  // namespace
}  // namespace game
