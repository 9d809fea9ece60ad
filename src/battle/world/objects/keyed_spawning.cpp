/*
 * Creates the scene object of an entity from its prefab key, answers requests for the ground below
 * a point, and turns an activation into a hit at the object's place. SpawnByKey looks at waiting
 * entities in each frame. It ends the wait with a SpawnedRootComponent, or PrefabKeys::Copy ends
 * it with a PrefabMissingMarker. The root then serves GroundPlacementSystem, which moves it, and
 * HitAtObject, which reads its position.
 */
#include "battle/world/objects/keyed_spawning.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/weapons/firing/module_activation.h"
#include "battle/weapons/hits/area_hit.h"
#include "battle/weapons/hits/synthetic_hit.h"
#include "battle/world/objects/ground_point.h"
#include "framework/needs/log.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(PrefabKeyComponent);
REGISTER(PrefabVariantComponent);
REGISTER(PrefabStyleComponent);

Ref<GameObject> PrefabKeys::Copy(const PrefabLibraryComponent& library, std::string_view key, IEntity& entity) {
  auto* prefab = library.Prefabs.Find(key);
  // A key that is not in the library and an entry with an empty reference are treated alike.
  if (!prefab || !*prefab) {
    Log::LoggerOf<PrefabKeys>().Format(LogLevel::Warn, "The map has no prefab {0} for {1}", key, entity);
    // Takes the entity out of NewNode. Without the marker, SpawnByKey would try again and log the
    // warning in each frame.
    entity.AddComponentIfAbsent<PrefabMissingMarker>();
    return {};
  }
  Ref<GameObject> copy = Object::Instantiate(*prefab);
  // Callers get an active copy even if the prefab is stored inactive. MountedObjectSystem switches
  // its copy off again for this reason.
  copy->SetActive(true);
  return copy;
}

void GroundPointComponent::FindBelow(const Vector3& position) {
  constexpr float rayLength = 10000;
  Hit = {};
  // Starts 3 above the position, so a point on the surface or slightly below it still finds the
  // ground. For a height of 10 the ray runs from 13 down to -9987. Hit was cleared before, so a
  // miss leaves nothing of an earlier search.
  HasHit = Physics::Raycast(position + Vector3::Up * 3, Vector3::Down, Hit, rayLength, LayerMasks::Ground);
}

namespace {

/// Creates battle objects from the key of their prefab, finds the ground below them, and lets them explode.
class BattleObjectSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<PrefabKeyComponent> Prefab;
    Lacks<SpawnedRootComponent> HasNoObject;
    Lacks<PrefabMissingMarker> CanHaveOne;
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
    // An entity with FixedSurfaceComponent gets no hit from HitAtObject.
    Lacks<FixedSurfaceComponent> ExplodesAtItself;
  };
  struct OwnerNode : Node {
    Has<BodyObjectComponent> Body;
  };

  BattleObjectSystem() {
    On<&BattleObjectSystem::SpawnByKey>();
    On<&BattleObjectSystem::CastGroundPoint>();
    On<&BattleObjectSystem::HitAtObject>();
  }

  /// Waits for the next frame, because the object's components arrive in any order.
  void SpawnByKey(FrameEvent&, NewNode& node, Self<Optional<StyleNode>> style, Self<Optional<VariantNode>> variant,
                  All<LibraryNode> map) {
    std::string key = node.Prefab->Key;
    // The variant is applied before the style, and both compare with the plain key. "mine" with
    // the variant "winter" becomes "mine_winter", which the style "gold" no longer matches, so the
    // variant wins. The key in the component stays unchanged.
    if (variant) key = RemapKeyForVariant(key, variant->Look->Variant);
    if (style) key = RemapKeyForStyle(key, style->Look->Style);
    Ref<GameObject> clone = PrefabKeys::Copy(*map->Library, key, *node.Entity);
    if (!clone) return;
    node.Entity->AddComponent(std::make_shared<SpawnedRootComponent>(clone));
    // The prefab needs an EntityBehaviour on its root, because the result is used at once.
    clone->GetComponent<EntityBehaviour>()->AttachEntity(*node.Entity);
  }

  void CastGroundPoint(GroundPointRequest& request, Each<Node> node) {
    // Keeps the first answer. An object that gets a new position must call FindBelow itself, as
    // BroadcastPosition does.
    if (node->Entity->HasComponentOf<GroundPointComponent>()) return;
    node->Entity->AddComponentOf<GroundPointComponent>([&](auto& ground) { ground.FindBelow(request.Position); });
  }

  // The hit is dealt in the name of the vehicle body in the object's group. It uses the present
  // position of the root, which is the ground point once the object was placed, and not the
  // position in ObjectPositionComponent.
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
