#pragma once

#include "platform/core/geometry.h"
#include "platform/ui/event_data.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {

class Canvas;
class Graphic;

/// Finds the objects under the pointer. The event system calls all enabled raycasters.
class BaseRaycaster : public UIBehaviour {
 public:
  FIELDS(UIBehaviour)
  virtual void Raycast(PointerEventData& data, std::vector<RaycastResult>& results) = 0;  // adds to `results`
  virtual Ref<Camera> EventCamera() const = 0;

  void OnEnable() override;
  void OnDisable() override;

 protected:
  Transform* MakeTransform() const override { return nullptr; }
};

/// Finds the graphics under the pointer, for the canvas on the same object. A canvas without a raycaster ignores the
/// pointer.
///
/// A subclass can change the position in `data` and then call this class.
class GraphicRaycaster : public BaseRaycaster {
 public:
  using Requires = Needs<Canvas>;
  FIELDS(BaseRaycaster)
  void Raycast(PointerEventData& data, std::vector<RaycastResult>& results) override;
  Ref<Camera> EventCamera() const override;

 private:
  /// Holds an area of the screen that contains the whole graphic.
  struct Box {
    Ref<Graphic> Owner;
    Vector2 Min, Max;
  };
  const std::vector<Box>& Boxes(const Ref<Canvas>& canvas, const Ref<Camera>& camera);

  std::vector<Box> boxes;
  std::uint32_t seenChanges = 0, seenGraphics = 0;  // numbers of changes for which `boxes` is valid
  Matrix4x4 seenView;
  Rect seenPixels;
};

}  // namespace platform
