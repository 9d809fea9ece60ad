#pragma once

#include "framework/framework.h"
#include "platform/machine/input.h"

namespace game {

/// Where bindings answer: only those of active contexts do.
struct InputContexts {
  static constexpr std::string_view Start = "Battle";         // the controls of the vehicle
  static constexpr std::string_view MouseLook = "MouseLook";  // off while a panel owns keyboard and mouse
};

/// Takes the place of the vehicle's controls while the player types.
struct ChatTypingContext {
  static constexpr std::string_view Name = "ChatTyping";
};

/// Finds a binding among those of its action.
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

/// Held when all of its keys are.
struct KeyCombo {
  std::vector<KeyCode> Keys;
  RECORD(Keys)
};

/// Axes of the engine, by their names there.
enum class InputAxisId { MouseX, MouseY, MouseWheel };
NAMES(InputAxisId, MouseX, MouseY, MouseWheel)

/// The keys and axes of one action in one context.
struct InputBinding {
  InputBindingQuery Query;
  InputActionRef Action;
  std::vector<KeyCode> Keys;  // slots; the player can fill the first two. None is an empty one.
  std::vector<KeyCombo> Combos;
  std::vector<InputAxisId> Axes;
  bool PositiveHalf = false, NegativeHalf = false;  // only this direction of the axes counts
  bool Invert = false;                              // turns the axes around before that
  RECORD(Query, Action, Keys, Combos, Axes, PositiveHalf, NegativeHalf, Invert)

  std::function<void()> OnPressed, OnReleased;
};
using InputBindingPointer = std::shared_ptr<InputBinding>;

struct CapturedKey {
  KeyCode Key;
};

}  // namespace game
