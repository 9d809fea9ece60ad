/*
 * Converts entities, components, groups, template configurations and component changes to and from
 * the bytes of the protocol. Entities, groups and templates travel as ids or keys and are looked
 * up when decoded, while components travel with their class and fields. Each Decode reads in the
 * order in which its Encode writes, so both must change together. Init has to run before a codec
 * uses its protocol.
 */
#include "net/sharing/entity_codecs.h"

#include "framework/entities/entity_builder.h"
#include "framework/entities/entity_pool.h"
#include "framework/entities/template_registry.h"

namespace game {

void EntityReferenceCodec::Encode(ProtocolBuffer& buffer, const EntityPointer& entity) {
  buffer.Writer().Write(CodecGuard::RequireValue(entity).Id());
}

EntityPointer EntityReferenceCodec::Decode(ProtocolBuffer& buffer) {
  const auto id = buffer.Reader().Read<std::int64_t>();
  // A given `resolve` replaces the registry completely. Otherwise an unknown id creates the
  // entity, so a reference can arrive before the command that shares it.
  if (resolve) return resolve(id);
  IEntity* known = Registry->TryGetEntity(id);
  return (known ? *known : Registry->Create(id)).Share();
}

void ComponentCodec::Encode(ProtocolBuffer& buffer, const ComponentPointer& component) {
  protocol->WriteObject(buffer, std::dynamic_pointer_cast<Described>(component));
}

static ComponentPointer AsComponent(const ObjectPointer& object) {
  if (auto component = std::dynamic_pointer_cast<IComponent>(object)) return component;
  ThrowInvalidCast(ClassOf(CodecGuard::RequireValue(object)).Rtti, typeid(IComponent));
}

ComponentPointer ComponentCodec::Decode(ProtocolBuffer& buffer) { return AsComponent(protocol->ReadObject(buffer)); }

void GroupReferenceCodec::Encode(ProtocolBuffer& buffer, const ObjectPointer& group) {
  Described& object = CodecGuard::RequireValue(group);
  const auto& component = Cast<GroupComponent>(object);
  // Takes the class of the object itself, not GroupComponent, so that decoding asks the registry
  // for the same derived group.
  buffer.Writer().Write(protocol->UidOf(ClassOf(object)));
  buffer.Writer().Write(component.Key);
}

ObjectPointer GroupReferenceCodec::Decode(ProtocolBuffer& buffer) {
  BigEndianReader reader = buffer.Reader();
  const ClassInfo& type = protocol->TypeByUid(reader.Read<std::int64_t>());
  const auto key = reader.Read<std::int64_t>();
  // The class comes from the stream, so it is checked before the registry creates a group of it.
  if (!type.Is(ClassOf<GroupComponent>())) ThrowInvalidCast(type.Rtti, typeid(GroupComponent));
  return (groups ? *groups : *Groups).GetOrCreate(type, key);
}

void TemplateConfigCodec::Encode(ProtocolBuffer& buffer, const std::shared_ptr<EntityConfig>& config) {
  const EntityConfig& value = CodecGuard::RequireValue(config);
  buffer.Writer().Write(CodecGuard::RequireValue(value.Template).Id());
  protocol->GetCodec<std::string>().Encode(buffer, &value.PathText);
}

std::shared_ptr<EntityConfig> TemplateConfigCodec::Decode(ProtocolBuffer& buffer) {
  const auto id = buffer.Reader().Read<std::int64_t>();
  auto config = std::make_shared<EntityConfig>();
  protocol->GetCodec<std::string>().DecodeInto(buffer, &config->PathText);
  try {
    // Lies inside the `try`, so that a missing registry is reported with the template's id too,
    // like a failed lookup.
    if (!templates) ThrowNullReference("templates");
    config->Template = templates->TemplateFor(id);
  } catch (const std::exception&) {
    throw ProtocolException(FormatText("cannot create an entity from the template {0}", id), std::current_exception());
  }
  return config;
}

void ComponentChangeCodec::Init(IProtocol& value) {
  protocol = &value;
  entityCodec = &value.GetCodec<EntityPointer>();
}

// `value` points to an ObjectPointer that holds the command, not to the command itself.
static ComponentChangeCommand& CommandIn(const void* value) {
  return Cast<ComponentChangeCommand>(CodecGuard::RequireValue(*static_cast<const ObjectPointer*>(value)));
}

void ComponentChangeCodec::Encode(ProtocolBuffer& buffer, const void* value) {
  const ComponentChangeCommand& command = CommandIn(value);
  entityCodec->Encode(buffer, &command.Entity);
  protocol->WriteObject(buffer, std::dynamic_pointer_cast<Described>(command.Component));
}

void ComponentChangeCodec::DecodeInto(ProtocolBuffer& buffer, void* value) {
  auto& object = *static_cast<ObjectPointer*>(value);
  // Fills a command that is already there, and creates one only for a null pointer.
  if (!object) object = std::make_shared<ComponentChangeCommand>();
  ComponentChangeCommand& command = CommandIn(value);
  EntityPointer entity;
  entityCodec->DecodeInto(buffer, &entity);
  // The entity must be decoded first, because the callback searches it for the class that was
  // read. If it has that component, Component becomes the entity's own object, whose values have
  // then changed before Execute runs.
  command.Component = AsComponent(protocol->ReadObject(buffer, [&](const ClassInfo& type) -> ObjectPointer {
    if (!entity->HasComponent(type)) return nullptr;
    return std::dynamic_pointer_cast<Described>(entity->ShareComponent(type));
  }));
  command.Entity = std::move(entity);
}

}  // namespace game
