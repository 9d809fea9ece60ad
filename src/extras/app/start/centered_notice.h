#pragma once

#include "framework/framework.h"
#include "platform/ui/gui.h"

namespace game {

/// Shows a text in the middle of the screen while `Visible` is true.
class CenteredNotice : public Behaviour, public GuiListener {
 public:
  static constexpr float Width = 500, Height = 200;
  bool Visible = false;
  std::string Text;
  FIELDS(Behaviour, Visible, Text)
  void OnGUI() override;
};

}  // namespace game
