#pragma once

#include "framework/framework.h"
#include "platform/ui/gui.h"

namespace game {

/// A text on the screen. The x and y of its object are shares of the screen, from the bottom left corner.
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
