#pragma once

#include "framework/entities/entity_internal.h"
#include "framework/needs/config.h"
#include "framework/template.h"

namespace game {

/// Describes a component that a template declares.
struct ComponentDeclaration {
  const ClassInfo* ComponentType = nullptr;
  IEntity::MakeComponent Make = nullptr;
  std::optional<std::string> ConfigKey;  // key of the component's configuration in the entity's document
  bool Optional = false, AutoAdd = false;
};

/// Describes a kind of entity: its components and its configuration path.
class ITemplate {
 public:
  virtual ~ITemplate() = default;
  virtual std::int64_t Id() const = 0;
  virtual const std::string& Name() const = 0;                          // the class's name without "Template"
  virtual std::vector<const ComponentDeclaration*> Declarations() = 0;  // including inherited declarations
  virtual const ClassInfo& TemplateType() const = 0;
  virtual bool HasConfigPath() const = 0;
  virtual std::string ResolveConfigPath(std::string_view path) const = 0;
  virtual bool DeclaresComponent(const ClassInfo& type) = 0;
  virtual const ComponentDeclaration& ComponentDeclarationOf(
      const ClassInfo& type) = 0;  // throws ComponentDeclarationNotFoundException
  virtual const std::vector<const ClassInfo*>& AutoAddedComponents() = 0;
};

class ITemplateRegistry {
 public:
  using MakeSample = void (*)();  // constructs an object of the class, whose fields report their declarations

  virtual ~ITemplateRegistry() = default;
  virtual std::shared_ptr<ITemplate> TemplateFor(std::int64_t id) = 0;            // throws TemplateNotFoundException
  virtual std::shared_ptr<ITemplate> GetTemplate(const ClassInfo& type) = 0;      // throws TemplateNotFoundException
  virtual std::shared_ptr<ITemplate> FindByName(std::string_view className) = 0;  // null for an unknown name
  virtual void Register(const ClassInfo& type, MakeSample make) = 0;              // also registers the base templates
  virtual void RegisterPart(const ClassInfo& type, MakeSample make) = 0;

  template <class T>
  void Register() {
    Register(ClassOf<T>(), [] { [[maybe_unused]] T sample; });
  }
  template <class P>
  void RegisterPart() {
    RegisterPart(ClassOf<P>(), [] { [[maybe_unused]] P sample; });
  }
};

/// Creates the components that the template of an entity declares.
class TemplateComponentFactory : public IComponentFactory {
 public:
  bool CanCreate(const ClassInfo& type, IEntity& entity) override;
  std::shared_ptr<IComponent> Create(const ClassInfo& type, IEntity& entity) override;

 protected:
  virtual bool CanCreate(const ComponentDeclaration& declaration, IEntityInternal& entity) = 0;
  virtual std::shared_ptr<IComponent> Create(const ComponentDeclaration& declaration, IEntityInternal& entity) = 0;
};

/// Creates components from the configuration of their entity.
class ConfigComponentFactory : public TemplateComponentFactory {
 protected:
  bool CanCreate(const ComponentDeclaration& declaration, IEntityInternal& entity) override;
  std::shared_ptr<IComponent> Create(const ComponentDeclaration& declaration, IEntityInternal& entity) override;
};

/// Describes a registered template class.
class TemplateInfo : public ITemplate {
 public:
  using Parents = std::vector<std::shared_ptr<TemplateInfo>>;

  TemplateInfo(const ClassInfo& type, std::int64_t id, std::string configPath, ConfigPathMode mode, Parents parents);
  std::int64_t Id() const override { return id; }
  const std::string& Name() const override { return name; }
  std::vector<const ComponentDeclaration*> Declarations() override { return AllDeclarations().Values(); }
  const ClassInfo& TemplateType() const override { return type; }
  bool HasConfigPath() const override { return !configPath.empty(); }
  std::string ResolveConfigPath(std::string_view path) const override;
  bool DeclaresComponent(const ClassInfo& component) override { return AllDeclarations().Contains(&component); }
  const ComponentDeclaration& ComponentDeclarationOf(const ClassInfo& component) override;
  const std::vector<const ClassInfo*>& AutoAddedComponents() override;

  // Throws DuplicateComponentDeclarationException.
  void AddDeclarations(std::span<const ComponentDeclaration> declarations);
  std::size_t OwnCount = 0;  // number of declarations in the class itself, without its parts
  void JoinParents();        // from now on, the parents report when their declarations change

 private:
  using DeclarationTable = OrderedMap<const ClassInfo*, const ComponentDeclaration*>;
  const DeclarationTable& AllDeclarations();

  const ClassInfo& type;
  const std::int64_t id;
  const std::string name, configPath;
  const ConfigPathMode configPathMode;
  const Parents parents;                // direct and indirect parents
  std::vector<TemplateInfo*> children;  // direct and indirect children
  OrderedMap<const ClassInfo*, ComponentDeclaration> ownDeclarations;
  DeclarationTable allDeclarations;
  bool dirty = true;
  std::optional<std::vector<const ClassInfo*>> autoAdded;
};

class TemplateRegistry : public ITemplateRegistry {
 public:
  using ITemplateRegistry::Register;
  using ITemplateRegistry::RegisterPart;
  std::shared_ptr<ITemplate> TemplateFor(std::int64_t id) override;
  std::shared_ptr<ITemplate> GetTemplate(const ClassInfo& type) override;
  std::shared_ptr<ITemplate> FindByName(std::string_view className) override;
  void Register(const ClassInfo& type, MakeSample make) override;
  void RegisterPart(const ClassInfo& type, MakeSample make) override;

 private:
  std::map<std::int64_t, std::shared_ptr<TemplateInfo>> templates;
  std::map<const ClassInfo*, std::int64_t> ids;
};

/// Reads templates from documents, which name a template by its id.
class TemplateReferenceConverter : public IYamlTypeConverter {
 public:
  explicit TemplateReferenceConverter(ITemplateRegistry& registry) : registry(registry) {}
  bool Accepts(const std::type_info& type) const override;  // only std::shared_ptr<ITemplate>
  void Read(const ConfigValue& source, void* value) override;
  ConfigValue Write(const void* value) override;  // throws NotSupportedError

 private:
  ITemplateRegistry& registry;
};

}  // namespace game
