#pragma once

#include "framework/event.h"

namespace platform {
struct PointerEventData;
}

namespace game {

/// What the pointer does on an object, told to the object's entity.
struct PointerDataEvent : EcsEvent {
  platform::PointerEventData* Data = nullptr;  // good until the event was handled
};
struct PointerBeginDragEvent : PointerDataEvent {};
struct PointerDragEvent : PointerDataEvent {};
struct PointerEndDragEvent : PointerDataEvent {};
struct PointerClickEvent : PointerDataEvent {};
struct PointerScrollEvent : PointerDataEvent {};

}  // namespace game
