/*
 * Steps through the display modes with the Backslash key and compares, before each press, which
 * groups and objects are visible.
 */
#include "battle/hud/display_modes.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"

namespace game {
namespace {

using DisplayModesTest = HudTest;

TEST_F(DisplayModesTest, BackslashHidesTheDisplayStepByStep) {
  auto& optional = Widget<HudOptionalGroup>();
  auto& faded = Widget<HudFadedGroup>();
  auto& objects = Widget<HudObjectGroup>();
  auto state = [&] {
    std::string text;
    text += optional.GetComponent<CanvasGroup>()->Alpha == 1 ? 'C' : '-';
    text += faded.GetComponent<CanvasGroup>()->Alpha == 1 ? 'B' : '-';
    for (auto& object : {faded.Object, objects.First, objects.Second, objects.Third}) {
      text += object->ActiveSelf() ? 'x' : '-';
    }
    return text;
  };
  // Read as optional group, faded group, faded.Object, then First, Second and Third. First and
  // Second disappear in the third state and return in the fourth, and the fifth press restores
  // everything.
  for (const char* expected : {"CBxxxx", "-Bxxxx", "-B----", "---xx-", "------", "CBxxxx"}) {
    EXPECT_EQ(state(), expected);
    Tap(KeyCode::Backslash);
  }
}

}  // namespace
}  // namespace game
