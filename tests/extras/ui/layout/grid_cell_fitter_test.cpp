/*
 * Checks that the fitter derives the cell width from the width of its container, the number of
 * columns and the spacing.
 */
#include "extras/ui/layout/grid_cell_fitter.h"

#include "ui/menu_views.h"

namespace game {
namespace {

struct FittedCells : MenuViews {};

TEST_F(FittedCells, GridCellsFillTheirContainer) {
  auto grid = world.Add("Grid", [](GameObject& object) {
    object.AddComponent<GridLayoutGroup>()->SetConstraint(GridConstraint::FixedColumnCount);
    object.AddComponent<GridCellFitter>();
    object.GetComponent<GridLayoutGroup>()->SetSpacing({10, 0});
  });
  grid->GetComponent<GridCellFitter>()->Container = world.Add("Room")->GetComponent<RectTransform>();
  grid->GetComponent<GridCellFitter>()->Container->SetSizeDelta({500, 100});
  // The gaps come off first: (500 - 2 * 10) / 3 = 160. With four columns (500 - 3 * 10) / 4 =
  // 117.5, which is rounded down to 117.
  for (auto [columns, width] : {std::pair(3, 160.0f), std::pair(4, 117.0f)}) {
    grid->GetComponent<GridLayoutGroup>()->SetConstraintCount(columns);
    grid->GetComponent<GridCellFitter>()->Refresh();
    EXPECT_EQ(grid->GetComponent<GridLayoutGroup>()->CellSize().X, width);
  }
}

}  // namespace
}  // namespace game
