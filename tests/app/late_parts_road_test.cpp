/*
 * Runs the game against the practice server of the fixture and checks that screens are complete
 * even when an entity's parts come in an unhelpful order. The fixture first waits until the home
 * screen is up. A test then hands one entity at a time to the server through Share, which joins
 * the two part lists and lets the game run a little, and afterwards reads captions, icons or the
 * screen state. Ids are counted up from First, so that entities within a test do not collide.
 */
#include <gtest/gtest.h>

#include "app/game_run.h"
#include "content/pictures/sprite_by_key_image.h"
#include "framework/make.h"
#include "framework/system.h"
#include "menus/daily/daily_entries.h"
#include "menus/play/message_flow.h"
#include "menus/rooms/roster_panel.h"
#include "menus/rooms/roster_rows.h"
#include "model/battle/battle_search.h"
#include "model/battle/team.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/items/module_components.h"
#include "model/rooms/party_events.h"
#include "model/rooms/room_components.h"
#include "model/user/user_components.h"
#include "platform/machine/testing.h"
#include "practice/practice_player.h"
#include "practice/practice_stock.h"
#include "ui/entities/icon_views.h"
#include "ui/lists/entity_marks.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/text/state_captions.h"

namespace game {
namespace {

using test::GameRun;
using Parts = std::vector<ComponentPointer>;

/// A server can list the components of an entity in any order. These tests list first the component that makes a screen
/// show the entity, and last the components that the screen shows.
class LateParts : public testing::Test {
 protected:
  // The body runs after machine and game are built. Until reports whether both objects appeared,
  // and the extra run gives the home screen time to settle before a test clicks or shares.
  LateParts() {
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    game.Run(1);
  }
  ServerClient& Server() { return machine.Server.Player().Client; }
  // Appends last to first, so the order of the two groups survives in the one list that the server
  // gets. The run afterwards lets the game take in the entity; without it a caller would read the
  // screens too early.
  void Share(EntityId id, Parts first, const Parts& last) {
    first.insert(first.end(), last.begin(), last.end());
    Server().Share(id, std::move(first));
    game.Run(0.2f);
  }
  static ComponentPointer Name(const char* text) {
    return Make<NameTextComponent>([=](auto& name) { name.Text = text; });
  }
  static ComponentPointer Icon(const char* key) {
    return Make<IconKeyComponent>([=](auto& icon) { icon.Key = key; });
  }
  static Parts Mode(int order) {
    return {Make<EntryRangeComponent>(), Make<EntryThresholdComponent>(),
            Make<EntryOrderComponent>([=](auto& place) { place.Order = order; })};
  }
  /// Returns the parts of a member of the player's room.
  static Parts Member(EntityId player) {
    // The group and the team are the same for each member made here, so two members of one test
    // share a room and a side.
    return {std::make_shared<RoomGroupComponent>(850), Make<TeamComponent>([](auto& side) { side.Team = 1; }),
            Make<RoomMemberComponent>([=](auto& member) { member.UserId = player; })};
  }

  static constexpr EntityId First = 650;  // free ids begin here
  // Declared before game, which is built from it. Members are destroyed in reverse order, so the
  // game ends while its machine still exists.
  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(LateParts, ModesAndInvitationsShowTheirNames) {
  // The caption joins both parts, so a text built when only the message was there would lack the
  // name in front.
  Share(First, {Make<MessageNoteComponent>([](auto& note) { note.Text = "Come along"; })}, {Name("Anvil")});
  EXPECT_EQ(GameRun::TextOf("InvitationActions (copy)/Read"), "Anvil: Come along");

  game.Click("Bar/Battle");
  // The path "Modes/Duel/Pick" contains the name itself, so the lookup succeeds only if the late
  // name has reached the entry.
  Share(First + 1, Mode(9), {Name("Duel"), Icon("strike")});
  EXPECT_EQ(GameRun::TextOf("Modes/Duel/Pick"), "Duel");
  ASSERT_TRUE(GameRun::Shown("Modes/Duel/Icon"));
  EXPECT_EQ(GameRun::Shown("Modes/Duel/Icon")->GetComponent<SpriteByKeyImage>()->Key, "strike");
}

TEST_F(LateParts, ModePickedByTheServerOpensTheRightScreen) {
  // The limit follows the component that triggers the choice. With 99 the game ends up on the list
  // of modes, with 1 on the message screen, so a decision taken before the limit is known could
  // not tell the two calls apart.
  const auto pick = [&](EntityId id, int leastLevel) {
    Share(id, {Make<PickedComponent>()},
          {Make<LevelRangesComponent>([=](auto& levels) { levels.SecondMin = leastLevel; }), Name("Duel")});
    return ScreenStateManager::Instance()->State();
  };
  EXPECT_EQ(pick(First, 99), ScreenState::BattleModes);
  EXPECT_EQ(pick(First + 1, 1), ScreenState::Message);
  EXPECT_EQ(GameRun::TextOf("Message/Text"), "Duel");
}

TEST_F(LateParts, MembersOfARoomShowTheirNameIconAndState) {
  for (const char* button : {"Bar/Battle", "Rooms/New", "Value/Create"}) game.Click(button);
  // An assertion, because the roster is dereferenced below.
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Roster") != nullptr; }, 300));
  // The member entity is First, while its user is First + 1, so a mix-up of the two ids would
  // show.
  Share(First, Member(First + 1), {Make<ActiveOptionComponent>(), Name("Gopher"), Icon("strike")});
  const auto roster = GameRun::Shown("Roster")->GetComponent<RosterPanel>();
  const IEntity& member = EntityLookup::GetEntityById(First);
  // The test does not rely on which of the two lists gets the member: it searches the first and
  // falls back to the second.
  const auto row = (roster->FirstList->FindRow(member) ? roster->FirstList : roster->SecondList)->FindRow(member);
  ASSERT_TRUE(row);
  EXPECT_EQ(row->Caption->Content(), "Ready");
  EXPECT_EQ(row->Card->GetComponentInChildren<Text>()->Content(), "Gopher");
  const auto icon = row->Card->GetComponentInChildren<StateIconView>();
  ASSERT_TRUE(icon);
  EXPECT_EQ(icon->Icon->Key, "strike");
  Server().Remove<ActiveOptionComponent>(Server().Get(First));
  game.Run(0.2f);
  // Reads the row that was found earlier, so the change must reach the existing caption.
  EXPECT_EQ(row->Caption->Content(), "Choosing");

  // Looks a caption up by member id. A missing row yields "(not shown)", which makes a failed
  // comparison readable.
  const auto stateOf = [](EntityId id) -> std::string {
    for (const auto& tag : GameRun::Shown("Roster")->GetComponentsInChildren<RosterRowTag>()) {
      if (tag->MemberId == id) return tag->GetComponent<LocalizedStateLabel>()->Label->Content();
    }
    return "(not shown)";
  };
  // While the late marker is present it outranks leadership, so the caption is "Not ready"; once
  // it is removed, the same row says "Leader".
  Parts leader = Member(First + 3);
  leader.push_back(Make<MemberLeadsMarker>());
  Share(First + 2, leader, {Make<ProgressStartedMarker>()});
  EXPECT_EQ(stateOf(First + 2), "Not ready");
  Server().Remove<ProgressStartedMarker>(Server().Get(First + 2));
  game.Run(0.2f);
  EXPECT_EQ(stateOf(First + 2), "Leader");
}

TEST_F(LateParts, RoomNamesTheMountedVehicle) {
  for (const char* button : {"Bar/Battle", "Rooms/New", "Value/Create"}) game.Click(button);
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Roster") != nullptr; }, 300));
  EXPECT_EQ(GameRun::TextOf("Vehicles/Label"), "Scout");
  Share(First, {Make<OwnerEntryComponent>([](auto& entry) {
          entry.Name = "Racer";
          entry.FirstId = PracticeStock::OwnedOf(PracticeStock::Hull);
          entry.SecondId = PracticeStock::OwnedOf(PracticeStock::Weapon);
        })},
        {Make<FlaggedMarker>()});
  // Until here the old vehicle is marked as well as the new one. Taking its marker away leaves
  // "Racer" as the one to name.
  Server().Remove<FlaggedMarker>(Server().Get(PracticeStock::FirstVehicle));
  game.Run(0.2f);
  EXPECT_EQ(GameRun::TextOf("Vehicles/Label"), "Racer");
}

TEST_F(LateParts, ExcludedRewardIsNotMarkedAsNew) {
  Share(First, {Make<EntryKeyComponent>(), Make<EntryProgressComponent>(), Make<DailyEntryMarker>()},
        {Make<EntryHighlightMarker>()});
  // Keeps the next check meaningful, which would also pass if the whole button were absent.
  EXPECT_TRUE(GameRun::Shown("Activities/Open"));
  EXPECT_FALSE(GameRun::Shown("Activities/Open/New"));
}

}  // namespace
}  // namespace game
