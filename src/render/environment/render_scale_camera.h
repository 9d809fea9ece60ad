#pragma once

#include "framework/framework.h"
#include "platform/graphics/camera.h"

namespace game {

/// On a camera that draws at a lower resolution.
class RenderScaleCamera : public Behaviour {
 public:
  FIELDS(Behaviour)
  static void Apply(const Ref<Camera>& camera, bool on) {
    Ref<RenderScaleCamera> present = camera->GetComponent<RenderScaleCamera>();
    if (on && !present) camera->GetGameObject()->AddComponent<RenderScaleCamera>();
    if (!on && present) Object::Destroy(present);
  }
};

}  // namespace game
