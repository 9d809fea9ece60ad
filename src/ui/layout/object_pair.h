#pragma once

#include "framework/component.h"

namespace game {

/// Two objects of which one is shown.
class ObjectPair : public Behaviour, public IComponent {
 public:
  Ref<GameObject> First, Second;
  FIELDS(Behaviour, First, Second)

  void Set(bool showSecond);
};

class PairHider : public Behaviour {
 public:
  Ref<GameObject> First, Second;
  FIELDS(Behaviour, First, Second)

  void HideBoth();
};

}  // namespace game
