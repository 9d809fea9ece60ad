/*
 * Declares one type per fault, so that a catch clause can pick out a single fault. The types add
 * no fields to their bases: the constructors take the objects concerned and turn them into the
 * message, so a catcher gets the type and the text. Errors about entities, nodes, handlers and
 * templates derive directly from `Error`. Those of the collections derive from the general
 * argument, key and operation errors, so code that knows only these can catch them too.
 */
#pragma once

#include "framework/framework.h"

namespace game {

// Declarations are enough, because the constructors take only references to these types. Files
// that throw or catch errors need not include the entity and handler headers for them.
class Handler;
class IEntity;
class NodeDescription;
struct HandlerArgument;

// Entities
struct ComponentAlreadyPresentException : Error {
  ComponentAlreadyPresentException(const IEntity& entity, const ClassInfo& type);
};
struct ComponentNotFoundException : Error {
  ComponentNotFoundException(const IEntity& entity, const ClassInfo& type);
};
struct EntityAlreadyRegisteredException : Error {
  explicit EntityAlreadyRegisteredException(const IEntity& entity);
};
struct EntityAlreadyActiveException : Error {
  explicit EntityAlreadyActiveException(const IEntity& entity);
};
struct EntityNotRegisteredException : Error {
  explicit EntityNotRegisteredException(std::int64_t id);
};
// Takes a pointer where most errors take a reference, because null is a valid argument: the entity
// may have no template.
struct ConfigPathMissingException : Error {
  explicit ConfigPathMissingException(const ClassInfo* templateType);
};
struct ConfigNotFoundException : Error {
  explicit ConfigNotFoundException(std::string_view path);
};
struct UnknownTypeIdException : Error {
  explicit UnknownTypeIdException(std::int64_t id);
};
struct DuplicateTypeIdException : Error {
  explicit DuplicateTypeIdException(const ClassInfo& type);
};

// Groups and states
struct NotAGroupTypeException : Error {
  explicit NotAGroupTypeException(const ClassInfo& type);
};
// Thrown by `GroupRegistry` when it gets no function to make the group and the class has no
// `MakeKeyed` or is not derived from `GroupComponent`.
struct GroupConstructorMissingException : Error {
  explicit GroupConstructorMissingException(const ClassInfo& group);
};
struct DuplicateStateException : Error {
  explicit DuplicateStateException(const ClassInfo& node);
};
struct UnknownStateException : Error {
  explicit UnknownStateException(const ClassInfo& node);
};

// Nodes
struct EntityNodeMismatchException : Error {
  EntityNodeMismatchException(const NodeDescription& description, const IEntity& entity);
};
// `GroupComponent::MembersMatching` throws this before it creates a row, so a failed request
// leaves its index unchanged.
struct EmptyDescriptionException : Error {
  EmptyDescriptionException();
};

// Engine and systems
struct EngineRunningException : Error {
  EngineRunningException();
};
struct EngineNotRunningException : Error {
  EngineNotRunningException();
};
struct DuplicateSystemException : Error {
  explicit DuplicateSystemException(const ClassInfo& system);
};

// Handlers
struct HandlerSignatureException : Error {
  HandlerSignatureException(std::string_view method, std::string_view fault);
};
struct HandlerOrderException : Error {
  HandlerOrderException(const Handler& handler, const Handler& predecessor, std::string_view advice);
};
struct MultipleTargetArgumentsException : Error {
  explicit MultipleTargetArgumentsException(std::string_view method);
};
struct JoinedFirstArgumentException : Error {
  JoinedFirstArgumentException(std::string_view method, const HandlerArgument& argument);
};
// `ArgumentResolver` throws this only if the handler or the missing parameter is pinned. Otherwise
// the same text becomes a warning, or is not composed at all.
struct ArgumentResolutionException : Error {
  explicit ArgumentResolutionException(std::string_view explanation);
};
// Two matching nodes alone do not cause this error; both must lead to a complete set of arguments.
struct AmbiguousNodeArgumentException : Error {
  AmbiguousNodeArgumentException(const Handler& handler, const HandlerArgument& argument, std::string_view nodes);
};
struct NullEventTargetException : Error {
  NullEventTargetException();
};

// Templates
struct TemplateNotFoundException : Error {
  // For a lookup by number, where no class is known; the other constructor is for a lookup by
  // class.
  explicit TemplateNotFoundException(std::int64_t id);
  explicit TemplateNotFoundException(const ClassInfo& type);
};
struct TemplatePartException : Error {
  // `base` only adds a name to the message and may be left out.
  explicit TemplatePartException(const ClassInfo& part, const ClassInfo* base = nullptr);
};
struct TemplatePartRegistrationException : Error {
  explicit TemplatePartRegistrationException(const ClassInfo& type);
};
struct MissingTemplatePartMarkerException : Error {
  explicit MissingTemplatePartMarkerException(const ClassInfo& type);
};
struct DuplicateComponentDeclarationException : Error {
  DuplicateComponentDeclarationException(std::string_view templateName, const ClassInfo& component);
};
struct ComponentDeclarationNotFoundException : Error {
  ComponentDeclarationNotFoundException(const ClassInfo& component, std::string_view templateName);
};

// Scene binding
struct DuplicateEntityBehaviourException : Error {
  explicit DuplicateEntityBehaviourException(std::string_view object);
};
struct EntityAlreadyAttachedException : Error {
  explicit EntityAlreadyAttachedException(std::string_view boundEntity);
};

// Collections. Keys and values are passed as texts.
struct DuplicateKeyException : ArgumentError {
  explicit DuplicateKeyException(std::string_view key);
};
struct DuplicateValueException : ArgumentError {
  explicit DuplicateValueException(std::string_view value);
};
// Has no parameter, unlike the duplicate and missing errors, because a null key has no text to
// show.
struct NullKeyException : ArgumentNullError {
  NullKeyException();
};
struct NullValueException : ArgumentNullError {
  NullValueException();
};
struct MissingKeyException : KeyNotFoundError {
  explicit MissingKeyException(std::string_view key);
};
struct MissingValueException : KeyNotFoundError {
  explicit MissingValueException(std::string_view value);
};
struct EmptyHeapException : InvalidOperationError {
  EmptyHeapException();
};
struct CollectionModifiedException : InvalidOperationError {
  CollectionModifiedException();
};
// Inherits the constructors of its base, so the place that throws it supplies the message.
// `ThrowHelper` uses this to tell an iteration that has not started from one that has ended.
struct EnumerationStateException : InvalidOperationError {
  using InvalidOperationError::InvalidOperationError;
};

// Has only static functions and no state, so it is used without an object.
struct ThrowHelper {
  static void CheckVersion(int expected, int current);  // throws CollectionModifiedException
  // Throws EnumerationStateException if `state` is 0, not started, or 2, finished.
  static void CheckEnumerationState(int state);
};

}  // namespace game
