#pragma once

#include "framework/framework.h"

namespace game {

class DragItem;
class DropSlot;

/// Moves an item from one slot to another.
struct DragSwap {
  /// If `target` already has an item, that item moves to `origin`.
  static void SwapIfDifferent(const Ref<DropSlot>& origin, const Ref<DropSlot>& target, const Ref<DragItem>& item);
};

}  // namespace game
