/*
 * Keeps the lists of enabled event systems and raycasters, and runs one input module per frame for
 * the system that was enabled first. The module can ask for the objects under the pointer, which
 * are gathered from the active raycasters and sorted front to back. Changes of the selection are
 * reported to the old and the new object.
 */
#include "platform/ui/event_system.h"

#include <algorithm>

#include "platform/core/debug.h"
#include "platform/core/game_object.h"
#include "platform/core/per_run.h"
#include "platform/ui/canvas_update.h"
#include "platform/ui/execute_events.h"
#include "platform/ui/frame_steps.h"
#include "platform/ui/input_module.h"
#include "platform/ui/raycaster.h"

namespace platform {

static PerRun<std::vector<Ref<EventSystem>>> systems;  // enabled systems, in the order in which they were enabled
static PerRun<std::vector<Ref<BaseRaycaster>>> raycasters;

Ref<EventSystem> EventSystem::Current() { return systems->empty() ? nullptr : systems->front(); }

void EventSystem::OnEnable() { systems->push_back(this); }
void EventSystem::OnDisable() { std::erase(*systems, Ref<EventSystem>(this)); }
void BaseRaycaster::OnEnable() { raycasters->push_back(this); }
void BaseRaycaster::OnDisable() { std::erase(*raycasters, Ref<BaseRaycaster>(this)); }

void EventSystem::OnApplicationFocus(bool nowHasFocus) {
  hasFocus = nowHasFocus;
  // Process skips the module while the focus is away, so the module is told here, at the moment of
  // the loss.
  if (!hasFocus) {
    if (Ref<BaseInputModule> module = FindModule()) module->LetGo();
  }
}

// A handler can change the selection again. Each object gets an OnDeselect call for each OnSelect call.
void EventSystem::SetSelectedGameObject(const Ref<GameObject>& object, BaseEventData* data) {
  if (selected == object) return;
  Ref<GameObject> told = std::exchange(selected, object);
  // A call from inside a handler only stores the new selection; the loop of the outer call reports
  // it. If B's OnSelect selects C, the outer loop then deselects B and selects C.
  if (isTelling) return;
  isTelling = true;
  // Resets the flag even if a handler throws; otherwise later selections would not be reported.
  ScopeExit leave([this] { isTelling = false; });
  BaseEventData own(this);
  if (!data) data = &own;
  while (told != selected) {
    ExecuteEvents::Execute<IDeselectHandler>(told, data);
    told = selected;
    ExecuteEvents::Execute<ISelectHandler>(told, data);
  }
}

void EventSystem::RaycastAll(PointerEventData& data, std::vector<RaycastResult>& results) const {
  results.clear();
  for (auto& raycaster : std::vector(*raycasters)) {
    if (raycaster && raycaster->IsActive()) Guarded(raycaster, [&] { raycaster->Raycast(data, results); });
  }
  // The sorting order outranks the depth: order 1 with depth 2 comes before order 0 with depth 9.
  // Ties keep the order of the raycasters.
  std::stable_sort(results.begin(), results.end(), [](const RaycastResult& a, const RaycastResult& b) {
    return a.SortingOrder != b.SortingOrder ? a.SortingOrder > b.SortingOrder : a.Depth > b.Depth;
  });
}

Ref<BaseInputModule> EventSystem::FindModule() {
  Ref<BaseInputModule> builtIn;
  for (auto& module : GetComponents<BaseInputModule>()) {
    // Compares the exact class, so a subclass of the built-in module counts as a custom one and
    // takes precedence.
    bool isBuiltIn = &module->Class() == &ClassOf<PointerInputModule>();
    if (!isBuiltIn && module->IsActive()) return module;
    if (isBuiltIn) builtIn = module;
  }
  if (!builtIn) builtIn = GetGameObject()->AddComponent<PointerInputModule>();
  return builtIn->IsActive() ? builtIn : nullptr;
}

void EventSystem::Process() {
  // Stored before the module runs, so a selection made by this frame's events does not redirect
  // its keys.
  keyTarget = selected;
  if (!hasFocus) return;
  if (Ref<BaseInputModule> module = FindModule()) Guarded(module, [&] { module->Process(); });
}

void UiFrame::ProcessEvents() {
  CanvasUpdate::PlaceCanvases();  // the size of the screen may have changed
  if (Ref<EventSystem> system = EventSystem::Current()) system->Process();
  NoteGuiListeners();
}

}  // namespace platform
