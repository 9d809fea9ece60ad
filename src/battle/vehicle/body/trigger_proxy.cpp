/*
 * Gives each visible vehicle with known colliders a child object that carries a trigger box, and
 * removes it when either condition ends. The child hangs below the bounds collider, so it follows
 * the vehicle without updates.
 */
#include "battle/vehicle/body/trigger_proxy.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "framework/system.h"
#include "platform/physics/collider.h"
#include "services/math/game_layers.h"

namespace game {

namespace {

/// Adds a trigger to each vehicle. By this trigger, crates and battle objects (layer 14) detect the vehicle without
/// touching its body.
class TriggerProxySystem : public EntityLookup {
 public:
  struct SourceNode : Node {
    Has<BodyCollidersComponent> Colliders;
    Has<PartsShownMarker> IsThere;
  };
  struct ProxyNode : Node {
    Has<TriggerProxyComponent> Trigger;
  };

  TriggerProxySystem() {
    On<&TriggerProxySystem::CreateProxy>();
    On<&TriggerProxySystem::DestroyProxy>();
  }

  void CreateProxy(ComponentAddedEvent&, SourceNode& node) {
    Ref<GameObject> proxy = CreateProxyObject(node.Colliders->BoundsCollider);
    node.Entity->AddComponentOf<TriggerProxyComponent>([&](auto& trigger) { trigger.Proxy = proxy; });
  }
  void DestroyProxy(ComponentRemovedEvent&, SourceNode& node, Self<ProxyNode> proxy) {
    Object::Destroy(proxy->Trigger->Proxy);
    // Removing the component together with its object lets CreateProxy start afresh when the
    // vehicle is shown again.
    node.Entity->RemoveComponentIfPresent<TriggerProxyComponent>();
  }

 private:
  static Ref<GameObject> CreateProxyObject(const Ref<BoxCollider>& source) {
    Ref<GameObject> proxy = GameObject::Create("TriggerProxy", [&](GameObject& object) {
      object.Layer = ObjectLayers::TriggerProxies;
      // Passing false keeps the local transform of the new object, so it shares the position,
      // rotation and scale of the source. The copied centre and size then describe the same box
      // without conversion.
      object.GetTransform()->SetParent(source->GetTransform(), false);
      Ref<BoxCollider> box = object.AddComponent<BoxCollider>();
      box->Center = source->Center;
      box->Size = source->Size;
      box->IsTrigger = true;
    });
    return proxy;
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterWorldSystems", 500, TriggerProxySystem);

}  // namespace game
