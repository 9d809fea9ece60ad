#pragma once

#include "framework/framework.h"

namespace game {

struct ComponentUtil {
  /// The component of an object, added when it is missing.
  template <class T>
  static Ref<T> GetOrAdd(const Ref<GameObject>& object) {
    auto found = object->GetComponent<T>();
    return found ? found : object->AddComponent<T>();
  }
  template <class T>
  static Ref<T> GetOrAddOn(const Ref<Component>& component) {
    return GetOrAdd<T>(component->GetGameObject());
  }
};

}  // namespace game
