/*
 * Sends keys to a battle and checks what Escape reaches: typing in the chat and a window that took
 * the back action come before the overlay, and the overlay before the leave dialog. Further tests
 * cover the overlay's size on opening and its closing by itself after about 30 seconds.
 */
#include "battle/hud/toggled_overlay.h"

#include <gtest/gtest.h>

#include "battle/hud/battle_panels.h"
#include "platform/machine/input.h"
#include "ui/menu/back_override.h"

namespace game {
namespace {

using ToggledOverlayTest = BattlePanels;

TEST_F(ToggledOverlayTest, EscapeClosesTheOverlayWithoutOpeningTheLeaveDialog) {
  Tap(KeyCode::Tab);
  Tap(KeyCode::Escape);
  EXPECT_FALSE(Widget<ToggledHudOverlay>().IsOpen());
  EXPECT_FALSE(Dialog().IsActiveAndEnabled());
  EXPECT_TRUE(Drives());
}

TEST_F(ToggledOverlayTest, EscapeClosesOnlyTheWindowInFrontOfTheOverlay) {
  Tap(KeyCode::Tab);
  const Ref<Component> chat = GameObject::Create("Chat")->GetTransform();
  // While the chat holds the back action, Escape must not reach the overlay; Leave gives it back.
  BackOverride::Take(chat, [] {});
  Tap(KeyCode::Escape);
  EXPECT_TRUE(Widget<ToggledHudOverlay>().IsOpen());
  BackOverride::Leave(*chat);
  Tap(KeyCode::Escape);
  EXPECT_FALSE(Widget<ToggledHudOverlay>().IsOpen());
}

TEST_F(ToggledOverlayTest, EscapeEndsTypingBeforeItClosesTheOverlay) {
  Tap(KeyCode::Tab);
  Tap(KeyCode::T);  // opens the chat
  Frame();
  Tap(KeyCode::Escape);
  EXPECT_TRUE(Widget<ToggledHudOverlay>().IsOpen());
  Frame();
  Tap(KeyCode::Escape);
  EXPECT_FALSE(Widget<ToggledHudOverlay>().IsOpen());
  EXPECT_FALSE(Dialog().IsActiveAndEnabled());
}

TEST_F(ToggledOverlayTest, AnOverlayHasItsSizeAtOnce) {
  auto& overlay = Widget<ToggledHudOverlay>();
  overlay.SetOpen(true);
  const auto height = [&] { return overlay.Instance->GetComponent<RectTransform>()->Rect().Height; };
  // Read before a frame has run, so the layout must be done by the time SetOpen returns.
  const float first = height();
  Run(0.1f);
  EXPECT_EQ(first, height()) << "the markers next to the overlay must not jump";
}

TEST_F(ToggledOverlayTest, AnOverlayClosesByItself) {
  auto& overlay = Widget<ToggledHudOverlay>();
  Tap(KeyCode::Tab);
  EXPECT_TRUE(overlay.IsOpen());
  auto first = overlay.Instance;
  // Opening an open overlay replaces its instance; the old reference turns false once a frame has
  // run.
  overlay.SetOpen(true);
  Frame();
  EXPECT_FALSE(first);
  Run(29.5f);
  EXPECT_TRUE(overlay.IsOpen());
  // 29.5 + 0.6 passes the 30 seconds. IsOpen turns false first, while the instance stays a little
  // longer and is gone 0.4 seconds later.
  Run(0.6f);
  EXPECT_FALSE(overlay.IsOpen());
  EXPECT_TRUE(overlay.Instance);
  Run(0.4f);
  EXPECT_FALSE(overlay.Instance);
  Tap(KeyCode::Tab);
  Tap(KeyCode::Escape);
  EXPECT_FALSE(overlay.IsOpen());
}

}  // namespace
}  // namespace game
