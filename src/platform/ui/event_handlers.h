#pragma once

#include "platform/ui/event_data.h"

namespace platform {

// What a behaviour derives from to be told of the pointer and of the keyboard. Handlers are called by the event system
// and by others: the data can be none then.

struct IPointerEnterHandler {
  virtual void OnPointerEnter(PointerEventData* data) = 0;
};
struct IPointerExitHandler {
  virtual void OnPointerExit(PointerEventData* data) = 0;
};
struct IPointerDownHandler {
  virtual void OnPointerDown(PointerEventData* data) = 0;
};
struct IPointerUpHandler {  // told where the press was, wherever the pointer is now
  virtual void OnPointerUp(PointerEventData* data) = 0;
};
struct IPointerClickHandler {
  virtual void OnPointerClick(PointerEventData* data) = 0;
};
struct IInitializePotentialDragHandler {  // with the press; can switch off `UseDragThreshold`
  virtual void OnInitializePotentialDrag(PointerEventData* data) = 0;
};
struct IBeginDragHandler {
  virtual void OnBeginDrag(PointerEventData* data) = 0;
};
struct IDragHandler {  // without it an object takes no part in a drag
  virtual void OnDrag(PointerEventData* data) = 0;
};
struct IEndDragHandler {
  virtual void OnEndDrag(PointerEventData* data) = 0;
};
struct IDropHandler {  // before the end of the drag
  virtual void OnDrop(PointerEventData* data) = 0;
};
struct IScrollHandler {
  virtual void OnScroll(PointerEventData* data) = 0;
};
struct IUpdateSelectedHandler {  // in every frame, while selected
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
