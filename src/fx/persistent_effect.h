#pragma once

#include "framework/component.h"

namespace game {

/// On vehicles: an effect where they explode. It also survives a change of the scene.
class PersistentEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  float Lifetime = 7;  // seconds
  FIELDS(Behaviour, Prefab, Lifetime)
};

struct PersistentEffects {
  /// For each loaded `Owner`: enables all `Switched` below it, and removes `First` and `Second` from their objects.
  template <class Owner, class Switched, class First, class Second>
  static void RestoreAll() {
    for (const Ref<Owner>& owner : Object::FindObjectsOfType<Owner>()) {
      for (const Ref<Switched>& behaviour : owner->template GetComponentsInChildren<Switched>(true)) {
        behaviour->SetEnabled(true);
        Object::Destroy(behaviour->template GetComponent<First>());
        Object::Destroy(behaviour->template GetComponent<Second>());
      }
    }
  }
};

}  // namespace game
