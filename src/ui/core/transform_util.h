#pragma once

#include "framework/framework.h"

namespace game {

struct TransformUtil {
  /// Those children that carry such a component are gone at the end of the frame.
  template <class Kind = Transform>
  static void DestroyChildren(const Component& parent) {
    for (const Ref<Transform>& child : parent.GetTransform()->Children()) {
      if (!child->GetComponent<Kind>()) continue;
      child->GetGameObject()->SetActive(false);
      Object::Destroy(child->GetGameObject());
    }
  }
};

}  // namespace game
