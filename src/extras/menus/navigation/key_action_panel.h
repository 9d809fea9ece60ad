#pragma once

#include "framework/event.h"
#include "framework/injected.h"
#include "platform/machine/input.h"
#include "platform/ui/gui.h"

namespace game {

class IEntity;
class IInputService;

/// To the target of a KeyActionPanel, when the player presses the overlay key.
struct PanelKeyEvent : EcsEvent {};

/// A panel that sends a PanelKeyEvent to `Target` when the player presses the overlay key.
class KeyActionPanel : public Behaviour, public GuiListener {
 public:
  static inline Injected<IInputService> Input;

  Ref<GameObject> Root, FadeObject, PartA, PartB, Extra;
  bool ShowPartA = false, ShowPartB = false;
  FIELDS(Behaviour, Root, FadeObject, PartA, PartB, Extra, ShowPartA, ShowPartB)
  std::shared_ptr<IEntity> Target;

  void Show();
  void Hide();
  void OnGUI() override;
};

}  // namespace game
