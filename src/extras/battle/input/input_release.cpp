/*
 * Forwards key releases and binding registrations to the injected input service, and releases all
 * keys when the player's vehicle stops being controllable. Callers use the static functions, while
 * the system reacts by itself to the vehicle's components.
 */
#include "extras/battle/input/input_release.h"

#include <algorithm>

#include "battle/input/input_service.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "platform/machine/input.h"

namespace game {

REGISTER(KeepKeysComponent);

void InputRelease::ReleaseAll() { Input->ReleaseAllKeys(); }
bool InputRelease::NoKeyActive(const std::vector<KeyCode>& keys) {
  // The frame in which a key goes up still counts as active, so a release cannot be taken for idle
  // keys. An empty list gives true.
  return std::ranges::none_of(
      keys, [](KeyCode key) { return platform::Input::GetKey(key) || platform::Input::GetKeyUp(key); });
}

void InputBindingsAccess::RegisterDefault(InputBindingPointer binding) {
  Input->RegisterDefaultBinding(std::move(binding));
}
void InputBindingsAccess::Register(InputBindingPointer binding) { Input->RegisterBinding(std::move(binding)); }

namespace {

/// Releases all keys when the player loses control of the vehicle, unless `KeepKeysComponent::Keep` is set.
class InputReleaseSystem : public EntityLookup {
 public:
  struct OwnVehicleNode : Node {
    Has<DriveInputComponent> Driver;
    Has<ControlEnabledComponent> IsEnabled;
    // A vehicle without this component does not match, so its keys are not released here.
    Has<KeepKeysComponent> Settings;
  };
  InputReleaseSystem() { On<&InputReleaseSystem::ReleaseUnlessKept>(); }
  void ReleaseUnlessKept(ComponentRemovedEvent&, OwnVehicleNode& vehicle) {
    if (!vehicle.Settings->Keep) InputRelease::ReleaseAll();
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, InputReleaseSystem);

}  // namespace game
