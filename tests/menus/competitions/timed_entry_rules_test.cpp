/*
 * Checks four limit and level pairs: a limit of zero or below lets level 99 through, while a limit
 * of 10 still includes level 10 itself.
 */
#include "menus/competitions/timed_entry_rules.h"

namespace game {
namespace {

TEST(NoticeFilter, EveryLevelIsAllowedWithoutALimit) {
  NoticeFilter notice;
  for (auto [limit, level, isAllowed] : {std::tuple{0, 99, true}, {-5, 99, true}, {10, 10, true}, {10, 11, false}}) {
    notice.RankLimit = limit;
    EXPECT_EQ(notice.AllowsLevel(level), isAllowed);
  }
}

}  // namespace
}  // namespace game
