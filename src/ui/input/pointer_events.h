#pragma once

#include "framework/event.h"
#include "platform/core/behaviour.h"
#include "platform/ui/event_handlers.h"

namespace platform {
struct PointerEventData;
}

namespace game {

class EntityBehaviour;

/// Base of events that report the pointer's actions on an object. To the entity of the object.
struct PointerDataEvent : EcsEvent {
  platform::PointerEventData* Data = nullptr;  // valid until the event is handled
};
struct PointerBeginDragEvent : PointerDataEvent {};
struct PointerDragEvent : PointerDataEvent {};
struct PointerEndDragEvent : PointerDataEvent {};
struct PointerClickEvent : PointerDataEvent {};
struct PointerScrollEvent : PointerDataEvent {};

/// Sends the pointer's actions on its object to the entity of the object.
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

}  // namespace game
