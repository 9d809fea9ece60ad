/*
 * Lists behaviours in a starter and checks which of them have an entity after one frame.
 */
#include "extras/devtools/entities/scene_entity_starter.h"

#include <gmock/gmock.h>

#include "support/battle_world.h"
#include "support/menu_world.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

TEST(SceneEntityStarter, EntitiesOfActiveObjectsAreCreatedWhenTheEngineRuns) {
  {
    // With a bare runtime there is no engine to create entities, so the call throws.
    Runtime runtime;
    EXPECT_THROW(GameObject::Create("Early")->AddComponent<SceneEntityStarter>()->StartEntities(),
                 InvalidOperationError);
  }
  test::BattleWorld world;
  const auto starter = GameObject::Create("Starter")->AddComponent<SceneEntityStarter>();
  const auto shown = GameObject::Create("Shown")->AddComponent<EntityBehaviour>();
  const auto hidden = GameObject::Create("Parent")->Child("Hidden")->AddComponent<EntityBehaviour>();
  // The parent is switched off, so the child is inactive through its hierarchy.
  hidden->GetTransform()->Parent()->GetGameObject()->SetActive(false);
  // The duplicate must do no harm.
  starter->Behaviours = {hidden, shown, shown};
  world.Frame();
  EXPECT_TRUE(shown->Entity);
  EXPECT_FALSE(hidden->Entity);
  EXPECT_TRUE(starter->Behaviours.empty());
}

}  // namespace
}  // namespace game
