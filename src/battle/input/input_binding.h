#pragma once

#include "framework/framework.h"
#include "platform/machine/input.h"

namespace game {

/// Contexts of bindings. Only the bindings of active contexts react to input.
struct InputContexts {
  static constexpr std::string_view Start = "Battle";         // the controls of the vehicle
  static constexpr std::string_view MouseLook = "MouseLook";  // inactive while a panel uses keyboard and mouse
};

/// The context that replaces the vehicle's controls while the player types.
struct ChatTypingContext {
  static constexpr std::string_view Name = "ChatTyping";
};

/// Identifies a binding among the bindings of its action.
struct InputBindingQuery {
  std::string Name;
  std::string Context{InputContexts::Start};
  RECORD(Name, Context)

  bool operator==(const InputBindingQuery&) const = default;
  std::string ToText() const { return "Binding " + Name + " in " + Context; }
};

struct InputActionRef {
  std::string Group, Name;
  RECORD(Group, Name)

  std::string ToText() const { return "Action " + Group + "/" + Name; }
};

/// Keys that count only while all of them are held.
struct KeyCombo {
  std::vector<KeyCode> Keys;
  RECORD(Keys)
};

/// The input axes of the platform, with their names.
enum class InputAxisId { MouseX, MouseY, MouseWheel };
NAMES(InputAxisId, MouseX, MouseY, MouseWheel)

/// The keys and axes of one action in one context.
struct InputBinding {
  InputBindingQuery Query;
  InputActionRef Action;
  std::vector<KeyCode> Keys;  // one for each slot, or None for an empty slot; the player can change the first two
  std::vector<KeyCombo> Combos;
  std::vector<InputAxisId> Axes;
  bool PositiveHalf = false, NegativeHalf = false;  // only this direction of the axes counts
  bool Invert = false;                              // inverts the axes, before a half is chosen
  RECORD(Query, Action, Keys, Combos, Axes, PositiveHalf, NegativeHalf, Invert)

  bool IsPressed = false;  // written by polling
  std::function<void()> OnPressed, OnReleased;
};
using InputBindingPointer = std::shared_ptr<InputBinding>;

struct CapturedKey {
  KeyCode Key;
};

}  // namespace game
