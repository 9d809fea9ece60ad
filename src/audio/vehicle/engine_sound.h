#pragma once

#include "framework/component.h"

namespace game {

class EngineSoundDriver;

/// On a vehicle's model: the sound of its engine.
class EngineSoundComponent : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;  // inactive
  FIELDS(Behaviour, Prefab)

  Ref<EngineSoundDriver> Driver;  // of the instance
};
/// The instance is there.
struct EngineSoundReadyMarker : PlainComponent {};

}  // namespace game
