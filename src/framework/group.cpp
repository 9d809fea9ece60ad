#include "framework/group.h"

#include "framework/engine/engine_parts.h"
#include "framework/exceptions.h"

namespace game {

GroupComponent& GroupComponent::AddTo(IEntity& entity) {
  auto& groups = *EntityRoot::Current().GetEngine().GetParts().Groups;
  entity.AddComponent(groups.GetOrCreate(ClassOf(*this), Key));
  return *this;
}

void GroupComponent::RemoveFrom(IEntity& entity) { entity.RemoveComponent(ClassOf(*this)); }

const EntitySet& GroupComponent::MembersMatching(const NodeDescription& description) {
  if (description.IsEmpty) throw EmptyDescriptionException();
  Row& row = memberIndex[&description];
  if (!row) {
    row = std::make_unique<EntitySet>();
    for (IEntity& member : Members) {
      if (Internal(member).NodeSet().Contains(description)) row->Add(member);
    }
  }
  return *row;
}

std::string GroupComponent::ToText() const { return std::string(ClassOf(*this).Name) + " " + std::to_string(Key); }

void GroupComponent::OnAttach(IEntity& entity) {
  Members.Add(entity);
  Internal(entity).AddListener(*this);
  for (const NodeDescription* description : Internal(entity).NodeSet().Matched()) OnNodeAdded(entity, *description);
}

void GroupComponent::OnDetach(IEntity& entity) {
  Leave(entity);
  Internal(entity).RemoveListener(*this);
}

void GroupComponent::OnNodeAdded(IEntity& entity, const NodeDescription& description) {
  if (Row* row = memberIndex.Find(&description)) (*row)->Add(entity);
}

void GroupComponent::OnNodeRemoved(IEntity& entity, const NodeDescription& description) {
  if (Row* row = memberIndex.Find(&description)) (*row)->Remove(entity);
}

void GroupComponent::OnEntityDeleted(IEntity& entity) { Leave(entity); }

void GroupComponent::Leave(IEntity& entity) {
  for (const NodeDescription* description : Internal(entity).NodeSet().Matched()) OnNodeRemoved(entity, *description);
  Members.Remove(entity);
}

std::shared_ptr<GroupComponent> GroupRegistry::GetOrCreate(const ClassInfo& group, EntityId key, MakeGroup make) {
  constexpr std::size_t most = 500'000;  // keys come from the network, too
  if (groups.size() >= most && !groups.contains({&group, key})) throw InvalidOperationError("too many groups");
  auto& found = groups[{&group, key}];
  if (found) return found;
  if (make) {
    found.reset(make(key));
  } else if (group.MakeKeyed && group.Is(ClassOf<GroupComponent>())) {  // the class may come from the network
    found.reset(static_cast<GroupComponent*>(group.MakeKeyed(key)));
  } else {
    groups.erase({&group, key});
    throw GroupConstructorMissingException(group);
  }
  return found;
}

std::shared_ptr<GroupComponent> GroupRegistry::GetShared(std::shared_ptr<GroupComponent> component) {
  auto& found = groups[{&ClassOf(*component), component->Key}];
  if (!found) found = std::move(component);
  return found;
}

}  // namespace game
