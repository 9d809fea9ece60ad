/*
 * Gives objects of the interface a `RectTransform` and casts to it only after a class check, so a
 * plain `Transform` yields null.
 */
#include "platform/ui/ui_behaviour.h"

#include "platform/core/game_object.h"
#include "platform/ui/rect_transform.h"

namespace platform {

Transform* UIBehaviour::MakeTransform() const { return new RectTransform; }

Ref<RectTransform> UIBehaviour::GetRectTransform() const {
  Ref<Transform> transform = GetTransform();
  return transform->Class().Is(ClassOf<RectTransform>()) ? static_cast<RectTransform*>(&*transform) : nullptr;
}

}  // namespace platform
