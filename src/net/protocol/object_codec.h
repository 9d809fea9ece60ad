#pragma once

#include "net/protocol/codec.h"

namespace game {

/// Writes and reads the fields of a class, in the order in which they are sent.
class FieldCodecs {
 public:
  static std::vector<FieldEntry> InOrder(const IProtocol& protocol, const ClassInfo& type,
                                         std::vector<FieldEntry> entries);

  /// `Learn` finds the positions of the fields in the first object of the class.
  bool AreKnown() const { return areKnown; }
  void Learn(IProtocol& protocol, const ClassInfo& type, std::vector<FieldEntry> entries, const void* object);

  void Encode(ProtocolBuffer& buffer, const void* object) const;
  void DecodeInto(ProtocolBuffer& buffer, void* object) const;

 private:
  struct Member {
    std::string_view Name;
    const FieldKind* Kind;
    std::ptrdiff_t Offset;
    ICodec* Codec;
  };
  std::string Describe(const Member& failed, const void* object) const;

  std::vector<Member> members;
  const ClassInfo* type = nullptr;
  bool areKnown = false;
};

/// Writes and reads objects of one class, field by field.
class ObjectCodec final : public ICodec {  // its values are `ObjectPointer`
 public:
  explicit ObjectCodec(const ClassInfo& type) : type(type) {}
  void Init(IProtocol& value) override { protocol = &value; }
  void Encode(ProtocolBuffer& buffer, const void* value) override;
  void DecodeInto(ProtocolBuffer& buffer, void* value) override;

 private:
  const FieldCodecs& FieldsOfObject(Described& object);
  const ClassInfo& type;
  IProtocol* protocol = nullptr;
  FieldCodecs fields;
};

/// Writes and reads plain records, such as vectors.
class RecordCodec final : public ICodec {
 public:
  explicit RecordCodec(const FieldKind& kind) : kind(kind) {}
  void Init(IProtocol& value) override { protocol = &value; }
  void Encode(ProtocolBuffer& buffer, const void* value) override;
  void DecodeInto(ProtocolBuffer& buffer, void* value) override;

 private:
  const FieldCodecs& FieldsOfRecord(const void* record);
  const FieldKind& kind;
  IProtocol* protocol = nullptr;
  FieldCodecs fields;
};

/// Writes and reads fields that point to objects. The class is sent before the object, unless one codec handles the
/// base class and all derived classes.
class ObjectPointerCodec final : public ICodec {
 public:
  ObjectPointerCodec(const FieldKind& kind, ICodec* ofFamily) : kind(kind), ofFamily(ofFamily) {}
  void Init(IProtocol& value) override { protocol = &value; }
  void Encode(ProtocolBuffer& buffer, const void* value) override;
  void DecodeInto(ProtocolBuffer& buffer, void* value) override;

 private:
  const FieldKind& kind;
  ICodec* ofFamily;
  IProtocol* protocol = nullptr;
};

/// Sends a class as its number.
class TypeCodec final : public ValueCodec<const ClassInfo*> {
 public:
  using ValueCodec::Encode;
  void Init(IProtocol& value) override { protocol = &value; }
  void Encode(ProtocolBuffer& buffer, const ClassInfo* const& type) override;
  const ClassInfo* Decode(ProtocolBuffer& buffer) override;

 private:
  IProtocol* protocol = nullptr;
};

}  // namespace game
