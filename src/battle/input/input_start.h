#pragma once

#include "battle/input/input_binding.h"
#include "framework/injected.h"

namespace game {

class IInputService;

/// On a prefab: bindings with their default keys.
class BindingSet : public Behaviour {
 public:
  std::vector<InputBinding> Bindings;
  FIELDS(Behaviour, Bindings)
  /// One that is asked for by the name of its action.
  InputBinding& Add(std::string_view group, std::string_view action, std::vector<KeyCode> keys,
                    std::vector<InputAxisId> axes = {}, std::string_view context = InputContexts::Start);
};

/// Registers all bindings of the game when its scene starts, and lets the service be polled.
class InputBindingsLoader : public Behaviour {
 public:
  std::vector<Ref<GameObject>> BindingPrefabs;
  FIELDS(Behaviour, BindingPrefabs)

  void Awake() override;
  void RegisterAll();        // of the first run, and after a reset
  void RegisterAllStored();  // of later runs

  static inline Injected<IInputService> InputService;

 private:
  template <class Register>
  void EachBinding(Register&& add);
};

class InputPoller : public Behaviour {
 public:
  int Order() const override { return -100; }  // before everybody who asks
  void FixedUpdate() override { PollOnce(); }  // vehicles read their keys in the fixed steps
  void Update() override { PollOnce(); }       // not every frame has a fixed step

  static inline Injected<IInputService> InputService;

 private:
  void PollOnce();  // per frame

  int polledFrame = -1;
};

/// The bindings of driving and aiming.
Ref<GameObject> VehicleBindings();
/// Those of all cameras and of the cursor.
Ref<GameObject> CameraBindings();

/// Those of the battle display.
Ref<GameObject> HudBindings();

}  // namespace game
