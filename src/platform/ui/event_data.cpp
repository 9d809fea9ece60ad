/*
 * Sets up event data and looks up the camera that belongs to a press.
 */
#include "platform/ui/event_data.h"

#include "platform/core/game_object.h"
#include "platform/graphics/camera.h"
#include "platform/ui/event_system.h"
#include "platform/ui/raycaster.h"

namespace platform {

BaseEventData::BaseEventData(const Ref<EventSystem>& system) : System(system) {}
BaseEventData::~BaseEventData() = default;

// The list of hovered objects exists from the start, and copies of the data share it.
PointerEventData::PointerEventData(const Ref<EventSystem>& system)
    : BaseEventData(system), Hovered(std::make_shared<std::vector<Ref<GameObject>>>()) {}

// Null if the press has no raycaster.
Ref<Camera> PointerEventData::PressEventCamera() const {
  return PointerPressRaycast.Module ? PointerPressRaycast.Module->EventCamera() : nullptr;
}

}  // namespace platform
