/*
 * Puts a small map with a tree, a shadow object and an excluded pane, and a bird beside it, before
 * the scene systems, checks what the options switch off and which renderers are listed, then
 * deletes the map's entity and expects the list to go.
 */
#include "fx/vehicle_model/model_parts_world.h"
#include "model/options/game_settings.h"
#include "model/scenes/scene_request.h"
#include "platform/graphics/skinned_mesh_renderer.h"

using namespace test;
using ModelSceneTest = SceneEffectsTest;

TEST_F(ModelSceneTest, MapFollowsTheOptionsAndListsItsVisibleObjects) {
  // The settings must be in place before the root is added, since the results are read right after
  // it with no frame between.
  GameSettings::Instance = std::make_shared<GameSettings>();
  GameSettings::Instance.Get()->DecorationShadows = false;
  // The bird is no child of the map, so walking down from the root is not enough to find it.
  Ref<GameObject> map = GameObject::Create("Map"), bird = GameObject::Create("Bird");
  bird->AddComponent<OptionalSceneObject>();
  Ref<Renderer> tree = map->Child("Tree")->AddComponent<MeshRenderer>();
  Ref<ShadowCasterPair> pair = tree->GetGameObject()->AddComponent<ShadowCasterPair>();
  pair->Renderer = tree;
  pair->ShadowObject = map->Child("Shadow")->GetTransform();
  map->AddComponent<TrackedObjectRoot>();
  Ref<GameObject> hidden = map->Child("Glass");
  hidden->AddComponent<MeshRenderer>();
  hidden->AddComponent<TrackingExclusion>();
  IEntity& entity = world.Engine().CreateEntity("Map");
  entity.AddComponentOf<MapRootComponent>([&](auto& root) { root.Root = map; });
  EXPECT_FALSE(tree->ReceiveShadows);
  EXPECT_FALSE(pair->ShadowObject->GetGameObject()->ActiveSelf());
  EXPECT_FALSE(bird->ActiveSelf());
  struct TrackedNode : Node {
    Has<TrackedObjectsComponent> Tracked;
  };
  auto tracked = IEngine::NodesOfType<TrackedNode>();
  ASSERT_EQ(tracked.size(), 1u);
  EXPECT_EQ(tracked[0].Tracked->Objects, std::vector<Ref<Renderer>>{tree});
  world.Engine().DeleteEntity(entity);
  EXPECT_TRUE(IEngine::NodesOfType<TrackedNode>().empty()) << "they go with their map";
}
