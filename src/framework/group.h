#pragma once

#include "framework/entities/entity_internal.h"

namespace game {

/// Joins entities that share a key. All members have the same group object. A group class contains only `using
/// GroupComponent::GroupComponent;`, and needs REGISTER in its .cpp.
class GroupComponent : public PlainComponent, public IAttachHook, public IDetachHook, public IEntityListener {
 public:
  explicit GroupComponent(EntityId key) : Key(key) {}
  explicit GroupComponent(const IEntity& entity) : Key(entity.Id()) {}

  const EntityId Key;
  EntitySet Members;

  GroupComponent& AddTo(IEntity& entity);
  void RemoveFrom(IEntity& entity);
  // Throws EmptyDescriptionException for the plain Node.
  const EntitySet& MembersMatching(const NodeDescription& description);
  std::string ToText() const;

  void OnAttach(IEntity& entity) override;
  void OnDetach(IEntity& entity) override;
  void OnNodeAdded(IEntity& entity, const NodeDescription& description) override;
  void OnNodeRemoved(IEntity& entity, const NodeDescription& description) override;
  void OnEntityDeleted(IEntity& entity) override;

 private:
  void Leave(IEntity& entity);
  using Row = std::unique_ptr<EntitySet>;
  FlatMap<const NodeDescription*, Row> memberIndex;  // a row is created at the first request for its description
};

/// Returns the group object for a class and a key.
class IGroupRegistry {
 public:
  using MakeGroup = GroupComponent* (*)(EntityId key);

  virtual ~IGroupRegistry() = default;
  virtual std::shared_ptr<GroupComponent> GetOrCreate(const ClassInfo& group, EntityId key,
                                                      MakeGroup make = nullptr) = 0;
  virtual std::shared_ptr<GroupComponent> GetShared(std::shared_ptr<GroupComponent> component) = 0;
  template <class G>
  std::shared_ptr<G> GetOrCreate(EntityId key) {
    return std::static_pointer_cast<G>(
        GetOrCreate(ClassOf<G>(), key, [](EntityId id) -> GroupComponent* { return new G(id); }));
  }
};

class GroupRegistry : public IGroupRegistry {
 public:
  using IGroupRegistry::GetOrCreate;
  std::shared_ptr<GroupComponent> GetOrCreate(const ClassInfo& group, EntityId key, MakeGroup make = nullptr) override;
  std::shared_ptr<GroupComponent> GetShared(std::shared_ptr<GroupComponent> component) override;

 private:
  struct Identity {
    const ClassInfo* Group;
    EntityId Key;
    auto operator<=>(const Identity&) const = default;
  };
  std::map<Identity, std::shared_ptr<GroupComponent>> groups;
};

}  // namespace game
