/*
 * Draws the text in a centred box while it is visible, in the plain label style if no message
 * style is set.
 */
#include "extras/app/start/centered_notice.h"

#include "app/start/game_scene_setup.h"
#include "platform/machine/screen.h"

namespace game {

void CenteredNotice::OnGUI() {
  if (!Visible) return;
  const float left = (static_cast<float>(Screen::Width()) - Width) / 2,
              top = (static_cast<float>(Screen::Height()) - Height) / 2;
  Gui::Label({left, top, Width, Height}, Text, GameSceneSetup::MessageStyle->value_or(*Gui::LabelStyle));
}

}  // namespace game
