/*
 * Spawns the prefab that an entity's key names, answers requests for the ground below a position,
 * and turns an activation into a hit. The key component starts the work: its text is adjusted for
 * variant and style, looked up in the map's library, and the copy is stored in
 * SpawnedRootComponent. That component later lets HitAtObject find where the object stands. The
 * ground lookup is independent of the other two and leaves its answer on the entity that asked.
 */
#include "battle/world/keyed_spawning.h"

#include "battle/vehicle/groups.h"
#include "battle/vehicle/vehicle_body.h"
#include "battle/weapons/synthetic_hit.h"
#include "battle/world/activation.h"
#include "battle/world/ground_point.h"
#include "battle/world/prefab_instance.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "services/math/game_layers.h"

namespace game {

namespace {

/// Makes the battle objects that only name their prefab, finds the ground below them, and lets them go off.
class BattleObjectSystem : public EntityLookup {
 public:
  static constexpr float GroundRayLength = 10000;

  struct KeyNode : Node {
    Has<PrefabKeyComponent> Prefab;
  };
  struct StyleNode : Node {
    Has<PrefabStyleComponent> Look;
  };
  struct VariantNode : Node {
    Has<PrefabVariantComponent> Look;
  };
  struct LibraryNode : Node {
    Has<PrefabLibraryComponent> Library;
  };
  struct ObjectNode : Node {
    Has<SpawnedRootComponent> Spawned;
    Has<PrefabKeyComponent> Prefab;
  };
  struct OwnerNode : Node {
    Has<BodyObjectComponent> Body;
  };

  BattleObjectSystem() {
    On<&BattleObjectSystem::SpawnByKey>();
    On<&BattleObjectSystem::CastGroundPoint>();
    On<&BattleObjectSystem::HitAtObject>();
  }

  void SpawnByKey(ComponentAddedEvent&, KeyNode& node, Self<Optional<StyleNode>> style,
                  Self<Optional<VariantNode>> variant, All<LibraryNode> map) {
    // The variant is applied before the style, and both remaps compare with the plain key. A
    // "mine" with "winter" and "gold" becomes "mine_winter", which the style remap no longer
    // matches, so the variant wins.
    std::string key = node.Prefab->Key;
    if (variant) key = RemapKeyForVariant(key, variant->Look->Variant);
    if (style) key = RemapKeyForStyle(key, style->Look->Style);
    const Ref<GameObject>& prefab = map->Library->Prefabs.At(key);
    if (!prefab) return;
    Ref<GameObject> clone = Object::Instantiate(prefab);
    clone->SetActive(true);
    node.Entity->AddComponent(std::make_shared<SpawnedRootComponent>(clone));
    clone->GetComponent<EntityBehaviour>()->AttachEntity(*node.Entity);
  }

  void CastGroundPoint(GroundPointRequest& request, Node& node) {
    // One answer per entity: a miss is stored too, with HasHit false, so a repeated request does
    // not cast again.
    if (node.Entity->HasComponentOf<GroundPointComponent>()) return;
    node.Entity->AddComponentOf<GroundPointComponent>([&](GroundPointComponent& ground) {
      // Starting 3 units higher lets a position on the ground, or slightly below it, still hit
      // that ground.
      ground.HasHit = Physics::Raycast(request.Position + Vector3::Up * 3, Vector3::Down, ground.Hit, GroundRayLength,
                                       GameLayerMasks[0]);
    });
  }

  void HitAtObject(ActivationSignal&, ObjectNode& object, Joined<VehicleGroupComponent, OwnerNode> owner) {
    SyntheticHitDispatch::HitAtPoint(*object.Entity, *owner->Entity, object.Spawned->Root->GetTransform()->Position());
  }

 private:
  static std::string RemapKeyForVariant(const std::string& key, std::string_view variant) {
    if (key == PrefabKeys::Mine && variant == PrefabKeys::VariantText) return std::string(PrefabKeys::MineVariant);
    if (key == PrefabKeys::Beacon && variant == PrefabKeys::VariantText) return std::string(PrefabKeys::BeaconVariant);
    return key;
  }
  static std::string RemapKeyForStyle(const std::string& key, const PrefabStyle& style) {
    return key == PrefabKeys::Mine && style.Name == PrefabKeys::StyleText ? std::string(PrefabKeys::MineStyle) : key;
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterWorldSystems", 500, BattleObjectSystem);

}  // namespace game
