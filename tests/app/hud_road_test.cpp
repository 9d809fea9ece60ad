#include <gtest/gtest.h>

#include <algorithm>

#include "app/battle_run.h"
#include "app/practice/practice_player.h"
#include "app/practice/self_drive.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/markers/screen_follower.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/messages/player_news.h"
#include "battle/hud/messages/team_event_banner.h"
#include "battle/hud/score/score_feed.h"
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

template <class T>
std::shared_ptr<T> Make(const std::function<void(T&)>& fill) {
  auto made = std::make_shared<T>();
  fill(*made);
  return made;
}
template <class T>
std::shared_ptr<EcsEvent> Award() {
  return Make<T>([](auto& award) { award.Amount = 25; });
}

TEST(HudRoad, WhatTheServerTellsCanBeRead) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  const EntityId own = test::EnterBattle(run).Id();
  ServerClient& server = machine.Server.Player().Client;
  const auto reads = [&](const std::string& text) {
    return run.Until(
        [&] {
          return std::ranges::any_of(run.Shown("Hud")->GetComponentsInChildren<Text>(),
                                     [&](auto& label) { return label->Content().find(text) != std::string::npos; });
        },
        300);
  };
  const struct {
    std::shared_ptr<EcsEvent> Event;
    EntityId Target;  // from the own vehicle on
    const char* Text;
  } news[] = {{Award<HitScoreEvent>(), -100, "+25 hit"},
              {Award<AssistScoreEvent>(), -100, "+25 assist"},
              {Award<ObjectiveScoreEvent>(), -100, "+25 objective"},
              {Award<SurvivalScoreEvent>(), -100, "+25 survived"},
              {std::make_shared<PlayerAwayEvent>(), -96, "is away"},
              {std::make_shared<SideNoticeEvent>(), -96, "their"}};
  for (auto& [event, target, text] : news) {
    server.Send(event, {&server.Get(own + target)});
    EXPECT_TRUE(reads(text)) << text;
  }

  ServerEntity& side = server.Get(own - 190);
  for (int acting : {1, 2}) {
    server.Add(side, Make<TeamActionComponent>([&](auto& action) {
                 action.ActingTeam = static_cast<std::uint8_t>(acting);
                 action.End = GameTime::Now() + 20;
               }));
    EXPECT_TRUE(reads(acting == 1 ? "Your side is taking the blue base" : "The enemy is taking the blue base"));
    server.Send(std::make_shared<TeamActionMovedEvent>(), {&side});
    run.Run(0.3f);
    server.Remove<TeamActionComponent>(side);
    run.Run(2);
  }
  server.Add(side, Make<BattleNoticeText>([](auto& notice) { notice.Text = "The bridge is open"; }));
  EXPECT_TRUE(reads("The bridge is open"));
}

}  // namespace
}  // namespace game
