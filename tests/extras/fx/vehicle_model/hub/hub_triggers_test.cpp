/*
 * Shows a pooled effect several times and checks that it stops by itself, returns to the pool and
 * plays again in full. Two times matter: the hub hides the effect after about 4 s, but the pool
 * hands the instance out again just after the requested lifetime.
 */
#include "extras/fx/vehicle_model/hub/hub_triggers.h"

#include "battle/world/effects/effect_instance.h"
#include "fx/vehicle_model/model_parts_world.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/model_objects.h"

using namespace test;
using HubTriggersTest = SceneEffectsTest;

TEST_F(HubTriggersTest, AHiddenEffectReturnsToItsPoolAndPlaysAgain) {
  Ref<GameObject> map = GameObject::Create("Map");
  IEntity& entity = world.Engine().CreateEntity("Map");
  entity.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = map; });
  entity.AddComponentOf<MapRootComponent>([&](auto& root) { root.Root = map; });
  Ref<GameObject> prefab = GameObject::Prefab("Cloud", [](GameObject& cloud) {
    cloud.AddComponent<EffectFadeHub>()->AutoStopMode = 0;
    cloud.Child("Trigger")->AddComponent<HubPlayTrigger>();
  });
  auto show = [&] {
    EffectInstanceRequest request;
    request.Prefab = prefab;
    // The lifetime comes from the prefab's own hub, so pool and effect work with the same setting.
    request.Lifetime = prefab->GetComponent<EffectFadeHub>()->Lifetime;
    world.Engine().ScheduleEvent(request, entity);
    // The request fills in the instance; the caller has to place and activate it.
    request.Instance->SetParent(nullptr);
    request.Instance->GetGameObject()->SetActive(true);
    return request.Instance;
  };
  Ref<Transform> first = show();
  world.Run(4.2f);
  EXPECT_FALSE(first->GetGameObject()->ActiveSelf()) << "it has stopped by itself";
  // This call also takes a second instance, because the first is hidden but still reserved.
  EXPECT_NE(show(), first) << "its time is not over yet";
  world.Run(6);
  EXPECT_EQ(show(), first);
  // The reused effect runs its full time again: still visible at 3.9 s, hidden by 4.2 s, as on its
  // first run.
  world.Run(3.9f);
  EXPECT_TRUE(first->GetGameObject()->ActiveSelf());
  world.Run(0.3f);
  EXPECT_FALSE(first->GetGameObject()->ActiveSelf());
}
