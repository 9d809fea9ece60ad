/*
 * Builds the texts for logs and exceptions. Objects are described by two functions that call each
 * other: FieldsText writes a class name with its fields, and ValueText picks the form of one value
 * and returns to FieldsText for nested records. The public functions add the forms for lists,
 * entities and handlers, and EntityDump combines them into a listing of the current registry.
 */
#include "framework/entities/debug_text.h"

#include "framework/engine/engine_parts.h"
#include "framework/entity.h"

namespace game {
namespace {

std::string ValueText(const FieldKind& kind, void* value);

// Gives "Name(a=1, b=2)", or the bare name for a class without fields. A field that throws while
// being read does not spoil the log entry: its error text takes the place of the value, the
// remaining fields are left out and the bracket is still closed.
std::string FieldsText(const ClassInfo& type, std::span<const FieldEntry> fields, std::string_view separator) {
  std::string text(type.Name);
  if (fields.empty()) return text;
  text += "(";
  for (std::size_t i = 0; i < fields.size(); ++i) {
    text.append(i ? separator : "").append(fields[i].Name).append("=");
    try {
      text += ValueText(*fields[i].Kind, fields[i].Value);
    } catch (const std::exception& error) {
      text += DescribeError(error);
      break;
    }
  }
  return text + ")";
}

// The first case that applies wins, so a kind with its own WriteText is never taken apart. A kind
// that fits no case is treated as a record.
std::string ValueText(const FieldKind& kind, void* value) {
  if (kind.WriteText) return kind.WriteText(value);
  if (kind.Target) {
    // Only the name is written, so the text does not descend into the object referred to. The Ref
    // lasts until the name has been copied.
    Ref<Object> object(kind.Target(value));
    return object ? std::string(object->Name()) : "none";
  }
  if (kind.Type == typeid(std::shared_ptr<IEntity>)) {
    const auto& entity = *static_cast<const std::shared_ptr<IEntity>*>(value);
    return entity ? entity->ToText() : "none";
  }
  if (kind.Object) {
    const Described* object = kind.Object(value);
    return object ? DebugText::DescribeObject(*object) : "none";
  }
  if (kind.Each) {
    std::vector<std::string> texts;
    // With a key the text is "key: element", otherwise just the element.
    kind.Each(value, [&](void* key, void* element) {
      texts.push_back((kind.Key && key ? ValueText(*kind.Key, key) + ": " : "") +
                      (kind.Element ? ValueText(*kind.Element, element) : std::string()));
    });
    // An optional is visited like a list of at most one element, but is written without brackets.
    if (kind.IsOptional) return texts.empty() ? "none" : texts[0];
    return DebugText::JoinEnumerable(texts);
  }
  // FieldsOf expects an object with VisitFields, so this wrapper forwards the visit to the kind's
  // own function. Without that function there are no fields and only the class name appears.
  struct {
    const FieldKind& Kind;
    void* Value;
    void VisitFields(FieldVisitor& visitor) {
      if (Kind.Fields) Kind.Fields(Value, visitor);
    }
  } record{kind, value};
  return FieldsText(FindClass(kind.Type), FieldsOf(record), ", ");
}

}  // namespace

// The separator precedes each text except the first: no texts give "[]", and two give "[A,B]".
std::string DebugText::Brackets(std::span<const std::string> texts, std::string_view separator) {
  std::string joined = "[";
  for (std::size_t i = 0; i < texts.size(); ++i) joined.append(i ? separator : "").append(texts[i]);
  return joined + "]";
}

std::string DebugText::FormatList(std::span<const ClassInfo* const> types) {
  std::vector<std::string> names;
  for (const ClassInfo* type : types) names.emplace_back(type->Name);
  return Brackets(names, ",");
}

// Null pointers are not allowed here, because each object is dereferenced to find its class.
std::string DebugText::FormatTypesOf(std::span<const Described* const> objects) {
  std::vector<const ClassInfo*> types;
  for (const Described* object : objects) types.push_back(&ClassOf(*object));
  return FormatList(types);
}

std::string DebugText::FormatHandlerList(std::span<Handler* const> handlers) {
  std::vector<std::string> names;
  for (const Handler* handler : handlers) names.emplace_back(handler->Method.Name);
  return Brackets(names, ",");
}

std::string DebugText::DescribeEntity(const IEntity& entity) {
  return entity.Id() == SystemTarget::SharedId ? "system target" : entity.ToText();
}

std::string DebugText::DescribeEntityWithComponents(const IEntity& entity) {
  if (entity.Id() == SystemTarget::SharedId) return DescribeEntity(entity);
  return entity.ToText() + " " + FormatList(Internal(entity).ComponentTypes());
}

std::string DebugText::DescribeObject(const Described& object, std::string_view separator) {
  // The fields are only read, so the cast is safe.
  return FieldsText(ClassOf(object), FieldsOf(const_cast<Described&>(object)), separator);
}

// Markers stand between the handler's class and its signature, as in " late pinned
// HornSystem.Sound(HornEvent)".
std::string DebugText::DescribeHandler(const Handler& handler) {
  std::string markers;
  if (handler.Late) markers += " late";
  if (handler.Method.Options.Pinned) markers += " pinned";
  return std::string(ClassOf(handler).Name) + markers + " " + MethodSignature(handler.Method);
}

// The event class always comes first; each further argument may carry "each", "pinned" or both, in
// that order.
std::string DebugText::MethodSignature(const HandlerMethod& method) {
  std::string text = std::string(method.DeclaringClass->Name) + "." + std::string(method.Name) + "(" +
                     std::string(method.EventType->Name);
  for (const HandlerArgument& argument : method.Arguments) {
    text += ", ";
    if (argument.Marked) text += "each ";
    if (argument.Pinned) text += "pinned ";
    text += argument.ToText();
  }
  return text + ")";
}

std::string EntityDump::Describe(bool verbose) {
  std::string text;
  // Without an entity root the dump is empty instead of an error, so it can be requested before an
  // engine exists.
  if (!EntityRoot::Exists()) return text;
  for (const auto& entity : EntityRoot::Current().Registry().AllEntities()) {
    if (entity->Id() == SystemTarget::SharedId) continue;
    text += std::to_string(entity->Id()) + " " + entity->Name() + "\n";
    for (const auto& component : Internal(*entity).Components()) {
      // A component that is not Described gives null here, and then only its class name is
      // printed, as in the short form.
      auto* fields = verbose ? dynamic_cast<const Described*>(component.get()) : nullptr;
      text += "  " + (fields ? DebugText::DescribeObject(*fields) : std::string(ClassOf(*component).Name)) + "\n";
    }
  }
  return text;
}

}  // namespace game
