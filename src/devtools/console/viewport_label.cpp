/*
 * Turns an object's position into pixels and draws its text there.
 */
#include "devtools/console/viewport_label.h"

#include "platform/machine/screen.h"

namespace game {

void ViewportLabel::OnGUI() {
  if (Text.empty()) return;
  const Vector3 place = GetTransform()->Position();
  const auto width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
  // Y counts from the top here: 0.25 on a height of 800 gives 600.
  Gui::Label({width * place.X, height * (1 - place.Y), width, height}, Text,
             {.TextColor = TextColor, .Font = Font, .FontStyle = FontStyle, .WordWrap = false});
}

}  // namespace game
