/*
 * Keeps the entities of a group with an index of them by node description, and hands out one
 * shared object per class and key. Attaching the component enters the entity and makes the group
 * its listener; node changes then update the index until a detach or the entity's deletion takes
 * it out. The registry creates groups on demand and drops those that only it still holds.
 */
#include "framework/group.h"

#include <bit>

#include "framework/engine/engine_parts.h"
#include "framework/exceptions.h"

namespace game {

// The entity receives the registry's object for this class and key, which need not be the object
// returned here.
GroupComponent& GroupComponent::AddTo(IEntity& entity) {
  auto& groups = *EntityRoot::Current().GetEngine().GetParts().Groups;
  entity.AddComponent(groups.GetOrCreate(ClassOf(*this), Key));
  return *this;
}

void GroupComponent::RemoveFrom(IEntity& entity) { entity.RemoveComponent(ClassOf(*this)); }

const EntitySet& GroupComponent::MembersMatching(const NodeDescription& description) {
  if (description.IsEmpty) throw EmptyDescriptionException();
  Row& row = memberIndex[&description];
  // Filled from all members once; after that, the listener functions keep it current.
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
  // The entity may match nodes already, so these are entered as if they were new.
  for (const NodeDescription* description : Internal(entity).NodeSet().Matched()) OnNodeAdded(entity, *description);
}

void GroupComponent::OnDetach(IEntity& entity) {
  Leave(entity);
  Internal(entity).RemoveListener(*this);
}

void GroupComponent::OnNodeAdded(IEntity& entity, const NodeDescription& description) {
  // A description without a row is skipped; its row is built from `Members` at the first request.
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

static constexpr std::size_t MostGroups = 500'000;  // limited, because the server can send any keys

/// Removes groups without members whenever the number of groups has doubled, because each battle creates new groups.
template <class Groups>
static void ForgetUnused(Groups& groups) {
  constexpr std::size_t few = 64;
  // Cleans up at 64, 128, 256 and so on, and from 500,000 at every new group.
  if (groups.size() < few || (groups.size() < MostGroups && !std::has_single_bit(groups.size()))) return;
  // A count of 1 means that only this map holds the group.
  std::erase_if(groups, [](const auto& entry) { return entry.second.use_count() == 1; });
}

std::shared_ptr<GroupComponent> GroupRegistry::GetOrCreate(const ClassInfo& group, EntityId key, MakeGroup make) {
  if (auto known = groups.find({&group, key}); known != groups.end()) return known->second;
  ForgetUnused(groups);
  if (groups.size() >= MostGroups) throw InvalidOperationError("too many groups");
  if (!make && (!group.MakeKeyed || !group.Is(ClassOf<GroupComponent>()))) {  // the server may have sent another class
    throw GroupConstructorMissingException(group);
  }
  std::shared_ptr<GroupComponent> created(make ? make(key) : static_cast<GroupComponent*>(group.MakeKeyed(key)));
  groups.emplace(Identity{&group, key}, created);
  return created;
}

// The component must not be null. The object registered first wins; a later one with the same
// class and key is not stored.
std::shared_ptr<GroupComponent> GroupRegistry::GetShared(std::shared_ptr<GroupComponent> component) {
  auto& found = groups[{&ClassOf(*component), component->Key}];
  if (!found) found = std::move(component);
  return found;
}

}  // namespace game
