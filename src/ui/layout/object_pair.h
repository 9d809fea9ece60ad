#pragma once

#include "framework/component.h"
#include "platform/core/behaviour.h"

namespace game {

/// Shows one of two objects and hides the other.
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

class DualMarkerView : public Behaviour, public IComponent {
 public:
  Ref<Component> FirstMarker, SecondMarker;
  FIELDS(Behaviour, FirstMarker, SecondMarker)

  void SetFirstVisible(bool visible);
  void SetSecondVisible(bool visible);
  void SetBothVisible(bool visible);
};

/// Holds two lists of objects. Objects with the same index belong together.
class IndexedObjectPair : public Behaviour {
 public:
  std::vector<Ref<GameObject>> FirstObjects, SecondObjects;
  FIELDS(Behaviour, FirstObjects, SecondObjects)
  Ref<GameObject> First(std::uint8_t index) const { return At(FirstObjects, index); }
  Ref<GameObject> Second(std::uint8_t index) const { return At(SecondObjects, index); }
};

}  // namespace game
