#pragma once

#include <vector>

#include "platform/core/behaviour.h"
#include "platform/graphics/camera_listener.h"

namespace platform {

std::vector<Ref<CameraListener>> AllCameraListeners();  // in the order of their creation

/// Whether the engine calls the callbacks of a component. A behaviour must be active and enabled.
template <class Listener>
bool IsListening(const Ref<Listener>& listener) {
  auto* component = dynamic_cast<Component*>(listener.Pointer());
  auto* behaviour = dynamic_cast<Behaviour*>(component);
  return behaviour ? behaviour->IsActiveAndEnabled() : component != nullptr;
}

}  // namespace platform
