#include "extras/devtools/entities/entity_reference.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/contacts/entity_link.h"
#include "framework/system.h"

namespace game {

REGISTER(ReferableMarker);

namespace {

/// Marks entities whose reference leads to an existing entity. Either of the two entities can be created first.
class EntityLinkSystem : public EntityLookup {
 public:
  struct LinkingNode : Node {
    Has<EntityReferenceComponent> Reference;
  };
  struct TargetNode : Node {
    Has<ReferableMarker> IsReferable;
  };
  struct ShownTargetNode : TargetNode {  // the objects of a vehicle get their entity only when they are shown
    Has<PartsShownMarker> IsShown;
  };

  EntityLinkSystem() {
    On<&EntityLinkSystem::OnLinkedArrived>();
    On<&EntityLinkSystem::OnLinkingArrived>();
    On<&EntityLinkSystem::OnTargetArrived>();
    On<&EntityLinkSystem::OnSingle>();
  }

  void OnLinkedArrived(ComponentAddedEvent&, ShownTargetNode& target, Each<All<LinkingNode>> linking) {
    Resolve(*linking, target);
  }
  void OnLinkingArrived(ComponentAddedEvent&, LinkingNode& linking, All<NodeList<TargetNode>> targets) {
    for (TargetNode& target : targets) Resolve(linking, target);
  }
  void OnTargetArrived(ComponentAddedEvent&, TargetNode& target, All<NodeList<LinkingNode>> linkings) {
    for (LinkingNode& linking : linkings) Resolve(linking, target);
  }
  void OnSingle(ComponentRemovedEvent&, LinkingNode& linking) {
    linking.Entity->RemoveComponentIfPresent<ReferenceResolvedMarker>();
  }

 private:
  static void Resolve(LinkingNode& linking, const Node& target) {
    const Ref<EntityLink>& holder = linking.Reference->Holder;
    if (holder && holder->Entity.get() == target.Entity)
      linking.Entity->AddComponentIfAbsent<ReferenceResolvedMarker>();
  }
};

}  // namespace

INSTALL("ExtensionInstaller.Install", 500, EntityLinkSystem);

}  // namespace game
