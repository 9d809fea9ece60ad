/*
 * Checks that views share requests for players: the first view that needs an id causes a request
 * and the last one to go causes a release. The watcher turns the outgoing lists into one text, so
 * their order is tested too.
 */
#include "menus/players/shared_players.h"

#include <gtest/gtest.h>

#include "framework/entity.h"
#include "framework/node.h"
#include "menus/navigation/navigation_world.h"
#include "ui/lists/list_events.h"

namespace game {
namespace {

struct Requests : testing::Test, NavigationWorld {
  Requests() : NavigationWorld({"EntityRequestSystem", "EntityRequestReleaseSystem", "EntityRequestReplySystem"}) {
    Watch<IdListEvent>([this](IdListEvent& list, IEntity&) {
      // The derived type marks a request; other id lists count as releases.
      told += dynamic_cast<IdListTargetEvent*>(&list) ? "+" : "-";
      for (EntityId id : list.Ids) told += ToText(id);
    });
  }
  std::string told;
};

TEST_F(Requests, FirstViewRequestsAPlayerAndLastViewReleasesThePlayer) {
  IEntity& one = With(Of<EntityIdComponent>(EntityId{1}));
  IEntity& many = With(Of<EntityIdsComponent>(std::vector<EntityId>{1, 2}));
  // Player 2 was already requested for the view before, so this one is satisfied at once.
  IEntity& late = With(Of<EntityIdComponent>(EntityId{2}));
  EXPECT_TRUE(late.HasComponentOf<SatisfiedIdComponent>());
  Send(Of<PlayersSharedEvent>(one.Id()), User);
  EXPECT_TRUE(one.HasComponentOf<AnsweredIdComponent>());
  // Player 1 outlives the first view and player 2 outlives the second, so the releases come with
  // the second and third deletion.
  for (IEntity* view : {&one, &many, &late}) Engine().DeleteEntity(*view);
  EXPECT_EQ(told, "+1+2-1-2");
}

}  // namespace
}  // namespace game
