#include <gtest/gtest.h>

#include <algorithm>

#include "app/game_run.h"
#include "app/practice/self_drive.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/markers/screen_follower.h"
#include "framework/engine/iengine.h"
#include "platform/machine/input.h"
#include "platform/machine/screen.h"
#include "platform/machine/testing.h"
#include "platform/ui/canvas_group.h"
#include "services/boot/engine_state.h"

namespace game {
namespace {

/// Texts of the display that lie outside of the screen or upon each other, but for those that follow vehicles.
std::string BadlyPlacedTexts() {
  std::vector<std::pair<Ref<Text>, Rect>> seen;
  std::string bad;
  for (const auto& text : test::GameRun::Shown("Hud")->GetComponentsInChildren<Text>()) {
    float alpha = 1;
    for (const auto& group : text->GetComponentsInParent<CanvasGroup>()) alpha *= group->Alpha;
    if (alpha < 0.05f || text->Content().empty() || text->GetComponentInParent<EdgeMarkerView>()) continue;
    const auto corners = text->GetRectTransform()->GetWorldCorners();
    const float width = text->PreferredWidth(), height = text->PreferredHeight(), room = corners[2].X - corners[0].X;
    const int alignment = static_cast<int>(text->Alignment());
    const Rect area{
        corners[0].X + (room - width) * 0.5f * static_cast<float>(alignment % 3),
        corners[2].Y - height - (corners[2].Y - corners[0].Y - height) * 0.5f * static_cast<float>(alignment / 3),
        width - 1, height - 1};
    if (area.XMin() < 0 || area.YMin() < 0 || area.XMax() > static_cast<float>(Screen::Width()) ||
        area.YMax() > static_cast<float>(Screen::Height()))
      bad += text->Content() + " is outside\n";
    for (auto& [other, place] : seen) {
      if (area.Overlaps(place)) bad += text->Content() + " is upon " + other->Content() + "\n";
    }
    seen.emplace_back(text, area);
  }
  return bad;
}

TEST(HudRoad, PlayerSeesTheOthersChatsAndLeavesThroughTheDialog) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  SelfDrive::PressesPlay() = true;
  const auto isThere = []<class N>(N) { return EngineState::IsRunning() && !IEngine::Select<N>().empty(); };
  ASSERT_TRUE(run.Until([&] { return isThere(HudNodes::OwnVehicle()); }));
  run.Run(1);
  EXPECT_EQ(run.TextOf("StartCountdown/Caption"), "The battle begins in");
  EXPECT_EQ(run.TextOf("Scores/First"), "0");
  EXPECT_EQ(BadlyPlacedTexts(), "");
  const auto followers = Object::FindObjectsOfType<ScreenFollower>();
  EXPECT_EQ(followers.size(), 5u);
  EXPECT_EQ(std::ranges::count_if(followers, [](auto& follower) { return follower->Pinned; }), 2) << "his two mates";

  ASSERT_TRUE(run.Until([&] { return isThere(HudNodes::DrivingVehicle()); }));
  Tap(KeyCode::Tab);
  run.Run(0.1f);
  EXPECT_EQ(run.TextOf("Lines/hudKeysWeapon"), "Space: fire    1 to 7: use a slot");
  Tap(KeyCode::Tab);
  for (bool showsScores : {true, false, true, false, true}) {
    Tap(KeyCode::Backslash);
    run.Run(0.1f);
    EXPECT_EQ(static_cast<bool>(run.Shown("Scores/First")), showsScores);
  }
  EXPECT_FALSE(run.Shown("Lines/hudKeysWeapon"));

  Tap(KeyCode::Return);
  run.Run(0.1f);
  EXPECT_EQ(BadlyPlacedTexts(), "");
  Type("good luck\r");
  EXPECT_TRUE(run.Until([&] { return run.TextOf("Rows/BattleChatRow (copy)/Message") == "good luck"; }, 300));

  Tap(KeyCode::Escape);
  run.Run(0.1f);
  for (bool hasFocus : {false, true}) {  // he looks at another window, and can click all the same
    Focus(hasFocus);
    run.Run(0.1f);
  }
  run.Click("Buttons/Leave");
  EXPECT_TRUE(run.Until([&] { return !isThere(HudNodes::Battle()) && !run.Shown("Hud"); }, 300));
}

}  // namespace
}  // namespace game
