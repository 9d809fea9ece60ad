#pragma once

#include "framework/framework.h"

namespace game {

class DragItem;
class DropSlot;

/// Drops an item into another slot than the one it comes from.
struct DragSwap {
  /// The target's own item, if any, goes to the origin.
  static void SwapIfDifferent(const Ref<DropSlot>& origin, const Ref<DropSlot>& target, const Ref<DragItem>& item);
};

}  // namespace game
