/*
 * Learns the declarations of template classes by constructing a sample object and recording what
 * its fields report. Register turns the recording into one TemplateInfo for each class of the
 * lineage, bases first, and RegisterPart adds further declarations to a class that is already
 * registered. TemplateInfo merges its own declarations with those of its parents on demand. The
 * component factories then look up the declaration through an entity's template and build the
 * component from the entity's configuration.
 */
#include "framework/entities/template_registry.h"

#include "framework/entities/entity_builder.h"
#include "framework/exceptions.h"

namespace game {
namespace {

/// Records what the constructors of a template object report: the id and the declarations of each class, bases first.
struct Recording {
  struct Level {
    std::int64_t Id;
    std::string ConfigPath;
    ConfigPathMode Mode;
    std::vector<ComponentDeclaration> Declarations;
  };
  std::vector<Level> Levels;

  // Field constructors find the recording through the static pointer, since they get no other link
  // to it. It is cleared on failure too, or it would point to a destroyed object.
  explicit Recording(ITemplateRegistry::MakeSample make) {
    current = this;
    try {
      make();
    } catch (...) {
      current = nullptr;
      throw;
    }
    current = nullptr;
  }
  static inline Recording* current = nullptr;
};

using Classes = std::vector<const ClassInfo*>;

bool IsTemplate(const ClassInfo& type) {
  return &type != &ClassOf<IEntityTemplate>() && type.Is(ClassOf<IEntityTemplate>());
}

/// Lists the template classes that a class derives from, then the class itself, in the order of construction.
void AddLineage(const ClassInfo& type, Classes& lineage) {
  // For C derived from B derived from A this gives A, B, C. C++ constructs bases in the same
  // order, which lets Register pair the recorded levels with the classes by position.
  for (const ClassInfo* base : type.DirectBases()) {
    if (IsTemplate(*base)) AddLineage(*base, lineage);
  }
  lineage.push_back(&type);
}

std::string NameOf(const ClassInfo& type) {
  constexpr std::string_view suffix = "Template";
  std::string_view name = type.Name;
  if (name.ends_with(suffix)) name.remove_suffix(suffix.size());
  return std::string(name);
}

}  // namespace

TemplateId::TemplateId(std::int64_t id, std::string_view configPath, ConfigPathMode mode) {
  // Starts a new level for the class under construction. Without a recording nothing happens, so
  // template objects can also be constructed outside registration.
  if (Recording::current) Recording::current->Levels.push_back({id, std::string(configPath), mode, {}});
}

TemplateField::TemplateField(const ClassInfo& type, IComponent* (*make)(), std::optional<std::string_view> configKey,
                             DeclareOptions options) {
  if (!Recording::current) return;
  // A field is added to the level begun last. The TemplateId must therefore precede the other
  // fields of its class, or they would be counted to the base class.
  if (Recording::current->Levels.empty())
    throw InvalidOperationError("the first field of a template class must be its TemplateId");
  auto has = [&](DeclareOptions option) { return (static_cast<int>(options) & static_cast<int>(option)) != 0; };
  Recording::current->Levels.back().Declarations.push_back(
      {&type, make, configKey ? std::optional<std::string>(*configKey) : std::nullopt, has(DeclareOptions::Optional),
       has(DeclareOptions::AutoAdd)});
}

TemplateInfo::TemplateInfo(const ClassInfo& type, std::int64_t id, std::string configPath, ConfigPathMode mode,
                           Parents parentsAbove)
    : type(type),
      id(id),
      name(NameOf(type)),
      configPath(std::move(configPath)),
      configPathMode(mode),
      parents(std::move(parentsAbove)) {}

std::string TemplateInfo::ResolveConfigPath(std::string_view path) const {
  // With the path "units/tank" and a configPath of "/body", Append gives "units/tank/body". In the
  // other case the result is "/body" and the given path is ignored.
  if (configPath.empty()) return std::string(path);
  return configPathMode == Append ? std::string(path) + configPath : configPath;
}

void TemplateInfo::AddDeclarations(std::span<const ComponentDeclaration> declarations) {
  // The merged tables hold pointers into ownDeclarations, so this one and those of the direct and
  // indirect children must be rebuilt. Marking them first also covers declarations added before a
  // duplicate throws.
  dirty = true;
  for (TemplateInfo* child : children) child->dirty = true;
  for (const ComponentDeclaration& declaration : declarations) {
    if (ownDeclarations.Contains(declaration.ComponentType)) {
      throw DuplicateComponentDeclarationException(name, *declaration.ComponentType);
    }
    ownDeclarations.Add(declaration.ComponentType, declaration);
  }
}

void TemplateInfo::JoinParents() {
  // The parents get plain pointers, while the child shares ownership of its parents, so there is
  // no ownership cycle.
  for (auto& parent : parents) parent->children.push_back(this);
}

const TemplateInfo::DeclarationTable& TemplateInfo::AllDeclarations() {
  // Rebuilds the table only after a change. If this class declares X and Y and its parent declares
  // Y and Z, the result has X from here, and Y and Z from the parent.
  if (!std::exchange(dirty, false)) return allDeclarations;
  allDeclarations.clear();
  for (auto& [component, declaration] : ownDeclarations) allDeclarations.Add(component, &declaration);
  for (auto& parent : parents) {  // the declarations of parents take precedence
    for (auto& [component, declaration] : parent->AllDeclarations()) allDeclarations[component] = declaration;
  }
  return allDeclarations;
}

const ComponentDeclaration& TemplateInfo::ComponentDeclarationOf(const ClassInfo& component) {
  auto* found = AllDeclarations().Find(&component);
  if (!found) throw ComponentDeclarationNotFoundException(component, name);
  return **found;
}

const std::vector<const ClassInfo*>& TemplateInfo::AutoAddedComponents() {
  if (!autoAdded) {
    autoAdded.emplace();
    for (auto& [component, declaration] : AllDeclarations()) {
      if (declaration->AutoAdd) autoAdded->push_back(component);
    }
    // Sorts by class name, so the order does not depend on where in the lineage a component was
    // declared.
    std::stable_sort(autoAdded->begin(), autoAdded->end(),
                     [](const ClassInfo* a, const ClassInfo* b) { return a->Name < b->Name; });
  }
  return *autoAdded;
}

std::shared_ptr<ITemplate> TemplateRegistry::TemplateFor(std::int64_t id) {
  auto found = templates.find(id);
  if (found == templates.end()) throw TemplateNotFoundException(id);
  return found->second;
}

std::shared_ptr<ITemplate> TemplateRegistry::GetTemplate(const ClassInfo& type) {
  auto found = ids.find(&type);
  if (found == ids.end()) throw TemplateNotFoundException(type);
  return templates.at(found->second);
}

std::shared_ptr<ITemplate> TemplateRegistry::FindByName(std::string_view className) {
  // Compares the full class name, unlike Name(): "TankTemplate" can match a class that "Tank" does
  // not.
  for (auto& [id, info] : templates) {
    if (info->TemplateType().Name == className) return info;
  }
  return nullptr;
}

void TemplateRegistry::Register(const ClassInfo& type, MakeSample make) {
  if (type.Is(ClassOf<TemplatePartMarker>())) throw TemplatePartRegistrationException(type);
  if (ids.count(&type)) return;
  Classes lineage;
  AddLineage(type, lineage);
  const Recording recording(make);
  // Levels and classes are matched by index below, so a class without a TemplateId, or with two,
  // would shift the pairs.
  if (recording.Levels.size() != lineage.size()) {
    throw InvalidOperationError("each base class of template " + std::string(type.Name) + " must have one TemplateId");
  }
  for (std::size_t i = 0; i < lineage.size(); ++i) {
    const Recording::Level& level = recording.Levels[i];
    // A base may have been registered already through another derived template.
    if (ids.count(lineage[i])) continue;
    if (templates.count(level.Id)) throw DuplicateTypeIdException(*lineage[i]);
    Classes above;
    AddLineage(*lineage[i], above);
    above.pop_back();
    TemplateInfo::Parents parents;
    // The lineage runs from bases to derived classes, so each parent already has its entry here.
    for (const ClassInfo* parent : above) parents.push_back(templates.at(ids.at(parent)));
    auto info = std::make_shared<TemplateInfo>(*lineage[i], level.Id, level.ConfigPath, level.Mode, std::move(parents));
    info->AddDeclarations(level.Declarations);
    info->OwnCount = level.Declarations.size();
    // Comes after AddDeclarations, because if that throws, info is destroyed and the parents must
    // not keep a pointer to it.
    info->JoinParents();
    templates.emplace(level.Id, std::move(info));
    ids.emplace(lineage[i], level.Id);
  }
}

void TemplateRegistry::RegisterPart(const ClassInfo& type, MakeSample make) {
  if (!type.Is(ClassOf<TemplatePartMarker>())) throw MissingTemplatePartMarkerException(type);
  Classes bases = type.DirectBases();
  std::erase(bases, &ClassOf<TemplatePartMarker>());
  if (bases.size() != 1) throw TemplatePartException(type);
  if (!IsTemplate(*bases[0])) throw TemplatePartException(type, bases[0]);
  auto found = ids.find(bases[0]);
  if (found == ids.end()) throw TemplateNotFoundException(*bases[0]);
  TemplateInfo& extended = *templates.at(found->second);
  // The part has no TemplateId of its own: its declarations follow those of the class that it extends.
  const Recording recording(make);
  // A different id in the last level shows that the part has brought its own TemplateId.
  if (recording.Levels.back().Id != extended.Id()) throw TemplatePartException(type, bases[0]);
  // The sample repeats the declarations of the extended class before those of the part. If the
  // class has 3 and the sample reports 5, only the last 2 are added. OwnCount excludes other
  // parts, so parts can be registered in any order.
  extended.AddDeclarations(std::span(recording.Levels.back().Declarations).subspan(extended.OwnCount));
}

bool TemplateComponentFactory::CanCreate(const ClassInfo& type, IEntity& entity) {
  auto& config = Internal(entity).Config();
  // The checks run from left to right: ComponentDeclarationOf throws for an undeclared component,
  // so DeclaresComponent has to come first.
  return config && config->Template && config->Template->DeclaresComponent(type) &&
         CanCreate(config->Template->ComponentDeclarationOf(type), Internal(entity));
}

std::shared_ptr<IComponent> TemplateComponentFactory::Create(const ClassInfo& type, IEntity& entity) {
  auto& config = Internal(entity).Config();
  if (!config || !config->Template) ThrowNullReference("template of " + entity.ToText());
  return Create(config->Template->ComponentDeclarationOf(type), Internal(entity));
}

bool ConfigComponentFactory::CanCreate(const ComponentDeclaration& declaration, IEntityInternal&) {
  return declaration.ConfigKey.has_value();
}

std::shared_ptr<IComponent> ConfigComponentFactory::Create(const ComponentDeclaration& declaration,
                                                           IEntityInternal& entity) {
  // Requires that CanCreate returned true, because the entity's configuration and the key are
  // dereferenced without a check.
  const EntityConfig& config = *entity.Config();
  const std::string& key = *declaration.ConfigKey;
  std::shared_ptr<IConfigNode> node = config.GetConfig();
  if (!node) ThrowNullReference("configuration of " + entity.ToText());
  if (!declaration.Make) ThrowInvalidCast(declaration.ComponentType->Rtti, typeid(Described));
  std::shared_ptr<IComponent> component(declaration.Make());
  // An optional component without its key keeps the values it was made with. For a required one,
  // reading goes on and a failure is reported with the key and the path.
  if (declaration.Optional && !node->HasKey(key)) return component;
  try {
    node->Get(key)->ReadInto(dynamic_cast<Described&>(*component));
  } catch (...) {
    throw Error("component " + std::string(declaration.ComponentType->Name) + " of " + entity.ToText() +
                    " cannot be read from \"" + key + "\" in " +
                    (config.HasPath() ? config.Path() : std::string("its own configuration")),
                std::current_exception());
  }
  return component;
}

bool TemplateReferenceConverter::Accepts(const std::type_info& type) const {
  return type == typeid(std::shared_ptr<ITemplate>);
}

void TemplateReferenceConverter::Read(const ConfigValue& source, void* value) {
  const std::string* text = source.Text();
  if (!text) throw InvalidCastError("expected the id of a template");
  *static_cast<std::shared_ptr<ITemplate>*>(value) = registry.TemplateFor(ParseInt64(*text));
}

ConfigValue TemplateReferenceConverter::Write(const void*) {
  throw NotSupportedError("templates cannot be written to documents");
}

}  // namespace game
