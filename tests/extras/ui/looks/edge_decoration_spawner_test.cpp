/*
 * Spawns decorations from none, one and three prefabs with the same scripted random numbers each
 * time.
 */
#include "extras/ui/looks/edge_decoration_spawner.h"

#include "platform/core/testing.h"
#include "ui/menu_views.h"

namespace game {
namespace {

struct EdgeDecorations : MenuViews {};

TEST_F(EdgeDecorations, OnePrefabIsEnoughForDecorations) {
  for (int count : {0, 1, 3}) {
    std::vector<Ref<GameObject>> prefabs;
    for (int i = 0; i < count; ++i) {
      // The number in the name tells the prefabs apart when two spawned children are compared
      // below.
      prefabs.push_back(GameObject::Prefab("Flower" + std::to_string(i),
                                           [](GameObject& object) { object.AddComponent<RectTransform>(); }));
    }
    // Scripted again in each round and before the spawner exists, so its draws start from the
    // first number.
    Random::Script({0, 0.5, 0.5, 0, 0.5, 0.5});
    auto edge = Make<EdgeDecorationSpawner>(
        [&](GameObject& object) { object.GetComponent<EdgeDecorationSpawner>()->Prefabs = prefabs; });
    world.Frame();
    int spawned = edge->GetTransform()->ChildCount();
    EXPECT_EQ(spawned > 0, count > 0);
    // Neighbours can differ only if there are several prefabs; a single one has to repeat.
    if (count == 3 && spawned == 2) {
      EXPECT_NE(edge->GetTransform()->GetChild(0)->Name(), edge->GetTransform()->GetChild(1)->Name());
    }
  }
}

}  // namespace
}  // namespace game
