#pragma once

#include <vector>

#include "platform/core/behaviour.h"
#include "platform/graphics/camera_listener.h"

namespace platform {

std::vector<Ref<CameraListener>> AllCameraListeners();  // in the order in which they were made

/// Whether the engine calls an interface of this component.
template <class Listener>
bool IsListening(const Ref<Listener>& listener) {
  auto* component = dynamic_cast<Component*>(listener.Pointer());
  auto* behaviour = dynamic_cast<Behaviour*>(component);
  return behaviour ? behaviour->IsActiveAndEnabled() : component != nullptr;
}

}  // namespace platform
