/*
 * Answers whether the player's actions are held, triggered or released, and what their axes read.
 * Bindings are registered under their action and their context, with the keys that the player
 * saved in place of the defaults. Poll compares the watched keys of the active contexts with
 * heldKeys, runs callbacks on a change and stores the axis values. The queries combine these
 * results with direct reads of the platform's input. While input is suspended, Poll does nothing
 * and the action queries report no input.
 */
#include "battle/input/input_bindings.h"

#include "battle/input/action_names.h"
#include "battle/input/input_start.h"
#include "framework/install.h"
#include "platform/machine/preferences.h"

namespace game {

static void RegisterInputBindings() {
  ServiceRegistry::Instance().Register<IInputService>(std::make_shared<InputBindings>());
}
INSTALL("BattleInstaller.RegisterServices", 2, RegisterInputBindings);

// Static, so that Blocked needs no instance. The two flags are independent: UnblockInput does not
// end the suspension while consoleOpen is set.
static PerRun<bool> blocked, consoleOpen;

bool InputBindings::Blocked() { return blocked || consoleOpen; }
bool& InputBindings::ConsoleOpen() { return consoleOpen; }

bool InputBindings::IsSuspended() const { return Blocked() || Time::FrameCount() <= ignoreUntilFrame; }

const InputBindings::Bindings& InputBindings::In(const OrderedMap<std::string, Bindings>& map, std::string_view key) {
  // Static, because the caller gets a reference that must outlive this call.
  static const Bindings none;
  const Bindings* found = map.Find(key);
  return found ? *found : none;
}

void InputBindings::RegisterDefaultBinding(InputBindingPointer binding) {
  bindingsByAction[binding->Action.Name].Add(binding);
  bindingsByContext[binding->Query.Context].Add(binding);
  // The saved keys must be loaded before RegisterKeys, which builds the set of watched keys from
  // the binding's current keys. Otherwise Poll would watch the default key and miss the player's
  // own.
  LoadKeySlot(*binding, 0);
  LoadKeySlot(*binding, 1);
  RegisterKeys(binding);
}

void InputBindings::ResetBindings() {
  // The saved keys go first, while keysByBinding still lists the bindings. If they stayed,
  // RegisterDefaultBinding would load them again.
  for (auto& [binding, keys] : keysByBinding) {
    PlayerPrefs::DeleteKey(PreferenceKey(*binding, 0));
    PlayerPrefs::DeleteKey(PreferenceKey(*binding, 1));
  }
  bindingsByContext = {};
  keysByBinding = {};
  axesByBinding = {};
  bindingsByAction = {};
  Object::FindObjectOfType<InputBindingsLoader>()->RegisterAll();
}

// Compares the action's name but not its Group. Returns null if no binding matches.
InputBindingPointer InputBindings::FindBinding(const InputActionRef& action, const InputBindingQuery& query) {
  for (const InputBindingPointer& binding : In(bindingsByAction, action.Name)) {
    if (binding->Query == query) return binding;
  }
  return nullptr;
}

void InputBindings::RebindKey(const InputActionRef& action, const InputBindingQuery& query, int slot, KeyCode key) {
  if (slot < 0) throw ArgumentRangeError("there is no key slot " + std::to_string(slot));
  for (const InputBindingPointer& binding : In(bindingsByAction, action.Name)) {
    if (binding->Query != query) continue;
    // UnregisterKeys goes by the binding's current keys, so it must run before the slot changes;
    // otherwise the replaced key would stay watched.
    UnregisterKeys(binding);
    SetKeySlot(*binding, slot, key);
    RegisterKeys(binding);
    SaveKeySlot(*binding, slot, key);
  }
}
void InputBindings::ClearKey(const InputActionRef& action, const InputBindingQuery& query, int slot) {
  RebindKey(action, query, slot, KeyCode::None);
}

void InputBindings::RegisterKeys(const InputBindingPointer& binding) {
  for (KeyCode key : binding->Keys) keysByBinding[binding].Add(key);
  for (const KeyCombo& combo : binding->Combos) {
    for (KeyCode key : combo.Keys) keysByBinding[binding].Add(key);
  }
  for (InputAxisId axis : binding->Axes) axesByBinding[binding].Add(std::string(NameOf(axis)));
}
void InputBindings::UnregisterKeys(const InputBindingPointer& binding) {
  OrderedSet<KeyCode>* keys = keysByBinding.Find(binding);
  if (!keys) return;
  // A key that also belongs to a combo is removed here too, but RegisterKeys adds the combo's keys
  // again.
  for (KeyCode key : binding->Keys) keys->Remove(key);
  if (keys->empty()) keysByBinding.Remove(binding);
}

void InputBindings::SetKeySlot(InputBinding& binding, int slot, KeyCode key) {
  // With one key in the list, setting slot 2 makes it three long: the old key, None and the new
  // key.
  if (slot >= static_cast<int>(binding.Keys.size())) binding.Keys.resize(slot + 1, KeyCode::None);
  binding.Keys[slot] = key;
}
std::string InputBindings::PreferenceKey(const InputBinding& binding, int slot) {
  // Saved keys are found again by this text, so a change to a name or to either ToText loses them.
  // For a binding "Main" in "Battle" and the action "Forward" of the group "Drive", slot 0 gives
  // "Binding Main in BattleAction Drive/Forward0".
  return binding.Query.ToText() + binding.Action.ToText() + std::to_string(slot);
}
void InputBindings::SaveKeySlot(const InputBinding& binding, int slot, KeyCode key) {
  PlayerPrefs::SetString(PreferenceKey(binding, slot), NameOf(key));
}
void InputBindings::LoadKeySlot(InputBinding& binding, int slot) {
  std::string stored = PlayerPrefs::GetString(PreferenceKey(binding, slot));
  if (auto key = ParseName<KeyCode>(stored)) SetKeySlot(binding, slot, *key);  // an unknown name leaves the default key
}

void InputBindings::Poll() {
  if (IsSuspended()) return;
  // Copies, because callbacks can change contexts and bindings.
  for (const std::string& context : activeContexts.Values()) {
    for (const InputBindingPointer& binding : In(bindingsByContext, context).Values()) {
      PollKeys(binding);
      PollAxes(binding);
    }
  }
  for (const InputBindingPointer& binding : heldOver.Values()) {
    // GetKeyUp keeps the binding here for the frame in which its key goes up, because
    // IsActionReleased still has to find it.
    auto isInUse = [](KeyCode key) { return Input::GetKey(key) || Input::GetKeyUp(key); };
    if (std::none_of(binding->Keys.begin(), binding->Keys.end(), isInUse)) heldOver.Remove(binding);
  }
}

void InputBindings::PollKeys(const InputBindingPointer& binding) {
  const OrderedSet<KeyCode>* watched = keysByBinding.Find(binding);
  if (!watched) return;
  for (KeyCode key : watched->Values()) {
    bool isHeld = Input::GetKey(key);
    // heldKeys has the state of the last poll, so callbacks run on a change and not in every
    // frame.
    if (isHeld == heldKeys.Contains(key)) continue;
    isHeld ? heldKeys.Add(key) : heldKeys.Remove(key);
    binding->IsPressed = isHeld;
    auto& call = isHeld ? binding->OnPressed : binding->OnReleased;
    if (call) call();
  }
}

void InputBindings::PollAxes(const InputBindingPointer& binding) {
  const OrderedSet<std::string>* axes = axesByBinding.Find(binding);
  if (!axes) return;
  for (const std::string& axis : *axes) {
    float value = ReadAxis(axis);
    if (binding->Invert) value = -value;
    // With both halves or neither, the value passes unchanged. With only NegativeHalf, -0.4
    // becomes 0.4 and 0.4 becomes 0, so a single half never gives a negative value.
    if (binding->PositiveHalf != binding->NegativeHalf) {
      value = (binding->PositiveHalf ? value > 0 : value < 0) ? std::fabs(value) : 0;
    }
    axisValues[binding] = value;
  }
}

bool InputBindings::AnyActive(std::string_view action, auto&& test) {
  for (const std::string& context : activeContexts) {
    for (const InputBindingPointer& binding : In(bindingsByContext, context)) {
      if (binding->Action.Name == action && test(*binding)) return true;
    }
  }
  return false;
}

bool InputBindings::IsActionHeld(std::string_view action) {
  if (IsSuspended()) return false;
  auto isHeld = [&](KeyCode key) { return heldKeys.Contains(key); };
  auto areHeld = [&](const KeyCombo& combo) {
    // all_of is true for an empty list, so without the first test a combo without keys would
    // always count as held.
    return !combo.Keys.empty() && std::all_of(combo.Keys.begin(), combo.Keys.end(), isHeld);
  };
  return AnyActive(action,
                   [&](const InputBinding& binding) {
                     return std::any_of(binding.Keys.begin(), binding.Keys.end(), isHeld) ||
                            std::any_of(binding.Combos.begin(), binding.Combos.end(), areHeld);
                   }) ||
         std::any_of(heldOver.begin(), heldOver.end(), [&](const InputBindingPointer& binding) {
           return binding->Action.Name == action &&
                  // The list still contains the binding in the frame in which its key is released.
                  std::any_of(binding->Keys.begin(), binding->Keys.end(), Input::GetKey);
         });
}

// Asks the platform for the presses of this frame instead of using heldKeys, so the answer does
// not depend on whether Poll has already run. Combos do not count.
bool InputBindings::IsActionTriggered(std::string_view action) {
  return !IsSuspended() && AnyActive(action, [](const InputBinding& binding) {
    return std::any_of(binding.Keys.begin(), binding.Keys.end(), Input::GetKeyDown);
  });
}

bool InputBindings::IsActionReleased(std::string_view action) {
  if (IsSuspended()) return false;
  auto wentUp = [](const InputBinding& binding) {
    return std::any_of(binding.Keys.begin(), binding.Keys.end(), Input::GetKeyUp);
  };
  return AnyActive(action, wentUp) ||
         std::any_of(heldOver.begin(), heldOver.end(), [&](const InputBindingPointer& binding) {
           return binding->Action.Name == action && wentUp(*binding);
         });
}

float InputBindings::ActionValue(std::string_view action) {
  return IsActionHeld(action) ? 1 : AxisValue(action, false);
}

// If several bindings of the action have a value other than 0, the last one wins. With
// requireInEveryContext, a single active context without a binding for the action makes the result
// 0, even if another context has a value. A held key counts as 1 when no axis has moved.
float InputBindings::AxisValue(std::string_view action, bool requireInEveryContext) {
  if (IsSuspended()) return 0;
  float value = 0;
  for (const std::string& context : activeContexts) {
    bool hasFound = false;
    for (const InputBindingPointer& binding : In(bindingsByContext, context)) {
      if (binding->Action.Name != action) continue;
      hasFound = true;
      const float* polled = axisValues.Find(binding);
      if (polled && *polled != 0) value = *polled;
    }
    if (requireInEveryContext && !hasFound) return 0;
  }
  return value == 0 && IsActionHeld(action) ? 1 : value;
}

// Reads the platform directly, so it also finds a key while input is blocked. If several keys are
// held, the first in the order of NamesOf is returned.
std::optional<CapturedKey> InputBindings::CapturePressedKey() {
  for (std::int64_t value : NamesOf(KeyCode()).Values()) {
    auto key = static_cast<KeyCode>(value);
    if (Input::GetKey(key)) return CapturedKey{key};
  }
  return {};
}

bool InputBindings::IsMouseButtonHeld(int button) { return !IsSuspended() && Input::GetMouseButton(button); }
bool InputBindings::IsMouseButtonDown(int button) { return !IsSuspended() && Input::GetMouseButtonDown(button); }
bool InputBindings::IsMouseButtonUp(int button) { return !IsSuspended() && Input::GetMouseButtonUp(button); }
// Knows only keys that Poll has seen for a binding, while IsKeyDown and IsKeyUp accept any key.
bool InputBindings::IsKeyHeld(KeyCode key) { return !IsSuspended() && heldKeys.Contains(key); }
bool InputBindings::IsKeyDown(KeyCode key) { return !IsSuspended() && Input::GetKeyDown(key); }
bool InputBindings::IsKeyUp(KeyCode key) { return !IsSuspended() && Input::GetKeyUp(key); }

bool InputBindings::IsActionHeldWithMouse(std::string_view action, int button) {
  // Without active contexts, all_of below would be true, hence the test for empty. The action's
  // own keys are not read: besides the button, it only matters that each active context has a
  // binding for the action.
  if (IsSuspended() || activeContexts.empty() || !Input::GetMouseButton(button)) return false;
  return std::all_of(activeContexts.begin(), activeContexts.end(), [&](const std::string& context) {
    const Bindings& bindings = In(bindingsByContext, context);
    return std::any_of(bindings.begin(), bindings.end(),
                       [&](const InputBindingPointer& binding) { return binding->Action.Name == action; });
  });
}

bool InputBindings::AnyKeyDown() {
  if (IsSuspended()) return false;
  return Input::AnyKeyDown() ||
         AnyActionActive({DriveActions::Forward, DriveActions::Backward, DriveActions::TurnLeft,
                          DriveActions::TurnRight, WeaponActions::Fire, TurretActions::Left, TurretActions::Right});
}

bool InputBindings::AnyActionActive(std::initializer_list<std::string_view> actions) {
  return std::any_of(actions.begin(), actions.end(), [&](std::string_view action) { return IsActionActive(action); });
}
bool InputBindings::HasBinding(std::string_view action) {
  return !IsSuspended() && AnyActive(action, [](const InputBinding&) { return true; });
}
float InputBindings::ReadAxis(const std::string& axis) const { return IsSuspended() ? 0 : Input::GetAxis(axis); }
// Poll skips contexts that are not active, so their last axis values would otherwise still be
// there when the context returns.
void InputBindings::ResetAxisValues(std::string_view context) {
  for (const InputBindingPointer& binding : In(bindingsByContext, context)) {
    if (float* value = axisValues.Find(binding)) *value = 0;
  }
}

// A key that is still down afterwards counts as newly pressed at the next poll that watches it.
void InputBindings::ReleaseAllKeys() {
  heldKeys.clear();
  heldOver.clear();
}

void InputBindings::ActivateContext(std::string_view context) {
  activeContexts.Add(std::string(context));
  // Polls at once, because heldKeys can still contain a key that was released while its context
  // was inactive, or lack one that is already down.
  Poll();
}

void InputBindings::DeactivateContext(std::string_view context) {
  if (!activeContexts.Remove(context)) return;
  // An action whose key is down goes on after its context ends. If the player holds the key for
  // Forward while the context changes, IsActionHeld stays true through heldOver until the key goes
  // up.
  for (const InputBindingPointer& binding : In(bindingsByContext, context)) {
    for (KeyCode key : binding->Keys) {
      if (heldKeys.Contains(key)) heldOver.Add(binding);
    }
  }
  ResetAxisValues(context);
}

void InputBindings::BlockInput() {
  // Poll stops while input is blocked, so a key released in that time would otherwise still count
  // as held afterwards.
  ReleaseAllKeys();
  blocked = true;
}
void InputBindings::UnblockInput() {
  blocked = false;
  // IsSuspended includes this frame: after unblocking in frame 100, input counts from frame 101. A
  // key press that led to the unblocking therefore does not trigger an action as well.
  ignoreUntilFrame = Time::FrameCount();
}
void InputBindings::ClearInputBlock() {
  blocked = false;
  // Unlike UnblockInput, this does not hold input back for the rest of the current frame.
  ignoreUntilFrame = 0;
}

}  // namespace game
