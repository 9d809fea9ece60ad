#include "framework/exceptions.h"

#include "framework/entity.h"
#include "framework/handlers/handler.h"

namespace game {

ComponentAlreadyPresentException::ComponentAlreadyPresentException(const IEntity& entity, const ClassInfo& type)
    : Error(FormatText("component {0} of entity {1}", type.Name, entity)) {}
ComponentNotFoundException::ComponentNotFoundException(const IEntity& entity, const ClassInfo& type)
    : Error(FormatText("component {0} of entity {1}", type.Name, entity)) {}
EntityAlreadyRegisteredException::EntityAlreadyRegisteredException(const IEntity& entity)
    : Error(FormatText("entity is registered already: {0}", entity)) {}
EntityAlreadyActiveException::EntityAlreadyActiveException(const IEntity& entity)
    : Error(FormatText("entity is active already: {0}", entity)) {}
EntityNotRegisteredException::EntityNotRegisteredException(std::int64_t id)
    : Error(FormatText("no entity has the id {0}", id)) {}
ConfigPathMissingException::ConfigPathMissingException(const ClassInfo* templateType)
    : Error(FormatText("no configuration path for {0}",
                       templateType ? templateType->Name : "an entity without template")) {}
ConfigNotFoundException::ConfigNotFoundException(std::string_view path)
    : Error(FormatText("no configuration at {0}", path)) {}
UnknownTypeIdException::UnknownTypeIdException(std::int64_t id) : Error(FormatText("no type has the id {0}", id)) {}
DuplicateTypeIdException::DuplicateTypeIdException(const ClassInfo& type)
    : Error(FormatText("the new id is taken already: {0}", type.Name)) {}

NotAGroupTypeException::NotAGroupTypeException(const ClassInfo& type)
    : Error(FormatText("{0} is no group", type.Name)) {}
GroupConstructorMissingException::GroupConstructorMissingException(const ClassInfo& group)
    : Error(FormatText("{0} is no registered group", group.Name)) {}
DuplicateStateException::DuplicateStateException(const ClassInfo& node)
    : Error(FormatText("state {0} of the state machine", node.Name)) {}
UnknownStateException::UnknownStateException(const ClassInfo& node)
    : Error(FormatText("state {0} of the state machine", node.Name)) {}

EntityNodeMismatchException::EntityNodeMismatchException(const NodeDescription& description, const IEntity& entity)
    : Error(FormatText("entity {0} is no node that {1}", entity, description)) {}
EmptyDescriptionException::EmptyDescriptionException()
    : Error("all entities match a node without components: name one") {}

EngineRunningException::EngineRunningException() : Error("the engine runs already") {}
EngineNotRunningException::EngineNotRunningException() : Error("the engine does not run") {}
DuplicateSystemException::DuplicateSystemException(const ClassInfo& system)
    : Error(FormatText("registered twice: {0}", system.Name)) {}

HandlerSignatureException::HandlerSignatureException(std::string_view method, std::string_view fault)
    : Error(FormatText("handler {0} {1}", method, fault)) {}
HandlerOrderException::HandlerOrderException(const Handler& handler, const Handler& predecessor,
                                             std::string_view advice)
    : Error(FormatText("{0} has to run after {1}, but {2}", handler, predecessor, advice)) {}
MultipleTargetArgumentsException::MultipleTargetArgumentsException(std::string_view method)
    : Error(FormatText("handler {0} takes several nodes from the changed entity", method)) {}
JoinedFirstArgumentException::JoinedFirstArgumentException(std::string_view method, const HandlerArgument& argument)
    : Error(FormatText("handler {0}: nothing stands before {1}", method, argument)) {}
ArgumentResolutionException::ArgumentResolutionException(std::string_view explanation)
    : Error(std::string(explanation)) {}
AmbiguousNodeArgumentException::AmbiguousNodeArgumentException(const Handler& handler, const HandlerArgument& argument,
                                                               std::string_view nodes)
    : Error(FormatText("{0} takes one {1}, found {2}", handler, argument.NodeInfo->NodeType->Name, nodes)) {}
NullEventTargetException::NullEventTargetException() : Error("the target of an event is none") {}

TemplateNotFoundException::TemplateNotFoundException(std::int64_t id)
    : Error(FormatText("no template has the id {0}", id)) {}
TemplateNotFoundException::TemplateNotFoundException(const ClassInfo& type)
    : Error(FormatText("template is not registered: {0}", type.Name)) {}
TemplatePartException::TemplatePartException(const ClassInfo& part, const ClassInfo* base)
    : Error(FormatText("template part {0} does not derive from one template{1}{2}", part.Name, base ? ": " : "",
                       base ? base->Name : "")) {}
TemplatePartRegistrationException::TemplatePartRegistrationException(const ClassInfo& type)
    : Error(FormatText("a template part is registered with RegisterPart: {0}", type.Name)) {}
MissingTemplatePartMarkerException::MissingTemplatePartMarkerException(const ClassInfo& type)
    : Error(FormatText("no template part: {0}", type.Name)) {}
DuplicateComponentDeclarationException::DuplicateComponentDeclarationException(std::string_view templateName,
                                                                               const ClassInfo& component)
    : Error(FormatText("template {0} declares twice {1}", templateName, component.Name)) {}
ComponentDeclarationNotFoundException::ComponentDeclarationNotFoundException(const ClassInfo& component,
                                                                             std::string_view templateName)
    : Error(FormatText("component {0} is not declared by template {1}", component.Name, templateName)) {}

DuplicateEntityBehaviourException::DuplicateEntityBehaviourException(std::string_view object)
    : Error(FormatText("several entity behaviours on {0}", object)) {}
EntityAlreadyAttachedException::EntityAlreadyAttachedException(std::string_view boundEntity)
    : Error(FormatText("bound already to entity {0}", boundEntity)) {}

DuplicateKeyException::DuplicateKeyException(std::string_view key)
    : ArgumentError(FormatText("key is there already: {0}", key)) {}
DuplicateValueException::DuplicateValueException(std::string_view value)
    : ArgumentError(FormatText("value is there already: {0}", value)) {}
NullKeyException::NullKeyException() : ArgumentNullError("key is none") {}
NullValueException::NullValueException() : ArgumentNullError("value is none") {}
MissingKeyException::MissingKeyException(std::string_view key)
    : KeyNotFoundError(FormatText("no such key: {0}", key)) {}
MissingValueException::MissingValueException(std::string_view value)
    : KeyNotFoundError(FormatText("no such value: {0}", value)) {}
EmptyHeapException::EmptyHeapException() : InvalidOperationError("the queue is empty") {}
CollectionModifiedException::CollectionModifiedException()
    : InvalidOperationError("the collection was changed while it was walked") {}

void ThrowHelper::CheckVersion(int expected, int current) {
  if (expected != current) throw CollectionModifiedException();
}

void ThrowHelper::CheckEnumerationState(int state) {
  if (state == 0) throw EnumerationStateException("the walk has not started");
  if (state == 2) throw EnumerationStateException("the walk has ended");
}

}  // namespace game
