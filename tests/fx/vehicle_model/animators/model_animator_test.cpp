/*
 * Checks that an entity's animator component follows its model, with the binding system as the one
 * system named for the world.
 */
#include "fx/vehicle_model/animators/model_animator.h"

#include "fx/vehicle_model/model_world.h"
#include "model/vehicle/model_objects.h"

namespace {

using namespace game;

struct ModelAnimator : test::ModelTest {
  ModelAnimator() : ModelTest({"AnimatorBindSystem"}) {}
};

TEST_F(ModelAnimator, IsReplacedTogetherWithTheModel) {
  IEntity& entity = world.Engine().CreateEntity("Gun");
  // The second pass swaps one animated model for another, which would reveal a component still
  // holding the old animator. The third must leave none.
  for (bool isAnimated : {true, true, false}) {
    const Ref<GameObject> model = GameObject::Create("Model");
    if (isAnimated) model->AddComponent<platform::Animator>();
    entity.RemoveComponentIfPresent<SceneObjectComponent>();
    entity.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = model; });
    const auto* found = entity.TryGetComponentOf<AnimatorComponent>();
    ASSERT_EQ(found != nullptr, isAnimated);
    if (found) EXPECT_EQ(found->Animator->GetGameObject(), model);
  }
}

}  // namespace
