/*
 * Checks the panel as a whole: fading in and out, the health gauge, the status line and the state
 * shown to a player who joins late. Most tests change components on entities and read the widgets
 * right after, since the panel reacts within the call; only fades and final health values need
 * time to run. The status line has two sources, texts posted to the panel with a priority and
 * texts that entities carry, and both are tested.
 */
#include "battle/hud/hud_panel.h"

#include "battle/hud/battle_status.h"
#include "battle/hud/feed_lines.h"
#include "battle/hud/hud_test.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/messages/player_news.h"
#include "battle/hud/messages/team_event_message.h"
#include "battle/hud/score/battle_outcome.h"
#include "battle/hud/score/score_feed.h"
#include "battle/hud/timers/countdown_warnings.h"
#include "battle/world/battle_progress.h"
#include "model/battle/battle.h"
#include "model/battle/team.h"
#include "platform/graphics/render_texture.h"

namespace game {
namespace {

class HudPanelTest : public HudTest {
 protected:
  BattleHudPanel& panel = Widget<BattleHudPanel>();
  // Visibility has two measures: Shown changes at once, while this alpha needs time to follow it.
  float Alpha() const { return panel.GetComponent<CanvasGroup>()->Alpha; }
  std::string Status() const { return panel.StatusLabel->GetComponent<Text>()->Content(); }
};

TEST_F(HudPanelTest, ShowsHealthLossDestructionAndReturnOfTheVehicle) {
  EXPECT_EQ(Alpha(), 0);
  IEntity& vehicle = OwnVehicle();
  Run(1);
  EXPECT_EQ(Alpha(), 1);
  EXPECT_TRUE(panel.Shown);
  EXPECT_EQ(panel.MainGauge->ValueText->Content(), "1,000 / 1,000");

  vehicle.GetComponentOf<HealthComponent>().Value = 700;
  // The health value is written directly, so the event has to tell the gauge. The bar then drops
  // to 700 / 1,000 = 0.7 at once.
  Send<HealthChangedEvent>(vehicle);
  EXPECT_EQ(panel.MainGauge->MainBar->GetRectTransform()->AnchorMax().X, 0.7f);
  EXPECT_EQ(panel.MainGauge->ValueText->Content(), "1,000 / 1,000");  // the loss is not final yet
  Run(1);
  EXPECT_EQ(panel.MainGauge->ValueText->Content(), "700 / 1,000");

  vehicle.AddComponentOf<DestroyedComponent>();
  EXPECT_FALSE(panel.MainGauge->GetGameObject()->ActiveSelf());
  EXPECT_EQ(Status(), "hudDestroyed");
  vehicle.RemoveComponentOf<DestroyedComponent>();
  EXPECT_TRUE(panel.MainGauge->GetGameObject()->ActiveSelf());
  EXPECT_EQ(Status(), "hudFight");
}

TEST_F(HudPanelTest, StatusWithTheHighestPriorityIsVisible) {
  panel.PostStatus("early", 0);
  EXPECT_EQ(Status(), "");  // empty until the display has faded in
  panel.BeginStatus();
  EXPECT_EQ(Status(), "early");
  panel.PostStatus("urgent", 100);
  // A text of lower priority is dropped, not queued: "later" does not appear even after the urgent
  // status has been cleared.
  panel.PostStatus("later", 0);
  EXPECT_EQ(Status(), "urgent");
  EXPECT_TRUE(panel.ClearStatus(100));
  // Clearing gives up the priority but leaves the text, so the second call finds nothing to clear.
  // The next text of priority 0 can then replace it.
  EXPECT_FALSE(panel.ClearStatus(100));
  EXPECT_EQ(Status(), "urgent");
  panel.PostStatus("next", 0);
  EXPECT_EQ(Status(), "next");
}

TEST_F(HudPanelTest, StatusLineRemovesTextsThatTheServerWithdraws) {
  Entity<BattleComponent, BattleStartedComponent>();
  IEntity& vehicle = OwnVehicle();
  Run(1);
  // The return type is written out because a lambda would otherwise return the entity by value.
  const auto say = [&](const char* text) -> IEntity& {
    IEntity& source = Entity();
    source.AddComponentOf<StatusTextComponent>([&](auto& status) { status.Text = text; });
    return source;
  };
  IEntity &first = say("first"), &second = say("second");
  EXPECT_EQ(Status(), "second");
  // The newest text is visible, and withdrawing it brings back the older one that still exists.
  World().DeleteEntity(second);
  EXPECT_EQ(Status(), "first");
  vehicle.AddComponentOf<DestroyedComponent>();
  vehicle.RemoveComponentOf<DestroyedComponent>();
  EXPECT_EQ(Status(), "first") << "it still holds";
  first.RemoveComponentOf<StatusTextComponent>();
  EXPECT_EQ(Status(), "hudFight");

  vehicle.AddComponentOf<DestroyedComponent>();
  Entity<LocalPlayerComponent, ParticipantOutMarker>();
  // The text is withdrawn as soon as it is set. It still has to stay, even when the vehicle is
  // deleted, because no other status applies to a player who is out.
  World().DeleteEntity(say("others fight on"));
  World().DeleteEntity(vehicle);
  EXPECT_EQ(Status(), "others fight on") << "the player no longer fights";
}

TEST_F(HudPanelTest, SpectatorsHaveNoGauges) {
  IEntity& vehicle = OwnVehicle();
  vehicle.AddComponentOf<DestroyedComponent>();
  // Destruction has already hidden the gauge, and it must stay hidden when the vehicle also loses
  // its input.
  vehicle.RemoveComponentOf<DriveInputComponent>();
  EXPECT_FALSE(panel.MainGauge->GetGameObject()->ActiveSelf());
}

TEST_F(HudPanelTest, AltAndSlashHideAndShowTheDisplay) {
  panel.Show();
  Run(1);
  Tap(KeyCode::Slash);
  EXPECT_TRUE(panel.Shown);
  // Alt stays pressed from here on, so the second tap of the slash key below shows the display
  // again.
  Press(KeyCode::LeftAlt);
  Tap(KeyCode::Slash);
  EXPECT_FALSE(panel.Shown);
  Run(1);
  EXPECT_EQ(Alpha(), 0);
  Tap(KeyCode::Slash);
  Run(1);
  EXPECT_EQ(Alpha(), 1);
}

TEST_F(HudPanelTest, PlayerWhoJoinsLateSeesTheStateOfTheBattle) {
  // The battle is set up while no map and no display exist, so the new display has to read
  // everything from entities that are already there.
  World().DeleteEntity(*Map);
  Frame();
  IEntity& battle = Entity<BattleComponent, TeamBattleMarker, BattleWaitingComponent, ScoreBonusMarker>();
  battle.AddComponentOf<BattleTimeComponent>().Left = 45;
  battle.AddComponentOf<BattleStartedComponent>().Time = GameTime::Now();
  for (std::uint8_t team : {1, 2}) {
    Entity().AddComponentOf<MarkerPointComponent>().Z = 10;
    IEntity& side = Entity<TeamScoreComponent>();
    // Side 2 gets 3 * 2 = 6, the number expected from the second score label.
    side.GetComponentOf<TeamScoreComponent>().Score = 3 * team;
    side.AddComponentOf<TeamComponent>().Team = team;
  }
  Entity().AddComponentOf<BattleNewsComponent>().Text = "news";
  EnterMap();
  Run(0.5f);
  // The widget is looked up on each call, because panel belongs to the display that was deleted
  // with the first map.
  const auto status = [&] { return Widget<BattleHudPanel>().StatusLabel->GetComponent<Text>()->Content(); };
  EXPECT_EQ(status(), "hudWaiting");
  // With 45 left, the warning at 30 is the next one to come.
  EXPECT_EQ(Widget<CountdownWarnings>().NextThreshold, 30);
  EXPECT_TRUE(Widget<ScoreBonusView>().Animator->GetBool(ScoreBonusView::BonusFlag));
  EXPECT_EQ(Display->GetComponentsInChildren<EdgeMarkerView>().size(), 2u);
  EXPECT_EQ(Widget<HudTeamValues>().Second->Content(), "6");
  EXPECT_EQ(LinesOf(*Widget<HudMessageTemplates>().GetComponent<HudMessageFeed>()).back(), "news");

  World().DeleteEntity(*Map);
  // The waiting state ends while there is no display, so the next one must start with the fight
  // status.
  battle.RemoveComponentOf<BattleWaitingComponent>();
  Frame();
  EnterMap();
  Run(0.5f);
  EXPECT_EQ(status(), "hudFight");
}

TEST_F(HudPanelTest, CameraOfTheDisplayKeepsThePictureOfTheBattle) {
  View->BackgroundColor = Color::Red;
  Frame();
  // Red survives the frame only if the display's camera draws over the picture without clearing
  // it.
  EXPECT_EQ(RenderTexture::ScreenContent.Get(), Color::Red);
}

}  // namespace
}  // namespace game
