#pragma once

#include "platform/ui/event_data.h"

namespace platform {

// Interfaces for behaviours that handle pointer and keyboard events. Not only the event system calls the handlers:
// other code can call them with null as data.

struct IPointerEnterHandler {
  virtual void OnPointerEnter(PointerEventData* data) = 0;
};
struct IPointerExitHandler {
  virtual void OnPointerExit(PointerEventData* data) = 0;
};
struct IPointerDownHandler {
  virtual void OnPointerDown(PointerEventData* data) = 0;
};
struct IPointerUpHandler {  // sent to the pressed object, wherever the pointer is now
  virtual void OnPointerUp(PointerEventData* data) = 0;
};
struct IPointerClickHandler {
  virtual void OnPointerClick(PointerEventData* data) = 0;
};
struct IInitializePotentialDragHandler {  // sent with the press; the handler can disable `UseDragThreshold`
  virtual void OnInitializePotentialDrag(PointerEventData* data) = 0;
};
struct IBeginDragHandler {
  virtual void OnBeginDrag(PointerEventData* data) = 0;
};
struct IDragHandler {  // required: objects without this handler cannot be dragged
  virtual void OnDrag(PointerEventData* data) = 0;
};
struct IEndDragHandler {
  virtual void OnEndDrag(PointerEventData* data) = 0;
};
struct IDropHandler {  // sent before the drag ends
  virtual void OnDrop(PointerEventData* data) = 0;
};
struct IScrollHandler {
  virtual void OnScroll(PointerEventData* data) = 0;
};
struct IUpdateSelectedHandler {  // sent in every frame while the object is selected
  virtual void OnUpdateSelected(BaseEventData* data) = 0;
};
struct ISelectHandler {
  virtual void OnSelect(BaseEventData* data) = 0;
};
struct IDeselectHandler {
  virtual void OnDeselect(BaseEventData* data) = 0;
};
struct IMoveHandler {
  virtual void OnMove(AxisEventData* data) = 0;
};
struct ISubmitHandler {
  virtual void OnSubmit(BaseEventData* data) = 0;
};
struct ICancelHandler {
  virtual void OnCancel(BaseEventData* data) = 0;
};

}  // namespace platform
