/*
 * Follows a RankedRowList while scores, competitions and participants change, reading the names in
 * row order, highest score first. A score edited in place is announced by ScoresChangedEvent,
 * whereas a competition that arrives or is deleted changes the list without it.
 */
#include "menus/competitions/score_rows.h"

#include <gtest/gtest.h>

#include "framework/entity.h"
#include "framework/node.h"
#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

struct ScoreRows : testing::Test, NavigationWorld {
  ScoreRows() : NavigationWorld({"TeamColourSystem", "ScoreRowsSystem"}) {}
};

TEST_F(ScoreRows, RowsAreSortedAgainWhenTheScoresChange) {
  const EntityId red = With(Of<ParticipantInfoComponent>("", "#f00", "Red")).Id();
  // This text is no colour, and the row has to appear all the same.
  const EntityId blue = With(Of<ParticipantInfoComponent>("", "no colour", "Blue")).Id();
  Make({400, 300}, &RankedRowList::Build);
  IEntity& competition =
      With(Of<ScoresComponent>(std::int64_t{3}, OrderedMap<EntityId, std::int64_t>{{red, 1}, {blue, 2}}));
  EXPECT_THAT(Texts("RankedRow/Name"), ElementsAre("Blue", "Red"));
  competition.GetComponentOf<ScoresComponent>().Scores[red] = 5;
  Send(ScoresChangedEvent(), competition);
  EXPECT_THAT(Texts("RankedRow/Name"), ElementsAre("Red", "Blue"));
  IEntity& next = With(Of<ScoresComponent>(std::int64_t{0}, OrderedMap<EntityId, std::int64_t>{{blue, 0}}));
  // The newer competition stays on show although the older one reports a change; deleting the
  // newer one brings the older back.
  Send(ScoresChangedEvent(), competition);
  EXPECT_THAT(Texts("RankedRow/Name"), ElementsAre("Blue"));
  Engine().DeleteEntity(next);
  EXPECT_THAT(Texts("RankedRow/Name"), ElementsAre("Red", "Blue"));
  IEntity& renamed = EntityLookup::GetEntityById(red);
  renamed.RemoveComponentOf<ParticipantInfoComponent>();
  // The score of 5 belongs to the entity id, so the new name takes over the first place.
  Give(renamed, Of<ParticipantInfoComponent>("", "#0f0", "Green"));
  EXPECT_THAT(Texts("RankedRow/Name"), ElementsAre("Green", "Blue"));
  renamed.RemoveComponentOf<ParticipantInfoComponent>();
  Send(ScoresChangedEvent(), competition);
  // A participant without info gets no row, even though its score is still in the table.
  EXPECT_THAT(Texts("RankedRow/Name"), ElementsAre("Blue"));
  competition.RemoveComponentOf<ScoresComponent>();
  EXPECT_THAT(Texts("RankedRow/Name"), ElementsAre());
}

}  // namespace
}  // namespace game
