#pragma once

#include "battle/input/input_binding.h"

namespace game {

/// The player's input by the names of actions. Everything answers false or 0 while input is blocked.
class IInputService {
 public:
  virtual ~IInputService() = default;

  virtual void ResetBindings() = 0;   // to the default keys
  virtual void ReleaseAllKeys() = 0;  // held keys count again from the next poll on
  virtual void RegisterBinding(InputBindingPointer binding) = 0;
  virtual void RegisterDefaultBinding(InputBindingPointer binding) = 0;

  virtual bool IsActionHeld(std::string_view action) = 0;
  virtual bool IsActionTriggered(std::string_view action) = 0;  // in the frame in which a key went down
  virtual bool IsActionReleased(std::string_view action) = 0;   // or up
  virtual float ActionValue(std::string_view action) = 0;       // 1 while held, else that of its axes
  virtual float AxisValue(std::string_view action, bool requireInEveryContext) = 0;
  virtual float ActionAmount(std::string_view action) = 0;  // without the sign

  virtual void RebindKey(const InputActionRef& action, const InputBindingQuery& query, int slot, KeyCode key) = 0;
  virtual std::optional<CapturedKey> CapturePressedKey() = 0;
  virtual InputBindingPointer FindBinding(const InputActionRef& action, const InputBindingQuery& query) = 0;

  virtual bool IsMouseButtonHeld(int button) = 0;  // 0 left, 1 right, 2 middle
  virtual bool IsMouseButtonDown(int button) = 0;
  virtual bool IsMouseButtonUp(int button) = 0;
  virtual bool IsActionHeldWithMouse(std::string_view action, int button) = 0;
  virtual bool IsKeyHeld(KeyCode key) = 0;  // of keys that an active binding watches
  virtual bool IsKeyDown(KeyCode key) = 0;
  virtual bool IsKeyUp(KeyCode key) = 0;

  virtual void ActivateContext(std::string_view context) = 0;
  virtual void DeactivateContext(std::string_view context) = 0;
  virtual void BlockInput() = 0;       // a text field or a panel owns the keyboard
  virtual void UnblockInput() = 0;     // from the next frame on, however often it was blocked
  virtual void ClearInputBlock() = 0;  // at once

  virtual void Poll() = 0;        // once per frame
  virtual bool AnyKeyDown() = 0;  // a key went down, or one of the main actions moves
  virtual void ClearKey(const InputActionRef& action, const InputBindingQuery& query, int slot) = 0;
};

}  // namespace game
