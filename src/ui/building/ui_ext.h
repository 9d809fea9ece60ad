#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}

namespace game {

/// Short forms for calls that views often need.
struct UiExt {
  static bool IsButtonInteractable(const Component& component);  // ignores the CanvasGroups of its parents
  static void SetButtonInteractable(const Component& component, bool value);
  static void SetActive(const Component& component, bool value) { component.GetGameObject()->SetActive(value); }
  template <class T>
  static void SetActive(const Ref<T>& component, bool value) {
    component->GetGameObject()->SetActive(value);
  }
  static void SetNumber(Text& label, std::int32_t value);
};

}  // namespace game
