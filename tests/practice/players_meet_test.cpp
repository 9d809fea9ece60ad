// Tests what the players of several accounts see and hear of each other in the menu, without running the game.

#include <gmock/gmock.h>

#include "account/chat/chat_message.h"
#include "account/notices/notice_cards.h"
#include "account/notices/request_events.h"
#include "battle/hud/confirm_dialog.h"
#include "battle/vehicle/vehicle_state.h"
#include "menus/competitions/timed_entries_panel.h"
#include "menus/home/spawned_views.h"
#include "menus/play/message_flow.h"
#include "menus/play/mode_selection.h"
#include "menus/play/play_panel.h"
#include "menus/players/countdown_marker.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friend_relations.h"
#include "menus/players/friend_rows.h"
#include "menus/players/friends_panel.h"
#include "menus/players/player_actions_popup.h"
#include "menus/players/player_search.h"
#include "menus/players/target_popup.h"
#include "menus/ranking/leaderboard.h"
#include "menus/results/best_player_card.h"
#include "menus/results/result_tables.h"
#include "menus/rewards/progress_badge.h"
#include "menus/rooms/room_choice.h"
#include "menus/rooms/room_code_panel.h"
#include "menus/rooms/roster_rows.h"
#include "model/battle/battle_search.h"
#include "model/battle/team.h"
#include "model/items/item_components.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/party_events.h"
#include "model/rooms/room_components.h"
#include "model/scenes/scene_request.h"
#include "model/user/battle_statistics.h"
#include "model/user/user_components.h"
#include "net/sharing/commands.h"
#include "people.h"
#include "practice/battle/practice_battle.h"
#include "practice/battle/practice_score.h"
#include "practice/practice_invitations.h"
#include "practice/practice_party.h"
#include "practice/practice_players.h"
#include "ui/lists/entity_marks.h"

namespace game {
namespace {

using test::Person;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

// Drives several clients of one practice server and checks what each of them sees after another
// one has acted. A test lets people sign in with Come, acts with Say, moves the clock with Run,
// and then looks at entities with Has, The and Sees or at events with Heard. Say reaches the
// server at once, but events can be heard only after a Run, in which the people read their
// connections. Heard empties the whole list, whatever class it is asked for. The fixtures for
// parties and rooms build on this one and add the steps of inviting and answering.
class PlayersMeet : public test::People {
 protected:
  // Other players know the account by this id, while the person's own menu uses
  // PracticePlayer::UserId. The person must still have a Player.
  static EntityId IdOf(const Person& person) { return person.Player->Account->IdForOthers(); }

  // Asking holds those who wait for this person's answer, Asked those whose answer this person
  // waits for. After Fox asks Owl, Owl is in Asked of Fox, and Fox is in Asking of Owl.
  struct Relations {
    std::vector<std::string> Friends, Asking, Asked;
    bool operator==(const Relations&) const = default;
  };
  /// Returns the names in the person's friends window, without the made-up players.
  Relations RelationsOf(Person& person) {
    person.Say<EntryPanelRelayEvent>();
    Run(0);
    // Throws if the server has not answered. All other events that the person has read until now
    // are lost with this call.
    const auto lists = person.Heard<EntryListsNamesEvent>().at(0);
    const auto real = [](const EntryNames& all) {
      std::vector<std::string> names;
      for (const auto& [id, name] : all) {
        // Relies on the ids of accounts lying above this limit and those of the made-up players
        // not.
        if (id > PracticePlayer::FirstOther + 100) names.push_back(name);
      }
      return names;
    };
    return {real(lists->AcceptedNames), real(lists->PendingNames), real(lists->AwaitingNames)};
  }
  template <class E>
  void Request(Person& from, const Person& about) {
    // The client of the sender must have the entity of the other player before the request can
    // refer to it.
    PracticeOthers::Of(*from.Player).Share(IdOf(about));
    from.Say<E>([&](E& request) { request.Entity = from.Player->Client.Get(IdOf(about)).Share(); });
  }

  static void Write(Person& person, EntityId channel, const std::string& text) {
    person.Say<ChatPost>([&](auto& post) { post.Text = text; }, channel);
  }
  /// Returns what the person has heard in the chat since the last call, as "author: text".
  std::vector<std::string> Chat(Person& person) {
    Run(2);  // the trainer answers after a second
    std::vector<std::string> lines;
    // Heard also drops events of other classes, so a test that needs one of them must take it
    // before it calls Chat.
    for (const auto& message : person.Heard<ChatMessageReceived>())
      lines.push_back(message->SenderName + ": " + message->Text);
    return lines;
  }

  /// Opens the ranking, and returns its players. The person has the id of the user.
  std::vector<EntityId> RankingOf(Person& person) {
    // The list is opened by a component that the client adds and not by an event, so the command
    // is handed over directly instead of with Say. It names no entity.
    ComponentAddCommand opened;
    opened.Component = Make<OrderedListOpenedMarker>();
    person.Player->Client.OnCommand(opened);
    Run(1);
    std::vector<EntityId> ranking;
    // The records of all snapshots are joined in the order in which they came.
    for (const auto& list : person.Heard<OrderedListSnapshotEvent>()) {
      for (int i = 0; i < std::ssize(list->Records); ++i) ranking.push_back(list->Records[i].Id);
    }
    return ranking;
  }

  static constexpr EntityId General = 500;
};

TEST_F(PlayersMeet, RankingAndSearchShowPlayersOfOtherAccounts) {
  Person& fox = Come("Fox");
  const Person& owl = Come("Owl");
  // The query is in lower case and the account is called "Owl", so the search has to ignore the
  // case.
  fox.Say<EntryQueryTextEvent>([](auto& query) { query.Text = "owl"; });
  Run(0);
  EXPECT_EQ(fox.Heard<EntryQueryReplyEvent>().at(0)->Id, IdOf(owl));
  const std::vector<EntityId> ranking = RankingOf(fox);
  EXPECT_THAT(ranking, Contains(IdOf(owl)));
  EXPECT_THAT(ranking, Not(Contains(IdOf(fox)))) << "the user has another id in the own menu";
}

TEST_F(PlayersMeet, PlayersOfOneLevelSeeTheSameRanking) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  // The comparison below is meant for players of the same level only, so a difference here ends
  // the test.
  ASSERT_EQ(fox.Player->Level(), owl.Player->Level());
  std::vector<EntityId> seenByFox = RankingOf(fox), seenByOwl = RankingOf(owl);
  // Each list contains its own reader as UserId. With that replaced by the id for others, both
  // lists can be compared entry by entry, including their order.
  std::ranges::replace(seenByFox, PracticePlayer::UserId, IdOf(fox));
  std::ranges::replace(seenByOwl, PracticePlayer::UserId, IdOf(owl));
  EXPECT_EQ(seenByFox, seenByOwl);
}

TEST_F(PlayersMeet, MenuFollowsWhatOtherPlayersDo) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  const EntityId id = IdOf(owl);
  // Without this, Fox would not have the entity of Owl, and Has would be false whether Owl is
  // online or not.
  PracticeOthers::Of(*fox.Player).Share(id);
  EXPECT_TRUE(fox.Has<EntryOnlineMarker>(id));
  owl.Player->SignOut();
  // The name is changed in the account itself, without an event, so the menu of Fox can only learn
  // it from the account.
  owl.Player->Account->Name = "Eagle";
  Run(1);
  EXPECT_FALSE(fox.Has<EntryOnlineMarker>(id));
  EXPECT_EQ(fox.The<NameTextComponent>(id).Text, "Eagle");
  owl.Player->SignIn("Eagle");
  Run(1);
  EXPECT_TRUE(fox.Has<EntryOnlineMarker>(id));
}

TEST_F(PlayersMeet, OffersEndAtMidnightForGamesThatStartLater) {
  constexpr EntityId offer = 949;
  // Both accounts get the same saved state before they sign in, so the two games differ in the
  // time of their start only.
  for (const char* name : {"Fox", "Owl"})
    PracticeAccount::Of(name)->Restore({{"NextCrate", R"({"Points":0,"Needed":2000})"}});
  const Person& fox = Come("Fox");
  Run(3600);
  const Person& owl = Come("Owl");
  // If midnight is 10000 seconds after the start of Fox, it is 6400 seconds after the start of
  // Owl, who comes 3600 seconds later. The end times therefore differ by 3600, although they mean
  // the same moment.
  EXPECT_NEAR(fox.The<SpawnCountData>(offer).EndTime - owl.The<SpawnCountData>(offer).EndTime, 3600, 1)
      << "each game counts from its own start";
}

TEST_F(PlayersMeet, FriendRequestChangesBothAccounts) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Request<EntryRequestEvent>(fox, owl);
  EXPECT_EQ(RelationsOf(fox), (Relations{.Asked = {"Owl"}}));
  EXPECT_EQ(RelationsOf(owl), (Relations{.Asking = {"Fox"}}));
  Request<EntryAcceptEvent>(owl, fox);
  EXPECT_EQ(RelationsOf(fox), (Relations{.Friends = {"Owl"}}));
  // SignOut leaves the connection and the Player in place, so IdOf still works and the same person
  // can sign in again.
  owl.Player->SignOut();
  Request<EntryRemoveEvent>(fox, owl);
  owl.Player->SignIn("Owl");
  EXPECT_EQ(RelationsOf(owl), Relations()) << "the friendship ended while Owl was signed out";
  Request<EntryRequestEvent>(fox, owl);
  // Nobody sends an accept event here: the second request, in the opposite direction, is enough.
  Request<EntryRequestEvent>(owl, fox);
  EXPECT_EQ(RelationsOf(owl), (Relations{.Friends = {"Fox"}})) << "players who ask each other are friends";
}

TEST_F(PlayersMeet, BattleOfAnotherPlayerCanBeWatched) {
  Person &fox = Come("Fox"), &owl = Come("Owl"), &elk = Come("Elk"), &hare = Come("Hare");
  const EntityId id = IdOf(fox);
  // With the battle of Hare already running, Owl must be led to the battle of Fox and not just to
  // the first one on the server.
  hare.Player->EnterBattle({});
  fox.Player->EnterBattle({});
  for (Person* person : {&hare, &fox}) person->Say<BattleReadyEvent>({}, 1001);  // the map is loaded
  PracticeOthers::Of(*owl.Player).Share(id);
  Run(1);
  ASSERT_TRUE(owl.Has<EntryInBattleMarker>(id));
  owl.Say<EntryWatchEvent>({}, id);
  owl.Say<BattleReadyEvent>({}, 1001);
  Run(0);
  const auto known = owl.Known();
  // Known keeps the order of arrival, so this finds the vehicle that the server has sent first.
  const auto first = std::ranges::find_if(known, [&](EntityId each) { return owl.Has<HealthComponent>(each); });
  ASSERT_NE(first, known.end());
  EXPECT_EQ(*first, fox.Player->Battle()->Fighters().back().VehicleId()) << "the camera begins at the first vehicle";

  // The entry for the battle of a player has the id of that player plus 60. The entry for a room
  // uses 61, see RoomWithACodeIsInTheListOfRooms.
  const EntityId entry = id + 60;
  ASSERT_TRUE(elk.Sees(entry)) << "the list of rooms shows the battle";
  EXPECT_EQ(elk.The<NoticeFilter>(entry).Participants, 6);
  // The point is added on the server only; Elk must see it in the entry that is already in the
  // list.
  fox.Player->Battle()->Topic<PracticeScore>().AddPoint(1);
  Run(1);
  EXPECT_EQ(elk.The<NoticeFilter>(entry).SideTwoScore, 1);
  // Elk has neither been invited nor asked to watch: the action on the entry alone leads into the
  // battle.
  elk.Say<TimedEntryActionEvent>({}, entry);
  EXPECT_TRUE(elk.Player->IsInBattle());
}

TEST_F(PlayersMeet, TeamMatesAskForFriendshipUntilTheyAreDeclined) {
  Person& fox = Come("Fox");
  // The battle has three players: the user, a made-up player who is a friend from the start, and
  // one who is not. Only the last can ask for friendship.
  IdLookupTables battle;
  constexpr EntityId mate = PracticePlayer::FirstOther + 7;
  for (EntityId id : {PracticePlayer::UserId, PracticePlayer::FirstOther, mate})
    battle.ListA.push_back({.RecordId = id});
  const auto asks = [&] {
    // Every event matches this class, so the call empties the list, and only requests that follow
    // from this battle are counted.
    fox.Heard<EcsEvent>();
    PracticeOthers::Of(*fox.Player).OnBattleFought(battle);
    Run(0);
    const auto requests = fox.Heard<PendingIdAddedEvent>();
    return requests.empty() ? 0 : requests[0]->Id;
  };
  EXPECT_EQ(asks(), mate) << "the first player is already a friend";
  fox.Say<EntryDeclineAllEvent>();
  // The same battle is reported again, but after the refusal the mate stays quiet and asks()
  // returns 0.
  EXPECT_EQ(asks(), 0);
}

TEST_F(PlayersMeet, PlayersTalkWithEachOther) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  // Empties both chats first, because ElementsAre compares the complete list of lines.
  Chat(fox), Chat(owl);
  Write(fox, General, "Hello");
  EXPECT_THAT(Chat(owl), ElementsAre("Fox: Hello"));
  EXPECT_THAT(Chat(fox), ElementsAre("Fox: Hello")) << "the trainer is quiet while other players are there";

  fox.Say<DirectChannelLookup>([](auto& lookup) { lookup.Name = "Owl"; });
  // Each side names the talk by the other person: 510 plus the distance of that person's id from
  // FirstOther. With a distance of 201 the channel is 711, and the two sides use different ids for
  // one talk.
  const EntityId talk = 510 + IdOf(owl) - PracticePlayer::FirstOther,
                 answer = 510 + IdOf(fox) - PracticePlayer::FirstOther;
  Write(fox, talk, "Only for you");
  EXPECT_THAT(Chat(owl), ElementsAre("Fox: Only for you"));
  Write(owl, answer, "Thanks");
  EXPECT_THAT(Chat(fox), ElementsAre("Fox: Only for you", "Owl: Thanks"));
  owl.Player->SignOut();
  Write(fox, talk, "Are you there?");
  // The notice of the server has no sender, so its line begins with the colon.
  EXPECT_THAT(Chat(fox), ElementsAre("Fox: Are you there?", ": This player is not online"));
  // Owl has signed out and Fox is the only person left, so the trainer repeats the post.
  Write(fox, General, "Nobody here?");
  EXPECT_THAT(Chat(fox), ElementsAre("Fox: Nobody here?", "Trainer: Nobody here?"));
}

TEST_F(PlayersMeet, BlockedPlayerIsNotHeard) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  owl.Say<TargetActionRequestA>([&](auto& block) { block.TargetId = IdOf(fox); });
  fox.Say<DirectChannelLookup>([](auto& lookup) { lookup.Name = "Owl"; });
  // Takes what Owl has heard so far, so that the empty list below speaks about the blocked message
  // alone.
  Chat(owl);
  Write(fox, 510 + IdOf(owl) - PracticePlayer::FirstOther, "Psst");
  EXPECT_THAT(Chat(owl), IsEmpty());
  Request<EntryRequestEvent>(fox, owl);
  // The request is kept on the side of Fox only. Owl, who has blocked Fox, gets no entry for it.
  EXPECT_EQ(RelationsOf(owl), Relations());
  EXPECT_EQ(RelationsOf(fox), (Relations{.Asked = {"Owl"}})) << "Fox does not learn about the block";
}

/// Lets `guest` accept the invitation of `host` into a party.
class PartiesMeet : public PlayersMeet {
 protected:
  void Invite(Person& host, Person& guest) {
    // The invitation is sent to the guest's entity, which the client of the host needs to have
    // first.
    PracticeOthers::Of(*host.Player).Share(IdOf(guest));
    host.Say<EntryInviteEvent>({}, IdOf(guest));
    Run(0);
  }
  static void Answer(Person& guest, const Person& host, bool isAccepted) {
    guest.Say<RequestAnswerEvent>([&](auto& answer) {
      answer.Ids = {IdOf(host), PartyDesk::Party};
      // Marks the answer as one to a party. The answer to a room in RoomsMeet::Admit leaves this
      // unset.
      answer.IsFirstKind = true;
      answer.Accepted = isAccepted;
    });
  }
  // No Run follows the answer, because Say acts on the server at once and PartyOf can be asked
  // directly. Events that result from it are heard after the next Run.
  void Join(Person& host, Person& guest) {
    Invite(host, guest);
    Answer(guest, host, true);
  }
  // The list leaves out the person and holds the ids by which others are known, so it is compared
  // with IdOf and not with UserId.
  static std::vector<EntityId> PartyOf(const Person& person) { return person.Player->Desk<PartyDesk>().Others(); }
};

TEST_F(PartiesMeet, InvitedPlayerJoinsTheParty) {
  Person &fox = Come("Fox"), &owl = Come("Owl"), &elk = Come("Elk");
  Invite(fox, owl);
  ASSERT_EQ(owl.Heard<InviteEvent>().size(), 1u);
  Answer(owl, fox, false);
  Run(0);
  EXPECT_FALSE(fox.Heard<InvitationAnsweredEvent>().at(0)->Accepted);
  EXPECT_THAT(PartyOf(fox), IsEmpty());

  Join(fox, owl);
  // Owl does not lead the party and can still bring in another player; Fox remains the leader.
  Join(owl, elk);
  EXPECT_THAT(PartyOf(fox), ElementsAre(IdOf(owl), IdOf(elk)));
  EXPECT_THAT(PartyOf(elk), ElementsAre(IdOf(fox), IdOf(owl)));
  EXPECT_TRUE(fox.Has<PartyLeaderMarker>(PracticePlayer::UserId));
  EXPECT_EQ(elk.The<PanelLeaderComponent>(PracticePlayer::UserId).Leader->Id(), IdOf(fox));
  fox.Player->SignOut();
  Run(1);
  EXPECT_THAT(PartyOf(elk), ElementsAre(IdOf(owl)));
  EXPECT_TRUE(owl.Has<PartyLeaderMarker>(PracticePlayer::UserId));
  // Elk leaves the party with this event. Owl would be the last member, so the party ends for Owl
  // as well.
  elk.Say<ActionForwardEvent>();
  EXPECT_FALSE(owl.Sees(PartyDesk::Party)) << "nobody is alone in a party";
  EXPECT_FALSE(owl.Has<PartyLeaderMarker>(PracticePlayer::UserId));
}

TEST_F(PartiesMeet, PeopleLeadBeforeMadeUpPlayers) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  // The made-up player joins before Owl. When Fox leaves, the lead must still go to Owl, so the
  // order of joining does not decide alone.
  fox.Player->Desk<PartyDesk>().TakeIn(PartyDesk::Leader);
  Join(fox, owl);
  fox.Say<ActionForwardEvent>();
  EXPECT_TRUE(owl.Has<PartyLeaderMarker>(PracticePlayer::UserId));
}

TEST_F(PartiesMeet, UnansweredInvitationBecomesACard) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  // The test does not know the id of the card, so it tries the thousand ids from that of Fox
  // upwards. The result is 0 if Owl has no card.
  const auto card = [&] {
    for (EntityId id = IdOf(fox); id < IdOf(fox) + 1000; ++id) {
      if (owl.Has<MessageNoteComponent>(id)) return id;
    }
    return EntityId{0};
  };
  Invite(fox, owl);
  EXPECT_EQ(card(), 0);
  Run(InvitationDesk::QuestionTime);
  ASSERT_NE(card(), 0);
  // This answer only puts the card off: after 120 seconds it is there again, and the next event
  // accepts the invitation.
  owl.Say<ForwardEventC>({}, card());
  EXPECT_EQ(card(), 0);
  Run(120);
  owl.Say<ForwardEventA>({}, card());
  EXPECT_THAT(PartyOf(fox), ElementsAre(IdOf(owl)));
  EXPECT_EQ(card(), 0);
  // Owl has to leave the party before a second invitation can be tested.
  owl.Say<ActionForwardEvent>();
  Invite(fox, owl);
  Run(InvitationDesk::QuestionTime);
  fox.Player->SignOut();
  Run(1);
  EXPECT_EQ(card(), 0) << "the invitation ends when Fox signs out";
}

TEST_F(PartiesMeet, LeaderDecidesAboutTheModeThatAMemberProposes) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Join(fox, owl);
  constexpr EntityId mode = PartyDesk::FirstMode + 2;
  // For a player without a party this event starts the search for a battle. From a member it
  // becomes a proposal to the leader.
  owl.Say<EntryActivatedEvent>({}, mode);
  EXPECT_THAT(Chat(fox), Contains("Owl: Let's play: Flags"));
  EXPECT_TRUE(fox.Has<PendingActionComponent>(PracticePlayer::UserId));
  fox.Say<ConfirmForwardEvent>();
  Run(0);
  EXPECT_EQ(fox.Heard<ConditionalPickEvent>().at(0)->Target->Id(), mode);
  // The first answer has used up the proposal, so a second one must not pick the mode again.
  fox.Say<ConfirmForwardEvent>();
  Run(0);
  EXPECT_THAT(fox.Heard<ConditionalPickEvent>(), IsEmpty()) << "each proposal is answered once";
}

TEST_F(PartiesMeet, ProposalWithoutAnAnswerEndsWhenTheLeaderFights) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Join(fox, owl);
  owl.Say<EntryActivatedEvent>({}, PartyDesk::FirstMode);
  ASSERT_TRUE(fox.Has<PendingActionComponent>(PracticePlayer::UserId));
  // The leader neither accepts nor refuses; the beginning of the battle alone has to clear the
  // question.
  fox.Player->EnterBattle({});
  Run(1);
  EXPECT_FALSE(fox.Has<PendingActionComponent>(PracticePlayer::UserId));
}

TEST_F(PartiesMeet, LeaderAsksThePeopleForAMode) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Join(fox, owl);
  Chat(owl);
  // The leader's event is turned into a line in the chat, which the members read as if Fox had
  // written it.
  fox.Say<EntityChosenEvent>();
  EXPECT_THAT(Chat(owl), ElementsAre("Fox: Which mode shall we play?"));
}

TEST_F(PartiesMeet, AcceptedInvitationEndsTheSearchForABattle) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  // Owl searches before joining. Ten seconds later the search must not have led into a battle
  // without the leader.
  owl.Say<EntryActivatedEvent>({}, PartyDesk::FirstMode);
  Join(fox, owl);
  Run(10);
  EXPECT_FALSE(owl.Player->IsInBattle());
}

TEST_F(PartiesMeet, MembersAreCalledToTheBattleOfTheLeader) {
  Person &fox = Come("Fox"), &owl = Come("Owl"), &elk = Come("Elk");
  Join(fox, owl);
  Join(fox, elk);
  elk.Say<SlotRefreshForwardEvent>();  // "Ready"
  EXPECT_TRUE(fox.Has<ActiveOptionComponent>(IdOf(elk)));
  fox.Player->EnterBattle({});
  Run(1);
  // Owl is not ready and is asked with a countdown. Elk follows one step later without a question,
  // and Owl comes only after accepting.
  EXPECT_TRUE(owl.Has<CountdownSourceComponent>(PracticePlayer::UserId));
  Run(1);
  EXPECT_TRUE(elk.Player->IsInBattle()) << "a member who is ready is not asked";
  EXPECT_FALSE(owl.Player->IsInBattle());
  owl.Say<CountdownAcceptedEvent>();
  Run(1);
  EXPECT_TRUE(owl.Player->IsInBattle());
  EXPECT_TRUE(owl.Sees(1001) && elk.Sees(1001)) << "all three are in one battle";
}

TEST_F(PartiesMeet, MemberWhoPressesPlayFollowsTheLeader) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Join(fox, owl);
  ComponentAddCommand pick;  // "Play" picks the first mode
  pick.Entity = owl.Player->Client.Get(PartyDesk::FirstMode).Share();
  pick.Component = Make<PickedComponent>();
  owl.Player->Client.OnCommand(pick);
  // For a member, picking a mode means being ready; it does not start a search of the member's
  // own.
  EXPECT_TRUE(fox.Has<ActiveOptionComponent>(IdOf(owl)));
  EXPECT_FALSE(owl.Player->IsInBattle());
  fox.Player->EnterBattle({});
  // Two calls differ from Run(2): Run polls the server once, however many seconds it adds, and
  // calling the members takes more than one step.
  for (int i = 0; i < 2; ++i) Run(1);
  EXPECT_TRUE(owl.Player->IsInBattle() && owl.Player->Battle() == fox.Player->Battle());
}

TEST_F(PartiesMeet, MemberWhoWantsToPlayAgainFollowsTheLeader) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Join(fox, owl);
  owl.Say<RematchRequestEvent>();
  Run(1);
  EXPECT_FALSE(owl.Player->IsInBattle());
  fox.Say<RematchRequestEvent>();
  for (int i = 0; i < 2; ++i) Run(1);
  ASSERT_TRUE(owl.Player->IsInBattle() && owl.Player->Battle() == fox.Player->Battle());

  for (Person* person : {&fox, &owl}) person->Say<BattleReadyEvent>({}, 1001);  // the map is loaded
  // Battle() gives access for reading only, while the test has to end the battle at once instead
  // of playing it.
  const_cast<PracticeBattle*>(fox.Player->Battle())->End();
  const auto isCalled = [&] { return owl.Has<CountdownSourceComponent>(PracticePlayer::UserId); };
  // Moves on second by second, so that a countdown that is shown for a short time is noticed, too.
  // By the end Owl has returned to the menu without any event.
  for (int i = 0; i < 60; ++i) {
    Run(1);
    ASSERT_FALSE(isCalled()) << "the leader does not fight";
  }
  ASSERT_FALSE(owl.Player->IsInBattle());
  fox.Say<RematchRequestEvent>();
  for (int i = 0; i < 3; ++i) Run(1);
  // The first request of Owl was used up by the first battle, so Owl is asked this time and stays
  // in the menu until there is an answer.
  EXPECT_TRUE(isCalled() && !owl.Player->IsInBattle()) << "Owl was ready for one battle only";
}

class RoomsMeet : public PartiesMeet {
 protected:
  // Room + 1 and Room + 2 are the two sides, Room + 3 is the own member, and the other members
  // follow from Room + 4.
  static constexpr EntityId Room = 850, OwnMember = Room + 3;  // of the first room

  void Open(Person& owner, BattleModeKind mode, int players) {
    owner.Say<BattleRoomRequestEvent>([=](auto& request) {
      // PrimaryLimit is the number of places. A request by someone who already owns a room changes
      // that room, which PlayerWhoCannotEnterARoomStaysInTheOldOne uses to take places away.
      request.Settings = {.Mode = mode, .MapEntityId = 600, .PrimaryLimit = players, .SecondaryLimit = 10};
    });
  }
  void Admit(Person& owner, Person& guest) {
    owner.Say<EntryActionRequest>([&](auto& request) { request.Target = IdOf(guest); });
    Run(0);
    const auto invitations = guest.Heard<RoomInviteEvent>();
    // There must be exactly one invitation, so one that was read earlier and not taken fails here.
    // ASSERT_EQ leaves this helper only; the test itself goes on.
    ASSERT_EQ(invitations.size(), 1u);
    guest.Say<RequestAnswerEvent>([&](auto& answer) { answer.Ids = invitations[0]->Ids, answer.Accepted = true; });
  }
  // Holds for the view of another client. With a distance of 201 from FirstOther the member is 850
  // + 4 + 201 = 1055; in their own view people are OwnMember.
  static EntityId MemberOf(const Person& person) { return Room + 4 + IdOf(person) - PracticePlayer::FirstOther; }
};

TEST_F(RoomsMeet, OwnerStartsTheBattleForAllMembers) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Open(fox, BattleModeKind::Teams, 6);
  Admit(fox, owl);
  // Fox has not placed Owl: a guest begins on the second side and can change it while the room
  // waits.
  EXPECT_EQ(fox.The<TeamComponent>(MemberOf(owl)).Team, 2);
  EXPECT_TRUE(fox.Has<RoomOwnerMarker>(Room));
  EXPECT_FALSE(owl.Has<RoomOwnerMarker>(Room));
  EXPECT_TRUE(owl.Has<MemberLeadsMarker>(MemberOf(fox)));
  EXPECT_TRUE(owl.Has<MemberReadyMarker>(MemberOf(fox))) << "the owner has nothing left to choose";
  EXPECT_FALSE(fox.Has<MemberReadyMarker>(MemberOf(owl)));

  owl.Say<RoomJoinEvent>({}, Room + 1);
  // Gives a start that follows from the choice by mistake ten seconds to show.
  Run(10);
  EXPECT_EQ(fox.The<TeamComponent>(MemberOf(owl)).Team, 1);
  EXPECT_TRUE(fox.Has<MemberReadyMarker>(MemberOf(owl)));
  EXPECT_FALSE(owl.Player->IsInBattle()) << "choosing a side does not start the battle";
  owl.Say<RoomStartEvent>({}, Room);
  EXPECT_FALSE(owl.Player->IsInBattle()) << "only the owner can start it";
  fox.Say<RoomStartEvent>({}, Room);
  EXPECT_TRUE(fox.Player->IsInBattle() && owl.Player->IsInBattle());
  EXPECT_EQ(fox.Player->LastRules().Room, owl.Player->LastRules().Room);
}

TEST_F(RoomsMeet, MembersMeetInTheRoomAgainAfterTheBattle) {
  Person &fox = Come("Fox"), &owl = Come("Owl"), &elk = Come("Elk");
  Open(fox, BattleModeKind::Teams, 6);
  Admit(fox, owl);
  fox.Say<RoomStartEvent>({}, Room);
  for (Person* person : {&fox, &owl}) person->Say<BattleReadyEvent>({}, 1001);  // the map is loaded
  Admit(fox, elk);
  // Elk comes while the battle runs. The marker is on the room and on the members who fight, but
  // not on Elk, who is still in the menu.
  EXPECT_TRUE(elk.Has<ProgressStartedMarker>(Room) && elk.Has<ProgressStartedMarker>(MemberOf(fox)));
  EXPECT_FALSE(elk.Has<ProgressStartedMarker>(OwnMember));
  elk.Say<ChoiceFlagEvent>({}, Room);
  EXPECT_EQ(elk.Player->Battle(), fox.Player->Battle()) << "guests can watch the battle while it runs";
  elk.Say<BattleReadyEvent>({}, 1001);
  // Confirming the dialog of the battle leaves it. The three leave one after the other, with Fox
  // as the last.
  elk.Say<DialogConfirmedEvent>({}, 1001);
  owl.Say<DialogConfirmedEvent>({}, 1001);
  Run(1);
  EXPECT_FALSE(elk.Has<ProgressStartedMarker>(MemberOf(owl)));
  // Fox still fights, so the battle of the room goes on for those who have left it. It ends for
  // the room when Fox leaves, too.
  EXPECT_TRUE(owl.Has<ProgressStartedMarker>(Room));
  fox.Say<DialogConfirmedEvent>({}, 1001);
  Run(1);
  EXPECT_FALSE(owl.Has<ProgressStartedMarker>(Room));
  fox.Say<RoomStartEvent>({}, Room);
  // Elk only watched the first time. The new start takes all members along.
  EXPECT_TRUE(fox.Player->IsInBattle() && owl.Player->IsInBattle() && elk.Player->IsInBattle());
}

TEST_F(RoomsMeet, MembersReturnToTheRunningBattle) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Open(fox, BattleModeKind::Teams, 6);
  Admit(fox, owl);
  fox.Say<RoomStartEvent>({}, Room);
  for (Person* person : {&fox, &owl}) person->Say<BattleReadyEvent>({}, 1001);  // the map is loaded
  const PracticeBattle* battle = fox.Player->Battle();
  // Owl is back in the battle before Fox leaves, so one of the two keeps it running all the time.
  for (Person* person : {&owl, &fox}) {  // a guest and the owner
    person->Say<DialogConfirmedEvent>({}, 1001);
    for (int i = 0; i < 2; ++i) Run(1);
    EXPECT_FALSE(person->Player->IsInBattle());
    EXPECT_TRUE(person->Has<JoinPermissionComponent>(Room));
    // Room + 2 is the second side, which is why the rules must name team 2, for the owner as well
    // as for the guest.
    person->Say<RoomJoinEvent>({}, Room + 2);
    EXPECT_EQ(person->Player->Battle(), battle);
    EXPECT_EQ(person->Player->LastRules().Team, 2);
    person->Say<BattleReadyEvent>({}, 1001);
  }

  fox.Say<RoomOpenRequestEvent>({}, Room);
  owl.Player->SignOut();  // as if the connection were lost
  owl.Player->SignIn("Owl");
  // After signing in again Owl is outside the room and begins a search. Entering the room by its
  // code has to end that search, which the next ten seconds show.
  owl.Say<EntryActivatedEvent>({}, PartyDesk::FirstMode);
  owl.Say<RoomCodeEnteredEvent>([](auto& entered) { entered.Code = Room; });
  Run(10);
  EXPECT_FALSE(owl.Player->IsInBattle()) << "the search for another battle goes on";
  owl.Say<RoomJoinEvent>({}, Room + 2);
  EXPECT_EQ(owl.Player->Battle(), battle);
}

TEST_F(RoomsMeet, ReadyMemberOfAPartyCanLeaveTheBattleOfTheRoom) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Join(fox, owl);
  owl.Say<SlotRefreshForwardEvent>();  // "Ready"
  Open(fox, BattleModeKind::Teams, 6);
  Admit(fox, owl);
  fox.Say<RoomStartEvent>({}, Room);
  for (Person* person : {&fox, &owl}) person->Say<BattleReadyEvent>({}, 1001);  // the map is loaded
  Run(1);
  ASSERT_EQ(owl.Player->Battle(), fox.Player->Battle());
  owl.Say<DialogConfirmedEvent>({}, 1001);
  // The leader of the party is still in the battle and Owl had been ready. Neither may pull Owl
  // back after leaving on purpose.
  for (int i = 0; i < 5; ++i) Run(1);
  EXPECT_TRUE(fox.Player->IsInBattle());
  EXPECT_FALSE(owl.Player->IsInBattle());

  Person& elk = Come("Elk");
  elk.Player->EnterBattle({});
  // Elk was fighting before Owl joined. The call must come for a running battle, too, and as a
  // question, since Owl is not ready in this party.
  Join(elk, owl);
  Run(1);
  EXPECT_TRUE(owl.Has<CountdownSourceComponent>(PracticePlayer::UserId))
      << "the leader of another party already fights";
}

TEST_F(RoomsMeet, MadeUpOwnerLetsAllGuestsFight) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Open(fox, BattleModeKind::Teams, 6);
  fox.Say<EntryActionRequest>([](auto& request) { request.Target = PartyDesk::Leader; });
  // Gives the made-up player time to accept, since the room is handed over to that player below.
  Run(2);
  Admit(fox, owl);
  owl.Say<ChoiceFlagEvent>({}, Room);  // wants to watch Fox
  fox.Say<EntityActionThirdEvent>({}, PartyDesk::Leader);
  fox.Say<RoomJoinEvent>({}, Room + 1);
  // Nobody sends a start event. The made-up owner begins the battle, and it has to happen within
  // these five seconds.
  Run(5);
  ASSERT_TRUE(owl.Player->IsInBattle());
  EXPECT_EQ(owl.Player->Battle(), fox.Player->Battle());
  owl.Say<BattleReadyEvent>({}, 1001);
  // Owl wanted to watch, but counts as a fighter next to Fox.
  EXPECT_EQ(std::ranges::count_if(owl.Player->Battle()->Fighters(), &PracticeFighter::IsPerson), 2);
}

TEST_F(RoomsMeet, MemberWhoWatchesAnotherBattleLeavesTheRoom) {
  Person &fox = Come("Fox"), &owl = Come("Owl"), &elk = Come("Elk");
  Open(fox, BattleModeKind::Teams, 6);
  Admit(fox, owl);
  fox.Say<RoomStartEvent>({}, Room);
  for (Person* person : {&fox, &owl}) {
    person->Say<BattleReadyEvent>({}, 1001);  // the map is loaded
    person->Say<DialogConfirmedEvent>({}, 1001);
  }
  for (int i = 0; i < 2; ++i) Run(1);
  // Both have left the battle and are in the menu, but Owl is still a member of the room.
  ASSERT_TRUE(owl.Sees(Room) && !owl.Player->IsInBattle());
  elk.Player->EnterBattle({});
  ASSERT_TRUE(owl.Player->Watch(*elk.Player));
  Run(1);
  // Owl is watching the battle of Elk while still belonging to the room. The room must not be
  // shown as fighting because of that.
  EXPECT_FALSE(fox.Has<ProgressStartedMarker>(Room)) << "the battle has nothing to do with the room";
  owl.Say<BattleReadyEvent>({}, PracticePlayer::UserId);
  EXPECT_FALSE(owl.Sees(Room));
}

TEST_F(RoomsMeet, PlayerWhoHasJustSignedOutDoesNotCome) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Run(1);
  owl.Player->SignOut();
  // No Run lies between the sign-out and this request, so Fox invites someone whom the own menu
  // still shows as online. The room opens, but the guest never appears in it.
  fox.Say<EntryActionRequest>([&](auto& request) { request.Target = IdOf(owl); });
  Run(3);
  EXPECT_TRUE(fox.Sees(Room));
  EXPECT_FALSE(fox.Sees(MemberOf(owl)));
}

TEST_F(RoomsMeet, RoomShowsTheCurrentParty) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  // The order matters: Fox is invited into the party before the room exists and accepts
  // afterwards. The room must show the party as it is now, not as it was when the room was opened.
  Invite(owl, fox);
  Open(owl, BattleModeKind::Teams, 6);
  Answer(fox, owl, true);  // the invitation into the party is older than the room
  ASSERT_THAT(PartyOf(owl), ElementsAre(IdOf(fox)));
  Admit(owl, fox);
  EXPECT_TRUE(owl.Has<RoomPartyComponent>(MemberOf(fox)));
  fox.Say<ActionForwardEvent>();
  Run(1);
  // Leaving the party has to reach both views: the member that Owl sees, and the user of Fox.
  EXPECT_FALSE(owl.Has<RoomPartyComponent>(MemberOf(fox)) || fox.Has<RoomPartyComponent>(PracticePlayer::UserId));
}

TEST_F(RoomsMeet, GuestWatchesTheBattleInsteadOfFighting) {
  Person &fox = Come("Fox"), &owl = Come("Owl"), &elk = Come("Elk");
  Open(fox, BattleModeKind::Teams, 6);
  for (Person* guest : {&owl, &elk}) {
    Admit(fox, *guest);
    guest->Say<ChoiceFlagEvent>({}, Room);
    Run(0);
    EXPECT_TRUE(guest->Heard<RoomChoiceRefusedEvent>().empty());
    EXPECT_FALSE(guest->Has<JoinPermissionComponent>(Room)) << "the choice is made";
    // Watching and being ready exclude each other, and choosing a side later turns one into the
    // other.
    EXPECT_TRUE(fox.Has<MemberWatchesMarker>(MemberOf(*guest)) && !fox.Has<MemberReadyMarker>(MemberOf(*guest)));
  }
  elk.Say<RoomSideChangeEvent>({}, Room + 1);  // wants to fight after all
  EXPECT_TRUE(fox.Has<MemberReadyMarker>(MemberOf(elk)) && !fox.Has<MemberWatchesMarker>(MemberOf(elk)));
  fox.Say<RoomStartEvent>({}, Room);
  for (Person* person : {&fox, &owl, &elk}) person->Say<BattleReadyEvent>({}, 1001);  // the map is loaded
  const PracticeBattle* battle = fox.Player->Battle();
  ASSERT_TRUE(battle && owl.Player->Battle() == battle && elk.Player->Battle() == battle);
  // A common battle is not enough to tell, since Battle() gives it to watchers as well. A person
  // fights if exactly one fighter has that person's client.
  const auto fights = [&](const Person& person) {
    return std::ranges::count(battle->Fighters(), &person.Player->Client, &PracticeFighter::Client) == 1;
  };
  EXPECT_TRUE(fights(fox) && fights(elk));
  EXPECT_FALSE(fights(owl));
  // Fox and Elk fight, and four others fill the remaining places. Owl takes none of the six.
  EXPECT_EQ(battle->CountPlayers(), 6);
}

TEST_F(RoomsMeet, LeavingABattleOfSeveralPeopleIsADefeat) {
  Person &fox = Come("Fox"), &owl = Come("Owl"), &elk = Come("Elk");
  Open(fox, BattleModeKind::Teams, 6);
  for (Person* guest : {&owl, &elk}) {
    Admit(fox, *guest);
    guest->Say<RoomJoinEvent>({}, Room + 1);
  }
  fox.Say<RoomStartEvent>({}, Room);
  const auto defeats = [](const Person& person) {
    return person.The<NamedStatisticsComponent>(PracticePlayer::UserId)[NamedStatisticsComponent::Defeats];
  };
  const std::int64_t before = defeats(fox);
  // One number serves for both people below, so they must begin with the same count of defeats.
  ASSERT_EQ(defeats(elk), before);
  fox.Say<BattleReadyEvent>({}, 1001);
  // Guests count only when they have entered the battle. Fox is the first to be there, so leaving
  // would still cost nothing.
  EXPECT_FALSE(fox.Has<LeavingCountsMarker>(1001)) << "the others are bots";
  for (Person* guest : {&owl, &elk}) guest->Say<BattleReadyEvent>({}, 1001);
  EXPECT_TRUE(fox.Has<LeavingCountsMarker>(1001));
  ServerEntity& user = fox.Player->User();
  // A series above zero is needed to see that the defeat resets it.
  user.GetComponentOf<SeriesComponent>().Reached = 3;
  // The battle that Fox leaves is counted, and 24 + 1 = 25 brings the gift. The assertion after
  // this makes sure that the gift was not there before.
  user.GetComponentOf<NamedStatisticsComponent>().Values["battles"] = 24;
  ASSERT_FALSE(fox.Has<NoticeRewardComponent>(PracticePlayer::UserId));
  fox.Say<DialogConfirmedEvent>({}, 1001);
  Run(1);
  EXPECT_FALSE(fox.Player->IsInBattle());
  EXPECT_EQ(defeats(fox), before + 1);
  EXPECT_EQ(user.GetComponentOf<SeriesComponent>().Reached, 0);
  EXPECT_TRUE(fox.Has<NoticeRewardComponent>(PracticePlayer::UserId)) << "the gift for the 25th battle";

  elk.Player->SignOut();
  Run(1);
  elk.Player->SignIn("Elk");
  EXPECT_EQ(defeats(elk), before + 1) << "signing out is leaving, too";
  // Fox and Elk are gone, and Owl is the only person left, so the marker disappears again.
  EXPECT_FALSE(owl.Has<LeavingCountsMarker>(1001));

  const auto battles = [&] { return owl.The<NamedStatisticsComponent>(PracticePlayer::UserId)["battles"]; };
  const std::int64_t fought = battles();
  // The battle is decided before Owl signs out, and no Run lies between, so the result has to be
  // counted while signing out.
  const_cast<PracticeBattle*>(owl.Player->Battle())->End();
  owl.Player->SignOut();
  owl.Player->SignIn("Owl");
  EXPECT_EQ(battles(), fought + 1) << "a decided battle counts, even if the player does not wait for the menu";
  Run(1);
  EXPECT_FALSE(owl.Player->IsInBattle());
}

TEST_F(RoomsMeet, PeopleJoinWithTheCode) {
  Person &fox = Come("Fox"), &owl = Come("Owl"), &elk = Come("Elk");
  Open(fox, BattleModeKind::FreeForAll, 2);
  const auto enter = [&](Person& person) {
    person.Say<RoomCodeEnteredEvent>([](auto& entered) { entered.Code = Room; });
    Run(0);
    // Seeing the own member means being in the room; the room alone could be visible for another
    // reason.
    return person.Sees(OwnMember);
  };
  EXPECT_FALSE(enter(owl)) << "the room has no code yet";
  EXPECT_EQ(owl.Heard<RoomUnknownEvent>().size(), 1u);
  const auto coins = [&] { return fox.The<PrimaryBalanceComponent>(PracticePlayer::UserId).Amount; };
  const auto before = coins();
  fox.Say<RoomOpenRequestEvent>({}, Room);
  // The code costs coins. The price is read from the room, so the test holds for other prices,
  // too.
  EXPECT_EQ(coins(), before - fox.The<RoomCodePriceComponent>(Room).Price);
  EXPECT_TRUE(enter(owl));
  EXPECT_FALSE(enter(elk));
  // The room has two places, which Fox and Owl have taken, so the third person is told that it is
  // full.
  EXPECT_TRUE(elk.Heard<RoomRefusedEvent>().at(0)->IsFull);
  fox.Player->SignOut();
  Run(1);
  EXPECT_TRUE(owl.Has<RoomOwnerMarker>(Room)) << "the room stays open";
}

TEST_F(RoomsMeet, PlayerWhoCannotEnterARoomStaysInTheOldOne) {
  Person &fox = Come("Fox"), &owl = Come("Owl"), &elk = Come("Elk");
  const auto enter = [](Person& person, EntityId code) {
    person.Say<RoomCodeEnteredEvent>([=](auto& entered) { entered.Code = code; });
  };
  constexpr EntityId own = Room + 7'000'000;  // of Elk
  Open(fox, BattleModeKind::Teams, 4);
  fox.Say<RoomOpenRequestEvent>({}, Room);
  // Elk is invited while the room has four places. The answer comes at the end, when only two are
  // left and both are taken.
  fox.Say<EntryActionRequest>([&](auto& request) { request.Target = IdOf(elk); });
  enter(owl, Room);
  enter(fox, Room);
  // Entering the own code must not make Fox leave and join again, which would cost the lead of the
  // room.
  EXPECT_TRUE(fox.Has<RoomOwnerMarker>(Room)) << "the code is that of the own room";

  Open(fox, BattleModeKind::Teams, 2);  // no place is left
  Open(elk, BattleModeKind::Teams, 2);
  enter(elk, Room);
  // Elk may leave the own room only after a place in the other one is certain, so a refusal leaves
  // everything as it was.
  EXPECT_TRUE(elk.Has<RoomOwnerMarker>(own)) << "the other room is full";
  elk.Say<RequestAnswerEvent>([&](auto& answer) { answer.Ids = {IdOf(fox), Room}, answer.Accepted = true; });
  EXPECT_TRUE(elk.Has<RoomOwnerMarker>(own)) << "the invitation came before the room was full";
}

TEST_F(RoomsMeet, RoomWithACodeIsInTheListOfRooms) {
  Person &fox = Come("Fox"), &owl = Come("Owl"), &elk = Come("Elk");
  const EntityId entry = IdOf(fox) + 61;
  Open(fox, BattleModeKind::Teams, 4);
  Run(1);
  EXPECT_FALSE(owl.Sees(entry)) << "the room is by invitation only";
  fox.Say<RoomOpenRequestEvent>({}, Room);
  Run(1);
  ASSERT_TRUE(owl.Sees(entry));
  EXPECT_THAT(owl.The<NoticeFilter>(entry).SideTwoNames, ElementsAre("Fox"));
  // Keeps the address of the entity, so that the test can later tell a changed entry from one that
  // was removed and created anew.
  const ServerEntity* listed = elk.Player->Client.Find(entry);
  owl.Say<TimedEntryChoiceEvent>([](auto& choice) { choice.Choice = TimedEntryChoiceEvent::SideOne; }, entry);
  // SideOne in the list is team 2 in the room: Owl appears in SideOneNames below, and Fox is in
  // SideTwoNames.
  EXPECT_EQ(owl.The<TeamComponent>(OwnMember).Team, 2);
  Run(1);
  EXPECT_THAT(elk.The<NoticeFilter>(entry).SideOneNames, ElementsAre("Owl"));
  EXPECT_EQ(elk.Player->Client.Find(entry), listed) << "a new entry would close the page that Elk reads";
  fox.Say<RoomStartEvent>({}, Room);
  // Elk still has the entry, because no Run follows the start. The choice comes too late and must
  // not let Elk into the room.
  elk.Say<TimedEntryChoiceEvent>({}, entry);
  Run(1);
  EXPECT_FALSE(elk.Sees(entry) || elk.Sees(OwnMember)) << "the battle has begun";
}

}  // namespace
}  // namespace game
