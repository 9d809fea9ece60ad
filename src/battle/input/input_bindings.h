#pragma once

#include "battle/input/input_service.h"

namespace game {

/// Maps actions to keys and axes. Only the bindings of active contexts react to input.
class InputBindings final : public IInputService {
 public:
  static constexpr float ActiveThreshold = 0.05f;
  static bool Blocked();
  static bool& ConsoleOpen();  // blocks the input independently of `BlockInput`

  void ResetBindings() override;
  void ReleaseAllKeys() override;
  void RegisterBinding(InputBindingPointer binding) override { RegisterDefaultBinding(std::move(binding)); }
  void RegisterDefaultBinding(InputBindingPointer binding) override;

  bool IsActionHeld(std::string_view action) override;
  bool IsActionTriggered(std::string_view action) override;
  bool IsActionReleased(std::string_view action) override;
  float ActionValue(std::string_view action) override;
  float AxisValue(std::string_view action, bool requireInEveryContext) override;
  float ActionAmount(std::string_view action) override { return std::fabs(ActionValue(action)); }

  void RebindKey(const InputActionRef& action, const InputBindingQuery& query, int slot, KeyCode key) override;
  std::optional<CapturedKey> CapturePressedKey() override;
  InputBindingPointer FindBinding(const InputActionRef& action, const InputBindingQuery& query) override;

  bool IsMouseButtonHeld(int button) override;
  bool IsMouseButtonDown(int button) override;
  bool IsMouseButtonUp(int button) override;
  bool IsActionHeldWithMouse(std::string_view action, int button) override;
  bool IsKeyHeld(KeyCode key) override;
  bool IsKeyDown(KeyCode key) override;
  bool IsKeyUp(KeyCode key) override;

  void ActivateContext(std::string_view context) override;
  void DeactivateContext(std::string_view context) override;
  void BlockInput() override;
  void UnblockInput() override;
  void ClearInputBlock() override;

  void Poll() override;
  bool AnyKeyDown() override;
  void ClearKey(const InputActionRef& action, const InputBindingQuery& query, int slot) override;

  // These functions return false or 0 while input is blocked.
  bool IsActionActive(std::string_view action) { return std::fabs(ActionValue(action)) > ActiveThreshold; }
  bool AnyActionActive(std::initializer_list<std::string_view> actions);
  bool HasBinding(std::string_view action);  // only looks for bindings in active contexts
  float ReadAxis(const std::string& axis) const;
  void ResetAxisValues(std::string_view context);

 private:
  using Bindings = OrderedSet<InputBindingPointer>;
  static const Bindings& In(const OrderedMap<std::string, Bindings>& map, std::string_view key);

  bool IsSuspended() const;
  // Whether any of the action's bindings in active contexts passes the test.
  bool AnyActive(std::string_view action, auto&& test);
  void PollKeys(const InputBindingPointer& binding);
  void PollAxes(const InputBindingPointer& binding);

  void RegisterKeys(const InputBindingPointer& binding);
  void UnregisterKeys(const InputBindingPointer& binding);
  static void SetKeySlot(InputBinding& binding, int slot, KeyCode key);
  static void LoadKeySlot(InputBinding& binding, int slot);
  static void SaveKeySlot(const InputBinding& binding, int slot, KeyCode key);
  static std::string PreferenceKey(const InputBinding& binding, int slot);

  OrderedMap<std::string, Bindings> bindingsByContext, bindingsByAction;
  OrderedMap<InputBindingPointer, OrderedSet<KeyCode>> keysByBinding;  // keys that are polled
  OrderedMap<InputBindingPointer, OrderedSet<std::string>> axesByBinding;
  OrderedMap<InputBindingPointer, float> axisValues;
  OrderedSet<KeyCode> heldKeys;  // keys that were held in a poll since the last ReleaseAllKeys
  OrderedSet<std::string> activeContexts;
  Bindings heldOver;         // bindings whose context was deactivated while one of their keys was held
  int ignoreUntilFrame = 0;  // input is ignored up to this frame, inclusive
};

}  // namespace game
