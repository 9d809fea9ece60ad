// Tests what the practice server tells the people in a battle, without running the game.

#include "account/chat/battle_chat.h"
#include "account/chat/chat_rows.h"
#include "battle/hud/battle_status.h"
#include "battle/hud/gauges/value_gauge.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/messages/message_popup.h"
#include "battle/hud/messages/message_presenter.h"
#include "battle/hud/messages/number_label.h"
#include "battle/hud/messages/player_news.h"
#include "battle/hud/messages/team_event_message.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/world/battle_progress.h"
#include "battle/world/player_activity.h"
#include "model/scenes/scene_request.h"
#include "people.h"
#include "practice/practice_rules.h"

namespace game {
namespace {

using test::Person;

// Follows one battle through the eyes of Fox. Heard hands over the events received so far and does
// not return them again, so each call covers the time since the previous one.
class BattleNews : public test::People {
 protected:
  /// Starts a battle, and waits until the vehicles can drive.
  void Fight(const PracticeRules& rules, EntityId battle = 1001) {
    me.Player->EnterBattle(rules);
    Start(battle);
  }
  void Start(EntityId battle = 1001) {
    me.Say<BattleReadyEvent>({}, battle);
    Run(5.1);
  }
  void Drive(const Vector3& place) {
    // The position is sent outright, so the vehicle is at the new place without driving there.
    me.Say<MovementSendEvent>([&](auto& sent) { sent.Packet.State = MovementState{.Position = place}; }, 1201);
  }
  /// Returns the value of the gauge that the person sees; 0 without a gauge.
  float Gauge() const {
    // The gauge has no fixed id, so the range is searched and the first match counts.
    for (EntityId id = 1500; id < 2000; ++id) {
      if (me.Has<GaugeValueComponent>(id)) return me.The<GaugeValueComponent>(id).Value;
    }
    return 0;
  }

  Person& me = Come("Fox");
};

TEST_F(BattleNews, TakingAControlPointLastsThreeSeconds) {
  Fight({.Mode = BattleModeKind::Points});
  me.Heard<EcsEvent>();
  Drive({0, 0, 0});
  // 1.6 of the 3 seconds make about 0.53, which is within the tolerance around 0.5.
  Run(1.6);
  EXPECT_NEAR(Gauge(), 0.5f, 0.1f);
  Drive({0, 0, 20});
  Run(0.3);
  EXPECT_EQ(Gauge(), 0) << "the vehicle has left the point";
  Drive({0, 0, 0});
  // Together with the 1.6 seconds before, this would be 4.3 and more than enough. That the point
  // is not taken yet shows that leaving it discards the progress; 0.6 more seconds make 3.3 and
  // complete it.
  Run(2.7);
  EXPECT_TRUE(me.Heard<PlayerTookObjectiveEvent>().empty());
  Run(0.6);
  EXPECT_EQ(me.Heard<PlayerTookObjectiveEvent>().size(), 1u);
  EXPECT_EQ(Gauge(), 0);

  // By now 10.3 seconds have passed since the battle was reported ready, so the announcement with
  // the value 50 has to fall between 190.3 and 220.3 seconds.
  Run(180);
  EXPECT_TRUE(me.Heard<HudCodedAnnouncementEvent>().empty());
  Run(30);
  const auto half = me.Heard<HudCodedAnnouncementEvent>();
  ASSERT_EQ(half.size(), 1u);
  EXPECT_EQ(half[0]->Value, 50);
}

TEST_F(BattleNews, PlayerWhoDoesNotDriveSeesTheKeysAgain) {
  Fight({});
  // Counted with the 5.1 seconds in Start, the keys are not shown by 19.1 seconds but are by 20.1.
  Run(14);
  EXPECT_TRUE(me.Heard<HudAnnouncementEvent>().empty());
  Run(1);
  EXPECT_EQ(me.Heard<HudAnnouncementEvent>().size(), 1u);
}

TEST_F(BattleNews, BattlesInARowAreNumbered) {
  Fight({.Length = 1});
  EXPECT_TRUE(me.Heard<HudLabelEvent>().empty());
  Run(2);
  Run(20);
  // The rematch is a new battle with its own entity, so readiness must be reported to 3001 and not
  // to 1001.
  me.Player->Rematch();
  Start(3001);
  const auto round = me.Heard<HudLabelEvent>();
  ASSERT_EQ(round.size(), 1u);
  EXPECT_EQ(round[0]->Argument, 2);
}

TEST_F(BattleNews, OnlyTheOwnSideReadsItsChannel) {
  Fight({});
  Person &foe = Come("Owl"), &otherFoe = Come("Elk"), &mate = Come("Cat");  // take the places of bots in this order
  for (Person* person : {&foe, &otherFoe, &mate}) {
    person->Player->EnterBattle({});
    person->Say<BattleReadyEvent>({}, 1001);
    Run(0.1);
  }
  EXPECT_EQ(me.Heard<SideNoticeEvent>().size(), 3u) << "reinforcements for both sides";
  // The first pass writes to the channel for everybody, the second to the one for the own side,
  // which is told apart by Mode 1.
  for (const bool isForSide : {false, true}) {
    for (EntityId id = 1001; id < 2000; ++id) {
      if (!me.Has<ChatChannelType>(id) || (me.The<ChatChannelType>(id).Mode == 1) != isForSide) continue;
      me.Say<BattleChatPostEvent>([](auto& post) { post.Text = "Left!"; }, id);
    }
    Run(0);
    for (Person* reader : {&me, &foe, &otherFoe, &mate}) {
      const auto lines = reader->Heard<BattleChatMessageEvent>();
      // The writer reads the own line too. For everybody one line is expected from each reader;
      // for the side, one from Fox and Cat and none from Owl and Elk.
      ASSERT_EQ(lines.size(), isForSide && reader != &me && reader != &mate ? 0u : 1u);
      if (!lines.empty()) EXPECT_EQ(lines[0]->IsGroup, isForSide);
    }
  }
  Run(3);
  EXPECT_TRUE(me.Heard<BattleChatMessageEvent>().empty()) << "bots leave the answer to the person on the side";
}

TEST_F(BattleNews, IdlePlayerLosesThePlaceThatOthersNeed) {
  Fight({});
  Run(100);
  EXPECT_TRUE(me.Player->IsInBattle()) << "nobody needs the place";
  Person& other = Come("Owl");
  other.Player->EnterBattle({});
  other.Say<BattleReadyEvent>({}, 1001);
  Run(1);
  // Owl reports activity every ten seconds and so does not count as idle, while Fox stays silent.
  // Despite the long silence, the warning must come just once.
  for (int i = 0; i < 65; ++i) {
    if (i % 10 == 0) other.Say<ActivityPingEvent>();
    Run(1);
  }
  EXPECT_EQ(me.Heard<IdleWarningEvent>().size(), 1u);
  EXPECT_EQ(other.Heard<PlayerAwayEvent>().size(), 1u);
  const auto isWarned = [&] {
    for (EntityId id = 1500; id < 2000; ++id) {
      if (me.Has<StatusTextComponent>(id)) return true;
    }
    return false;
  };
  EXPECT_TRUE(isWarned());
  for (int i = 0; i < 65; ++i) {  // the player answers, and then does nothing again
    if (i % 10 == 0) other.Say<ActivityPingEvent>();
    if (i == 0) me.Say<ActivityPingEvent>();
    Run(1);
    // One answer must clear the warning and start the count afresh. The last ten seconds are left
    // unchecked because the warning is due again somewhere in them.
    if (i < 55) EXPECT_FALSE(isWarned());
  }
  EXPECT_TRUE(isWarned());
  // Keeps Owl active for the 15 seconds in which Fox, still silent, is put out of the battle.
  other.Say<ActivityPingEvent>();
  for (int i = 0; i < 15; ++i) Run(1);
  EXPECT_FALSE(me.Player->IsInBattle());
  EXPECT_TRUE(other.Player->IsInBattle());
}

}  // namespace
}  // namespace game
