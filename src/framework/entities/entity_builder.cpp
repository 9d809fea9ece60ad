/*
 * Creates entities and links them to their configuration. The setters collect optional values, and
 * Build fills the gaps, constructs the entity and registers it on request. EntityCopier uses the
 * same builder, but delays registration until the components are in place.
 */
#include "framework/entities/entity_builder.h"

#include "framework/engine/engine.h"
#include "framework/engine/entity.h"
#include "framework/entities/template_registry.h"
#include "framework/exceptions.h"

namespace game {

// The template has the last word on the path; without a template the given text is returned
// unchanged.
std::string EntityConfig::Path() const {
  if (!HasPath()) throw ConfigPathMissingException(Template ? &Template->TemplateType() : nullptr);
  return Template ? Template->ResolveConfigPath(PathText) : PathText;
}

std::shared_ptr<IConfigNode> EntityConfig::GetConfig() const {
  // A path wins over Source, and the document is requested from the provider on each call.
  return HasPath() ? Injected<IConfigProvider>()->GetConfig(Path()) : Source;
}

EntityBuilder::EntityBuilder(Engine& engine, IEntityRegistry& registry, ITemplateRegistry* templates)
    : engine(engine), registry(registry), templates(templates) {}

EntityBuilder& EntityBuilder::SetId(EntityId value) { return id = value, *this; }
EntityBuilder& EntityBuilder::SetName(std::string_view value) { return name = value, *this; }
EntityBuilder& EntityBuilder::SetTemplate(std::shared_ptr<ITemplate> value) {
  return entityTemplate = std::move(value), *this;
}
EntityBuilder& EntityBuilder::SetTemplateByType(const ClassInfo& type) {
  // A builder made without a registry can still take a template object through SetTemplate.
  if (!templates) ThrowNullReference("template registry");
  return SetTemplate(templates->GetTemplate(type));
}
EntityBuilder& EntityBuilder::SetTemplateSource(std::shared_ptr<IConfigNode> source) {
  return templateSource = std::move(source), *this;
}
EntityBuilder& EntityBuilder::SetConfigPath(std::string_view path) { return configPath = path, *this; }
EntityBuilder& EntityBuilder::SetConfig(std::shared_ptr<EntityConfig> value) {
  return config = std::move(value), *this;
}

std::shared_ptr<IEntity> EntityBuilder::Build(bool addToRegistry) {
  // Starts at 4294967296, above every 32-bit id, so generated ids cannot meet those from
  // ConfigEntityIds::IdForPath.
  static EntityId nextId = EntityId{1} << 32;  // shared by all engines of the process
  // The generated id, name and configuration stay in the builder, so a second Build would repeat
  // them. Use a new builder for each entity.
  if (!id) id = nextId++;
  if (!name) name = entityTemplate ? entityTemplate->Name() : std::to_string(*id);
  if (!config && entityTemplate) config = ResolveConfig();
  auto entity = std::make_shared<Entity>(engine, *id, *name, config);
  if (addToRegistry) Register(entity);
  return entity;
}

void EntityBuilder::Register(const std::shared_ptr<IEntity>& entity) {
  // Must come first: if the id is already taken this throws, and the entity does not get the
  // component that marks it as registered.
  registry.AddEntity(entity);
  entity->AddComponentOf<EntityRegisteredComponent>();
}

std::shared_ptr<EntityConfig> EntityBuilder::ResolveConfig() const {
  auto resolved = std::make_shared<EntityConfig>();
  resolved->Template = entityTemplate;
  if (configPath) {
    resolved->PathText = *configPath;
  } else {
    resolved->Source = templateSource;
  }
  return resolved;
}

IEntity& EntityCopier::Copy(std::string_view name, IEntity& source, EntityBuilder builder) {
  IEntityInternal& original = Internal(source);
  builder.SetName(name).SetConfig(original.Config());
  // Stays unregistered for now, so the registry receives the copy only with its components.
  std::shared_ptr<IEntity> copy = builder.Build(false);
  for (const ClassInfo* type : original.ComponentTypes()) {
    // Register adds this component to the copy itself. The others are the same objects as in the
    // source, so a change to one shows in both entities.
    if (type != &ClassOf<EntityRegisteredComponent>())
      Internal(*copy).AddComponentInternal(original.ShareComponent(*type));
  }
  builder.Register(copy);
  return *copy;
}

}  // namespace game
