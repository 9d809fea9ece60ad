/*
 * Plays out the play panel and the mode screen in a small menu world where the test stands in for
 * the server: it creates and deletes entities, gives them components, sends events and pushes
 * buttons by path. Results are read from the menu's screen state, the animator state of the panel,
 * visible texts and counts of sent events. The fixture builds one panel under the lobby, and the
 * tests add their own modes, searches, parties and invitations. Changes often take effect over
 * frames, so a check that follows a change usually lets frames or seconds pass first.
 */
#include "menus/play/play_panel.h"

#include "menus/navigation/navigation_world.h"
#include "menus/play/message_flow.h"
#include "menus/play/mode_selection.h"
#include "menus/play/party_card.h"
#include "menus/play/search_state.h"
#include "model/battle/battle_search.h"
#include "model/rooms/battle_room_settings.h"
#include "ui/lists/entity_marks.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state.h"
#include "ui/numbers/clock_labels.h"
#include "ui/popups/text_message.h"

namespace game {
namespace {

// The user starts at level 3 with no battles entered in the balance. Holds the panel and the
// helpers that turn a search, a mode or the mode screen into one call.
class PlayPanel : public testing::Test, protected NavigationWorld {
 protected:
  PlayPanel()
      : NavigationWorld({"EntrySelectionSystem", "ModeCardSystem", "MenuSelectionFlowSystem", "ChoiceStateSystem",
                         "MessageFlowSystem", "MemberCountPanelSystem", "StatusAnimatorSystem"}) {
    // Gives mode 1 the title "Teams", which is why a search of size data (1, 10) later shows
    // "Teams" as its mode.
    auto modes = std::make_shared<HandMadeNode>();
    modes->Nodes.Add("names", HandMadeNode::Of({{"1", "Teams"}}));
    Config().Documents.Add("modes", modes);
    // The captions are short and differ from one another, so a joined text such as "Wait0:09"
    // tells which one is on show.
    SetText("navPlayersFound", "Found");
    SetText("navBeginsIn", "In");
    SetText("navSearchBlocked", "Wait");
    SetText("navSuggestMode", "Suggest a mode");
    Give(User, Of<SourceLevelComponent>(3), SourceBalanceComponent(), Of<SourceModeComponent>(1));
    Menu->MessageText = Make<Text>();
    holder = Make({500, 50}, &BuildPlayPanel, {0, 450});
    Lobby->AddComponent(holder);
    Frames(2);
  }

  // Both ends of the level range count as inside: a mode for 4 to 9 still takes level 9 but not
  // 10. The threshold is a number of battles, and a lower order puts the card further to the
  // front. The defaults fit the user's level and set no threshold.
  IEntity& Mode(const char* name, int order, int min = 0, int max = 100, int threshold = 0) {
    return Named(name, LevelRangesComponent(), Of<EntryRangeComponent>(min, max),
                 Of<EntryThresholdComponent>(threshold), Of<EntryOrderComponent>(order));
  }
  IEntity& Panel() { return EntityOf(holder->View->GetGameObject()); }
  // Runs two frames before reading, so that changes made just before reach the animator. A call
  // therefore also moves the game on a little.
  std::string State() {
    Frames(2);
    return holder->View->AnimatorState;
  }
  // The screen gets its entity before its content is built. Modes may be made before or after this
  // call; their cards appear either way.
  Ref<GameObject> ShowModes() {
    return Add("Modes", [](GameObject& screen) {
      Ui::Fill(screen);
      Ui::OwnEntity(screen);
      BuildModeScreen(screen);
    });
  }
  // The timer holds the game time at which the countdown ends, not a duration. Here the end time
  // is present before the choice arrives; CountdownBeginsWhenItsEndTimeArrives covers the other
  // order.
  IEntity& FoundBattle(float seconds) {
    IEntity& search = With(SearchComponent(), Of<ProgressTimerComponent>(GameTime::Now() + seconds));
    Send(Of<ChoiceValueEvent>(1), search);
    return search;
  }

  // Leads to the panel's object, and through it to the animator, the button and the entity behind
  // Panel().
  Ref<PanelHolderComponent> holder;
};

// A user with too few battles gets the mode with the threshold, whatever its level range and order
// say. Otherwise the level decides, and between two equal modes the one made first wins.
TEST_F(PlayPanel, PlayButtonComparesTheNumberOfBattlesBeforeTheLevel) {
  Mode("Veterans", 2, 4, 9);
  Mode("Twin", 1, 3, 3);
  Mode("Later twin", 1, 3, 3);
  Mode("Training", 3, 50, 50, 5);
  // With 4 battles, below the threshold of 5, Training is chosen although its range is 50 to 50.
  // With 5 battles the level counts again and 3 fits Twin. A weight of 0 switches the threshold
  // off, so even 0 battles lead to Twin. Level 10 lies outside every range and activates nothing.
  const struct {
    float Weight;
    int Battles, Level;
    const char* Chosen;
  } cases[] = {{1, 4, 3, "Training"}, {1, 5, 3, "Twin"}, {0, 0, 3, "Twin"}, {0, 0, 9, "Veterans"}, {0, 0, 10, ""}};
  std::string activated;
  Watch<EntryActivatedEvent>([&](auto&, IEntity& mode) { activated = mode.GetComponentOf<NameTextComponent>().Text; });
  for (auto [weight, battles, level, chosen] : cases) {
    User.GetComponentOf<SourceModeComponent>().Weight = weight;
    User.GetComponentOf<SourceBalanceComponent>().Amounts["battles"] = battles;
    User.GetComponentOf<SourceLevelComponent>().Value = level;
    // Without this the last case would still hold the name from the case before and could not show
    // that no mode was activated.
    activated.clear();
    Send(EntrySelectionEvent(), User);
    EXPECT_EQ(activated, chosen) << battles << " " << level;
  }
}

// The user can cancel while the search exists only as a pick. The cancel is kept until the search
// entity arrives and is sent then.
TEST_F(PlayPanel, ASearchCanBeCancelledBeforeTheServerBeginsIt) {
  Mode("Teams", 0);
  Ref<GameObject> note;
  View<SearchPresenceView>("Search", [&](SearchPresenceView& view, GameObject& object) {
    view.Shown = note = Ui::Hidden(object, "Note");
    view.UntilFound = true;
  });
  Send(EntrySelectionEvent(), User);
  Frames(2);
  // The note is already visible although no search entity exists yet; the pick alone is enough.
  EXPECT_TRUE(note->ActiveSelf());
  Push("Buttons/Cancel");
  Frames(2);
  EXPECT_FALSE(note->ActiveSelf() || Shown("Buttons/Cancel"));
  // There is no search to address so far, so the cancel event has to wait for the next step.
  EXPECT_EQ(Count("CancelSearchEvent"), 0);
  With(SearchComponent());
  EXPECT_EQ(Count("CancelSearchEvent"), 1);
}

// A new pick made while the cancelled search is still there must outlive the removal of that
// search, and the earlier cancel must not hit the search that follows.
TEST_F(PlayPanel, PlayAfterCancelStartsANewSearch) {
  Mode("Teams", 0);
  IEntity& old = With(SearchComponent());
  Frames(2);
  Push("Buttons/Cancel");
  EXPECT_EQ(Count("CancelSearchEvent"), 1);
  Send(EntrySelectionEvent(), User);
  EXPECT_EQ(Count("EntryActivatedEvent"), 1) << "the server has not removed the old search yet";
  Engine().DeleteEntity(old);
  // Long enough for the menu to leave the message screen if it took the removal of the old search
  // for the end of the waiting.
  Pass(1.5f);
  EXPECT_EQ(Menu->State(), ScreenState::Message);
  With(SearchComponent());
  Frames(2);
  // The one event is the cancel of the old search; the new search has caused none.
  EXPECT_EQ(Count("CancelSearchEvent"), 1);
}

// Same start as a cancel before the search begins, but accepting an invitation drops the kept
// cancel. Otherwise it would strike the search of the party the user has just joined.
TEST_F(PlayPanel, AcceptedInvitationForgetsACancelledPick) {
  Mode("Teams", 0);
  Send(EntrySelectionEvent(), User);
  Frames(2);
  Push("Buttons/Cancel");
  Send(NoteAcceptEvent(), With(MessageNoteComponent()));
  With(SearchComponent());  // the leader's search can arrive before the party
  EXPECT_EQ(Count("CancelSearchEvent"), 0);
}

// In a party the pick is still sent, but the user gets a text about the suggestion and stays on
// the home screen, with nothing to wait for or cancel.
TEST_F(PlayPanel, MemberOfAPartyOnlySuggestsAMode) {
  SetText("party.suggested", "Suggested: {0}");
  std::string message;
  Watch<TextMessage>([&](auto& sent, IEntity&) { message = sent.Text; });
  IEntity& mode = Mode("Teams", 0);
  With(PartyMarker());
  Send(EntrySelectionEvent(), User);
  Frames(2);
  EXPECT_EQ(Count("EntryActivatedEvent"), 1);
  EXPECT_EQ(message, "Suggested: Teams");
  EXPECT_EQ(Menu->State(), ScreenState::Home) << "the server begins no search";
  ShowModes();
  Push("Teams/Pick");
  Frames(2);
  EXPECT_EQ(Count("EntryActivatedEvent"), 2);
  // A mode left marked as picked would refuse the next push, and no search will come whose end
  // could clear it.
  EXPECT_FALSE(mode.HasComponentOf<PickedComponent>()) << "the mode can be picked again";
  EXPECT_FALSE(Shown("Buttons/Cancel"));
}

// Covers the order of the cards, the conditions that refuse a pick, and the lock picture that
// follows the markers of the mode.
TEST_F(PlayPanel, CardsAreSortedAndOnlyFreeModesCanBePicked) {
  IEntity &locked = Mode("Locked", 2), &blocked = Mode("Blocked", 1);
  Give(locked, LockedMarkerComponent());
  Give(blocked, PickBlockedComponent());
  auto screen = ShowModes();
  // Made after the screen is open and with the lowest order, so its card has to be put in front of
  // the two that are already there.
  IEntity& free = Mode("Free", 0);
  EXPECT_THAT(Texts("Pick"), ElementsAre("Free", "Blocked", "Locked"));
  Push("Locked/Pick");
  Push("Blocked/Pick");
  // A busy screen refuses even a free mode, so the three pushes together send nothing.
  screen->GetComponent<MenuScreenComponent>()->Busy = true;
  Push("Free/Pick");
  EXPECT_EQ(Count("EntryActivatedEvent"), 0);

  screen->GetComponent<MenuScreenComponent>()->Busy = false;
  Push("Free/Pick");
  Push("Free/Pick");
  EXPECT_TRUE(free.HasComponentOf<PickedComponent>());
  EXPECT_EQ(Menu->State(), ScreenState::Message);
  EXPECT_EQ(Menu->MessageText->Content(), "Free");

  // Hiding and showing the screen again must neither lose cards nor add them a second time.
  screen->SetActive(false);
  Frame();
  screen->SetActive(true);
  EXPECT_EQ(AllShown("Pick").size(), 3u);

  EXPECT_TRUE(Shown("Locked/Lock"));
  // The unlocked marker overrides the locked one without removing it. That is why the lock comes
  // back when the unlocked marker goes, and disappears for good only with the locked marker.
  Give(locked, UnlockedMarkerComponent());
  EXPECT_FALSE(Shown("Locked/Lock"));
  locked.RemoveComponentOf<UnlockedMarkerComponent>();
  EXPECT_TRUE(Shown("Locked/Lock"));
  locked.RemoveComponentOf<LockedMarkerComponent>();
  EXPECT_FALSE(Shown("Locked/Lock"));
}

// The mode passes the usual level range of 0 to 100 but has a second minimum of 4, above the
// user's level 3. Both the card and the play button then lead to the mode screen instead of
// picking the mode.
TEST_F(PlayPanel, ModeAboveTheUsersLevelOpensTheScreenOfTheModes) {
  IEntity& mode = Mode("Veterans", 0);
  mode.GetComponentOf<LevelRangesComponent>().SecondMin = 4;
  ShowModes();
  Push("Pick");
  EXPECT_EQ(Menu->State(), ScreenState::BattleModes);
  EXPECT_THAT(Screens, ElementsAre(0, 20));
  EXPECT_FALSE(mode.HasComponentOf<PickedComponent>());
  // Goes back home so that the second half proves the play button opens the screen by itself.
  Menu->ClearHistoryAndGoHome();
  Send(EntrySelectionEvent(), User);
  Frames(2);
  EXPECT_EQ(Menu->State(), ScreenState::BattleModes);
  EXPECT_EQ(Count("EntryActivatedEvent"), 0) << "the server would start a battle of this mode";
}

// The lock sits on the user, not on the button, and is looked up at each push: the same button
// works as soon as the marker is gone.
TEST_F(PlayPanel, RoomListOpensAfterItsLockIsRemoved) {
  ShowModes();
  Give(User, LockedMarkerComponent());
  Push("Rooms/List");
  EXPECT_EQ(Menu->State(), ScreenState::Home);
  User.RemoveComponentOf<LockedMarkerComponent>();
  Push("Rooms/List");
  EXPECT_EQ(Menu->State(), ScreenState::RoomList);
}

/// The server shares a new search or party before it removes the old one.
TEST_F(PlayPanel, NewSearchOrPartyCanArriveBeforeTheOldOneIsRemoved) {
  // The mode number doubles as the lookup key, so a lookup result of "1" or "2" reveals which
  // search was asked.
  const auto search = [this](int mode) -> IEntity& {
    IEntity& made = With(SearchComponent(), Of<SearchSizeComponent>(mode, 10), Of<LookupKeyComponent>(ToText(mode)));
    made.AddOwnGroup<SearchGroupComponent>();
    return made;
  };
  IEntity &party = With(PartyMarker()), &old = search(2);
  With(PartyMarker(), UnlockedMarkerComponent());
  // Two of these exist at once as well, so the panel cannot count on finding a single entity of a
  // kind.
  With(PanelBusyMarker());
  With(PanelBusyMarker());
  search(1);
  EXPECT_EQ(State(), "PanelWaitingState");
  // The search for mode 1 came last and wins over the older one for mode 2, which has not been
  // removed yet.
  EXPECT_EQ(TextOf("Search/Mode"), "Teams");
  EXPECT_TRUE(Shown("Party"));

  // Answers a request with its own key, which makes the chosen search visible in the result.
  Watch<LookupRequestEvent>([](auto& lookup, IEntity&) { lookup.Result = lookup.Key; });
  Send(LookupAttachEvent(), User);
  EXPECT_EQ(User.GetComponentOf<LookupResultComponent>().Result.ToText(), "1");
  // Only the older party and search go. Their removal must not reset a panel that already shows
  // the newer ones.
  Engine().DeleteEntity(party);
  Engine().DeleteEntity(old);
  EXPECT_EQ(State(), "PanelWaitingState");
  EXPECT_TRUE(Shown("Party")) << "the user is in the second party";

  // Now the searches for modes 1 and 2 are both alive, and the cancel must name the one that
  // arrived last.
  IEntity *newest = &search(2), *cancelled = nullptr;
  Watch<CancelSearchEvent>([&](auto&, IEntity& entity) { cancelled = &entity; });
  Push("Cancel");
  EXPECT_EQ(cancelled, newest);
}

// Going offline locks the panel for the user alone. A friend in the same condition, with the same
// blocked leader, changes nothing.
TEST_F(PlayPanel, OnlyTheUsersOwnStateLocksThePanel) {
  IEntity &friends = Entity("Friend"), &leader = Entity("Leader");
  Give(leader, PanelBlockMarker());
  // The friend has to come first: nothing is taken back between the turns, so a user locked
  // earlier would hide the friend's lack of effect.
  for (IEntity* player : {&friends, &User}) {
    Give(*player, OfflineComponent(), Of<PanelLeaderComponent>(leader.Share()));
    EXPECT_EQ(State(), player == &User ? "PanelLockedState" : "PanelIdleState");
  }
}

// Walks through the states in rising order of precedence. Components pile up on the search, so
// each later state has to win over those whose conditions still hold.
TEST_F(PlayPanel, PanelShowsTheLastStateThatApplies) {
  EXPECT_EQ(State(), "PanelIdleState");
  IEntity& search = With(SearchComponent());
  // Adds the components, asks the panel for an update and returns the state that results. It
  // removes nothing, which is what makes the order of the calls matter.
  auto refreshed = [&](const auto&... components) {
    Give(search, components...);
    Send(PanelUpdateEvent(), Panel());
    return State();
  };
  EXPECT_EQ(State(), "PanelWaitingState");
  EXPECT_TRUE(Shown("Cancel"));
  EXPECT_FALSE(holder->View->GetComponent<Button>()->Enabled());
  EXPECT_EQ(refreshed(ProgressAltMarker(), ProgressSecondMarker()), "PanelOpenState");
  // The extra 0.9 seconds keep the label at 1:05 while the frames of the next steps run, because
  // the label drops fractions of a second.
  EXPECT_EQ(refreshed(Of<ProgressTimerComponent>(GameTime::Now() + 65.9f)), "PanelSecondStepState");
  EXPECT_TRUE(Shown("Ready") && !Shown("Cancel"));
  EXPECT_EQ(refreshed(ProgressStartedMarker()), "PanelFirstStepState");
  EXPECT_EQ(refreshed(ChosenValueComponent()), "PanelTimerState");
  EXPECT_EQ(TextOf("Countdown/Time"), "In 1:05");
  // The cooldown replaces both the caption and the time: 9.9 seconds are shown as 0:09 although
  // the longer timer is still there.
  EXPECT_EQ(refreshed(ProgressReadyMarker(), Of<CooldownComponent>(GameTime::Now() + 9.9f)), "PanelCooldownState");
  EXPECT_EQ(TextOf("Countdown/Caption") + TextOf("Countdown/Time"), "Wait0:09");
  Give(User, OfflineComponent());
  EXPECT_EQ(State(), "PanelLockedState");
  // The animator has one flag for each state. A flag left over from an earlier state would keep
  // that state competing with the present one.
  const auto animator = holder->View->GetComponent<Animator>();
  for (const auto& flag : animator->Parameters())
    EXPECT_EQ(animator->GetBool(flag.Name), flag.Name == "PanelLockedState");
}

// Cancel gives way to Ready when a battle is found, perhaps just as the user clicks. The place of
// the old button must therefore lie outside the new one, with and without a party.
TEST_F(PlayPanel, ReadyDoesNotAppearAtThePlaceOfCancel) {
  for (bool isGuest : {false, true}) {
    if (isGuest) With(PartyMarker(), UnlockedMarkerComponent());
    IEntity& search = With(SearchComponent());
    Frames(2);
    // Has to be read while Cancel is still shown, before the timer below replaces it.
    const Vector2 place = platform::ScreenPointOf(Shown("Cancel"));
    Give(search, Of<ProgressTimerComponent>(GameTime::Now() + 9));
    Frames(2);
    const auto ready = Shown("Ready")->GetComponent<RectTransform>();
    EXPECT_FALSE(RectTransformUtility::RectangleContainsScreenPoint(ready, place)) << isGuest;
    // The next turn needs a fresh search so that Cancel appears again.
    Engine().DeleteEntity(search);
  }
}

// The choice alone does not start the countdown; the panel goes on waiting until the end time is
// there too.
TEST_F(PlayPanel, CountdownBeginsWhenItsEndTimeArrives) {
  IEntity& found = With(SearchComponent());
  Send(Of<ChoiceValueEvent>(1), found);
  EXPECT_EQ(State(), "PanelWaitingState");
  Give(found, Of<ProgressTimerComponent>(GameTime::Now() + 65.9f));
  EXPECT_EQ(State(), "PanelTimerState");
  EXPECT_EQ(TextOf("Countdown/Caption") + TextOf("Countdown/Time"), "In 1:05");

  // The cooldown state can also be reached before its end time is known. Until then the countdown
  // reads 0:00 under its usual caption.
  Send(ChoiceMarkEvent(), found);
  Give(found, ProgressReadyMarker());
  EXPECT_EQ(State(), "PanelCooldownState");
  EXPECT_EQ(TextOf("Countdown/Caption") + TextOf("Countdown/Time"), "In 0:00");
  Give(found, Of<CooldownComponent>(GameTime::Now() + 9.9f));
  EXPECT_EQ(State() + TextOf("Countdown/Time"), "PanelCooldownState0:09");
}

// Nothing happens 0.1 seconds before the end. The check at 2.9 seconds lies well past it, so an
// entry repeated in later frames would show up in the count.
TEST_F(PlayPanel, EndOfTheCountdownEntersTheBattleOnce) {
  FoundBattle(2);
  Pass(1.9f);
  EXPECT_EQ(Menu->State(), ScreenState::Home);
  Pass(1);
  EXPECT_EQ(Menu->State(), ScreenState::EnteringBattle);
  EXPECT_EQ(Count("PanelCountdownFinishedEvent"), 1);
  EXPECT_EQ(TextOf("Countdown/Time"), "In 0:00");
}

// Neither a search deleted halfway nor one whose choice was taken back may enter a battle when its
// old end time passes.
TEST_F(PlayPanel, EndedAndBlockedSearchesDoNotEnterABattle) {
  IEntity& ended = FoundBattle(1);
  Pass(0.5f);
  Engine().DeleteEntity(ended);
  Pass(1);
  IEntity& blocked = FoundBattle(1);
  // Takes the choice away again but leaves the timer on the search, so the end time still passes
  // during the wait.
  Send(ChoiceMarkEvent(), blocked);
  EXPECT_FALSE(blocked.HasComponentOf<ChosenValueComponent>());
  Pass(2);
  EXPECT_EQ(Menu->State(), ScreenState::Home);
}

// The first turn removes a search while its countdown of 9 seconds is running, the second after a
// countdown of 1 second has ended. The menu returns to the modes in one case and home in the
// other, and gives the back button free in both.
TEST_F(PlayPanel, MenuLeavesTheSearchScreenWhenNoBattleFollows) {
  for (bool entered : {false, true}) {
    IEntity& search = FoundBattle(entered ? 1 : 9);
    if (!entered) Menu->ShowMessageState("Teams");
    Pass(1.2f);
    EXPECT_EQ(Menu->State(), entered ? ScreenState::EnteringBattle : ScreenState::Message);
    Engine().DeleteEntity(search);
    Pass(1.2f);
    EXPECT_EQ(Menu->State(), entered ? ScreenState::Home : ScreenState::BattleModes);
    EXPECT_FALSE(BackOverride::IsTaken());
    EXPECT_EQ(State(), "PanelIdleState");
  }
}

// A countdown can end in nothing in two ways: the search loses its end time, or another search
// takes its place. In both the user must not stay on the entering screen.
TEST_F(PlayPanel, CountdownWithoutABattleEndsTheWait) {
  for (bool isReplaced : {false, true}) {
    IEntity& search = FoundBattle(1);
    Pass(1.2f);
    EXPECT_EQ(Menu->State(), ScreenState::EnteringBattle);
    isReplaced ? Engine().DeleteEntity(search) : search.RemoveComponentOf<ProgressTimerComponent>();
    // Either way a search is alive from here on, so the menu goes home without waiting for the
    // search to end.
    IEntity& next = isReplaced ? With(SearchComponent()) : search;
    Pass(1.2f);
    EXPECT_EQ(Menu->State(), ScreenState::Home) << "the search goes on";
    // Clears the search and lets the menu settle, so that the second turn starts from home.
    Engine().DeleteEntity(next);
    Pass(1.2f);
  }
}

// The end time is still in the past when the search changes again. That change must not pull a
// user who has gone home back into the entering screen.
TEST_F(PlayPanel, EachCountdownEntersOnce) {
  IEntity& search = FoundBattle(1);
  Pass(1.2f);
  EXPECT_EQ(Menu->State(), ScreenState::EnteringBattle);
  Menu->ClearHistoryAndGoHome();
  Give(search, ProgressAltMarker());
  Pass(0.5f);
  EXPECT_EQ(Menu->State(), ScreenState::Home);
}

// Members are counted through the group of the search. The label is right straight after a join or
// a deletion, without a frame in between.
TEST_F(PlayPanel, CountFollowsPlayersWhoJoinAndLeave) {
  IEntity& search = With(SearchComponent(), Of<SearchSizeComponent>(1, 10));
  search.AddOwnGroup<SearchGroupComponent>();
  Frames(2);
  std::vector<IEntity*> members;
  for (int i = 0; i < 3; ++i)
    members.emplace_back(&With(SearchMemberMarker()))->JoinGroup<SearchGroupComponent>(search);
  EXPECT_EQ(TextOf("Search/Mode") + TextOf("Search/Players"), "TeamsFound 3/10");
  Engine().DeleteEntity(*members[0]);
  EXPECT_EQ(TextOf("Search/Players"), "Found 2/10");
}

// The open state is set by hand with no search behind it, so a needless recalculation would show
// up as idle when the user gets a leader.
TEST_F(PlayPanel, PanelKeepsItsStateForAPartyMember) {
  IEntity& party = With(PartyMarker(), UnlockedMarkerComponent());
  Panel().GetComponentOf<PanelStateComponent>().Switch<PanelOpenState>();
  IEntity& leader = Entity("Leader");
  Give(User, Of<PanelLeaderComponent>(leader.Share()));
  EXPECT_EQ(State(), "PanelOpenState");
  EXPECT_TRUE(Shown("Party"));
  // A block on the leader hides the party display, while the removal of the party is what brings
  // the panel back to idle.
  Give(leader, PanelBlockMarker());
  Frames(2);
  EXPECT_FALSE(Shown("Party"));
  Engine().DeleteEntity(party);
  EXPECT_EQ(State(), "PanelIdleState");
}

// With two searches the panel waits until the second is gone too. Coming back online also ends in
// idle, not in the state from before.
TEST_F(PlayPanel, PanelOfAPartyMemberIsIdleAfterASearchOrABreak) {
  With(PartyMarker());
  IEntity &first = With(SearchComponent()), &second = With(SearchComponent());
  EXPECT_EQ(State(), "PanelWaitingState");
  Engine().DeleteEntity(first);
  EXPECT_EQ(State(), "PanelWaitingState");
  Engine().DeleteEntity(second);
  EXPECT_EQ(State(), "PanelIdleState");

  Give(User, OfflineComponent());
  EXPECT_EQ(State(), "PanelLockedState");
  User.RemoveComponentOf<OfflineComponent>();
  EXPECT_EQ(State(), "PanelIdleState");
}

// The return event leaves a visible message, to the modes if resuming was requested and home if
// not.
TEST_F(PlayPanel, ReturnOpensTheHomeScreenOrTheModes) {
  for (bool resume : {false, true}) {
    Menu->ShowMessageState("Teams");
    MessageReturnEvent back;
    back.ResumeRequested = resume;
    Send(back, User);
    EXPECT_EQ(Menu->State(), resume ? ScreenState::BattleModes : ScreenState::Home);
  }
  // The last turn ended on the mode screen, so this event finds no message to close.
  Send(MessageReturnEvent(), User);
  EXPECT_EQ(Menu->State(), ScreenState::BattleModes) << "no message was visible, so the screen stays";
}

TEST_F(PlayPanel, PanelEntityIsRemovedWithTheMenu) {
  // Taken before the removal, because afterwards the entity can no longer be reached through the
  // view.
  const auto panel = Panel().Share();
  Lobby->RemoveComponentOf<PanelHolderComponent>();
  EXPECT_FALSE(panel->IsAlive());
}

// A default choice is copied once from its source. Changing the source from 7 to 8 and asking
// again must leave the 7 in place.
TEST_F(PlayPanel, DefaultChoiceDoesNotReplaceAnEarlierOne) {
  IEntity& search = With(SearchComponent(), Of<ChoiceSourceComponent>(7));
  Send(ChoiceValueDefaultEvent(), search);
  search.GetComponentOf<ChoiceSourceComponent>().Value = 8;
  Send(ChoiceValueDefaultEvent(), search);
  EXPECT_EQ(search.GetComponentOf<ChosenValueComponent>().Value, 7);

  With(Of<LookupKeyComponent>("map"));
  Watch<LookupRequestEvent>([](auto& lookup, IEntity&) { lookup.Result = lookup.Key.ToText() + "!"; });
  // The second round must still give "map!", made afresh from the key and not from the earlier
  // result.
  for (int i = 0; i < 2; ++i) Send(LookupAttachEvent(), search);
  EXPECT_EQ(search.GetComponentOf<LookupResultComponent>().Result.ToText(), "map!");
}

// The buttons stay hidden until the user has both markers that are given below, and then send the
// id of the card's entity.
TEST_F(PlayPanel, ButtonsOfAPartyReachTheServer) {
  IEntity& member = With(ChoiceMarkerComponent());
  Spawn(PartyCard::Prefab(), &member);
  Frames(2);
  EXPECT_FALSE(Shown("PartyActions/Choose") || Shown("PartyActions/Again") || Shown("PartyActions/Confirm"));
  std::vector<EntityId> chosen;
  // An unmarked choice is recorded as 0, so it cannot pass for the id of the member.
  Watch<EntityChosenEvent>([&](auto& event, IEntity&) { chosen.push_back(event.Marked ? event.EntityId : 0); });
  Watch<PendingEntityIdEvent>([&](auto& event, IEntity&) { chosen.push_back(event.EntityId); });
  Give(User, UnlockedMarkerComponent(), PendingActionComponent());
  for (const char* button : {"PartyActions/Choose", "PartyActions/Again"}) Push(button);
  EXPECT_THAT(chosen, ElementsAre(member.Id(), member.Id()));
  Push("PartyActions/Confirm");
  // Given again so that Cancel has a pending action to work on after Confirm has dealt with the
  // first.
  Give(User, PendingActionComponent());
  Push("PartyActions/Cancel");
  EXPECT_EQ(Count("ConfirmForwardEvent") + Count("CancelForwardEvent"), 2);
  EXPECT_FALSE(User.HasComponentOf<PendingActionComponent>());
}

// With two cards present just one of them lists the members, so the name appears once. When that
// card is hidden, the other has to take the list over.
TEST_F(PlayPanel, CardOfASecondPartyListsTheMembersWhenTheFirstPartyIsRemoved) {
  With(Of<NameTextComponent>("Anvil"), PartyMemberMarker());
  const Ref<GameObject> first = Spawn(PartyCard::Prefab(), &With(ChoiceMarkerComponent()));
  Spawn(PartyCard::Prefab(), &With(ChoiceMarkerComponent()));
  Frames(2);
  EXPECT_THAT(Texts("PartyMember/Name"), ElementsAre("Anvil"));
  first->SetActive(false);
  Frames(2);
  EXPECT_THAT(Texts("PartyMember/Name"), ElementsAre("Anvil"));
}

// Reading twice opens one entry, declining closes it, and an invitation that may not replace the
// present state is shown as a message instead.
TEST_F(PlayPanel, OnlyOneInvitationIsOpenAtATime) {
  IEntity& invitation = With(Of<MessageNoteComponent>("Join us"));
  Spawn(NoteCard::Prefab(), &invitation);
  auto open = [] { return IEngine::Select<NodeWith<OwnerEntityComponent>>().size(); };
  Push("Read");
  Push("Read");
  EXPECT_EQ(open(), 1u);
  // A second invitation is present when the first is declined, so an event aimed at the newest one
  // would be noticed.
  With(Of<MessageNoteComponent>("Join them"));
  std::vector<EntityId> declined;
  Watch<ForwardEventB>([&](auto&, IEntity& target) { declined.push_back(target.Id()); });
  Push("InvitationActions/Cancel");
  EXPECT_THAT(declined, ElementsAre(invitation.Id())) << "the event must name the declined invitation";
  EXPECT_EQ(open(), 0u);
  Give(invitation, ReplaceBlockedComponent());
  Push("Read");
  EXPECT_EQ(open(), 0u);
  EXPECT_EQ(Menu->MessageText->Content(), "Join us");
  EXPECT_EQ(State(), "PanelMessageState");
  // Runs what the message put on the back button; it must lead home and release the button again.
  EXPECT_TRUE(BackOverride::Run());
  EXPECT_EQ(Menu->State(), ScreenState::Home);
  EXPECT_FALSE(BackOverride::IsTaken());
}

// The text is 1800 characters long, yet the card must keep it below a height of 48. Opening it
// hides the search note, which returns with the message screen because the search still runs.
TEST_F(PlayPanel, LongInvitationStaysInItsCardAndReplacesTheNoteAboutTheSearch) {
  Ref<GameObject> note;
  View<SearchPresenceView>("Search", [&](SearchPresenceView& view, GameObject& object) {
    view.Shown = note = Ui::Hidden(object, "Note");
    view.UntilFound = true;
  });
  With(SearchComponent());
  Frames(2);
  EXPECT_TRUE(note->ActiveSelf());
  std::string words;
  for (int i = 0; i < 200; ++i) words += "Join us! ";
  IEntity& invitation = With(Of<MessageNoteComponent>(words), Of<NameTextComponent>("Anvil"));
  Spawn(NoteCard::Prefab(), &invitation);
  EXPECT_LT(Shown("Read")->GetComponentInChildren<Text>()->PreferredHeight(), 48);
  Push("Read");
  Frames(2);
  EXPECT_FALSE(note->ActiveSelf());
  EXPECT_TRUE(BackOverride::Run());
  Menu->GoToState(ScreenState::Message, false);
  Frames(2);
  EXPECT_TRUE(note->ActiveSelf()) << "the screen shows the search again";
}

// The time shown comes from the wall clock, which the test moves by hand, and not from the frames
// that pass.
TEST_F(PlayPanel, StopwatchUsesTheWallClock) {
  Clocks().Wall = 638'000'000'000'000'000;  // a time in 2022
  IEntity& first = With(SearchComponent());
  Frames(2);
  // At ten million ticks per second this is 125.5 seconds, shown as 2:05.
  Clocks().Wall += 1'255'000'000;
  Frames(2);
  EXPECT_EQ(TextOf("Search/Time"), "2:05");
  Engine().DeleteEntity(first);
  Frames(2);
  // Five minutes without a search must not be counted for the next one.
  Clocks().Wall += 3'000'000'000;
  With(SearchComponent(), ProgressAltMarker());
  Frames(2);
  EXPECT_EQ(TextOf("Search/Time"), "0:00") << "a new search starts at zero";
  // Minutes are not turned into hours, so 3600 seconds give 60:00, and 59.99 seconds are cut to
  // 0:59 instead of being rounded up.
  EXPECT_EQ(MinutesSecondsText(3600) + " " + MillisecondsText(59'990), "60:00 0:59");
}

}  // namespace
}  // namespace game
