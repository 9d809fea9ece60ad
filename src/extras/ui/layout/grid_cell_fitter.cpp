/*
 * Derives the cell width of a grid from the width of a container, at the start and when the
 * rectangle changes. Grids without a fixed column count are left alone.
 */
#include "extras/ui/layout/grid_cell_fitter.h"

#include "platform/ui/grid_layout_group.h"
#include "platform/ui/rect_transform.h"

namespace game {

void GridCellFitter::Awake() {
  if (Container) return;
  auto parent = GetTransform()->Parent();
  if (!parent) ThrowNullReference("parent");
  Container = Ref<RectTransform>(&Cast<RectTransform>(*parent));
}

void GridCellFitter::Refresh() {
  auto grid = GetComponent<GridLayoutGroup>();
  if (!grid || !Container || grid->Constraint() != GridConstraint::FixedColumnCount) return;
  int columns = grid->ConstraintCount();
  // For 4 columns, a spacing of 10 and a width of 500, the room is 470 and a cell 117 wide.
  // Rounding down keeps the cells and gaps within the width.
  float room = Container->Rect().Width - static_cast<float>(columns - 1) * grid->Spacing().X;
  grid->SetCellSize({std::trunc(room / static_cast<float>(columns)), grid->CellSize().Y});
}

}  // namespace game
