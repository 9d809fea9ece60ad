#pragma once

#include "framework/group.h"
#include "net/protocol/protocol.h"
#include "net/sharing/commands.h"

namespace game {

class ITemplateRegistry;

/// Sends an entity as its id. An unknown id becomes a placeholder until the entity is shared.
class EntityReferenceCodec : public ValueCodec<EntityPointer> {
 public:
  using Resolve = std::function<EntityPointer(EntityId id)>;
  explicit EntityReferenceCodec(Resolve resolve = nullptr) : resolve(std::move(resolve)) {}  // default: the EntityPool

  using ValueCodec::Encode;
  void Encode(ProtocolBuffer& buffer, const EntityPointer& entity) override;
  EntityPointer Decode(ProtocolBuffer& buffer) override;
  static inline Injected<EntityPool> Registry;

 private:
  Resolve resolve;
};

/// Sends the class of a component, then its fields.
class ComponentCodec : public ValueCodec<ComponentPointer> {
 public:
  using ValueCodec::Encode;
  void Init(IProtocol& value) override { protocol = &value; }
  void Encode(ProtocolBuffer& buffer, const ComponentPointer& component) override;
  ComponentPointer Decode(ProtocolBuffer& buffer) override;

 private:
  IProtocol* protocol = nullptr;
};

/// Sends a group as its class and key. Decoding returns the group component that all members share.
class GroupReferenceCodec : public ValueCodec<ObjectPointer> {
 public:
  explicit GroupReferenceCodec(IGroupRegistry* groups = nullptr) : groups(groups) {}  // default: the registered service

  using ValueCodec::Encode;
  void Init(IProtocol& value) override { protocol = &value; }
  void Encode(ProtocolBuffer& buffer, const ObjectPointer& group) override;
  ObjectPointer Decode(ProtocolBuffer& buffer) override;
  static inline Injected<IGroupRegistry> Groups;

 private:
  IProtocol* protocol = nullptr;
  IGroupRegistry* groups;
};

/// Sends the id of an entity's template and its configuration path.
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

/// Sends changed components. Decoding writes the new values into the entity's own component if there is one.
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
