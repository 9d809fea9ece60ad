/*
 * Checks that a dropped box and a keyed object are complete when they come from a server, in
 * whatever order their components are listed. The server shares an entity, BoxShelfSystem answers
 * requests for box assets at once with prefabs it builds, and the test reads the components and
 * the scene object that result.
 */
#include "battle/world/companion.h"
#include "battle/world/deploy_placement.h"
#include "battle/world/dropped_box.h"
#include "battle/world/ground_object.h"
#include "battle/world/ground_point.h"
#include "battle/world/keyed_spawning.h"
#include "battle/world/prefab_instance.h"
#include "battle/world/weapon_charge.h"
#include "content/asset_request.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "platform/physics/collider.h"
#include "served_battle.h"

using namespace game;
using test::ServedBattle;

namespace {

// The inner function takes any component with a Position, so it fills the position of a box as
// well as that of an object.
constexpr auto Position = [](float x, float y, float z) { return [=](auto& place) { place.Position = {x, y, z}; }; };

/// Has the assets that boxes name.
struct BoxShelfSystem : EntityLookup {
  BoxShelfSystem() { On<&BoxShelfSystem::Deliver>(); }
  void Deliver(OwnedAssetRequest& request, Node& owner) {
    // Requests for other assets are left to whoever else answers them.
    if (!request.Name.starts_with("boxes/")) return;
    // The request decides the class of the answer. It must derive from LoadedAssetComponent,
    // because the cast below does not check it.
    std::shared_ptr<IComponent> answer = owner.Entity->CreateNewComponent(*request.ComponentType, nullptr);
    static_cast<LoadedAssetComponent&>(*answer).Asset = GameObject::Prefab(request.Name, [&](GameObject& object) {
      // "boxes/supplies" is the kind of the box and brings an effect on a child object. Any other
      // name, here "boxes/wood", is the model and gets a collider of size 2.
      if (request.Name == "boxes/supplies") {
        object.Child("Smoke", [](GameObject& part) {
          part.AddComponent<BoxEffectSource>()->Effect = GameObject::Prefab("Smoke", [](GameObject&) {});
        });
      } else {
        object.AddComponent<BoxCollider>()->Size = Vector3(2, 2, 2);
      }
    });
    owner.Entity->AddComponent(answer);
  }
};

}  // namespace

TEST(ServedObjects, BoxesAndKeyedObjectsAppearWhateverTheServerSaysFirst) {
  ServedBattle battle([](IEngineService& engine) { engine.RegisterSystem<BoxShelfSystem>(); });
  battle.LevelGround();
  Ref<PrefabLibraryComponent> map = GameObject::Create("Map")->AddComponent<PrefabLibraryComponent>();
  for (std::string_view key : {PrefabKeys::Mine, PrefabKeys::MineVariant}) {
    map->Prefabs.Add(std::string(key), GameObject::Prefab(std::string(key), [](GameObject& object) {
                       object.AddComponent<EntityBehaviour>();
                     }));
  }
  battle.Engine().CreateEntity("Map").AddComponent(map);

  IEntity& box = battle.Share(
      7001, {battle.Make<ModelKeyComponent>([](auto& model) { model.Key = "boxes/wood"; }),
             battle.Make<BoxDropSettings>([](auto& drop) { drop.FallSpeed = drop.SpinRate = std::nanf(""); }),
             battle.Make<BoxKindKeyComponent>([](auto& kind) { kind.Key = "boxes/supplies"; }),
             battle.Make<BoxDropTimeComponent>(), battle.Make<BoxPositionComponent>(Position(3, 20, 0)),
             battle.Make<BoxRotationComponent>()});
  EXPECT_FLOAT_EQ(box.GetComponentOf<BoxFallState>().FallDuration, 4) << "a speed that is no number is a usual one";

  // The source sits on the Smoke child of the kind's prefab, yet it has to be found on the entity
  // of the box.
  EXPECT_TRUE(box.HasComponentOf<BoxEffectSource>()) << "it takes over the behaviours of its kind";

  // The variant is listed after the key and the position, and still has to decide the prefab.
  IEntity& mine = battle.Share(7002, {battle.Make<PrefabKeyComponent>([](auto& key) { key.Key = "mine"; }),
                                      battle.Make<ObjectPositionComponent>(Position(0, 4, 5)),
                                      battle.Make<PrefabVariantComponent>([](auto& look) { look.Variant = "winter"; })});
  // The object is spawned in a frame, so its root is read only after one.
  battle.Frame();
  Ref<GameObject> root = mine.GetComponentOf<SpawnedRootComponent>().Root;
  EXPECT_EQ(root->Name(), "mine_winter (copy)");
  // The server puts the mine at a height of 4, but it stands on the ground at 0; x and z stay as
  // sent.
  EXPECT_LT(Vector3::Distance(root->GetTransform()->Position(), {0, 0, 5}), 0.001f);
}
