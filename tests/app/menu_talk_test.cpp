/*
 * Adds component types one at a time to the user's entity and to a hull's entity, then removes
 * them, and checks that nothing throws and the game stays connected. Types that the entity already
 * has are skipped, so its own data stays in place.
 */
#include <gtest/gtest.h>

#include "app/game_run.h"
#include "framework/system.h"
#include "support/expected_errors.h"
#include "support/server_talk.h"

namespace game {
namespace {

using test::GameRun;

/// Components that are allowed on one entity only, or that need an object.
const std::set<std::string_view> Misplaced{"CurrentUserComponent", "AssetRequestComponent", "SpawnRequestComponent",
                                           "ComponentLinkComponent", "PreparedComponent"};

TEST(MenuTalk, MenuSurvivesAnyComponentOnTheUserAndItems) {
  constexpr EntityId unknown = 404, user = 10, hull = 100;
  test::PracticeMachine machine;
  GameRun game{machine};
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
  game.Run(1);
  test::ExpectErrors(2);  // a countdown with an unknown id
  const test::ServerTalk talk{1, unknown};
  for (EntityId id : {user, hull}) {
    // The shared pointer keeps the entity alive while frames run between the steps.
    const std::shared_ptr<IEntity> entity = EntityLookup::GetEntityById(id).Share();
    for (const ClassInfo* type : test::ServerTalk::Classes<IComponent>(Misplaced)) {
      if (entity->HasComponent(*type)) continue;
      SCOPED_TRACE(type->Name);
      ASSERT_NO_THROW(entity->AddComponent(talk.Make<IComponent>(*type)));
      game.Frame();
      // The game may already have removed the component during the frame.
      if (entity->HasComponent(*type)) {
        ASSERT_NO_THROW(entity->RemoveComponent(*type));
      }
      game.Frame();
      ASSERT_TRUE(GameRun::IsConnected());
    }
  }
}

}  // namespace
}  // namespace game
