/*
 * Switches a panel's raycasts through the canvas group that Awake fetches, and moves the selection
 * to the first field in a coroutine.
 */
#include "extras/menus/navigation/focus_panel_view.h"

#include "extras/menus/navigation/input_blocking.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/event_system.h"
#include "platform/ui/selectable.h"

namespace game {

void FocusPanelView::Awake() { canvasGroup = CanvasGroupUtility::GetOrAdd(GetGameObject()); }
void FocusPanelView::DisableRaycasts() { canvasGroup->BlocksRaycasts = false; }
void FocusPanelView::EnableRaycasts() { canvasGroup->BlocksRaycasts = true; }

Routine FocusPanelView::Focus() {
  co_await Seconds(0);
  if (!FirstField) co_return;
  // Selecting an object that is already selected has no effect, so the selection is cleared first.
  EventSystem::Current()->SetSelectedGameObject(nullptr);
  FirstField->Select();
}

}  // namespace game
