#pragma once

// Simulates input for tests of the user interface. The pointer uses the real raycast, so it cannot hit a covered or
// locked control. All input takes effect in the next frame.

#include "platform/core/object.h"
#include "platform/core/vector.h"

namespace platform {

void MoveTo(const Ref<Object>& target);  // moves the pointer to the middle of a graphic or widget
void Click(const Ref<Object>& target, int button = 0, int count = 1);
void Drag(const Ref<Object>& from, const Ref<Object>& to, int button = 0);  // presses, moves and releases
Vector2 ScreenPointOf(const Ref<Object>& target);

void UpdateCanvases();  // runs only the canvas step of the frame

}  // namespace platform
