#include "battle/input/input_start.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "platform/machine/preferences.h"

namespace game {

REGISTER(BindingSet);
REGISTER(InputBindingsLoader);
REGISTER(InputPoller);

static constexpr std::string_view FirstRunKey = "InputBindingsRegistered";

void InputBindingsLoader::Awake() {
  if (PlayerPrefs::HasKey(FirstRunKey)) {
    RegisterAllStored();
  } else {
    RegisterAll();
    PlayerPrefs::SetInt(FirstRunKey, 1);
  }
  InputService->ActivateContext(InputContexts::Start);
  GetGameObject()->AddComponent<InputPoller>();
}

template <class Register>
void InputBindingsLoader::EachBinding(Register&& add) {
  for (const Ref<GameObject>& prefab : BindingPrefabs) {
    Ref<GameObject> instance = Instantiate(prefab, GetTransform());
    for (const InputBinding& binding : instance->GetComponent<BindingSet>()->Bindings) {
      add(std::make_shared<InputBinding>(binding));
    }
  }
}
void InputBindingsLoader::RegisterAll() {
  EachBinding([](InputBindingPointer binding) { InputService->RegisterDefaultBinding(std::move(binding)); });
}
void InputBindingsLoader::RegisterAllStored() {
  EachBinding([](InputBindingPointer binding) { InputService->RegisterBinding(std::move(binding)); });
}

void InputPoller::Update() {
  if (InputService) InputService->Poll();
}

Ref<GameObject> VehicleBindings() {
  using enum KeyCode;
  return GameObject::Prefab("VehicleBindings", [](GameObject& object) {
    auto& bindings = object.AddComponent<BindingSet>()->Bindings;
    auto add = [&](std::string_view group, std::string_view action, std::vector<KeyCode> keys,
                   std::vector<InputAxisId> axes = {}) {
      std::string name(action), context(axes.empty() ? InputContexts::Start : InputContexts::MouseLook);
      bindings.push_back({.Query = {name, context}, .Action = {std::string(group), name}, .Keys = keys, .Axes = axes});
    };
    add("Drive", DriveActions::Forward, {W, UpArrow});
    add("Drive", DriveActions::Backward, {S, DownArrow});
    add("Drive", DriveActions::TurnLeft, {A, LeftArrow});
    add("Drive", DriveActions::TurnRight, {D, RightArrow});
    add("Turret", TurretActions::Left, {Z});
    add("Turret", TurretActions::Right, {X});
    add("Turret", TurretActions::Centre, {C});
    add("Turret", TurretActions::AlternateCentre, {V});
    add("Turret", TurretActions::Hold, {Mouse1});
    add("Turret", TurretActions::Pointer, {}, {InputAxisId::MouseX});
    add("Turret", TurretActions::PitchPointer, {}, {InputAxisId::MouseY});
    add("Turret", TurretActions::ElevationPointer, {}, {InputAxisId::MouseY});
    add("Weapon", WeaponActions::Fire, {Space, Mouse0});
    add("Ability", AbilityActions::Blast, {F});
    add("Ability", AbilityActions::Mark, {G});
    add("Weapon", WeaponActions::Sight, {LeftShift});
  });
}

}  // namespace game
