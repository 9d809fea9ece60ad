/*
 * Shifts the object by the pointer's delta along the world axes, so its own rotation does not turn
 * the movement.
 */
#include "extras/ui/input/drag_mover.h"

#include <algorithm>

#include "platform/core/transform.h"

namespace game {

void DragMover::OnDrag(PointerEventData* data) {
  GetTransform()->Translate({data->Delta.X, data->Delta.Y, 0}, Space::World);
}

}  // namespace game
