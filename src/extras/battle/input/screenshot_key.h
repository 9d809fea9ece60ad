#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/injected.h"
#include "platform/ui/gui.h"

namespace game {

class IInputService;

/// Informs its entity when the player presses the screenshot key.
class KeyActionRelay : public Behaviour, public GuiListener {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Entity;
  void Attach(IEntity& entity) { Entity = entity.Share(); }
  void Detach() { Entity = nullptr; }
  void OnGUI() override;
  static inline Injected<IInputService> Input;
};
struct KeyActionEvent : EcsEvent {};

}  // namespace game
