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
  /// Adds a binding with the name of its action.
  InputBinding& Add(std::string_view group, std::string_view action, std::vector<KeyCode> keys,
                    std::vector<InputAxisId> axes = {}, std::string_view context = InputContexts::Start);
};

/// Registers all bindings of the game when its scene starts, then starts to poll the input.
class InputBindingsLoader : public Behaviour {
 public:
  std::vector<Ref<GameObject>> BindingPrefabs;
  FIELDS(Behaviour, BindingPrefabs)

  void Awake() override;
  void RegisterAll();        // at the first start of the game, and after a reset
  void RegisterAllStored();  // at later starts

  static inline Injected<IInputService> InputService;

 private:
  template <class Register>
  void EachBinding(Register&& add);
};

class InputPoller : public Behaviour {
 public:
  int Order() const override { return -100; }  // before all behaviours that read the input
  void FixedUpdate() override { PollOnce(); }  // vehicles read their keys in the fixed steps
  void Update() override { PollOnce(); }       // not every frame has a fixed step

  static inline Injected<IInputService> InputService;

 private:
  void PollOnce();  // once per frame

  int polledFrame = -1;
};

/// Returns the bindings for driving and aiming.
Ref<GameObject> VehicleBindings();
/// Returns the bindings for all cameras and for the cursor.
Ref<GameObject> CameraBindings();

/// Returns the bindings for the battle display.
Ref<GameObject> HudBindings();

}  // namespace game
