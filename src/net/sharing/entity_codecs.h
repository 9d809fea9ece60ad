#pragma once

#include "framework/group.h"
#include "net/protocol/protocol.h"
#include "net/sharing/commands.h"

namespace game {

class ITemplateRegistry;

/// An entity travels as its id. One that nobody has heard of yet becomes a placeholder until it is shared.
class EntityReferenceCodec : public ValueCodec<EntityPointer> {
 public:
  using Resolve = std::function<EntityPointer(EntityId id)>;
  explicit EntityReferenceCodec(Resolve resolve = nullptr) : resolve(std::move(resolve)) {}  // else the EntityPool

  using ValueCodec::Encode;
  void Encode(ProtocolBuffer& buffer, const EntityPointer& entity) override;
  EntityPointer Decode(ProtocolBuffer& buffer) override;
  static inline Injected<EntityPool> Registry;

 private:
  Resolve resolve;
};

/// A component with its class in front.
class ComponentCodec : public ValueCodec<ComponentPointer> {
 public:
  using ValueCodec::Encode;
  void Init(IProtocol& value) override { protocol = &value; }
  void Encode(ProtocolBuffer& buffer, const ComponentPointer& component) override;
  ComponentPointer Decode(ProtocolBuffer& buffer) override;

 private:
  IProtocol* protocol = nullptr;
};

/// A group travels as its class and key, and is the shared group component on this side.
class GroupReferenceCodec : public ValueCodec<ObjectPointer> {
 public:
  explicit GroupReferenceCodec(IGroupRegistry* groups = nullptr) : groups(groups) {}  // else the registered one

  using ValueCodec::Encode;
  void Init(IProtocol& value) override { protocol = &value; }
  void Encode(ProtocolBuffer& buffer, const ObjectPointer& group) override;
  ObjectPointer Decode(ProtocolBuffer& buffer) override;
  static inline Injected<IGroupRegistry> Groups;

 private:
  IProtocol* protocol = nullptr;
  IGroupRegistry* groups;
};

/// The template of an entity, by its id, and its configuration path.
class TemplateConfigCodec : public ValueCodec<std::shared_ptr<EntityConfig>> {
 public:
  explicit TemplateConfigCodec(ITemplateRegistry* templates) : templates(templates) {}
  using ValueCodec::Encode;
  void Init(IProtocol& value) override { protocol = &value; }
  void Encode(ProtocolBuffer& buffer, const std::shared_ptr<EntityConfig>& config) override;
  std::shared_ptr<EntityConfig> Decode(ProtocolBuffer& buffer) override;

 private:
  ITemplateRegistry* templates;
  IProtocol* protocol = nullptr;
};

/// The new values are read into the component that the entity has, if it has one.
class ComponentChangeCodec : public ICodec {
 public:
  void Init(IProtocol& protocol) override;
  void Encode(ProtocolBuffer& buffer, const void* command) override;
  void DecodeInto(ProtocolBuffer& buffer, void* command) override;

 private:
  IProtocol* protocol = nullptr;
  ICodec* entityCodec = nullptr;
};

}  // namespace game
