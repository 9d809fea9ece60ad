#pragma once

#include "framework/entities/entity_internal.h"

namespace game {

class IConfigNode;
class IEntityRegistry;
class ITemplate;
class ITemplateRegistry;

/// Links an entity to its template, and to a configuration path or document.
class EntityConfig {
 public:
  std::shared_ptr<ITemplate> Template;
  std::string PathText;                 // the given path, which the template can replace or extend
  std::shared_ptr<IConfigNode> Source;  // used if the path is empty

  bool HasPath() const { return !PathText.empty(); }
  std::string Path() const;                        // throws ConfigPathMissingException
  std::shared_ptr<IConfigNode> GetConfig() const;  // null without path and source
};

/// Creates an entity. By default, the entity gets the next free id and the name of its template.
class EntityBuilder {
 public:
  EntityBuilder(Engine& engine, IEntityRegistry& registry, ITemplateRegistry* templates);

  EntityBuilder& SetId(EntityId id);
  EntityBuilder& SetName(std::string_view name);
  EntityBuilder& SetTemplate(std::shared_ptr<ITemplate> value);
  EntityBuilder& SetTemplateByType(const ClassInfo& type);
  EntityBuilder& SetTemplateSource(std::shared_ptr<IConfigNode> source);
  EntityBuilder& SetConfigPath(std::string_view path);
  EntityBuilder& SetConfig(std::shared_ptr<EntityConfig> config);  // replaces template, path and source
  std::shared_ptr<IEntity> Build(bool addToRegistry);              // throws EntityAlreadyRegisteredException

 private:
  friend class EntityCopier;
  std::shared_ptr<EntityConfig> ResolveConfig() const;
  void Register(const std::shared_ptr<IEntity>& entity);

  Engine& engine;
  IEntityRegistry& registry;
  ITemplateRegistry* templates;
  std::optional<EntityId> id;
  std::optional<std::string> name, configPath;
  std::shared_ptr<ITemplate> entityTemplate;
  std::shared_ptr<IConfigNode> templateSource;
  std::shared_ptr<EntityConfig> config;
};

/// Copies an entity. The copy has the same template, configuration and component objects.
class EntityCopier {
 public:
  IEntity& Copy(std::string_view name, IEntity& source, EntityBuilder builder);
};

}  // namespace game
