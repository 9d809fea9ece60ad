/*
 * Keeps count of which views need which players, so that a request goes out for the first view
 * that needs a player and a release after the last. Adding an id component to a view's entity
 * records the need in the user's registry, and removing the component takes it back. If all the
 * players are already requested, the view gets a `RequestSatisfiedEvent` at once, otherwise a
 * `RequestAnsweredEvent` after the answer. For views with a single id, the last system stores that
 * outcome as a component.
 */
#include "menus/players/shared_players.h"

#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "ui/lists/list_events.h"

namespace game {

REGISTER(IdListEvent);
REGISTER(IdListTargetEvent);
REGISTER(PlayersSharedEvent);

bool EntityRequestsComponent::Add(EntityId id, EntityId requester) {
  // Must be read before the next line, because `Requests[id]` creates the key.
  const bool isFirst = !Requests.Contains(id);
  Requests[id].Add(requester);
  return isFirst;
}

bool EntityRequestsComponent::Remove(EntityId id, EntityId requester) {
  // Drops the key with its last requester, because a key's presence means that the player is
  // needed. If views 7 and 9 need player 3, removing 7 returns false, and removing 9 erases the
  // key and returns true.
  if (auto* requesters = Requests.Find(id); requesters && requesters->Remove(requester) && requesters->empty())
    Requests.Remove(id);
  return !Requests.Contains(id);
}

namespace {

using OneNode = NodeWith<EntityIdComponent>;
using ManyNode = NodeWith<EntityIdsComponent>;
using RegistryNode = NodeWith<EntityRequestsComponent>;

class EntityRequestSystem : public EntityLookup {
 public:
  EntityRequestSystem() {
    On<&EntityRequestSystem::Touch>();
    On<&EntityRequestSystem::RequestOne>();
    On<&EntityRequestSystem::RequestMany>();
    On<&EntityRequestSystem::ForwardAnswer>();
  }

  void Touch(ComponentAddedEvent&, UserEntity& user) { user.Entity->AddComponentIfAbsent<EntityRequestsComponent>(); }
  void RequestOne(ComponentAddedEvent&, OneNode& requester, All<RegistryNode> registry) {
    Request(requester, {requester.Its->Id}, *registry);
  }
  void RequestMany(ComponentAddedEvent&, ManyNode& requester, All<RegistryNode> registry) {
    Request(requester, requester.Its->Ids, *registry);
  }
  void ForwardAnswer(PlayersSharedEvent& event, RegistryNode&) {
    // The view may have been closed before the answer arrives, and then nobody is left to tell.
    if (HasEntity(event.Id)) ScheduleEventOfType<RequestAnsweredEvent>(GetEntityById(event.Id));
  }

 private:
  void Request(const Node& requester, const std::vector<EntityId>& ids, const RegistryNode& registry) {
    IdListTargetEvent request;
    // The answer carries this id back as `PlayersSharedEvent::Id`, by which `ForwardAnswer` finds
    // the view.
    request.Target = requester.Entity->Id();
    for (EntityId id : ids) {
      // `Add` also records the view for players who are already requested. For ids 3 and 5, with 3
      // needed by another view, the request holds just 5.
      if (registry.Its->Add(id, request.Target)) request.Ids.Add(id);
    }
    // Also the outcome for an empty list of ids.
    if (request.Ids.empty()) return ScheduleEventOfTypeOnNode<RequestSatisfiedEvent>(requester);
    ScheduleEventOnNode(request, registry);
  }
};
INSTALL("MenuPanelsInstaller.Install", 9, EntityRequestSystem);

class EntityRequestReleaseSystem : public EntityLookup {
 public:
  EntityRequestReleaseSystem() {
    On<&EntityRequestReleaseSystem::ReleaseOne>();
    On<&EntityRequestReleaseSystem::ReleaseMany>();
  }

  void ReleaseOne(ComponentRemovedEvent&, OneNode& requester, All<RegistryNode> registry) {
    Release(requester, {requester.Its->Id}, *registry);
  }
  void ReleaseMany(ComponentRemovedEvent&, ManyNode& requester, All<RegistryNode> registry) {
    Release(requester, requester.Its->Ids, *registry);
  }

 private:
  void Release(const Node& requester, const std::vector<EntityId>& ids, const RegistryNode& registry) {
    IdListEvent release;
    for (EntityId id : ids) {
      // Players that another view still needs stay out of the release.
      if (registry.Its->Remove(id, requester.Entity->Id())) release.Ids.Add(id);
    }
    if (!release.Ids.empty()) ScheduleEventOnNode(release, registry);
  }
};
INSTALL("MenuPanelsInstaller.Install", 1, EntityRequestReleaseSystem);

class EntityRequestReplySystem : public EntityLookup {
 public:
  EntityRequestReplySystem() {
    On<&EntityRequestReplySystem::StoreA>();
    On<&EntityRequestReplySystem::StoreB>();
  }

  void StoreA(RequestAnsweredEvent&, OneNode& requester) { Store<AnsweredIdComponent>(requester); }
  void StoreB(RequestSatisfiedEvent&, OneNode& requester) { Store<SatisfiedIdComponent>(requester); }

 private:
  template <class Answer>
  static void Store(const OneNode& requester) {
    // Removed first, so that a repeated answer counts as a newly added component.
    requester.Entity->RemoveComponentIfPresent<Answer>();
    requester.Entity->AddComponentOf<Answer>([&](Answer& answer) { answer.Id = requester.Its->Id; });
  }
};
INSTALL("MenuPanelsInstaller.Install", 24, EntityRequestReplySystem);

}  // namespace
}  // namespace game
