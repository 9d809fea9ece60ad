#pragma once

#include "framework/entities/entity_internal.h"
#include "framework/needs/config.h"
#include "framework/template.h"

namespace game {

/// One component that a template declares.
struct ComponentDeclaration {
  const ClassInfo* ComponentType = nullptr;
  IEntity::MakeComponent Make = nullptr;
  std::optional<std::string> ConfigKey;  // where its configuration stands in that of the entity
  bool Optional = false, AutoAdd = false;
};

/// A kind of entity.
class ITemplate {
 public:
  virtual ~ITemplate() = default;
  virtual std::int64_t Id() const = 0;
  virtual const std::string& Name() const = 0;                          // the class's name without "Template"
  virtual std::vector<const ComponentDeclaration*> Declarations() = 0;  // inherited ones too
  virtual const ClassInfo& TemplateType() const = 0;
  virtual bool HasConfigPath() const = 0;
  virtual std::string ResolveConfigPath(std::string_view path) const = 0;
  virtual bool DeclaresComponent(const ClassInfo& type) = 0;
  virtual const ComponentDeclaration& ComponentDeclarationOf(
      const ClassInfo& type) = 0;  // ComponentDeclarationNotFoundException
  virtual const std::vector<const ClassInfo*>& AutoAddedComponents() = 0;
};

class ITemplateRegistry {
 public:
  using MakeSample = void (*)();  // constructs one object of the class, so that its fields report

  virtual ~ITemplateRegistry() = default;
  virtual std::shared_ptr<ITemplate> TemplateFor(std::int64_t id) = 0;            // TemplateNotFoundException
  virtual std::shared_ptr<ITemplate> GetTemplate(const ClassInfo& type) = 0;      // the same
  virtual std::shared_ptr<ITemplate> FindByName(std::string_view className) = 0;  // none for an unknown name
  virtual void Register(const ClassInfo& type, MakeSample make) = 0;              // and the templates it derives from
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

/// Makes components from what the entity's template says of them.
class TemplateComponentFactory : public IComponentFactory {
 public:
  bool CanCreate(const ClassInfo& type, IEntity& entity) override;
  std::shared_ptr<IComponent> Create(const ClassInfo& type, IEntity& entity) override;

 protected:
  virtual bool CanCreate(const ComponentDeclaration& declaration, IEntityInternal& entity) = 0;
  virtual std::shared_ptr<IComponent> Create(const ComponentDeclaration& declaration, IEntityInternal& entity) = 0;
};

/// Makes components from the configuration of their entity.
class ConfigComponentFactory : public TemplateComponentFactory {
 protected:
  bool CanCreate(const ComponentDeclaration& declaration, IEntityInternal& entity) override;
  std::shared_ptr<IComponent> Create(const ComponentDeclaration& declaration, IEntityInternal& entity) override;
};

/// A registered template class.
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

  void AddDeclarations(std::span<const ComponentDeclaration> declarations);  // DuplicateComponentDeclarationException
  std::size_t OwnCount = 0;  // of the declarations, those of the class itself and not of its parts
  void JoinParents();        // from now on they tell it when they change

 private:
  using DeclarationTable = OrderedMap<const ClassInfo*, const ComponentDeclaration*>;
  const DeclarationTable& AllDeclarations();

  const ClassInfo& type;
  const std::int64_t id;
  const std::string name, configPath;
  const ConfigPathMode configPathMode;
  const Parents parents;                // those above it, too
  std::vector<TemplateInfo*> children;  // all below it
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

/// Lets a configuration document name a template by its id.
class TemplateReferenceConverter : public IYamlTypeConverter {
 public:
  explicit TemplateReferenceConverter(ITemplateRegistry& registry) : registry(registry) {}
  bool Accepts(const std::type_info& type) const override;  // std::shared_ptr<ITemplate>
  void Read(const ConfigValue& source, void* value) override;
  ConfigValue Write(const void* value) override;  // NotSupportedError

 private:
  ITemplateRegistry& registry;
};

}  // namespace game
