#pragma once

#include "battle/input/input_binding.h"
#include "framework/component.h"
#include "framework/injected.h"
#include "net/protocol/shared_marker.h"

namespace game {

class IInputService;

/// On the player's vehicle: whether held keys still count after the player has lost control of it.
struct KeepKeysComponent : PlainComponent, SharedMarker {
  bool Keep = true;
  FIELDS(PlainComponent, Keep)
};

struct InputRelease {
  // Releases all keys until the next poll. Keys that the player still holds then count again.
  static void ReleaseAll();
  static bool NoKeyActive(const std::vector<KeyCode>& keys);  // no key is held or was released in this frame

  static inline Injected<IInputService> Input;
};

struct InputBindingsAccess {
  static void RegisterDefault(InputBindingPointer binding);
  static void Register(InputBindingPointer binding);

  static inline Injected<IInputService> Input;
};

}  // namespace game
