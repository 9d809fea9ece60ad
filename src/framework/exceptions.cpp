/*
 * Composes the messages of the framework's errors. The constructors turn their arguments into text
 * at once, so an exception keeps no reference to an entity, class or handler and can still be read
 * when these are gone. Classes appear by their `Name`, while entities, handlers, descriptions and
 * arguments are handed to `FormatText` as objects. `ThrowHelper` goes the other way: it takes
 * plain numbers from an iteration and decides whether one of the errors is due.
 */
#include "framework/exceptions.h"

#include "framework/entity.h"
#include "framework/handlers/handler.h"

namespace game {

// This message and the next one cover both sides of the rule that an entity has at most one
// component of each class.
ComponentAlreadyPresentException::ComponentAlreadyPresentException(const IEntity& entity, const ClassInfo& type)
    : Error(FormatText("entity {0} already has component {1}", entity, type.Name)) {}
ComponentNotFoundException::ComponentNotFoundException(const IEntity& entity, const ClassInfo& type)
    : Error(FormatText("entity {0} has no component {1}", entity, type.Name)) {}
EntityAlreadyRegisteredException::EntityAlreadyRegisteredException(const IEntity& entity)
    : Error(FormatText("entity {0} is already registered", entity)) {}
EntityAlreadyActiveException::EntityAlreadyActiveException(const IEntity& entity)
    : Error(FormatText("entity {0} is already active", entity)) {}
// Takes the bare id, because there is no entity to describe.
EntityNotRegisteredException::EntityNotRegisteredException(std::int64_t id)
    : Error(FormatText("no entity has the id {0}", id)) {}
// A null pointer stands for an entity that was made without a template; the text then ends in `for
// an entity without template` instead of a class name.
ConfigPathMissingException::ConfigPathMissingException(const ClassInfo* templateType)
    : Error(FormatText("no configuration path for {0}",
                       templateType ? templateType->Name : "an entity without template")) {}
ConfigNotFoundException::ConfigNotFoundException(std::string_view path)
    : Error(FormatText("no configuration at {0}", path)) {}
UnknownTypeIdException::UnknownTypeIdException(std::int64_t id) : Error(FormatText("no type has the id {0}", id)) {}
// Names the class that was refused, not the one that holds the id already.
DuplicateTypeIdException::DuplicateTypeIdException(const ClassInfo& type)
    : Error(FormatText("the id of class {0} is already used by another class", type.Name)) {}

NotAGroupTypeException::NotAGroupTypeException(const ClassInfo& type)
    : Error(FormatText("{0} is not a group class", type.Name)) {}
// The text says `registered`, because a group class needs REGISTER in its .cpp.
GroupConstructorMissingException::GroupConstructorMissingException(const ClassInfo& group)
    : Error(FormatText("{0} is not a registered group class", group.Name)) {}
// States are told apart by their node class, so its name is enough to find the state.
DuplicateStateException::DuplicateStateException(const ClassInfo& node)
    : Error(FormatText("the state machine already has state {0}", node.Name)) {}
UnknownStateException::UnknownStateException(const ClassInfo& node)
    : Error(FormatText("the state machine has no state {0}", node.Name)) {}

// The text names the entity first, although it is the second parameter. The text of the
// description has to continue the words `a node that`.
EntityNodeMismatchException::EntityNodeMismatchException(const NodeDescription& description, const IEntity& entity)
    : Error(FormatText("entity {0} does not match a node that {1}", entity, description)) {}
EmptyDescriptionException::EmptyDescriptionException()
    : Error("the node class has no components, so all entities would match") {}

EngineRunningException::EngineRunningException() : Error("the engine is already running") {}
EngineNotRunningException::EngineNotRunningException() : Error("the engine is not running") {}
DuplicateSystemException::DuplicateSystemException(const ClassInfo& system)
    : Error(FormatText("system {0} is already registered", system.Name)) {}

// `fault` completes the sentence and so starts with a verb: the method `OnHit` with the fault
// `returns a value` gives `handler OnHit returns a value`.
HandlerSignatureException::HandlerSignatureException(std::string_view method, std::string_view fault)
    : Error(FormatText("handler {0} {1}", method, fault)) {}
// `advice` is a clause that follows `but`, without a capital letter or a full stop.
HandlerOrderException::HandlerOrderException(const Handler& handler, const Handler& predecessor,
                                             std::string_view advice)
    : Error(FormatText("{0} has to run after {1}, but {2}", handler, predecessor, advice)) {}
MultipleTargetArgumentsException::MultipleTargetArgumentsException(std::string_view method)
    : Error(FormatText("handler {0} takes several nodes from the changed entity", method)) {}
// The text of the argument stands in the middle of the sentence, after `cannot be`, so it has to
// read as a noun.
JoinedFirstArgumentException::JoinedFirstArgumentException(std::string_view method, const HandlerArgument& argument)
    : Error(FormatText("handler {0}: the first parameter cannot be {1}, which needs a parameter before it", method,
                       argument)) {}
// The explanation is the whole message. It is copied into a string, because a view does not own
// its characters.
ArgumentResolutionException::ArgumentResolutionException(std::string_view explanation)
    : Error(std::string(explanation)) {}
// Needs an argument whose `NodeInfo` and `NodeType` are set, as both are followed without a test.
// `nodes` is a finished list; `ArgumentResolver` passes the entities separated by commas.
AmbiguousNodeArgumentException::AmbiguousNodeArgumentException(const Handler& handler, const HandlerArgument& argument,
                                                               std::string_view nodes)
    : Error(FormatText("{0} takes one {1}, but there are several: {2}", handler, argument.NodeInfo->NodeType->Name,
                       nodes)) {}
NullEventTargetException::NullEventTargetException() : Error("the target of an event is null") {}

TemplateNotFoundException::TemplateNotFoundException(std::int64_t id)
    : Error(FormatText("no template has the id {0}", id)) {}
TemplateNotFoundException::TemplateNotFoundException(const ClassInfo& type)
    : Error(FormatText("template {0} is not registered", type.Name)) {}
// With a base, the text ends in a colon and its name, as in `does not derive from one template:
// TankTemplate`. Without one, both placeholders become empty and the text stops after `template`.
TemplatePartException::TemplatePartException(const ClassInfo& part, const ClassInfo* base)
    : Error(FormatText("template part {0} does not derive from one template{1}{2}", part.Name, base ? ": " : "",
                       base ? base->Name : "")) {}
// Meant for a class that is a part but was registered in another way; the next error is for a
// class that is no part at all.
TemplatePartRegistrationException::TemplatePartRegistrationException(const ClassInfo& type)
    : Error(FormatText("template part {0} must be registered with RegisterPart", type.Name)) {}
MissingTemplatePartMarkerException::MissingTemplatePartMarkerException(const ClassInfo& type)
    : Error(FormatText("{0} is not a template part", type.Name)) {}
DuplicateComponentDeclarationException::DuplicateComponentDeclarationException(std::string_view templateName,
                                                                               const ClassInfo& component)
    : Error(FormatText("template {0} declares component {1} twice", templateName, component.Name)) {}
// The parameters are in the opposite order to the error above. Their types differ, so a mix-up
// does not compile.
ComponentDeclarationNotFoundException::ComponentDeclarationNotFoundException(const ClassInfo& component,
                                                                             std::string_view templateName)
    : Error(FormatText("component {0} is not declared by template {1}", component.Name, templateName)) {}

DuplicateEntityBehaviourException::DuplicateEntityBehaviourException(std::string_view object)
    : Error(FormatText("object {0} has several entity behaviours", object)) {}
// Shows the entity that the behaviour has already, not the one that was to be attached.
EntityAlreadyAttachedException::EntityAlreadyAttachedException(std::string_view boundEntity)
    : Error(FormatText("the behaviour already has an entity: {0}", boundEntity)) {}

DuplicateKeyException::DuplicateKeyException(std::string_view key)
    : ArgumentError(FormatText("duplicate key: {0}", key)) {}
DuplicateValueException::DuplicateValueException(std::string_view value)
    : ArgumentError(FormatText("duplicate value: {0}", value)) {}
NullKeyException::NullKeyException() : ArgumentNullError("the key is null") {}
NullValueException::NullValueException() : ArgumentNullError("the value is null") {}
// Missing values use the same base as missing keys, so one catch of `KeyNotFoundError` covers a
// lookup in either direction.
MissingKeyException::MissingKeyException(std::string_view key)
    : KeyNotFoundError(FormatText("no such key: {0}", key)) {}
MissingValueException::MissingValueException(std::string_view value)
    : KeyNotFoundError(FormatText("no such value: {0}", value)) {}
EmptyHeapException::EmptyHeapException() : InvalidOperationError("the queue is empty") {}
CollectionModifiedException::CollectionModifiedException()
    : InvalidOperationError("the collection was changed during an iteration") {}

// Tests for any difference, not for a larger number: 4 against 5 throws just as 5 against 4 does.
// Equal numbers return without effect.
void ThrowHelper::CheckVersion(int expected, int current) {
  if (expected != current) throw CollectionModifiedException();
}

// Only 0 and 2 throw. With 1, or any other number, the call returns and the iteration can go on.
void ThrowHelper::CheckEnumerationState(int state) {
  if (state == 0) throw EnumerationStateException("the iteration has not started");
  if (state == 2) throw EnumerationStateException("the iteration has ended");
}

}  // namespace game
