#pragma once

#include "framework/component.h"

namespace game {

class EngineSoundDriver;

/// On a vehicle's model: the sound of its engine.
class EngineSoundComponent : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;  // an inactive object
  FIELDS(Behaviour, Prefab)

  Ref<EngineSoundDriver> Driver;  // on the instance
};
/// On a vehicle whose engine sound was created.
struct EngineSoundReadyMarker : PlainComponent {};

}  // namespace game
