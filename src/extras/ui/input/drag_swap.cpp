/*
 * Leaves the exchange to the target slot, unless there is no item or both slots are the same.
 */
#include "extras/ui/input/drag_swap.h"

#include "ui/input/drag_and_drop.h"

namespace game {

void DragSwap::SwapIfDifferent(const Ref<DropSlot>& origin, const Ref<DropSlot>& target, const Ref<DragItem>& item) {
  if (item && origin != target) target->PlaceSwapping(origin, item);
}

}  // namespace game
