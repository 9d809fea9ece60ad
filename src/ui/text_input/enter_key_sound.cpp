/*
 * Replays a sound when Return or the keypad's Enter goes down while PlayOnEnter is set.
 */
#include "ui/text_input/enter_key_sound.h"

#include "platform/machine/input.h"

namespace game {

void EnterKeySound::OnGUI() {
  if (!PlayOnEnter || GuiEvent::Current()->Type != EventType::KeyDown) return;
  if (Input::GetKeyDown(KeyCode::Return) || Input::GetKeyDown(KeyCode::KeypadEnter)) Replay();
}

}  // namespace game
