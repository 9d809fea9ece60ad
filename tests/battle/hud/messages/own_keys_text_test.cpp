/*
 * Checks how placeholders in a hint text are replaced by the keys of the named actions, before and
 * after a key is rebound.
 */
#include "battle/hud/messages/own_keys_text.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"
#include "battle/input/action_names.h"
#include "battle/input/input_service.h"

namespace game {
namespace {

using OwnKeysTextTest = HudTest;

TEST_F(OwnKeysTextTest, TextShowsThePlayersOwnKeys) {
  SetText("mouseButton", "Mouse");
  for (const char* key : {"keyW", "keyI", "keySpace", "keyMouse0", "keyAlpha2"}) SetText(key, "");
  EXPECT_EQ(OwnKeysText::Fill("{Forward}: drive, {Slot2}: module, {Nothing}"), "W: drive, 2: module, –");
  const std::string forward(DriveActions::Forward);
  Injected<IInputService>()->RebindKey({"Drive", forward}, {forward}, 0, KeyCode::I);
  EXPECT_EQ(OwnKeysText::Fill("{Forward}: drive"), "I: drive");
  // The name with the asterisk gives two keys joined by a comma, while the brace that is not
  // closed stays in the text as it is.
  EXPECT_EQ(OwnKeysText::Fill("{Fire*}, {open"), "Space, Mouse 1, {open");
}

}  // namespace
}  // namespace game
