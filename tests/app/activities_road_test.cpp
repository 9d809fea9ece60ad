/*
 * Tries the menus for activities and rewards in the running game, mostly with entities and
 * components that the test itself puts on the practice server. ActivityDesk is created with the
 * server's player and makes itself known through Latest; the fixture's Share and Give send data
 * through its client, and the game answers with panels, popups and buttons. Going the other way,
 * Listen notes the targets of events that the game sends, so a test can see what a click has asked
 * for. Such events are recorded but not acted on, so a shared entity stays until the test
 * withdraws it.
 */
#include <gmock/gmock.h>

#include "account/notices/entity_card.h"
#include "account/notices/notice_cards.h"
#include "account/notices/request_notices.h"
#include "app/game_run.h"
#include "extras/menus/daily/card_reports.h"
#include "extras/menus/lists/row_list_panel.h"
#include "menus/competitions/timed_entry_rules.h"
#include "menus/daily/daily_entries.h"
#include "menus/play/message_flow.h"
#include "menus/play/mode_selection.h"
#include "menus/play/play_panel.h"
#include "menus/rewards/grant_panel.h"
#include "menus/rewards/item_grid.h"
#include "menus/rewards/item_reward_panel.h"
#include "menus/rewards/item_reward_popup.h"
#include "menus/rewards/reward_popups.h"
#include "menus/rewards/reward_track.h"
#include "menus/rewards/reward_window.h"
#include "menus/savings/savings_group.h"
#include "menus/store/offers/offer_panel.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/items/module_components.h"
#include "model/items/reward_components.h"
#include "model/user/user_components.h"
#include "platform/machine/input.h"
#include "platform/machine/testing.h"
#include "platform/machine/web.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/mesh_text.h"
#include "practice/practice_desk.h"
#include "practice/practice_stock.h"
#include "services/boot/engine_access.h"
#include "ui/buttons/link_opener.h"
#include "ui/lists/entry_value_event.h"
#include "ui/menu/screen_requests.h"
#include "ui/popups/text_document.h"

namespace game {
namespace {

using test::GameRun;
using testing::ElementsAre;
using testing::HasSubstr;

// Subject is the first id for entities made by the tests, which add small offsets to share several
// at once. The other two are entities that the practice server has already, so tests give them
// components instead of sharing them.
constexpr EntityId Subject = 900, MediumHull = 101, Forest = 106;

/// Shares activities that the practice server lacks, and records for which entities the game sends answers.
class ActivityDesk : public PracticeDesk {
 public:
  // Each new desk puts itself here, so this is the desk of the player created last. The fixture
  // waits for the home screen before a test uses it, and by then the desk exists.
  static inline ActivityDesk* Latest = nullptr;
  std::vector<EntityId> Heard;

  explicit ActivityDesk(PracticePlayer& player) : PracticeDesk(player) { Latest = this; }

  using PracticeDesk::Client, PracticeDesk::Player;

  // Call this before the action that sends the event. The last target is noted, so the target list
  // must not be empty; taking the prize shared as Subject + 1 is heard as Forest, the item, and
  // not as 901.
  template <class E>
  void Listen() {
    Answer<E>([this](auto&, const Targets& targets) { Heard.push_back(targets.back()->Id()); });
  }
};
PRACTICE_DESK(91, ActivityDesk);

// The caller has to name T, which is what allows fill to be a lambda with an auto parameter.
// Without fill, the component keeps its default values.
template <class T>
ComponentPointer With(const std::function<void(T&)>& fill = {}) {
  return Make<T>(fill);
}
ComponentPointer Named(const char* text) {
  return With<NameTextComponent>([&](auto& name) { name.Text = text; });
}
ComponentPointer ItemNamed(const char* text) {
  return With<ItemTextComponent>([&](auto& texts) { texts.Name = text; });
}

class ActivitiesRoad : public testing::Test {
 protected:
  ActivitiesRoad() {
    // EXPECT is used because ASSERT contains a return statement that a constructor does not allow.
    // The two seconds after it let the menu settle before a test touches it.
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    game.Run(2);
  }

  static ActivityDesk& Desk() { return *ActivityDesk::Latest; }
  void Share(EntityId id, std::vector<ComponentPointer> components) {
    Desk().Player.Share(id, "activity", std::move(components));
  }
  void Give(EntityId id, const ComponentPointer& component) { Desk().Client.Add(Desk().Client.Get(id), component); }
  // Waits until the control is in the wanted state and gives false if the limit of 300 is reached
  // first. With shown set to false it waits for the control to disappear, which a plain
  // GameRun::Shown could check too early.
  bool Shows(const char* path, bool shown = true) {
    return game.Until([&] { return static_cast<bool>(GameRun::Shown(path)) == shown; }, 300);
  }

  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(ActivitiesRoad, GiftsAndPrizesAreHiddenWithoutEntries) {
  EXPECT_FALSE(GameRun::Shown("Activities/Grants") || GameRun::Shown("Activities/Prizes"));
  Share(Subject + 2,
        {With<GrantMarker>(), With<GrantExtraMarker>(), With<GrantSecondMarker>(),
         With<GrantListComponent>([](auto& grant) { grant.Items = {{Forest, 1}, {PracticeStock::Crate, 3}}; }),
         With<GrantTitlesComponent>([](auto& titles) {
           titles.Key = "start";
           titles.Titles.Add("start", "For a good start");
         }),
         With<GrantCountComponent>([](auto& count) { count.Count = 2; }),
         With<TextComponent>([](auto& text) { text.Text = "A paint and three crates."; }),
         With<NumberComponent>([](auto& number) { number.Value = 4; }), With<CostRule>([](auto& rule) {
           rule.FreeCount = rule.StepCost = 2;
           rule.CostCap = 10;
         })});
  game.Click("Activities/Grants");
  game.Look("gifts");
  game.Click("Grants/Close");
  Desk().Client.Unshare(Subject + 2);
  Share(Subject, {With<GrantMarker>(), With<GrantItemComponent>([](auto& grant) { grant.Id = Forest; })});
  // The second visit shows that closing leaves nothing behind: the old copy has to be gone first,
  // so the name is read from a panel that was built again.
  for (int visit = 0; visit < 2; ++visit) {
    game.Click("Activities/Grants");
    EXPECT_EQ(GameRun::TextOf("GrantPanel (copy)/Name"), "FOREST");
    game.Click("Grants/Close");
    EXPECT_TRUE(Shows("GrantPanel (copy)", false));
  }
  Desk().Client.Unshare(Subject);
  EXPECT_TRUE(Shows("Activities/Grants", false));

  Give(MediumHull, With<GradeMarker>());
  Give(MediumHull, With<GradeComponent>([](auto& grade) { grade.Grade = 3; }));
  Share(Subject + 2, {With<RewardItemComponent>([](auto& reward) { reward.Item = MediumHull; }),
                      With<RewardPiecesComponent>([](auto& brought) { brought.Pieces = {1, 2}; })});
  Share(Subject + 3, {With<RewardItemComponent>([](auto& reward) { reward.Item = 111; }),
                      With<RewardPiecesComponent>([](auto& brought) { brought.Pieces = {1}; }),
                      With<RewardUpgradeComponent>([](auto& module) { module.Collected = 3; })});
  game.Click("Activities/Prizes");
  game.Look("prizes");
  game.Click("Prizes/Close");
  for (EntityId id : {2, 3}) Desk().Client.Unshare(Subject + id);

  Desk().Listen<RewardTakenEvent>();
  Share(Subject + 1, {With<RewardItemComponent>([](auto& reward) { reward.Item = Forest; })});
  game.Click("Activities/Prizes");
  game.Click("ItemRewardPanel (copy)/Take");
  EXPECT_THAT(Desk().Heard, ElementsAre(Forest));
  // The desk has only recorded the request, so the test itself withdraws the prize, and the panel
  // has to follow.
  Desk().Client.Unshare(Subject + 1);
  EXPECT_TRUE(Shows("ItemRewardPanel (copy)", false));
}

TEST_F(ActivitiesRoad, NoteAboutRewardsOpensThePrizesOrTheDailyTasks) {
  // The count keeps the note on the screen for the whole test. What its button opens depends on
  // what is shared: the prizes while there is a prize, the daily tasks when there is only a task.
  Desk().Client.Add(Desk().Player.User(), With<NoticeRewardComponent>([](auto& reward) { reward.Count = 1; }));
  Share(Subject, {With<RewardItemComponent>([](auto& reward) { reward.Item = Forest; })});
  ASSERT_TRUE(Shows("Activities/Prizes"));
  game.Run(1);
  game.Look("reward-note");
  game.Click("Rewards/Open");
  EXPECT_TRUE(Shows("Prizes/Close"));
  game.Click("Prizes/Close");
  Desk().Client.Unshare(Subject);
  // The task is shared only after the prize has left the menu; otherwise the button could still
  // open the prizes.
  ASSERT_TRUE(Shows("Activities/Prizes", false));
  Share(Subject + 1, {With<DailyEntryMarker>(), With<EntryLevelComponent>([](auto& task) { task.Level = 1; }),
                      With<EntryProgressComponent>([](auto& progress) { progress.Maximum = 3; })});
  ASSERT_TRUE(Shows("Activities/Open"));
  game.Click("Rewards/Open");
  EXPECT_TRUE(Shows("Content/Close"));
}

TEST_F(ActivitiesRoad, SavingsPanelListsTheMembersOfTheGroup) {
  Share(Subject, {std::make_shared<PoolGroupComponent>(Subject), Named("Ann"), With<PoolMemberComponent>(),
                  With<OwnAmountComponent>([](auto& own) { own.Amount = 4; }),
                  With<GoalComponent>([](auto& goal) { goal.Amount = 10; })});
  game.Click("Activities/Savings");
  EXPECT_EQ(GameRun::TextOf("SavingsRow (copy)/Line/Select"), "Ann");
  EXPECT_EQ(GameRun::TextOf("SavingsRow (copy)/Line/Progress"), "4 / 10");
  // Builds one member with an own amount, a goal of 10 and the gifts made to others, keyed by
  // entity id: {{Subject, 2}} is an entry of 2 for Ann, who was shared as Subject.
  const auto addMember = [&](EntityId id, const char* name, int own, const OrderedMap<EntityId, std::int64_t>& given) {
    std::vector<ComponentPointer> member{std::make_shared<PoolGroupComponent>(id),
                                         With<PoolMemberComponent>([&](auto& gifts) { gifts.Given = given; }),
                                         With<OwnAmountComponent>([&](auto& amount) { amount.Amount = own; }),
                                         With<GoalComponent>([](auto& goal) { goal.Amount = 10; })};
    // The user's entity exists already, so it gets the components one by one, along with the range
    // and the offer, and the name is ignored. For the others, the comma joins both calls in one
    // return of type void.
    if (id != PracticePlayer::UserId) return member.push_back(Named(name)), Share(id, member);
    for (const auto& component : member) Give(id, component);
    Give(id, With<PoolRangeComponent>([](auto& range) { range.Most = 50; }));
    Give(id, With<PoolOfferComponent>([](auto& offer) { offer.Quantity = 20, offer.Price = 1500; }));
  };
  addMember(Subject + 1, "Badger", 7, {{Subject, 2}});
  addMember(Subject + 2, "Comet", 12, {});
  addMember(PracticePlayer::UserId, "", 25, {});
  game.Run(0.5f);
  platform::Click(GameRun::Shown("SavingsRow (copy)/Line/Select"));
  game.Look("savings");
  // Without this component the user is outside the group while the panel is still open.
  Desk().Client.Remove<PoolRangeComponent>(Desk().Player.User());
  game.Click("Savings (copy)/Back");
  EXPECT_TRUE(Shows("SavingsRow (copy)", false)) << "players outside the group can still close the panel";
}

TEST_F(ActivitiesRoad, SeasonShowsThePointsForTheNextLeague) {
  // Bronze starts at 0 points and Silver at 100. With 30 points in Bronze, the page for Silver has
  // to show 100 - 30 = 70.
  for (int order : {0, 1}) {
    Share(Subject + order, {ItemNamed(order == 0 ? "Bronze" : "Silver"),
                            With<ItemIconComponent>([&](auto& icon) { icon.Key = FormatText("league_{0}", order); }),
                            With<TrackEntryComponent>([&](auto& entry) {
                              entry.Order = order, entry.Threshold = 100 * order, entry.RewardId = Forest;
                            }),
                            With<TrackSubEntriesComponent>([](auto& more) {
                              more.SubEntries = {{{.EntityId = PracticeStock::Crate, .Count = 2}},
                                                 {{.EntityId = PracticeStock::Crate, .Count = 1}}};
                            })});
  }
  Give(PracticePlayer::UserId,
       With<TrackProgressComponent>([](auto& player) { player.CurrentEntry = Subject, player.Progress = 30; }));
  game.Click("Activities/Season");
  game.Click("Track/Next");
  EXPECT_EQ(GameRun::TextOf("Body/Status"), "<b>70</b> more points to get here");
}

TEST_F(ActivitiesRoad, SeasonShowsThePlaceThatArrivedBeforeItsWindowOpened) {
  Share(Subject, {ItemNamed("Gold"), With<ItemIconComponent>(), With<TrackEntryComponent>()});
  Give(PracticePlayer::UserId, With<TrackProgressComponent>([](auto& player) { player.CurrentEntry = Subject; }));
  // The place comes as an event, not as a component, so the game has to remember it until the
  // window opens. The second round, with 5 after 7, checks that a later value replaces the
  // remembered one.
  for (int place : {7, 5}) {
    auto value = std::make_shared<EntryValueEvent>();
    value->Counter = place;
    Desk().Client.Send(value, {&Desk().Client.Get(Subject)});
    game.Run(0.5f);
    game.Click("Activities/Season");
    EXPECT_THAT(GameRun::TextOf("Body/Status"), HasSubstr(FormatText("Your place: <b>{0}</b>", place)));
    Tap(KeyCode::Escape);
    game.Run(1);
  }
}

TEST_F(ActivitiesRoad, SpecialIsBoughtAtItsReducedPrice) {
  game.Click("Activities/Specials");
  EXPECT_EQ(GameRun::TextOf("AskingMessageView (copy)/Body"), "Cheaper than usual.");
  EXPECT_EQ(GameRun::TextOf("AskingMessageView (copy)/Title"), "Flame thrower");
  EXPECT_EQ(GameRun::TextOf("SlotA"), "Buy for 2,800 coins");
  EXPECT_EQ(GameRun::TextOf("ForMoney"), "Buy for 2.49 EUR");
  game.Click("SlotB");
  // The balances are read from the server's entity, so they show what was charged and not just
  // what the menu displays.
  EXPECT_EQ(Desk().Player.User().GetComponentOf<SecondaryBalanceComponent>().Amount, 20);
  EXPECT_EQ(Desk().Player.User().GetComponentOf<PrimaryBalanceComponent>().Amount, 5000);
  EXPECT_TRUE(Shows("AskingMessageView (copy)/Mount") && Shows("ForMoney", false));
}

TEST_F(ActivitiesRoad, ClickOnANoticeShowsItsText) {
  Share(Subject, {Named("Storm"), With<NoticeFilter>(),
                  With<NoticeLinesComponent>([](auto& notice) { notice.Lines = {"Hold on"}; })});
  game.Click("Activities/News");
  game.Click("EntityChoice (copy)/Choose");
  EXPECT_EQ(GameRun::TextOf("NoticeScreen (copy)/Loading/Body"), "Hold on");
}

TEST_F(ActivitiesRoad, CardIsCompleteAfterItsLastStep) {
  Give(Forest, With<CardStepsMarker>());
  // The marker needs time to reach the game, because the event below goes straight to the game's
  // own engine and does not pass through the server.
  game.Run(0.5f);
  EngineAccess::SendEvent(LinkTargetEvent(), EntityLookup::GetEntityById(Forest));
  game.Run(1);
  EXPECT_EQ(IEngine::Select<NodeWith<CardsSettledMarker>>().size(), 1u);
}

TEST_F(ActivitiesRoad, ButtonsLeaveThePartyAndAnswerAnInvitation) {
  Desk().Listen<ActionForwardEvent>();
  Share(Subject, {With<PartyMarker>()});
  game.Click("PartyActions (copy)/Leave");
  EXPECT_THAT(Desk().Heard, ElementsAre(Subject));

  Share(Subject + 1, {With<MessageNoteComponent>([](auto& note) { note.Text = "Come along"; })});
  game.Click("InvitationActions (copy)/Read");
  EXPECT_EQ(GameRun::TextOf("Message/Text"), "Come along");
  EXPECT_TRUE(Shows("Lines/Idle"));
  // The party was never withdrawn, as the desk only recorded the wish to leave, so its buttons
  // must still be there when the home screen returns.
  game.Click("Bar/Home");
  EXPECT_TRUE(Shows("PartyActions (copy)") && Shows("Lines/Search", false));
}

TEST_F(ActivitiesRoad, LargeBatchOfItemsIsShownInTwoParts) {
  Desk().Listen<GridItemSeenEvent>();
  // The first part takes six items, with times from 0 to 5. The seventh, with time 6, is named
  // Late so that the second part can be told apart.
  for (int i = 0; i < 7; ++i) {
    Share(Subject + i,
          {ItemNamed(i < 6 ? "Early" : "Late"), With<ItemIconComponent>([](auto& icon) { icon.Key = "crate"; }),
           With<GridItemMarker>(), With<GridItemTiming>(), With<GridItemOrder>([&](auto& order) { order.Time = i; })});
  }
  ASSERT_TRUE(Shows("Batch/Next"));
  game.Run(1);
  EXPECT_EQ(GameRun::Shown("Lower/GridCard (copy)")->GetComponent<CanvasGroup>()->Alpha, 1);
  game.Click("Batch/Next");
  // The exchange empties the record as it reads it, so the last check sees just the event for the
  // item in the second part.
  EXPECT_EQ(std::exchange(Desk().Heard, {}).size(), 6u);
  EXPECT_TRUE(Shows("Batch/Close")) << "the rest does not wait for the server's answer";
  EXPECT_EQ(GameRun::TextOf("GridCard (copy)/Name"), "Late");
  game.Click("Batch/Close");
  EXPECT_THAT(Desk().Heard, ElementsAre(Subject + 6));
  EXPECT_TRUE(Shows("Batch/Backdrop", false));
}

TEST_F(ActivitiesRoad, MarketItemGetsACardEachTimeTheServerMarksIt) {
  ServerEntity& forest = Desk().Client.Get(Forest);
  // Taking away the marker alone has to remove the card, while the order and the timing are still
  // there. They are removed afterwards so that the second visit starts from the same state as the
  // first.
  for (int visit = 0; visit < 2; ++visit) {
    Give(Forest, With<GridItemMarker>());
    Give(Forest, With<GridItemOrder>());
    Give(Forest, With<GridItemTiming>());
    game.Run(1);
    EXPECT_TRUE(GameRun::Shown("GridCard (copy)"));
    Desk().Client.Remove<GridItemMarker>(forest);
    game.Run(0.5f);
    EXPECT_FALSE(GameRun::Shown("GridCard (copy)"));
    Desk().Client.Remove<GridItemOrder>(forest);
    Desk().Client.Remove<GridItemTiming>(forest);
    game.Run(0.5f);
  }
}

TEST_F(ActivitiesRoad, RewardIsShownEvenIfItsMarkerArrivesFirst) {
  // The marker stands first in the list so that the game meets it before the data that says what
  // the reward is.
  Share(Subject,
        {With<PendingRewardMarker>(), With<RewardDataComponent>([](auto& reward) { reward.ItemId = MediumHull; })});
  game.Run(1);
  EXPECT_EQ(GameRun::TextOf("Item/Name"), "Medium hull");
}

TEST_F(ActivitiesRoad, RewardThatReplacesTheVisibleOneIsShownNext) {
  const auto titled = [](const char* title) {
    return With<RewardListComponent>([=](auto& rewards) { rewards.Texts.Title = title; });
  };
  Give(PracticePlayer::UserId, titled("First"));
  ASSERT_TRUE(Shows("RewardWindow/Title"));
  // No frame is run between the removal and the new component, so both changes reach the game
  // while the first window is still open. The second reward has to wait for the click on Close
  // instead of being lost.
  Desk().Client.Remove<RewardListComponent>(Desk().Player.User());
  Give(PracticePlayer::UserId, titled("Second"));
  game.Run(0.5f);
  game.Click("RewardWindow/Close");
  game.Run(1);
  EXPECT_EQ(GameRun::TextOf("RewardWindow/Title"), "Second");
  game.Click("RewardWindow/Close");
  EXPECT_TRUE(Shows("RewardWindow", false));
}

TEST_F(ActivitiesRoad, RewardFromABattleIsShownInTheMenu) {
  Desk().Player.EnterBattle();
  ASSERT_TRUE(Shows("Bar/Home", false));
  // The menu is gone at this point, so the reward has to be kept until the player comes back from
  // the battle.
  Give(PracticePlayer::UserId, With<CounterPopupData>([](auto& counters) { counters.First = 7; }));
  game.Run(5);
  Tap(KeyCode::Escape);
  game.Click("Buttons/Leave");
  EXPECT_TRUE(Shows("RewardPopups/Counters"));
}

TEST_F(ActivitiesRoad, EachKindOfRewardHasAWindow) {
  // Five windows follow one another. Three are opened by components on the user and two by events
  // sent to it; each is closed before the next one is asked for, so that none covers another.
  ServerEntity& user = Desk().Player.User();
  const OrderedMap<EntityId, std::int32_t> items{{Forest, 1}, {PracticeStock::Crate, 3}};
  Give(user.Id(), With<RewardListComponent>([&](auto& rewards) {
         rewards.Texts = {"Your side has won", "The competition is over", "Each player gets", "and a bonus", "prize"};
         rewards.Items = items;
       }));
  ASSERT_TRUE(Shows("RewardWindow/Close"));
  game.Run(1);
  game.Click("RewardWindow/Close");
  EXPECT_TRUE(Shows("RewardWindow/Close", false));

  Desk().Client.Send(
      Make<RewardsReceivedEvent>([](auto& received) { received.Items = {{Forest, 1}, {PracticeStock::Crate, 3}}; }),
      {&user});
  ASSERT_TRUE(Shows("Received/Close"));
  game.Run(1);
  game.Click("Received/Close");

  Desk().Client.Send(Make<RowListEvent>([](auto& list) {
                       list.Title = "The best of the week";
                       for (int i = 1; i <= 20; ++i) list.Rows.push_back({"Badger", 30 - i, 40, "victories"});
                     }),
                     {&user});
  game.Run(0.5f);
  game.Click("RowList/Close");

  Give(user.Id(), With<RewardPopupHeader>([](auto& header) {
         header.IconKey = "gift", header.Title = "Thank you", header.Subtitle = "for a year with us";
       }));
  Give(user.Id(), With<RewardPopupData>([&](auto& data) { data.Items = items; }));
  ASSERT_TRUE(Shows("RewardList/Close"));
  game.Run(1);
  game.Click("RewardList/Close");
  EXPECT_TRUE(Shows("RewardList/Close", false));

  Give(user.Id(), With<TextPopupData>());
  ASSERT_TRUE(Shows("NewRules/Close"));
  game.Run(1);
  const auto rules = Object::FindObjectOfType<WebTextPopup>();
  // The text is copied before SetContent replaces it. Three times the text gives the pager a page
  // to turn to, and a frame is run so that the new text is laid out before UpdatePager looks at
  // it.
  const std::string text(rules->Text->Content());
  rules->Text->SetContent(text + text + text);
  game.Run(0.1f);
  rules->UpdatePager();
  game.Run(0.1f);
  EXPECT_EQ(GameRun::Shown("Pager/Next")->GetComponent<RectTransform>()->Rect().Height, 48)
      << "a long text squeezes it";
  game.Click("Pager/Next");
  game.Click("NewRules/Close");
}

/// Gives the user a reward before the market is shared, and removes it when the player closes its popup.
class WaitingRewardDesk : public PracticeDesk {
 public:
  // The desk is registered for the players of the other tests too, so it does nothing unless this
  // is switched on.
  static inline bool Waits = false;

  explicit WaitingRewardDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<ItemPopupClosedEvent>([this](auto&, auto&) {
      if (Waits) Client.Remove<RewardPopupData>(Player.User());
    });
  }
  void ShareAccount() override {
    if (!Waits) return;
    Client.Add(Player.User(), Make<RewardPopupData>([](auto& reward) {
                 // Forest belongs to the market, which the game does not have yet at this moment,
                 // so the popup has to wait for the item before it can show its name.
                 reward.Item = Forest;
                 reward.SecondItems.Add(Forest, 1);
               }));
  }
};
PRACTICE_DESK(1, WaitingRewardDesk);

class WaitingReward : public ActivitiesRoad {
 protected:
  // The switch has to be on before the fixture is constructed, since the constructor already runs
  // the game up to the home screen; SetUp would come too late. The flag is static, so it is reset
  // for the suites that follow.
  static void SetUpTestSuite() { WaitingRewardDesk::Waits = true; }
  static void TearDownTestSuite() { WaitingRewardDesk::Waits = false; }
};

TEST_F(WaitingReward, RewardWaitsForTheAccountAndClosesWithTheBackKey) {
  EXPECT_EQ(GameRun::TextOf("Cells/RewardRow (copy)/Name"), "Forest");
  game.Click("Bar/Garage");
  Tap(KeyCode::Escape);
  // Leaves time for the round trip: closing the popup sends ItemPopupClosedEvent, and the desk
  // answers by removing the component.
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("RewardGrid"));
  EXPECT_FALSE(Desk().Player.User().HasComponentOf<RewardPopupData>()) << "closing the popup removes the reward";
}

TEST_F(ActivitiesRoad, OverviewListsTheAmmunitionOfTheMountedGun) {
  constexpr EntityId Tracers = 108;
  // The stack belongs to the gun, so it must turn up in the list for the weapon and not in the one
  // for the hull.
  Give(Tracers, With<StackComponent>([](auto& stack) { stack.Count = 3; }));
  Give(Tracers, With<StackMarker>());
  game.Click("Bar/Garage");
  EXPECT_THAT(GameRun::TextOf("WeaponContents/Rows/ContentRow (copy)/Line/Title"), HasSubstr("Tracers"));
  EXPECT_FALSE(GameRun::Shown("HullContents/Rows/ContentRow (copy)"));
}

TEST_F(ActivitiesRoad, NoticeHasACaptionAndALink) {
  ServerClient& server = machine.Server.Player().Client;
  ServerEntity& notice = server.Get(950);
  server.Add(notice, Make<NoticeCaptionComponent>([](auto& caption) {
               caption.Format = "{0} of {1} cells", caption.First = "4", caption.Second = "10";
             }));
  server.Add(notice, Make<LinkComponent>([](auto& link) { link.Url = PracticeWeb::AddressOf("savings"); }));
  game.Run(0.5f);
  EXPECT_EQ(GameRun::TextOf("Opened/Caption"), "4 of 10 cells");
  game.Look("notice-link");
  game.Click("Opened/Link");
  EXPECT_TRUE(platform::OpenedAddresses().back().ends_with("/savings"));
}

TEST_F(ActivitiesRoad, VisitOfAPageLinksTheAccount) {
  game.Click("Bar/Settings");
  game.Click("Tabs/Link");
  game.Click("Account/Link");
  EXPECT_EQ(GameRun::TextOf("Popup/Status"), "Continue in your browser.");
  // The test plays the browser and visits the address that the game has opened. Wait blocks this
  // thread, so the page has to answer without a frame of the game; the frames after it let the
  // game learn of the link.
  const std::shared_ptr<WebRequest> visit = WebRequest::Get(platform::OpenedAddresses().back());
  visit->Send();
  visit->Wait();
  game.Run(1.5f);
  EXPECT_THAT(GameRun::TextOf("Popup/Status"), HasSubstr("player@practice"));
  game.Click("Popup/Close");
  game.Look("linked-account");
  game.Click("Account/Unlink");
  game.Click("Dialog/Confirm");
  game.Run(0.5f);
  EXPECT_EQ(GameRun::TextOf("Account/Name"), "Not linked");
}

}  // namespace
}  // namespace game
