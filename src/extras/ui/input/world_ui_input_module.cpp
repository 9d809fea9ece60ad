/*
 * Drives navigation and pointer events of an event system from `Process`. `ControlMethod` decides
 * whether a pass goes to `UpdateRayPointer` or to `ProcessPointers`, before which the virtual
 * pointer may be moved. `Instance` looks for the module on demand and keeps it for later calls.
 */
#include "extras/ui/input/world_ui_input_module.h"

#include "platform/machine/application.h"
#include "platform/machine/input.h"
#include "platform/ui/event_system.h"
#include "platform/ui/execute_events.h"

namespace game {

REGISTER(WorldUiInputModule);

static PerRun<Ref<WorldUiInputModule>> instance;

void WorldUiInputModule::Awake() {
  if (Application::IsPlaying()) instance = Ref<WorldUiInputModule>(this);
}
Ref<WorldUiInputModule> WorldUiInputModule::Instance() {
  // A failed search leaves the reference null, so the next call searches again.
  if (!*instance) instance = EnsureActive();
  return instance;
}

Ref<WorldUiInputModule> WorldUiInputModule::EnsureActive() {
  Ref<EventSystem> system = FindObjectOfType<EventSystem>();
  if (!system) {
    Debug::LogError("The scene has no event system for pointers in the world");
    return {};
  }
  Ref<WorldUiInputModule> found;
  for (const Ref<BaseInputModule>& module : system->GetComponents<BaseInputModule>()) {
    // Several modules of this type are all enabled, but the first one is returned.
    if (auto* own = dynamic_cast<WorldUiInputModule*>(module.Pointer())) {
      own->SetEnabled(true);
      if (!found) found = Ref<WorldUiInputModule>(own);
    } else if (DisableOtherModules) {
      module->SetEnabled(false);
    }
  }
  return found ? found : system->GetGameObject()->AddComponent<WorldUiInputModule>();
}

void WorldUiInputModule::Process() {
  bool isUsed = SendUpdateEventToSelectedObject();
  // A selected object that used the update event gets neither move nor submit, and a move
  // suppresses the submit. Handlers can deactivate the module, so `IsActive` is asked again after
  // each stage.
  if (IsActive() && GetEventSystem()->SendNavigationEvents && !isUsed && !SendMoveEvent() && IsActive()) {
    SendSubmitEvent();
  }
  if (IsActive()) UpdatePointer();
}

void WorldUiInputModule::UpdatePointer() {
  using enum ControlMethods;
  switch (ControlMethod) {
    case CameraGaze:
    case ControlMethods::CustomRay:
    case CustomRayWithDelta:
    case CustomRayAlternate:
      return UpdateRayPointer();
    case VirtualPointer:
      MoveVirtualPointer();
      break;
    default:
      break;
  }
  ProcessPointers();
}

void WorldUiInputModule::MoveVirtualPointer() {
  Vector2 way;
  if (Input::TouchCount() > 0) {
    way = Input::GetTouch(0).DeltaPosition;
  } else {
    way = static_cast<Vector2>(Input::MousePosition()) - lastMousePosition;
    lastMousePosition = static_cast<Vector2>(Input::MousePosition());
  }
  // Kept so that `PointerDelta` gives the last movement: with a scale of 2, a mouse movement of 10
  // pixels gives 20.
  previousPointerPosition = pointerPosition;
  pointerPosition += way * PointerScale;
}

void WorldUiInputModule::ProcessPointer() {
  PointerEventData& data = GetPointerData(LeftMouse);
  HoveredObject = data.PointerCurrentRaycast.GameObject;
  // The change since the previous call counts: held now but not before is a press, the reverse a
  // release. `pointerWasHeld` must therefore be updated after this line.
  bool pressed = PointerHeld && !pointerWasHeld, released = pointerWasHeld && !PointerHeld;
  pointerWasHeld = PointerHeld;
  ProcessPress(data, pressed, released);
  if (released) HandlePointerExitAndEnter(data, nullptr);
  ProcessMove(data);
  if (!PointerHeld) return;
  ProcessDrag(data);
  if (!Mathf::Approximately(data.ScrollDelta.SqrMagnitude(), 0)) {
    ExecuteEvents::ExecuteHierarchy<IScrollHandler>(HoveredObject, &data);
  }
}

}  // namespace game
