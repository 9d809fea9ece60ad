/*
 * Asks a BusQueries view about objects whose answers come from NoteSystem, which counts 2 for the
 * name "Pair" and 1 for other names such as "Single".
 */
#include "ui/menu/view_queries.h"

#include "ui/menu_views.h"

namespace game {
namespace {

struct QueriesOfTheMenu : MenuViews {};

TEST_F(QueriesOfTheMenu, QueriesReturnTheAnswersOfOtherSystems) {
  auto view = Make<BusQueries>();
  view->Value = 1;
  EXPECT_TRUE(view->HasSeveral(world.Entity("Pair").Share()));
  EXPECT_FALSE(view->IsCurrent(world.Entity("Pair").Share()));
  EXPECT_TRUE(view->IsCurrent(world.Entity("Single").Share()));
  EXPECT_EQ(view->CountFor(1), 0) << "no system answers";
}

}  // namespace
}  // namespace game
