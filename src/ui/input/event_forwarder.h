#pragma once

#include "platform/core/behaviour.h"
#include "platform/ui/event_handlers.h"
#include "ui/input/pointer_events.h"

namespace platform {
class Camera;
}

namespace game {

class EntityBehaviour;

/// Tells the entity of its object what the pointer does there.
class UiEventForwarder : public Behaviour,
                         public IBeginDragHandler,
                         public IDragHandler,
                         public IEndDragHandler,
                         public IPointerClickHandler,
                         public IScrollHandler {
 public:
  FIELDS(Behaviour)

  void OnBeginDrag(PointerEventData* data) override { Forward(PointerBeginDragEvent(), data); }
  void OnDrag(PointerEventData* data) override { Forward(PointerDragEvent(), data); }
  void OnEndDrag(PointerEventData* data) override { Forward(PointerEndDragEvent(), data); }
  void OnPointerClick(PointerEventData* data) override { Forward(PointerClickEvent(), data); }
  void OnScroll(PointerEventData* data) override { Forward(PointerScrollEvent(), data); }
  void Awake() override;

 private:
  void Forward(PointerDataEvent&& event, PointerEventData* data);

  Ref<EntityBehaviour> entityBehaviour;
};

/// Knows whether the pointer is over the collider of its object, as the camera of the canvas above sees it.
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

/// Its object follows a dragging pointer.
class DragMover : public Behaviour, public IDragHandler {
 public:
  FIELDS(Behaviour)
  void OnDrag(PointerEventData* data) override;
};

}  // namespace game
