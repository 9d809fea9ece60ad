/*
 * Combines one flag of the enabled groups on an object and above it: a single false decides, and
 * without groups the result is true.
 */
#include "platform/ui/canvas_group.h"

#include "platform/core/game_object.h"

namespace platform {

static bool DoAll(const GameObject& object, bool CanvasGroup::* flag) {
  for (auto& group : object.GetComponentsInParent<CanvasGroup>()) {
    if (!group->Enabled()) continue;
    if (!((*group).*flag)) return false;
    // Comes after the flag test, so this group's own flag still counts.
    if (group->IgnoreParentGroups) break;
  }
  return true;
}

bool CanvasGroup::IsInteractable(const GameObject& object) { return DoAll(object, &CanvasGroup::Interactable); }
bool CanvasGroup::LetsPointerHit(const GameObject& object) { return DoAll(object, &CanvasGroup::BlocksRaycasts); }

}  // namespace platform
