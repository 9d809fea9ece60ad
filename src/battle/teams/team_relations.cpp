/*
 * Answers whether an entity is on the player's side, and keeps contact markers up to date from
 * that. In each frame, entities with contact lists are checked for enemies, and entities linked to
 * another one take a friendly or hostile marker from it. A newly added hostile marker on an entity
 * with contacts also sends an event.
 */
#include "battle/teams/team_relations.h"

#include <algorithm>

#include "battle/teams/hostility.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/groups.h"

namespace game {

REGISTER(ContactsComponent);
REGISTER(ContactLinkComponent);

namespace {

struct OwnVehicleNode : Node {
  Has<DriveInputComponent> Driver;
  Has<TeamGroupComponent> Side;
};
struct LocalPlayerNode : Node {
  Has<LocalPlayerComponent> IsLocal;
  Has<TeamGroupComponent> Side;
};

}  // namespace

bool TeamRelations::IsFriend(const IEntity& entity) {
  // The loop serves to take the first node, if there is one: it returns in its first pass. Without
  // an own vehicle the local player is used, and without either, side 1 counts as friendly.
  for (const OwnVehicleNode& own : IEngine::NodesOfType<OwnVehicleNode>()) return !NotSameTeam(entity, *own.Entity);
  for (const LocalPlayerNode& player : IEngine::NodesOfType<LocalPlayerNode>())
    return !NotSameTeam(entity, *player.Entity);
  const auto* side = entity.TryGetComponentOf<TeamComponent>();
  return side && side->Team == 1;
}

bool TeamRelations::NotSameTeam(const IEntity& entity, const IEntity& other) {
  return !TeamUtil::InSameGroup<TeamGroupComponent>(entity, other);
}

namespace {

/// Marks entities that touch an enemy, and entities that belong to a friend or an enemy.
class ContactRelationSystem : public EntityLookup {
 public:
  struct ContactNode : Node {
    Has<ContactsComponent> Near;
  };
  // An entity joins this node when it gains the marker. As the marker is only added if absent, the
  // event is sent when hostile contact begins and not in each frame of it.
  struct MetNode : ContactNode {
    Has<HostileContactMarker> HasMetEnemy;
  };
  struct LinkNode : Node {
    Has<ContactLinkComponent> Link;
  };

  ContactRelationSystem() {
    On<&ContactRelationSystem::RefreshMarkers>();
    On<&ContactRelationSystem::SendHostileContact>();
    On<&ContactRelationSystem::RefreshLink>();
  }

  void RefreshMarkers(FrameEvent&, ContactNode& node) {
    if (AnyHostile(node.Near->Contacts, *node.Entity) || AnyHostile(node.Near->FurtherContacts, *node.Entity)) {
      node.Entity->AddComponentIfAbsent<HostileContactMarker>();
    } else {
      node.Entity->RemoveComponentIfPresent<HostileContactMarker>();
    }
  }
  void SendHostileContact(ComponentAddedEvent&, MetNode& node) { ScheduleEventOfTypeOnNode<HostileContactEvent>(node); }

  void RefreshLink(FrameEvent&, LinkNode& node) {
    // An unset link and a null one are treated alike: both markers are removed below.
    const std::shared_ptr<IEntity> linked = node.Link->Entity.value_or(nullptr);
    if (linked && !linked->IsAlive()) return;  // the owner has left the battle: keeps the object's marker
    bool isHostile = linked && !TeamRelations::IsFriend(*linked);
    // The marker that no longer fits goes before the other is added, so a link that turns from
    // friend to enemy doesn't leave both.
    if (!isHostile) node.Entity->RemoveComponentIfPresent<HostileContactMarker>();
    if (!linked || isHostile) node.Entity->RemoveComponentIfPresent<FriendlyContactMarker>();
    if (!linked) return;
    if (isHostile) {
      node.Entity->AddComponentIfAbsent<HostileContactMarker>();
    } else {
      node.Entity->AddComponentIfAbsent<FriendlyContactMarker>();
    }
  }

 private:
  static bool AnyHostile(const std::vector<ContactRecord>& contacts, const IEntity& self) {
    return std::any_of(contacts.begin(), contacts.end(),
                       [&](const ContactRecord& contact) { return IsHostileContact(*contact.Entity, self); });
  }
  static bool IsHostileContact(const IEntity& contact, const IEntity& self) {
    // The lists may hold the entity itself and things that are no targets; neither counts as an
    // enemy.
    if (contact == self || !contact.HasComponentOf<TargetMarkerComponent>()) return false;
    // An entity without a team has every other target as an enemy.
    return !self.HasComponentOf<TeamGroupComponent>() || TeamRelations::NotSameTeam(contact, self);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, ContactRelationSystem);

}  // namespace game
