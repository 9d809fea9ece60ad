#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/graphics/camera.h"

namespace platform {
class Camera;
}

namespace game {

/// Tells whether the pointer is over the collider of its object, seen by the camera of the canvas above.
class WorldHoverDetector : public Behaviour {
 public:
  static constexpr float Reach = 100;
  FIELDS(Behaviour)

  bool Hovered() const { return isHovered; }
  virtual void SetHovered(bool value) { isHovered = value; }

  void Awake() override;
  void Update() override;

 private:
  Ref<Camera> worldCamera;
  bool isHovered = false;
};

}  // namespace game
