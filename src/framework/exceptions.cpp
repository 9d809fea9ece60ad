#include "framework/exceptions.h"

#include "framework/entity.h"
#include "framework/handlers/handler.h"

namespace game {
namespace {

std::string Join(std::initializer_list<std::string_view> parts) {
  std::string text;
  for (std::string_view part : parts) text += part;
  return text;
}

}  // namespace

// clang-format off
ComponentAlreadyPresentException::ComponentAlreadyPresentException(const IEntity& entity, const ClassInfo& type) : Error(Join({"component ", type.Name, " of entity ", entity.ToText()})) {}
ComponentNotFoundException::ComponentNotFoundException(const IEntity& entity, const ClassInfo& type) : Error(Join({"component ", type.Name, " of entity ", entity.ToText()})) {}
EntityAlreadyRegisteredException::EntityAlreadyRegisteredException(const IEntity& entity) : Error("entity is registered already: " + entity.ToText()) {}
EntityAlreadyActiveException::EntityAlreadyActiveException(const IEntity& entity) : Error("entity is active already: " + entity.ToText()) {}
EntityNotRegisteredException::EntityNotRegisteredException(std::int64_t id) : Error("no entity has the id " + std::to_string(id)) {}
ConfigPathMissingException::ConfigPathMissingException(const ClassInfo* templateType) : Error(Join({"no configuration path for ", templateType ? templateType->Name : "an entity without template"})) {}
ConfigNotFoundException::ConfigNotFoundException(std::string_view path) : Error(Join({"no configuration at ", path})) {}
UnknownTypeIdException::UnknownTypeIdException(std::int64_t id) : Error("no type has the id " + std::to_string(id)) {}
DuplicateTypeIdException::DuplicateTypeIdException(const ClassInfo& type) : Error(Join({"the new id is taken already: ", type.Name})) {}

NotAGroupTypeException::NotAGroupTypeException(const ClassInfo& type) : Error(Join({type.Name, " is no group"})) {}
GroupConstructorMissingException::GroupConstructorMissingException(const ClassInfo& group) : Error(Join({group.Name, " is no registered group"})) {}
DuplicateStateException::DuplicateStateException(const ClassInfo& node) : Error(Join({"state ", node.Name, " of the state machine"})) {}
UnknownStateException::UnknownStateException(const ClassInfo& node) : Error(Join({"state ", node.Name, " of the state machine"})) {}

EntityNodeMismatchException::EntityNodeMismatchException(const NodeDescription& description, const IEntity& entity) : Error(Join({"entity ", entity.ToText(), " is no node that ", description.ToText()})) {}
EmptyDescriptionException::EmptyDescriptionException() : Error("all entities match a node without components: name one") {}
UnregisteredNodeDescriptionException::UnregisteredNodeDescriptionException(const NodeDescription& description) : Error("no system uses nodes that " + description.ToText()) {}

EngineRunningException::EngineRunningException() : Error("the engine runs already") {}
EngineNotRunningException::EngineNotRunningException() : Error("the engine does not run") {}
DuplicateSystemException::DuplicateSystemException(const ClassInfo& system) : Error(Join({"registered twice: ", system.Name})) {}

HandlerSignatureException::HandlerSignatureException(std::string_view method, std::string_view fault) : Error(Join({"handler ", method, " ", fault})) {}
MultipleTargetArgumentsException::MultipleTargetArgumentsException(std::string_view method) : Error(Join({"handler ", method, " takes several nodes from the changed entity"})) {}
JoinedFirstArgumentException::JoinedFirstArgumentException(std::string_view method, const HandlerArgument& argument) : Error(Join({"handler ", method, ": nothing stands before ", argument.ToText()})) {}
ArgumentResolutionException::ArgumentResolutionException(std::string_view explanation) : Error(std::string(explanation)) {}
AmbiguousNodeArgumentException::AmbiguousNodeArgumentException(const Handler& handler, const HandlerArgument& argument, std::string_view nodes) : Error(Join({handler.ToText(), " takes one ", argument.NodeInfo->NodeType->Name, ", found ", nodes})) {}
NullEventTargetException::NullEventTargetException() : Error("the target of an event is none") {}

TemplateNotFoundException::TemplateNotFoundException(std::int64_t id) : Error("no template has the id " + std::to_string(id)) {}
TemplateNotFoundException::TemplateNotFoundException(const ClassInfo& type) : Error(Join({"template is not registered: ", type.Name})) {}
TemplatePartException::TemplatePartException(const ClassInfo& part, const ClassInfo* base) : Error(Join({"template part ", part.Name, " does not derive from one template", base ? ": " : "", base ? base->Name : ""})) {}
TemplatePartRegistrationException::TemplatePartRegistrationException(const ClassInfo& type) : Error(Join({"a template part is registered with RegisterPart: ", type.Name})) {}
MissingTemplatePartMarkerException::MissingTemplatePartMarkerException(const ClassInfo& type) : Error(Join({"no template part: ", type.Name})) {}
DuplicateComponentDeclarationException::DuplicateComponentDeclarationException(std::string_view templateName, const ClassInfo& component) : Error(Join({"template ", templateName, " declares twice ", component.Name})) {}
ComponentDeclarationNotFoundException::ComponentDeclarationNotFoundException(const ClassInfo& component, std::string_view templateName) : Error(Join({"component ", component.Name, " is not declared by template ", templateName})) {}

DuplicateEntityBehaviourException::DuplicateEntityBehaviourException(std::string_view object) : Error(Join({"several entity behaviours on ", object})) {}
EntityAlreadyAttachedException::EntityAlreadyAttachedException(std::string_view boundEntity) : Error(Join({"bound already to entity ", boundEntity})) {}

DuplicateKeyException::DuplicateKeyException(std::string_view key) : ArgumentError(Join({"key is there already: ", key})) {}
DuplicateValueException::DuplicateValueException(std::string_view value) : ArgumentError(Join({"value is there already: ", value})) {}
NullKeyException::NullKeyException() : ArgumentNullError("key is none") {}
NullValueException::NullValueException() : ArgumentNullError("value is none") {}
MissingKeyException::MissingKeyException(std::string_view key) : KeyNotFoundError(Join({"no such key: ", key})) {}
MissingValueException::MissingValueException(std::string_view value) : KeyNotFoundError(Join({"no such value: ", value})) {}
EmptyHeapException::EmptyHeapException() : InvalidOperationError("the queue is empty") {}
CollectionModifiedException::CollectionModifiedException() : InvalidOperationError("the collection was changed while it was walked") {}
// clang-format on

void ThrowHelper::CheckVersion(int expected, int current) {
  if (expected != current) throw CollectionModifiedException();
}

void ThrowHelper::CheckEnumerationState(int state) {
  if (state == 0) throw EnumerationStateException("the walk has not started");
  if (state == 2) throw EnumerationStateException("the walk has ended");
}

}  // namespace game
