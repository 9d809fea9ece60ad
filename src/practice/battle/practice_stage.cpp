/*
 * Filters the entities, changes and events of one shared world separately for its members.
 * Commands of the world arrive in `Say`, and `Tell` decides for a member whether to pass them on,
 * drop them or, for a new entity, build a view of its own with `ShowTo`. A member who is still
 * loading misses most of this and catches up with `ShowAllTo`. One member's game also drives the
 * bots; when that member leaves, the role and the components it needs move to another.
 */
#include "practice/battle/practice_stage.h"

#include <algorithm>

#include "battle/camera/shake/shake_triggers.h"
#include "battle/hud/gauges/ammunition_gauges.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/markers/aim_marker.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/sight.h"
#include "battle/world/spawn_area.h"
#include "framework/make.h"
#include "fx/beams/targeting_display.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/groups.h"

namespace game {
namespace {

using Classes = std::set<const ClassInfo*>;

// Components that matter just to the game of the player who owns the entity. An entity without a
// player group shows them to everybody.
const Classes& OfOwner() {
  static const Classes classes{
      &ClassOf<LocalPlayerComponent>(),   &ClassOf<DriveInputComponent>(),  &ClassOf<VehicleIconsComponent>(),
      &ClassOf<ShakeDurationComponent>(), &ClassOf<TargetMarkerSettings>(), &ClassOf<SightSettings>(),
      &ClassOf<AimMarkerColor>(),         &ClassOf<ShellCount>(),           &ClassOf<MagazineSettings>(),
      &ClassOf<BeamSightSettings>(),      &ClassOf<MultiTargetMarker>()};
  return classes;
}
const Classes& OfDriver() {
  static const Classes classes{&ClassOf<BotDestination>(), &ClassOf<BotCombat>()};
  return classes;
}

}  // namespace

/// Decides which components a member does not get.
bool PracticeStage::Hides(const Member& member, const ServerEntity& entity, const ClassInfo& component) const {
  if (OfDriver().contains(&component)) return driver != &member.Client;
  if (OfOwner().contains(&component)) {
    const auto* player = entity.TryGetComponentOf<PlayerGroupComponent>();
    return player && player->Key != member.Player;
  }
  return &component == &ClassOf<SpawnAreaBlocked>();  // a request to the server
}

// The members are in a list, so the returned reference stays valid while others join or leave.
PracticeStage::Member& PracticeStage::Join(ServerClient& client) { return members.emplace_back(client); }

PracticeStage::Member* PracticeStage::MemberOf(const ServerClient& client) {
  const auto found = std::ranges::find(members, &client, [](const Member& member) { return &member.Client; });
  return found == members.end() ? nullptr : &*found;
}

PracticeStage::Member* PracticeStage::MemberOf(EntityId player) {
  const auto found = std::ranges::find(members, player, &Member::Player);
  return found == members.end() ? nullptr : &*found;
}

void PracticeStage::ShowTo(Member& member, EntityId id) {
  const auto only = onlyFor.find(id);
  // Safe to repeat: an entity that the client already knows is skipped, and so is one that is
  // reserved for another player.
  if (member.Client.Find(id) || (only != onlyFor.end() && only->second != member.Player)) return;
  ServerEntity& entity = Get(id);
  // A copy, because the components are filtered and replaced for this member, while the entity
  // itself must stay as it is for the others.
  std::vector<ComponentPointer> components = entity.Components();
  std::erase_if(components, [&](auto& each) { return Hides(member, entity, ClassOf(*each)); });
  const auto* player = entity.TryGetComponentOf<PlayerGroupComponent>();
  const bool isOwn = player && player->Key == member.Player;
  for (ComponentPointer& each : components) {
    // Replaces the pointer in the copy with a new component. Two players without sides thus each
    // see themselves in team 1 and the other in team 2.
    if (!HasSides && dynamic_cast<TeamComponent*>(each.get()))
      each = Make<TeamComponent>([=](auto& side) { side.Team = isOwn ? 1 : 2; });
  }
  member.Client.Show(entity, std::move(components));
}

void PracticeStage::ShowAllTo(Member& member) {
  member.KnowsBattle = true;
  // The first member to know the battle gets the bots. This must be set before entities are shown,
  // because `Hides` compares with it.
  if (!driver) driver = &member.Client;
  // The loop below meets this entity again, and `ShowTo` then skips it.
  if (Find(member.Player)) ShowTo(member, member.Player);
  for (auto& [id, entity] : Entities) {
    if (entity->IsAlive()) ShowTo(member, id);
  }
}

// The member is erased before a new driver is chosen, so the choice cannot fall on the one who
// leaves.
void PracticeStage::Leave(const ServerClient& client) {
  std::erase_if(members, [&](const Member& member) { return &member.Client == &client; });
  if (driver == &client) ChooseDriver();
}

/// Gives the bots to the game of another member.
void PracticeStage::ChooseDriver() {
  // Members who are still loading do not count. If nobody is found, the driver stays null until
  // the next `ShowAllTo`.
  const auto next = std::ranges::find_if(members, &Member::KnowsBattle);
  driver = next == members.end() ? nullptr : &next->Client;
  if (!driver) return;
  // The new driver already has the bots, but without these components, and `ShowTo` would skip
  // known entities. So the components are sent as additions. `driver` must already be set, or
  // `Hides` would hold them back in `Tell`.
  for (auto& [id, entity] : Entities) {
    for (const ClassInfo* type : OfDriver()) {
      if (!entity->HasComponent(*type)) continue;
      auto order = std::make_shared<ComponentAddCommand>();
      order->Entity = entity;
      order->Component = entity->ShareComponent(*type);
      Tell(*next, order);
    }
  }
}

ServerEntity& PracticeStage::ShareWith(EntityId player, EntityId id, std::vector<ComponentPointer> components,
                                       std::string text) {
  // Entered before sharing, so that the entity is not shown to the other members when it is
  // announced.
  onlyFor[id] = player;
  return Share(id, std::move(components), std::move(text));
}

void PracticeStage::SendTo(EntityId player, std::shared_ptr<EcsEvent> event,
                           std::initializer_list<ServerEntity*> targets) {
  if (Member* member = MemberOf(player)) member->Client.Send(std::move(event), targets);
}

void PracticeStage::PassOn(const ServerClient& sender, const std::shared_ptr<INetCommand>& command) {
  for (Member& member : members) {
    if (&member.Client != &sender) Tell(member, command);
  }
}

void PracticeStage::Say(std::shared_ptr<INetCommand> command) {
  for (Member& member : members) Tell(member, command);
  // Without this, a later entity with the same id would stay hidden from the others.
  if (auto* unshare = dynamic_cast<EntityUnshareCommand*>(command.get())) onlyFor.erase(unshare->Entity->Id());
}

void PracticeStage::Tell(Member& member, const std::shared_ptr<INetCommand>& command) {
  ServerClient& client = member.Client;
  if (auto* share = dynamic_cast<EntityShareCommand*>(command.get())) {
    // The command itself is not sent, since the components differ by member.
    if (member.KnowsBattle) ShowTo(member, share->EntityId);
  } else if (auto* unshare = dynamic_cast<EntityUnshareCommand*>(command.get())) {
    client.Forget(unshare->Entity->Id());
  } else if (auto* about = dynamic_cast<EntityComponentCommand*>(command.get())) {
    // A change to an entity that this client does not know is dropped; `ShowTo` sends the current
    // components if it is shown later.
    const ServerEntity* entity = client.Find(about->Entity->Id());
    if (entity && !Hides(member, *entity, SubjectOf(*about))) client.Say(command);
  } else if (auto* event = dynamic_cast<SendEventCommand*>(command.get())) {
    const auto isKnown = [&](const EntityPointer& target) { return client.Find(target->Id()) != nullptr; };
    // An event is dropped if even one of its targets is unknown to the client. An event without
    // targets goes to all who know the battle.
    if (member.KnowsBattle && std::ranges::all_of(event->Entities, isKnown)) client.Say(command);
  }
}

}  // namespace game
