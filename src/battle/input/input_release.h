#pragma once

#include "battle/input/input_binding.h"
#include "framework/component.h"
#include "framework/injected.h"
#include "net/protocol/shared_marker.h"

namespace game {

class IInputService;

/// On the player's vehicle: keys that are held keep counting when he loses control of it.
struct KeepKeysComponent : PlainComponent, SharedMarker {
  bool Keep = true;
  FIELDS(PlainComponent, Keep)
};

struct InputRelease {
  static void ReleaseAll();                                   // held keys count again from the next poll on
  static bool NoKeyActive(const std::vector<KeyCode>& keys);  // neither held nor let go in this frame

  static inline Injected<IInputService> Input;
};

struct InputBindingsAccess {
  static void RegisterDefault(InputBindingPointer binding);
  static void Register(InputBindingPointer binding);

  static inline Injected<IInputService> Input;
};

}  // namespace game
