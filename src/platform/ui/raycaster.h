#pragma once

#include "platform/core/geometry.h"
#include "platform/ui/event_data.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {

class Canvas;
class Graphic;

/// Finds what lies under the pointer; the event system asks all that are enabled.
class BaseRaycaster : public UIBehaviour {
 public:
  FIELDS(UIBehaviour)
  virtual void Raycast(PointerEventData& data, std::vector<RaycastResult>& results) = 0;  // appends
  virtual Ref<Camera> EventCamera() const = 0;

  void OnEnable() override;
  void OnDisable() override;

 protected:
  Transform* MakeTransform() const override { return nullptr; }
};

/// Finds the graphics of the canvas on its object. Without one a canvas is out of the pointer's reach.
///
/// A subclass can write another position into the event and call this one.
class GraphicRaycaster : public BaseRaycaster {
 public:
  using Requires = Needs<Canvas>;
  FIELDS(BaseRaycaster)
  void Raycast(PointerEventData& data, std::vector<RaycastResult>& results) override;
  Ref<Camera> EventCamera() const override;

 private:
  /// Where a graphic lies on the screen, at most.
  struct Box {
    Ref<Graphic> Owner;
    Vector2 Min, Max;
  };
  const std::vector<Box>& Boxes(const Ref<Canvas>& canvas, const Ref<Camera>& camera);

  std::vector<Box> boxes;
  std::uint32_t seenChanges = 0, seenGraphics = 0;  // for which the boxes are right
  Matrix4x4 seenView;
  Rect seenPixels;
};

}  // namespace platform
