#pragma once

#include "framework/framework.h"
#include "platform/ui/gui.h"

namespace game {

/// Draws a text on the screen. The object's x and y are shares of the screen, from the bottom left corner.
class ViewportLabel : public Behaviour, public GuiListener {
 public:
  std::string Text;
  Ref<platform::Font> Font;
  platform::FontStyle FontStyle = platform::FontStyle::Normal;
  Color TextColor = Color::White;
  FIELDS(Behaviour, Text, Font, FontStyle, TextColor)

  void OnGUI() override;
};

}  // namespace game
