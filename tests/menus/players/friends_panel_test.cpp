/*
 * Drives the entry panel with list events and button presses in a simulated menu, then checks its
 * rows, bulk buttons, scrolling and search. The fixture creates seven named players, sends their
 * ids as pending requests, shows the panel, sends the names and switches to tab two, so a test
 * starts with seven open requests. Tab one lists the accepted players. Tests let time pass before
 * they check rows or filters, because both can react with a delay.
 */
#include "menus/players/friends_panel.h"

#include <gtest/gtest.h>

#include "framework/entity.h"
#include "menus/navigation/navigation_world.h"
#include "menus/players/friend_relations.h"
#include "menus/players/searchable_entry_list.h"
#include "model/groups.h"
#include "platform/ui/canvas.h"

namespace game {
namespace {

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
    // The ids arrive before the panel is shown and the names after it, so the fixture also covers
    // names that reach an open panel.
    Send(lists, User);
    panel->Show();
    Send(names, User);
    panel->ShowTabTwo();
    Pass(1);
  }
  void Answer(std::string_view button, int times) {
    // The comma keeps both calls in the loop body, so a second passes after one press before the
    // next button is looked up.
    for (; times > 0; --times) Push(button), Pass(1);
  }
  // Built after the NavigationWorld base, which supplies Canvas, and before the constructor body,
  // which already uses the panel.
  Ref<TimedEntryPanel> panel = BuildEntryPanel(*Canvas);
};

TEST_F(Friends, AcceptAllAppearsAfterFiveAcceptedRequests) {
  Answer("Answer/Accept", 4);
  EXPECT_FALSE(Shown("AcceptAll"));
  Answer("Answer/Accept", 1);
  // Five of the seven requests were accepted singly, so this one press covers the last two and
  // still sends one event.
  Answer("AcceptAll", 1);
  EXPECT_EQ(Count("EntryAcceptEvent"), 5);
  EXPECT_EQ(Count("EntryAcceptAllEvent"), 1);
  EXPECT_TRUE(Shown("List/Empty"));
  panel->ShowTabOne();
  EXPECT_EQ(panel->EntryList->Entries.size(), 7u);
}

TEST_F(Friends, DeclineAllAppearsAfterThreeRefusalsInARow) {
  Answer("Answer/Decline", 2);
  // The acceptance restarts the count: four refusals so far are two streaks of two, and the next
  // one makes three in a row.
  Answer("Answer/Accept", 1);
  Answer("Answer/Decline", 2);
  EXPECT_FALSE(Shown("DeclineAll"));
  Answer("Answer/Decline", 1);
  EXPECT_TRUE(Shown("DeclineAll"));
}

TEST_F(Friends, RowHidesItsButtonsWhenItsPlayerIsNoLongerShared) {
  const std::size_t rows = AllShown("Answer/Accept").size();
  Engine().DeleteEntity(EntityLookup::GetEntityById(panel->EntryList->Entries.front().Id));
  EXPECT_EQ(AllShown("Answer/Accept").size(), rows - 1);
}

TEST_F(Friends, WithdrawnRequestsAndFormerFriendsDisappearFromTheLists) {
  // The event is taken by value, so the helper can set Id on its own copy for any of the three
  // event types used below.
  const auto tell = [&]<class E>(E event, EntityId id) {
    event.Id = id;
    Send(event, User);
  };
  // Both ids are read before the first removal, which shifts the positions in Entries.
  const EntityId withdrawn = panel->EntryList->Entries[0].Id, accepted = panel->EntryList->Entries[1].Id;
  tell(PendingIdRemovedEvent(), withdrawn);
  EXPECT_EQ(panel->EntryList->Entries.size(), 6u);
  const int asked = Count("EntryPanelRelayEvent");
  tell(AcceptedIdAddedEvent(), accepted);  // the user has accepted the request on another machine
  tell(PendingIdRemovedEvent(), accepted);
  EXPECT_EQ(Count("EntryPanelRelayEvent"), asked + 1) << "the panel must ask for the new friend's name";
  EntryListsNamesEvent names;
  names.AcceptedNames.Add(accepted, "Bo");
  Send(names, User);
  panel->ShowTabOne();
  EXPECT_EQ(panel->EntryList->Entries.size(), 1u);
  tell(AcceptedIdRemovedEvent(), accepted);
  EXPECT_TRUE(panel->EntryList->Entries.empty());
}

TEST_F(Friends, ListKeepsItsScrollPositionWhenAFriendIsAdded) {
  EntryListsNamesEvent names;
  for (int i = 0; i < 300; ++i) names.AcceptedNames.Add(1000 + i, FormatText("Friend{0}", i));
  Send(names, User);
  panel->ShowTabOne();
  Pass(1);
  panel->EntryList->Content->SetAnchoredPosition({0, 5000});
  Pass(0.5f);
  // The event still holds the 300 earlier names, so the list must merge them by id and end with
  // 301 entries, not 601.
  names.AcceptedNames.Add(2000, "New");
  Send(names, User);
  Pass(0.5f);
  EXPECT_EQ(panel->EntryList->Entries.size(), 301u);
  EXPECT_NEAR(panel->EntryList->Content->AnchoredPosition().Y, 5000, 1);
  EXPECT_TRUE(panel->EntryList->FindCell(101));
  panel->ShowTabTwo();
  EXPECT_EQ(panel->EntryList->Content->AnchoredPosition().Y, 0);
}

TEST_F(Friends, RowCanLeaveTheVisibleAreaBeforeItOpens) {
  EntryListsNamesEvent names;
  for (int i = 0; i < 300; ++i) names.AcceptedNames.Add(1000 + i, FormatText("Friend{0}", i));
  Send(names, User);
  panel->ShowTabOne();
  // Two frames are enough to create the first rows but not to open them, so the jump below takes
  // them out of view while they still wait.
  Frames(2);
  panel->EntryList->Content->SetAnchoredPosition({0, 5000});
  Pass(1);
  EXPECT_EQ(Texts("EntryRow/Name").front(), "");
}

TEST_F(Friends, SearchStartsAfterTheTypingEnds) {
  // The capital letter also tests that case is ignored, as Bo and Flo contain a small one.
  panel->SearchField->SetText("O");
  Pass(0.2f);
  EXPECT_EQ(panel->EntryList->Filtered.size(), 7u);
  Pass(1);
  EXPECT_THAT(Texts("EntryRow/Name"), testing::UnorderedElementsAre("Bo", "Flo"));
}

}  // namespace
}  // namespace game
