/*
 * Checks which prefab an entity gets from its key, variant and style, and that a key without a
 * prefab marks the entity instead of throwing. Each case makes a new entity, runs one frame and
 * compares the spawned root. The prefabs come from the map that the fixture fills.
 */
#include "battle/world/objects/keyed_spawning.h"

#include <gtest/gtest.h>

#include "battle/world/objects/object_test.h"
#include "framework/scene/entity_behaviour.h"

using namespace game;

namespace {

using KeyedSpawningTest = BattleObjectsTest;

}  // namespace

TEST_F(KeyedSpawningTest, VariantAndStyleSelectThePrefab) {
  struct Case {
    std::string_view Key, Variant, Style, Expected;
  };
  // A variant wins over a style when the map has both. Where no prefab fits the variant, as for
  // Winter with a capital, the style decides; beacon has no gold prefab and stays plain.
  for (const Case& now : {Case{"mine", "", "", "mine"}, Case{"mine", "winter", "gold", "mine_winter"},
                          Case{"mine", "", "gold", "mine_gold"}, Case{"mine", "Winter", "gold", "mine_gold"},
                          Case{"beacon", "winter", "", "beacon_winter"}, Case{"beacon", "", "gold", "beacon"}}) {
    IEntity& object = Make("Object");
    if (!now.Variant.empty())
      object.AddComponentOf<PrefabVariantComponent>(SetText(&PrefabVariantComponent::Variant, now.Variant));
    object.AddComponentOf<PrefabStyleComponent>([&](auto& look) { look.Style.Name = now.Style; });
    // The key is added last, so the variant and the style are already there when it arrives.
    object.AddComponentOf<PrefabKeyComponent>(SetText(&PrefabKeyComponent::Key, now.Key));
    world.Frame();
    EXPECT_EQ(RootOf(object)->Name(), std::string(now.Expected) + " (copy)");
    EXPECT_EQ(RootOf(object)->GetComponent<EntityBehaviour>()->Entity.get(), &object);
  }
  // Two ways to have no prefab: "mines" is not in the library at all, "gone" is there with an
  // empty reference.
  map->Prefabs["gone"] = {};
  for (std::string_view key : {"mines", "gone"}) {
    IEntity& object = Make("Invisible");
    object.AddComponentOf<PrefabKeyComponent>(SetText(&PrefabKeyComponent::Key, key));
    EXPECT_NO_THROW(world.Frame()) << "the server can name what this map does not have";
    EXPECT_TRUE(object.HasComponentOf<PrefabMissingMarker>());
  }
}
