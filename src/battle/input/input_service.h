#pragma once

#include "battle/input/input_binding.h"

namespace game {

/// The player's input, by the names of actions. While input is blocked, all functions return false or 0.
class IInputService {
 public:
  virtual ~IInputService() = default;

  virtual void ResetBindings() = 0;   // restores the default keys
  virtual void ReleaseAllKeys() = 0;  // keys that are still held count again after the next poll
  virtual void RegisterBinding(InputBindingPointer binding) = 0;
  virtual void RegisterDefaultBinding(InputBindingPointer binding) = 0;

  virtual bool IsActionHeld(std::string_view action) = 0;
  virtual bool IsActionTriggered(std::string_view action) = 0;  // true in the frame in which a key was pressed
  virtual bool IsActionReleased(std::string_view action) = 0;   // true in the frame in which a key was released
  // 1 while a key is held, otherwise the value of the action's axes.
  virtual float ActionValue(std::string_view action) = 0;
  virtual float AxisValue(std::string_view action, bool requireInEveryContext) = 0;
  virtual float ActionAmount(std::string_view action) = 0;  // absolute value of `ActionValue`

  virtual void RebindKey(const InputActionRef& action, const InputBindingQuery& query, int slot, KeyCode key) = 0;
  virtual std::optional<CapturedKey> CapturePressedKey() = 0;
  virtual InputBindingPointer FindBinding(const InputActionRef& action, const InputBindingQuery& query) = 0;

  virtual bool IsMouseButtonHeld(int button) = 0;  // 0 left, 1 right, 2 middle
  virtual bool IsMouseButtonDown(int button) = 0;
  virtual bool IsMouseButtonUp(int button) = 0;
  virtual bool IsActionHeldWithMouse(std::string_view action, int button) = 0;
  virtual bool IsKeyHeld(KeyCode key) = 0;  // only for keys of active bindings
  virtual bool IsKeyDown(KeyCode key) = 0;
  virtual bool IsKeyUp(KeyCode key) = 0;

  virtual void ActivateContext(std::string_view context) = 0;
  virtual void DeactivateContext(std::string_view context) = 0;
  virtual void BlockInput() = 0;       // for a text field or a panel that uses the keyboard
  virtual void UnblockInput() = 0;     // takes effect in the next frame; one call ends all blocks
  virtual void ClearInputBlock() = 0;  // takes effect immediately

  virtual void Poll() = 0;        // once per frame
  virtual bool AnyKeyDown() = 0;  // a key was pressed, or one of the main actions is active
  virtual void ClearKey(const InputActionRef& action, const InputBindingQuery& query, int slot) = 0;
};

}  // namespace game
