/*
 * Ties the life of an entity to a scene behaviour. Enabling leads through StartOrWait to
 * StartEntity, which creates the entity from a template or by name, or hands the behaviour to a
 * starter if the engine is not running. AttachEntity then adds the components of the object and
 * its children, configured first where the template has values for them. Started, Waiting and the
 * list of waiting descendants keep outer entities ahead of inner ones. Disabling deletes the
 * entity if EnableScoped is set; otherwise it stays until it is detached or deleted.
 */
#include "framework/scene/entity_behaviour.h"

#include "framework/engine/engine.h"
#include "framework/entities/template_registry.h"
#include "framework/exceptions.h"
#include "framework/injected.h"
#include "framework/needs/text_source.h"

namespace game {
namespace {

Injected<IEngineService> engineService;
Injected<IEngineInternal> engineState;
Injected<ITemplateRegistry> templateRegistry;

// Checked before the engine is used on disabling or destruction, as the engine may be absent or
// stopped by then.
bool IsEngineRunning() { return engineState && engineState->IsRunning(); }

}  // namespace

void EntityBehaviour::EnsureSingle() const {
  if (GetComponents<EntityBehaviour>().size() > 1) throw DuplicateEntityBehaviourException(Name());
}

void EntityBehaviour::OnEnable() {
  // Without EnableScoped, enabling creates nothing, and an entity has to be attached from
  // elsewhere.
  if (EnableScoped) StartOrWait();
}

/// Creates the entity now or later. Entities of nested objects are created from the outside in, even if the inner
/// object was enabled first.
void EntityBehaviour::StartOrWait() {
  // A delayed retry ends here if the behaviour has started or been disabled in the meantime.
  if (Started || !IsActiveAndEnabled()) return;
  auto ancestor = FindWaitingAncestor();
  if (!ancestor) return StartEntity();
  Waiting = true;
  // Each retry registers again, so the old entry is removed first to keep one per descendant.
  std::erase(ancestor->waitingDescendants, Ref<EntityBehaviour>(this));
  ancestor->waitingDescendants.push_back(this);
  // Tries again later, because the ancestor may be disabled without notice.
  InvokeAfter(0, &EntityBehaviour::StartOrWait);
}

Ref<EntityBehaviour> EntityBehaviour::FindWaitingAncestor() const {
  for (auto above = GetTransform()->Parent(); above; above = above->Parent()) {
    auto behaviour = above->GetComponent<EntityBehaviour>();
    // Only an ancestor that is still going to start is worth waiting for. One that has started, is
    // disabled or is not EnableScoped is passed over, and the search goes on upwards.
    if (behaviour && behaviour->EnableScoped && behaviour->Enabled() && !behaviour->Started &&
        above->GetGameObject()->ActiveInHierarchy()) {
      return behaviour;
    }
  }
  return nullptr;
}

void EntityBehaviour::StartEntity() {
  if (Started) return;
  // Set before the creation, so that a nested call returns at once and objects enabled meanwhile
  // do not wait for this one.
  Started = true;
  Waiting = false;
  try {
    CreateEntity();
  } catch (...) {
    // Started stays true after a failure, so the descendants no longer find this behaviour as an
    // ancestor to wait for.
    ReleaseWaitingDescendants();
    throw;
  }
  for (auto& descendant : TakeWaitingDescendants()) {
    // Checked again, because the start of an earlier descendant may have started, disabled or
    // destroyed this one.
    if (descendant && descendant->Waiting) Guarded(descendant, [&] { descendant->StartEntity(); });
  }
}

std::vector<Ref<EntityBehaviour>> EntityBehaviour::TakeWaitingDescendants() {
  // The list is emptied first, so descendants that register during the loop of the caller go into
  // a new list.
  auto waiting = std::exchange(waitingDescendants, {});
  std::erase_if(waiting, [](const Ref<EntityBehaviour>& d) { return !d || !d->Waiting || !d->IsActiveAndEnabled(); });
  return waiting;
}

/// Lets the waiting descendants look for another ancestor, or start without one.
void EntityBehaviour::ReleaseWaitingDescendants() {
  for (auto& descendant : TakeWaitingDescendants()) {
    Guarded(descendant, [&] { descendant->StartOrWait(); });
  }
}

void EntityBehaviour::CreateEntity() {
  if (IsEngineRunning()) {
    CreateFromTemplate(engineService->GetEngine());
  } else if (auto starter = FindObjectOfType<IEntityStarter>()) {
    starter->Add(this);
  } else {
    Debug::LogWarning(Name() + " was enabled before the engine ran, and the scene has no starter for its entity", this);
  }
}

void EntityBehaviour::CreateFromTemplate(IEngine& engine) {
  std::int64_t id = TemplateId();
  // Id 0 stands for no template, and the entity then gets only the object's name.
  AttachEntity(id != 0 ? engine.CreateEntityFromTemplateId(id, ConfigPath) : engine.CreateEntity(Name()));
}

std::int64_t EntityBehaviour::TemplateId() {
  // A name that is found is looked up once, as its id is kept in TemplateNumber. An unknown name
  // leaves 0, so the entity is created without a template.
  if (TemplateNumber == 0 && !TemplateTypeName.empty()) {
    if (auto found = templateRegistry->FindByName(TemplateTypeName)) {
      TemplateNumber = found->Id();
    } else {
      Debug::LogError("Unknown template " + TemplateTypeName + " of object " + Name(), this);
    }
  }
  return TemplateNumber;
}

void EntityBehaviour::OnDisable() {
  Started = Waiting = false;
  ReleaseWaitingDescendants();
  // Otherwise the entity outlives the disabling, and OnDestroy takes the components off it.
  if (!EnableScoped) return;
  // A removal handler can enable the behaviour again, which then gets another entity.
  const std::shared_ptr<IEntity> entity = std::exchange(Entity, nullptr);
  if (entity && entity->IsAlive() && IsEngineRunning()) engineService->GetEngine().DeleteEntity(*entity);
}

void EntityBehaviour::OnDestroy() {
  if (!EnableScoped && Entity && Entity->IsAlive() && IsEngineRunning()) NotifyDetached();
}

void EntityBehaviour::AttachEntity(IEntity& entity) {
  if (Entity) throw EntityAlreadyAttachedException(Entity->Name());
  // Must be set before the visit, because AddComponent uses it and EachComponent stops when it is
  // null.
  Entity = entity.Share();
  EachComponent(*GetGameObject(), &EntityBehaviour::AddComponent);
}

void EntityBehaviour::DetachEntity() {
  if (EnableScoped)
    throw InvalidOperationError("the entity of " + Name() + " cannot be detached: it belongs to the behaviour");
  if (!Entity) return;
  // The components go first, since their removal still needs Entity. A dead entity or a stopped
  // engine is only let go.
  if (Entity->IsAlive() && IsEngineRunning()) NotifyDetached();
  Entity = nullptr;
}

void EntityBehaviour::DeleteEntity() {
  if (!Entity) ThrowNullReference("entity");
  // This copy keeps the entity alive during the deletion, even if the member is cleared meanwhile.
  auto entity = Entity;
  engineService->GetEngine().DeleteEntity(*entity);
  Entity = nullptr;
}

/// Visits the components of the object, and of all children without their own entity behaviour. Stops if the entity is
/// detached meanwhile.
void EntityBehaviour::EachComponent(GameObject& object, void (EntityBehaviour::*action)(const Ref<IComponent>&)) {
  for (auto& component : object.GetComponents<IComponent>()) {
    if (!component) continue;
    if (auto* text = dynamic_cast<ITextSource*>(&*component); text && !text->Loaded()) text->Refresh();
    (this->*action)(component);
    if (!Entity) return;
  }
  for (auto& child : object.GetTransform()->Children()) {
    // A child with its own entity behaviour is skipped with its whole subtree, whose components
    // belong to that behaviour.
    if (child && !child->GetComponent<EntityBehaviour>()) EachComponent(*child->GetGameObject(), action);
    if (!Entity) return;
  }
}

void EntityBehaviour::AddComponent(const Ref<IComponent>& component) {
  // Configured before it is added, so the entity receives the component with its values in place.
  if (auto* described = dynamic_cast<Described*>(&*component)) {
    ComponentConfigurator::Configure(Internal(*Entity), *described);
  }
  Entity->AddComponent(KeepBehaviour(Ref<Object>(component.Slot()), &*component));
}

void EntityBehaviour::RemoveComponentIfPresent(const Ref<IComponent>& component) {
  const ClassInfo& type = ClassOf(*component);
  if (Entity->TryGetComponent(type) == &*component)
    Entity->RemoveComponent(type);  // the entity may have a component of this class from another object
}

void EntityBehaviour::NotifyDetached() {
  if (Entity) EachComponent(*GetGameObject(), &EntityBehaviour::RemoveComponentIfPresent);
}

// Removes the components but leaves Entity set, unlike DetachEntity.
void EntityBehaviour::NotifyDetachedOn(const Ref<GameObject>& object) {
  for (auto& behaviour : object->GetComponents<EntityBehaviour>()) behaviour->NotifyDetached();
}

std::vector<Ref<EntityBehaviour>> EntityBehaviour::SubtreeBehaviours() {
  return GetComponentsInChildren<EntityBehaviour>(true);
}

// Returns false and leaves the component unchanged unless the template declares its type with a
// config key and the entity's config contains that key.
bool ComponentConfigurator::Configure(IEntityInternal& entity, Described& component) {
  auto config = entity.Config();
  const ClassInfo& type = ClassOf(component);
  if (!config || !config->HasPath() || !config->Template || !config->Template->DeclaresComponent(type)) return false;
  auto& key = config->Template->ComponentDeclarationOf(type).ConfigKey;
  if (!key) return false;
  auto node = config->GetConfig();
  if (!node->HasKey(*key)) return false;
  ApplyProperties(component, *node->Get(*key));
  return true;
}

void ComponentConfigurator::ApplyProperties(Described& component, IConfigNode& node) {
  for (FieldEntry& field : FieldsOf(component)) {
    std::string key = LowerFirstNaming(field.Name);
    // Fields that the config does not mention keep their current values.
    if (node.HasKey(key)) node.ReadField(key, *field.Kind, field.Value);
  }
}

}  // namespace game
