#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "platform/ui/gui.h"

namespace game {

class AnimatedFocusPanel;

struct PanelDismissedEvent : EcsEvent {};

/// Closes its panel after a click or the "cancel" key, if the panel is `Dismissable`.
class PanelDismissInput : public Behaviour, public GuiListener {
 public:
  Ref<AnimatedFocusPanel> Panel;
  bool IgnoreMouse = false;
  FIELDS(Behaviour, Panel, IgnoreMouse)

  std::shared_ptr<IEntity> Payload;  // informed when the panel closes; can be null
  void Dismiss();
  void OnGUI() override;
};

}  // namespace game
