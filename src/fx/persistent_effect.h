#pragma once

#include "framework/component.h"

namespace game {

/// On vehicles: this effect stays where they blew up, through changes of the scene too.
class PersistentEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  float Lifetime = 7;  // seconds
  FIELDS(Behaviour, Prefab, Lifetime)
};

struct PersistentEffects {
  /// Below every `Owner` that is loaded: switches each `Switched` on and takes `First` and `Second` off its object.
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
