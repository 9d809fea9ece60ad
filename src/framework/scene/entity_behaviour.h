#pragma once

#include "framework/entities/entity_internal.h"

namespace game {

class IConfigNode;
class IEngine;

/// Binds an entity to a game object. The components of the object and of its children become components of the entity.
///
/// With EnableScoped, the behaviour creates its own entity, which exists while the behaviour is enabled. Otherwise,
/// call AttachEntity.
class EntityBehaviour : public Behaviour {
 public:
  std::string TemplateTypeName;  // used if TemplateNumber is 0
  std::int64_t TemplateNumber = 0;
  std::string ConfigPath;
  bool EnableScoped = false;
  FIELDS(Behaviour, TemplateTypeName, TemplateNumber, ConfigPath, EnableScoped)

  std::shared_ptr<IEntity> Entity;
  bool Started = false, Waiting = false;

  void Awake() override { EnsureSingle(); }
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

  void AttachEntity(IEntity& entity);  // throws EntityAlreadyAttachedException
  void DetachEntity();                 // removes the object's components from the entity, but keeps the entity
  void DeleteEntity();
  void ClearEntity() { Entity = nullptr; }
  void CreateEntity();  // before the engine runs, the scene's IEntityStarter creates the entity later
  void CreateFromTemplate(IEngine& engine);
  void StartEntity();
  std::int64_t TemplateId();

  /// Removes the object's components from the entity, before the object is destroyed.
  void NotifyDetached();
  static void NotifyDetachedOn(const Ref<GameObject>& object);

  template <class G>
  void JoinGroup(const IEntity& key) {
    if (!Entity) ThrowNullReference("the behaviour's entity");
    Entity->JoinGroup<G>(key);
  }
  template <class G>
  void JoinGroupInSubtree(const IEntity& key) {  // this behaviour and those of all children
    for (const Ref<EntityBehaviour>& behaviour : SubtreeBehaviours()) behaviour->JoinGroup<G>(key);
  }

 private:
  void EnsureSingle() const;  // throws DuplicateEntityBehaviourException
  void StartOrWait();
  Ref<EntityBehaviour> FindWaitingAncestor() const;
  std::vector<Ref<EntityBehaviour>> TakeWaitingDescendants();
  void ReleaseWaitingDescendants();
  std::vector<Ref<EntityBehaviour>> SubtreeBehaviours();

  void EachComponent(GameObject& object, void (EntityBehaviour::*action)(const Ref<IComponent>&));
  void AddComponent(const Ref<IComponent>& component);
  void RemoveComponentIfPresent(const Ref<IComponent>& component);

  std::vector<Ref<EntityBehaviour>> waitingDescendants;  // behaviours below that start after this one
};

/// Creates the entities of behaviours that were enabled before the engine started.
struct IEntityStarter {
  virtual void Add(const Ref<EntityBehaviour>& behaviour) = 0;

 protected:
  ~IEntityStarter() = default;
};

/// Fills a component from the configuration of its entity before it is added.
struct ComponentConfigurator {
  // False if the configuration has no values for the component.
  static bool Configure(IEntityInternal& entity, Described& component);
  static void ApplyProperties(Described& component, IConfigNode& node);
};

}  // namespace game
