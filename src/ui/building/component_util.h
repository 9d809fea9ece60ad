#pragma once

#include "framework/framework.h"

namespace game {

struct ComponentUtil {
  /// Returns a component of the object. Adds the component if the object has none of this class.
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
