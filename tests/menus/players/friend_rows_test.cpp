/*
 * Checks two parts of a player's row: the countdown of an invitation and the buttons that match
 * the relation to that player. Both take their data from the user's entity and find their player
 * through the entity or group of the view, so events are sent to the user and not to the row.
 */
#include "menus/players/friend_rows.h"

#include "menus/navigation/navigation_world.h"
#include "menus/players/friend_relations.h"
#include "platform/core/time.h"
#include "ui/entities/popup_builder.h"
#include "ui/gauges/countdown_bar.h"

namespace game {
namespace {

struct PlayerRows : testing::Test, NavigationWorld {
  PlayerRows() : NavigationWorld({"EntryCountdownSystem"}) {}
};

// The bar changes from stopped to running when a start time for this player turns up in the user's
// invitations.
TEST_F(PlayerRows, CountdownRunsFromTheTimeOfTheInvitation) {
  auto view = Make<EntryCountdownView>([](EntryCountdownView& made, GameObject& object) {
    Ui::OwnEntity(object);
    made.Bar = Ui::Add<CountdownBar>(object, "Bar", [](CountdownBar& bar) {
      GameObject& parts = *bar.GetGameObject();
      bar.Slider = Ui::Add<Slider>(parts, "Slider");
      bar.RunningObject = Ui::Child(parts, "Running");
      bar.StoppedObject = Ui::Child(parts, "Stopped");
      bar.FinishedObject = Ui::Child(parts, "Finished");
    });
  });
  IEntity& player = Named("Bob");
  Give(User, EntryInvitationsComponent());
  EntityOf(view->GetGameObject()).JoinGroup<PopupSubjectGroupComponent>(player);
  EXPECT_TRUE(Shown("Stopped") && !Shown("Running"));
  // Writing into the map does not announce itself; the event that follows makes the view read it.
  User.GetComponentOf<EntryInvitationsComponent>().StartTimes[player.Id()] = WallClock::Local();
  Send(EntryInvitationsChangedEvent(), User);
  Frames(2);
  EXPECT_TRUE(Shown("Running") && !Shown("Stopped"));
}

struct RelatedRows : testing::Test, NavigationWorld {
  RelatedRows() : NavigationWorld({"EntryListsSystem", "EntryActionButtonsSystem"}) {}
};

// Events about one player can overlap, and the row must show the newest relation and not merely
// react to the last event.
TEST_F(RelatedRows, RowShowsTheButtonsForTheLatestRelation) {
  // The lists count as loaded before the first change to them arrives.
  Send(EntryListsLoadedEvent(), User);
  IEntity& player = Named("Bob");
  auto view = Make<EntryActionsView>([](EntryActionsView& made, GameObject& object) {
    object.AddComponent<EntityBehaviour>();
    // Add is visible from the start and the other three are hidden, as for a player with no
    // relation to the user.
    made.RequestObject = Ui::Child(object, "Add");
    made.AcceptedObject = Ui::Hidden(object, "Remove");
    made.PendingObject = Ui::Hidden(object, "Answer");
    made.AwaitingObject = Ui::Hidden(object, "Cancel");
  });
  view->GetComponent<EntityBehaviour>()->AttachEntity(player);
  // The player is named by the id inside the event, while the event itself goes to the user, who
  // owns the lists.
  const auto tell = [&]<class E>(E event) {
    event.Id = player.Id();
    Send(event, User);
  };
  tell(PendingIdAddedEvent());
  tell(AcceptedIdAddedEvent());
  // The pending entry is removed after the player was accepted. That late removal must not bring
  // Add back.
  tell(PendingIdRemovedEvent());
  EXPECT_TRUE(Shown("Remove") && !Shown("Add") && !Shown("Answer"));
  tell(AcceptedIdRemovedEvent());
  EXPECT_TRUE(Shown("Add") && !Shown("Remove"));
}

}  // namespace
}  // namespace game
