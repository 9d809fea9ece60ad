#pragma once

// What tests can do to the user interface. The pointer goes through the real raycast: what is covered or locked is not
// hit. All of it is input for the next frame.

#include "platform/core/object.h"
#include "platform/core/vector.h"

namespace platform {

void MoveTo(const Ref<Object>& target);  // the pointer, to the middle of a graphic's or widget's rectangle
void Click(const Ref<Object>& target, int button = 0, int count = 1);
void Drag(const Ref<Object>& from, const Ref<Object>& to, int button = 0);  // pressed, moved and released
Vector2 ScreenPointOf(const Ref<Object>& target);

void UpdateCanvases();  // the canvas step of the frame alone

}  // namespace platform
