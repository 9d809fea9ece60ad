/*
 * Maps each handler interface to its method, and uses this map to send an event to components by
 * interface type alone. The type of the event data is derived from the method, so a call with the
 * wrong data does not compile. A call first collects the handlers of the target object and then
 * invokes them one after the other; the hierarchy variant first searches upwards for the target.
 */
#pragma once

#include "platform/core/component.h"
#include "platform/ui/event_handlers.h"

namespace platform {

// The default for types without an entry below. A new handler interface needs its own
// specialization, because the data type cannot be deduced from a null pointer and `Execute` would
// not compile.
template <class Handler>
inline constexpr std::nullptr_t HandlerMethod = nullptr;
template <>
inline constexpr auto HandlerMethod<IPointerEnterHandler> = &IPointerEnterHandler::OnPointerEnter;
template <>
inline constexpr auto HandlerMethod<IPointerExitHandler> = &IPointerExitHandler::OnPointerExit;
template <>
inline constexpr auto HandlerMethod<IPointerDownHandler> = &IPointerDownHandler::OnPointerDown;
template <>
inline constexpr auto HandlerMethod<IPointerUpHandler> = &IPointerUpHandler::OnPointerUp;
template <>
inline constexpr auto HandlerMethod<IPointerClickHandler> = &IPointerClickHandler::OnPointerClick;
template <>
inline constexpr auto HandlerMethod<IInitializePotentialDragHandler> =
    &IInitializePotentialDragHandler::OnInitializePotentialDrag;
template <>
inline constexpr auto HandlerMethod<IBeginDragHandler> = &IBeginDragHandler::OnBeginDrag;
template <>
inline constexpr auto HandlerMethod<IDragHandler> = &IDragHandler::OnDrag;
template <>
inline constexpr auto HandlerMethod<IEndDragHandler> = &IEndDragHandler::OnEndDrag;
template <>
inline constexpr auto HandlerMethod<IDropHandler> = &IDropHandler::OnDrop;
template <>
inline constexpr auto HandlerMethod<IScrollHandler> = &IScrollHandler::OnScroll;
template <>
inline constexpr auto HandlerMethod<IUpdateSelectedHandler> = &IUpdateSelectedHandler::OnUpdateSelected;
template <>
inline constexpr auto HandlerMethod<ISelectHandler> = &ISelectHandler::OnSelect;
template <>
inline constexpr auto HandlerMethod<IDeselectHandler> = &IDeselectHandler::OnDeselect;
template <>
inline constexpr auto HandlerMethod<IMoveHandler> = &IMoveHandler::OnMove;
template <>
inline constexpr auto HandlerMethod<ISubmitHandler> = &ISubmitHandler::OnSubmit;
template <>
inline constexpr auto HandlerMethod<ICancelHandler> = &ICancelHandler::OnCancel;

// Needs no body, because it is only used inside `decltype`. It extracts the parameter type of a
// handler method: `IMoveHandler` gives `AxisEventData*`, and `ISubmitHandler` gives
// `BaseEventData*`.
template <class Handler, class Data>
Data* HandlerData(void (Handler::*)(Data*));
template <class Handler>
using HandlerDataOf = decltype(HandlerData(HandlerMethod<Handler>));

/// Calls the handlers of one kind, as the event system does: `ExecuteEvents::Execute<IPointerClickHandler>(object,
/// &data)`.
///
/// Disabled behaviours and inactive objects are ignored. Exceptions of handlers reach the caller.
struct ExecuteEvents {
  /// Calls all handlers on the object. Returns false if there is none.
  template <class Handler>
  static bool Execute(const Ref<GameObject>& target, HandlerDataOf<Handler> data) {
    // This list is separate from the object's components, so a handler can add or remove
    // components without disturbing the loop.
    auto handlers = HandlersOn(target, ClassOf<Handler>());
    bool any = false;
    for (const Ref<Component>& each : handlers) {
      if (!CanHandle(each)) continue;  // an earlier handler has disabled this one
      // Set only for handlers that are really called, so the result is false if none was left to
      // call.
      any = true;
      (Cast<Handler>(*each).*HandlerMethod<Handler>)(data);
    }
    return any;
  }

  /// Calls the handlers on the nearest object that has any, at or above `start`. Returns this object.
  template <class Handler>
  static Ref<GameObject> ExecuteHierarchy(const Ref<GameObject>& start, HandlerDataOf<Handler> data) {
    // The target is fixed before the first call; handlers further up are not called, whatever
    // these handlers do.
    auto target = GetEventHandler<Handler>(start);
    if (target) Execute<Handler>(target, data);
    return target;
  }
  // Finds the object that would receive the event, without calling anything. Null if there is
  // none.
  template <class Handler>
  static Ref<GameObject> GetEventHandler(const Ref<GameObject>& start) {
    return FindHandler(start, ClassOf<Handler>());
  }

 private:
  static std::vector<Ref<Component>> HandlersOn(const Ref<GameObject>& target, const ClassInfo& type);
  static Ref<GameObject> FindHandler(const Ref<GameObject>& start, const ClassInfo& type);
  static bool CanHandle(const Ref<Component>& component);
};

}  // namespace platform
