/*
 * Listens to components and events in the game and queues a command for each change that the
 * server should learn of. Both trackers pass on only shareable classes on shared entities, and
 * both hand their commands to the same Enqueue, which also reports them to the ServerTraffic
 * listeners.
 */
#include "net/sharing/change_trackers.h"

#include "framework/entities/entity_pool.h"
#include "net/sharing/server_traffic.h"
#include "net/sharing/shared_types.h"

namespace game {

void CommandSource::Enqueue(std::shared_ptr<INetCommand> command) {
  queue.Add(command);
  ServerTraffic::Sent().Invoke(*command);
}

bool CommandSource::IsShared(const IEntity& entity) const { return entities.IsActive(entity.Id()); }

bool ComponentChangeTracker::ShouldSend(const IEntity& entity, const ClassInfo& type) const {
  // A LocalOnlyComponent on the entity silences all its component changes, but not its events.
  return IsShared(entity) && SharedTypeRegistrar::IsShareable(type) && !entity.HasComponentOf<LocalOnlyComponent>();
}

template <class Command>
static std::shared_ptr<Command> CommandFor(IEntity& entity, const ClassInfo& type) {
  auto command = std::make_shared<Command>();
  command->Entity = entity.Share();
  command->Component = entity.ShareComponent(type);
  return command;
}

void ComponentChangeTracker::OnComponentAdded(IEntity& entity, IComponent& component) {
  const ClassInfo& type = ClassOf(component);
  if (!ShouldSend(entity, type)) return;
  Enqueue(CommandFor<ComponentAddCommand>(entity, type));
}

void ComponentChangeTracker::OnComponentChanged(IEntity& entity, IComponent& component) {
  const ClassInfo& type = ClassOf(component);
  // Changes reported while the client decodes are not queued; adding and removing have no such
  // test.
  if (NetClient->IsDecoding() || !ShouldSend(entity, type)) return;
  Enqueue(CommandFor<ComponentChangeCommand>(entity, type));
}

void ComponentChangeTracker::OnComponentRemoving(IEntity& entity, IComponent& component) {
  const ClassInfo& type = ClassOf(component);
  if (!ShouldSend(entity, type)) return;
  auto command = std::make_shared<ComponentRemoveCommand>();
  command->Entity = entity.Share();
  // The class is enough here, as the component itself is about to go.
  command->ComponentType = &type;
  Enqueue(std::move(command));
}

void EventTracker::OnEvent(EcsEvent& event, std::span<IEntity* const> targets) {
  const ClassInfo& type = ClassOf(event);
  if (!SharedTypeRegistrar::IsShareable(type)) return;
  std::vector<EntityPointer> shared;
  for (IEntity* target : targets) {
    // Of three targets with one unshared, the command names the other two; with none shared,
    // nothing is sent.
    if (IsShared(*target)) shared.push_back(target->Share());
  }
  if (shared.empty()) return;
  std::shared_ptr<Described> copy(type.Create());  // a copy, because the sender owns the event
  CopyFields(*copy, event);
  auto command = std::make_shared<SendEventCommand>();
  // The static cast is sound because the copy was created from the event's own class.
  command->Event = std::static_pointer_cast<EcsEvent>(copy);
  command->Entities = std::move(shared);
  Enqueue(std::move(command));
}

}  // namespace game
