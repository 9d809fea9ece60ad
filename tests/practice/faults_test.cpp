// Tests that a fault ends only the connection of the player who has it, or the battle that has it.

#include <gmock/gmock.h>

#include "account/chat/chat_message.h"
#include "menus/play/mode_selection.h"
#include "model/items/module_components.h"
#include "model/rooms/battle_room_settings.h"
#include "model/scenes/scene_request.h"
#include "model/user/battle_statistics.h"
#include "model/user/user_components.h"
#include "people.h"
#include "practice/battle/practice_battle.h"
#include "practice/battle/practice_topic.h"
#include "practice/practice_desk.h"
#include "practice/practice_party.h"
#include "practice/practice_stock.h"
#include "support/expected_errors.h"

namespace game {
namespace {

using test::Person;

/// Throws an exception the next time that a chosen place is reached.
struct Fault {
  enum Place { Nowhere, Second, SignOut, BattleFought, Gone };
  // Static because the desks and topics are not created by the tests, which therefore have no
  // object to arm. The state outlasts a test, so the fixture clears it.
  static inline Place Next = Nowhere;
  static inline const PracticePlayer* Whose = nullptr;  // whose desk fails

  // A place reached with a player fails only for the one in Whose; without a player, Whose is
  // ignored. Next is cleared before the throw, so that the same place can be passed again while
  // the fault is being handled.
  static void Reach(Place place, const PracticePlayer* player = nullptr) {
    if (place != Next || (player && player != Whose)) return;
    Next = Nowhere;
    throw InvalidOperationError("caused by a test");
  }
};

// Passes its own player along, so that desks of other players go through the same places unharmed.
struct FaultyDesk : PracticeDesk {
  using PracticeDesk::PracticeDesk;
  void OnSecond() override { Fault::Reach(Fault::Second, &Player); }
  void OnSignOut() override { Fault::Reach(Fault::SignOut, &Player); }
  void OnBattleFought(const IdLookupTables&) override { Fault::Reach(Fault::BattleFought, &Player); }
};
PRACTICE_DESK(0, FaultyDesk);

// Gives no player, so once Gone is armed, the first fighter to leave any battle sets off the
// fault.
struct FaultyTopic : BattleTopic {
  using BattleTopic::BattleTopic;
  void OnGone(PracticeFighter&) override { Fault::Reach(Fault::Gone); }
};
BATTLE_TOPIC(0, FaultyTopic);

/// Two people in a party fight in one battle, and a third one in another.
class Faults : public test::People {
 protected:
  // The three people are already connected here, since members are initialized before this body.
  // Owl joins Fox's party and follows Fox into the battle, while Elk's battle is free for all and
  // so covers the case without sides.
  Faults() {
    Fault::Next = Fault::Nowhere;
    fox.Player->Desk<PartyDesk>().TakeIn(owl.Player->Account->IdForOthers());
    fox.Player->EnterBattle({});
    owl.Player->Follow(*fox.Player);
    elk.Player->EnterBattle({.Mode = BattleModeKind::FreeForAll});
    for (Person* person : {&fox, &owl, &elk}) person->Say<BattleReadyEvent>({}, Battle(*person).Entity().Id());
    Run(1);
  }

  // Needs a person who is in a battle, because the pointer is dereferenced unchecked. The cast
  // lets tests end the battle or schedule work in it.
  static PracticeBattle& Battle(const Person& person) { return const_cast<PracticeBattle&>(*person.Player->Battle()); }
  // Reads the count from what the person's client was sent, not from the account.
  static std::int64_t Defeats(const Person& person) {
    return person.The<NamedStatisticsComponent>(PracticePlayer::UserId)[NamedStatisticsComponent::Defeats];
  }
  /// Owl has lost the connection, and Fox fights on alone.
  void ExpectOnlyOwlIsGone() {
    Run(1);
    EXPECT_FALSE(owl.Player);
    ASSERT_TRUE(fox.Player && elk.Player);
    EXPECT_TRUE(elk.Player->IsInBattle());
    EXPECT_FALSE(fox.Has<PartyMemberMarker>(PracticePlayer::UserId)) << "the party has ended";
  }

  Person &fox = Come("Fox"), &owl = Come("Owl"), &elk = Come("Elk");
};

TEST_F(Faults, FaultInTheMenuDisconnectsOnlyItsPlayer) {
  Fault::Whose = owl.Player;
  Fault::Next = Fault::Second;
  ExpectOnlyOwlIsGone();
  EXPECT_TRUE(fox.Player->IsInBattle());
}

TEST_F(Faults, FaultAfterTheBattleDisconnectsOnlyItsPlayer) {
  Fault::Whose = owl.Player;
  Fault::Next = Fault::BattleFought;
  Battle(fox).End();
  // Fox stays in the ended battle for a while, so this time must pass before the last check can
  // find Fox outside.
  Run(PracticeBattle::TimeToLook);
  ExpectOnlyOwlIsGone();
  EXPECT_FALSE(fox.Player->IsInBattle());
}

TEST_F(Faults, FaultOfAListenerDoesNotDisconnectTheWriter) {
  constexpr EntityId channel = 500 + ChannelTypes::Party;
  // Without this component, handing the party's message to Fox fails. The fault thus arises while
  // a message from Owl is being handled, yet it must cost Fox the connection.
  fox.Player->Client.Get(channel).RemoveComponent(ClassOf<ChannelTypeComponent>());
  owl.Send(Make<ChatPost>([](auto& post) { post.Text = "Hello"; }), {channel});  // the server polls Fox before Owl
  // Small steps, at most one second in all, stop as soon as Fox is gone.
  for (int i = 0; i < 100 && fox.Player; ++i) Run(0.01);
  EXPECT_FALSE(fox.Player);
  ASSERT_TRUE(owl.Player);
  EXPECT_THAT(owl.Player->Desk<PartyDesk>().Others(), testing::IsEmpty());
}

TEST_F(Faults, FaultDuringTheSignOutLeavesNobodyBehind) {
  Fault::Whose = owl.Player;
  Fault::Next = Fault::SignOut;
  owl.Player->Client.Unshare(fox.Player->Account->IdForOthers());  // Owl's desk then fails to hide Fox
  // Closing the line makes the server sign Owl out, which runs into both faults prepared above.
  // Even so, Owl must be gone from the party and from the battle.
  owl.Line.Close();
  ExpectOnlyOwlIsGone();
  // Fox is the one person left among the fighters, so Owl's place is not held by a leftover.
  EXPECT_EQ(std::ranges::count_if(Battle(fox).Fighters(), &PracticeFighter::IsPerson), 1);
}

TEST_F(Faults, FaultOfANewcomerDoesNotEndTheBattle) {
  const std::pair<EntityId, const ClassInfo*> missing[] = {
      {PracticeStock::SlotLevels, &ClassOf<SlotLevelTable>()},   // needed to enter
      {PracticePlayer::UserId, &ClassOf<NameTextComponent>()}};  // needed when the map is loaded
  // Battles with and without sides.
  for (const Person* host : {&fox, &elk}) {
    // Each round needs a new Hare, since the previous one has been disconnected. Two hosts and two
    // missing components make four rounds.
    for (const auto& [entity, component] : missing) {
      Person& hare = Come("Hare");
      hare.Player->Client.Get(entity).RemoveComponent(*component);
      // Guard handles the exception as a fault of Hare's connection; without it, a failing Follow
      // would throw into the test.
      hare.Player->Guard([&] { hare.Player->Follow(*host->Player); });
      hare.Send(Make<BattleReadyEvent>(), {Battle(*host).Entity().Id()});
      for (int i = 0; i < 100 && hare.Player; ++i) Run(0.01);
      EXPECT_FALSE(hare.Player);
      Run(1);
      ASSERT_TRUE(fox.Player->IsInBattle() && owl.Player->IsInBattle() && elk.Player->IsInBattle());
      // The count is back at 6, so the failed newcomer neither keeps a place nor leaves one empty.
      EXPECT_EQ(Battle(*host).CountPlayers(), 6);
    }
  }
}

TEST_F(Faults, FaultInABattleEndsOnlyThisBattle) {
  const std::int64_t before = Defeats(fox);
  test::ExpectErrors(1);
  // Scheduled with the battle's own timer, so the exception comes up while the battle runs and
  // belongs to no single player. Both people in it keep their connections.
  Battle(fox).Later.After(0, [] { throw InvalidOperationError("caused by a test"); });
  Run(1);
  for (const Person* person : {&fox, &owl}) {
    ASSERT_TRUE(person->Player);
    EXPECT_FALSE(person->Player->IsInBattle());
    // A battle broken off by a fault must not count as a defeat.
    EXPECT_EQ(Defeats(*person), before);
  }
  EXPECT_TRUE(elk.Player->IsInBattle());
  fox.Player->EnterBattle({});
  EXPECT_TRUE(fox.Player->IsInBattle());
}

TEST_F(Faults, FaultWhileAPlayerLeavesTheBattleEndsIt) {
  const std::int64_t before = Defeats(owl);
  test::ExpectErrors(1);
  // Whose is not needed, because the topic reports no player. Fox signing out is what makes a
  // fighter leave and reach this place.
  Fault::Next = Fault::Gone;
  fox.Player->SignOut();
  Run(1);
  // Signing out does not close the connection, so Fox's player still exists, although the battle
  // that Fox left has ended for Owl as well.
  ASSERT_TRUE(fox.Player && owl.Player);
  EXPECT_FALSE(owl.Player->IsInBattle());
  EXPECT_EQ(Defeats(owl), before);
  EXPECT_THAT(owl.Player->Desk<PartyDesk>().Others(), testing::IsEmpty());
  EXPECT_TRUE(elk.Player->IsInBattle());
}

}  // namespace
}  // namespace game
