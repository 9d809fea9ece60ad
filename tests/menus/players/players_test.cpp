/*
 * Checks shared player requests, friend answers, the invitation countdown, team marker colours and
 * the order of score rows. Four fixtures start a simulated menu with just the systems they name.
 * Their tests add components, send events or press buttons, let time pass where something is
 * delayed, and then read texts, colours or counted events. The order of steps within a test
 * matters, because later expectations build on the state left by earlier ones.
 */
#include <gtest/gtest.h>

#include "framework/entity.h"
#include "framework/node.h"
#include "menus/competitions/score_rows.h"
#include "menus/navigation/navigation_world.h"
#include "menus/players/countdown_marker.h"
#include "menus/players/friend_relations.h"
#include "menus/players/friends_panel.h"
#include "menus/players/searchable_entry_list.h"
#include "menus/players/shared_players.h"
#include "menus/results/team_colours.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphic.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "services/loop/game_time.h"
#include "ui/building/ui_tree.h"
#include "ui/lists/list_events.h"

namespace game {
namespace {

struct Requests : testing::Test, NavigationWorld {
  Requests() : NavigationWorld({"EntityRequestSystem", "EntityRequestReleaseSystem", "EntityRequestReplySystem"}) {
    // The handler writes a log in order of arrival: a plus for the derived target event, a minus
    // for other id lists, then the ids. One string thus proves both what was sent and when.
    Watch<IdListEvent>([this](IdListEvent& list, IEntity&) {
      told += dynamic_cast<IdListTargetEvent*>(&list) ? "+" : "-";
      for (EntityId id : list.Ids) told += ToText(id);
    });
  }
  std::string told;
};

TEST_F(Requests, APlayerIsAskedForByTheFirstViewAndGivenBackByTheLast) {
  IEntity& one = With(Of<EntityIdComponent>(EntityId{1}));
  // Player 1 is already requested by the first view, so this one adds a request for player 2
  // alone.
  IEntity& many = With(Of<EntityIdsComponent>(std::vector<EntityId>{1, 2}));
  IEntity& late = With(Of<EntityIdComponent>(EntityId{2}));
  EXPECT_TRUE(late.HasComponentOf<SatisfiedIdComponent>());
  // The reply carries the id of the view's entity, not the player id stored in its component.
  Send(Of<PlayersSharedEvent>(one.Id()), User);
  EXPECT_TRUE(one.HasComponentOf<AnsweredIdComponent>());
  // Deleting the first view releases nothing, as the second still needs player 1. Deleting the
  // second releases 1, and deleting the third releases 2, which gives the log below.
  for (IEntity* view : {&one, &many, &late}) Engine().DeleteEntity(*view);
  EXPECT_EQ(told, "+1+2-1-2");
}

struct Friends : testing::Test, NavigationWorld {
  Friends()
      : NavigationWorld({"EntryPanelFillSystem", "EntryPanelActionSystem", "EntryListsSystem", "EntryMarkerFlagSystem",
                         "EntryMessageSystem", "EntryRowViewSystem", "EntryActionButtonsSystem"}) {
    EntryListsLoadedEvent lists;
    EntryListsNamesEvent names;
    for (const char* name : {"Al", "Bo", "Cy", "Di", "Ed", "Flo", "Gus"}) {
      IEntity& player = Named(name);
      player.AddOwnGroup<PlayerGroupComponent>();
      lists.PendingIds.Add(player.Id());
      names.PendingNames.Add(player.Id(), name);
    }
    // The panel receives the ids while it is hidden and the names once it is open.
    Send(lists, User);
    panel->Show();
    Send(names, User);
    panel->ShowTabTwo();
    Pass(1);
  }
  void Answer(std::string_view button, int times) {
    for (; times > 0; --times) Push(button), Pass(1);
  }
  // Member initializers run before the constructor body, so the panel exists when the body calls
  // Show.
  Ref<TimedEntryPanel> panel = BuildEntryPanel(*Canvas);
};

TEST_F(Friends, AfterFiveAcceptedTheRestCanBeAcceptedAtOnce) {
  Answer("Answer/Accept", 4);
  EXPECT_FALSE(Shown("AcceptAll"));
  Answer("Answer/Accept", 1);
  // The remaining two of the seven requests are accepted together, which is why the single
  // acceptances stay at five.
  Answer("AcceptAll", 1);
  EXPECT_EQ(Count("EntryAcceptEvent"), 5);
  EXPECT_EQ(Count("EntryAcceptAllEvent"), 1);
  EXPECT_TRUE(Shown("List/Empty"));
  panel->ShowTabOne();
  EXPECT_EQ(panel->EntryList->Entries.size(), 7u);
}

TEST_F(Friends, ThreeRefusalsAreAStreakUnlessAnAcceptanceBreaksIt) {
  Answer("Answer/Decline", 2);
  // Without this acceptance the next refusal would be the third in a row and the button would
  // appear too early.
  Answer("Answer/Accept", 1);
  Answer("Answer/Decline", 2);
  EXPECT_FALSE(Shown("DeclineAll"));
  Answer("Answer/Decline", 1);
  EXPECT_TRUE(Shown("DeclineAll"));
}

TEST_F(Friends, TheSearchWaitsUntilTheTypingEnds) {
  panel->SearchField->SetText("O");
  Pass(0.2f);
  // After 0.2 seconds the old result with seven names must still stand; the filter runs once the
  // pause is long enough.
  EXPECT_EQ(panel->EntryList->Filtered.size(), 7u);
  Pass(1);
  EXPECT_THAT(Texts("EntryRow/Name"), testing::UnorderedElementsAre("Bo", "Flo"));
}

struct Invitation : testing::Test, NavigationWorld {
  Invitation() : NavigationWorld({"CountdownMarkerSystem"}) {
    SetText("panelsInvitation", "{0}: [seconds]");
    BuildCountdownMarker(*Menu->GetGameObject());
    From("Bo");
  }
  void From(const char* name) {
    // The deadline is 2.5 seconds away and whole seconds are rounded down: the text shows 2 at
    // first and 1 after another second, when about 1.5 remain.
    Give(User, Of<CountdownSourceComponent>(GameTime::Now() + 2.5f, Named(name).Id()));
    Frames(2);
  }
};

TEST_F(Invitation, ItCountsDownAndExpiresOnce) {
  EXPECT_EQ(TextOf("Invitation/Text"), "Bo: 2");
  Pass(1);
  EXPECT_EQ(TextOf("Invitation/Text"), "Bo: 1");
  // This runs well past the deadline, so an expiry reported again in later frames would raise the
  // count above one.
  Pass(5);
  EXPECT_FALSE(Shown("Invitation"));
  EXPECT_EQ(Count("CountdownExpiredEvent"), 1);
}

TEST_F(Invitation, OneThatHasExpiredDoesNotHideTheNext) {
  // Six seconds let the first invitation expire and hide the marker, which must then come back for
  // the next one.
  Pass(6);
  User.RemoveComponentOf<CountdownSourceComponent>();
  From("Cy");
  EXPECT_EQ(TextOf("Invitation/Text"), "Cy: 2");
}

struct Sides : testing::Test, NavigationWorld {
  Sides() : NavigationWorld({"TeamColourSystem", "ScoreRowsSystem"}) {}

  // Builds a marker of team 1 whose key decides which markers share a colour, and returns its
  // image so that a test can read the colour.
  Ref<Graphic> Marker(EntityId key) {
    auto view = Make<TeamMarkerView>([](auto& made, GameObject& object) {
      made.Picture = object.AddComponent<Image>();
      Ui::OwnEntity(object);
    });
    EntityOf(view->GetGameObject()).JoinGroup<MarkerKeyComponent>(key);
    Give(EntityOf(view->GetGameObject()), Of<TeamComponent>(std::uint8_t{1}));
    return view->Picture;
  }
};

TEST_F(Sides, AGroupKeepsItsColourUntilItsLastMarkerGoes) {
  Give(User, Of<TeamComponent>(std::uint8_t{1}));
  Make<TeamColourRegistry>([](auto&, GameObject& object) {
    // Two colours for three keys: the third key has to go without until one is free.
    object.AddComponent<TeamPaletteComponent>()->SameTeamColours = {Color::Red, Color::Green};
    Ui::OwnEntity(object);
  });
  auto first = Marker(1), twin = Marker(1);
  EXPECT_EQ(twin->Color(), Color::Red);
  EXPECT_EQ(Marker(2)->Color(), Color::Green);
  first->GetGameObject()->SetActive(false);
  // One marker of key 1 is gone, but its twin still holds red and key 2 holds green, so key 3 gets
  // white.
  EXPECT_EQ(Marker(3)->Color(), Color::White);
  twin->GetGameObject()->SetActive(false);
  // With the twin gone red is free, and the next marker of key 3 takes it.
  EXPECT_EQ(Marker(3)->Color(), Color::Red);
}

TEST_F(Sides, TheRowsOfACompetitionAreSortedAnew) {
  const EntityId red = With(Of<ParticipantInfoComponent>("", "#f00", "Red")).Id();
  // The colour text cannot be parsed, yet the row must still be listed.
  const EntityId blue = With(Of<ParticipantInfoComponent>("", "no colour", "Blue")).Id();
  Make({400, 300}, &RankedRowList::Build);
  IEntity& competition =
      With(Of<ScoresComponent>(std::int64_t{3}, OrderedMap<EntityId, std::int64_t>{{red, 1}, {blue, 2}}));
  EXPECT_THAT(Texts("RankedRow/Name"), ElementsAre("Blue", "Red"));
  // The score is changed in place, so the rows stay as they are until the event below makes them
  // sort again: 5 now beats 2.
  competition.GetComponentOf<ScoresComponent>().Scores[red] = 5;
  Send(ScoresChangedEvent(), competition);
  EXPECT_THAT(Texts("RankedRow/Name"), ElementsAre("Red", "Blue"));
}

}  // namespace
}  // namespace game
