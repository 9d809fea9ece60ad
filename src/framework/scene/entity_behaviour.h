#pragma once

#include "framework/entities/entity_internal.h"

namespace game {

class IConfigNode;
class IEngine;

/// Binds one entity to one game object and makes the object's components, and those of its children, part of it.
///
/// EnableScoped: the behaviour makes its own entity, which lives while the behaviour is enabled. Otherwise code binds
/// one with AttachEntity.
class EntityBehaviour : public Behaviour {
 public:
  std::string TemplateTypeName;  // used while there is no TemplateNumber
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

  void AttachEntity(IEntity& entity);  // EntityAlreadyAttachedException
  void DetachEntity();                 // its components leave the entity, which lives on
  void DeleteEntity();
  void ClearEntity() { Entity = nullptr; }
  void CreateEntity();  // or waits for the scene's starter while the engine does not run
  void CreateFromTemplate(IEngine& engine);
  void StartEntity();
  std::int64_t TemplateId();

  /// The object's components leave the entity, before the object is destroyed.
  void NotifyDetached();
  static void NotifyDetachedOn(const Ref<GameObject>& object);

  template <class G>
  void JoinGroup(const IEntity& key) {
    if (!Entity) ThrowNullReference("the behaviour's entity");
    Entity->JoinGroup<G>(key);
  }
  template <class G>
  void JoinGroupInSubtree(const IEntity& key) {  // this one and all behaviours below it
    for (const Ref<EntityBehaviour>& behaviour : SubtreeBehaviours()) behaviour->JoinGroup<G>(key);
  }

 private:
  void EnsureSingle() const;  // DuplicateEntityBehaviourException
  void StartOrWait();
  Ref<EntityBehaviour> FindWaitingAncestor() const;
  std::vector<Ref<EntityBehaviour>> TakeWaitingDescendants();
  void ReleaseWaitingDescendants();
  std::vector<Ref<EntityBehaviour>> SubtreeBehaviours();

  void EachComponent(GameObject& object, void (EntityBehaviour::*action)(const Ref<IComponent>&));
  void AddComponent(const Ref<IComponent>& component);
  void RemoveComponentIfPresent(const Ref<IComponent>& component);

  std::vector<Ref<EntityBehaviour>> waitingDescendants;  // started after this one
};

/// The scene object that makes the entities of behaviours that were enabled before the engine ran.
struct IEntityStarter {
  virtual void Add(const Ref<EntityBehaviour>& behaviour) = 0;

 protected:
  ~IEntityStarter() = default;
};

/// Fills a component from the configuration of its entity before it is added.
struct ComponentConfigurator {
  static bool Configure(IEntityInternal& entity, Described& component);  // false: nothing is configured for it
  static void ApplyProperties(Described& component, IConfigNode& node);
};

}  // namespace game
