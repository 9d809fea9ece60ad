/*
 * Deactivates all rows, looping over a copy so that changes to Rows meanwhile cannot break the
 * loop.
 */
#include "extras/ui/lists/row_list.h"

#include <algorithm>

#include "ui/building/ui_ext.h"

namespace game {

void RowList::HideAll() {
  for (auto& row : std::vector(Rows)) UiExt::SetActive(row, false);
}

}  // namespace game
