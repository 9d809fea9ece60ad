/*
 * Switches raycast blocking for a single object and, through events, for the panels with a
 * PanelInputComponent. The notifier first sends an event to the shared target and then changes the
 * object's own canvas group. RaycastToggleSystem receives the event and applies the same value to
 * the panels' groups.
 */
#include "extras/menus/navigation/input_blocking.h"

#include "framework/engine/engine.h"
#include "framework/system.h"
#include "platform/ui/canvas_group.h"
#include "services/boot/engine_access.h"
#include "ui/building/component_util.h"

namespace game {

void RaycastBlockNotifier::BlockAndNotify(const Component& component) {
  EngineAccess::SendEvent(InputBlockedEvent(), Service->SharedTarget());
  CanvasGroupUtility::GetOrAdd(component.GetGameObject())->BlocksRaycasts = true;
}

void RaycastBlockNotifier::UnblockAndNotify(const Component& component) {
  EngineAccess::SendEvent(InputUnblockedEvent(), Service->SharedTarget());
  CanvasGroupUtility::DisableRaycasts(component);
}

// Adds the group if it is missing, so callers can use the result on objects that were built
// without one.
Ref<CanvasGroup> CanvasGroupUtility::GetOrAdd(const Ref<GameObject>& object) {
  return ComponentUtil::GetOrAdd<CanvasGroup>(object);
}
void CanvasGroupUtility::DisableRaycasts(const Component& component) {
  GetOrAdd(component.GetGameObject())->BlocksRaycasts = false;
}

namespace {

class RaycastToggleSystem : public EntityLookup {
 public:
  using Panel = Each<All<NodeWith<PanelInputComponent>>>;

  RaycastToggleSystem() {
    On<&RaycastToggleSystem::DisableRaycasts>();
    On<&RaycastToggleSystem::EnableRaycasts>();
  }

  // Unblocking means false here, because a group that doesn't block raycasts lets the pointer
  // through to whatever lies behind it.
  void DisableRaycasts(InputUnblockedEvent&, Node&, Panel panel) { panel->Its->Group->BlocksRaycasts = false; }
  void EnableRaycasts(InputBlockedEvent&, Node&, Panel panel) { panel->Its->Group->BlocksRaycasts = true; }
};
INSTALL("MenuFolderInstaller.Install", 5, RaycastToggleSystem);

}  // namespace
}  // namespace game
