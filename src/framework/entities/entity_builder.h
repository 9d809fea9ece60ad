#pragma once

#include "framework/entities/entity_internal.h"

namespace game {

class IConfigNode;
class IEntityRegistry;
class ITemplate;
class ITemplateRegistry;

/// Ties an entity to its template, and to a configuration path or a configuration document.
class EntityConfig {
 public:
  std::shared_ptr<ITemplate> Template;
  std::string PathText;                 // as it was given: the template may replace it or append to it
  std::shared_ptr<IConfigNode> Source;  // used when the path is empty

  bool HasPath() const { return !PathText.empty(); }
  std::string Path() const;                        // ConfigPathMissingException
  std::shared_ptr<IConfigNode> GetConfig() const;  // none without path and source
};

/// Makes one entity. What is not set gets its usual value: the next free id, the template's name.
class EntityBuilder {
 public:
  EntityBuilder(Engine& engine, IEntityRegistry& registry, ITemplateRegistry* templates);

  EntityBuilder& SetId(EntityId id);
  EntityBuilder& SetName(std::string_view name);
  EntityBuilder& SetTemplate(std::shared_ptr<ITemplate> value);
  EntityBuilder& SetTemplateByType(const ClassInfo& type);
  EntityBuilder& SetTemplateSource(std::shared_ptr<IConfigNode> source);
  EntityBuilder& SetConfigPath(std::string_view path);
  EntityBuilder& SetConfig(std::shared_ptr<EntityConfig> config);  // in place of template, path and source
  std::shared_ptr<IEntity> Build(bool addToRegistry);              // EntityAlreadyRegisteredException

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

/// Makes an entity with the template, the configuration and the component objects of another one.
class EntityCopier {
 public:
  IEntity& Copy(std::string_view name, IEntity& source, EntityBuilder builder);
};

}  // namespace game
