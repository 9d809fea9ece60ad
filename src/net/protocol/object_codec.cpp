/*
 * Turns objects and records into a plain sequence of field values and back. On first use a codec
 * learns the offset and codec of each field from a live object, then reuses that list for later
 * objects of the type. No field names or counts are sent, so both ends must arrive at the same
 * fields in the same order. Pointer fields go through a family codec or through the protocol,
 * which adds the class number.
 */
#include "net/protocol/object_codec.h"

#include "framework/needs/log.h"
#include "net/protocol/member_attributes.h"
#include "net/protocol/protocol.h"

namespace game {
namespace {

// Decodes into a local first, so that NaN or infinity leaves the field's old value in place. The
// bytes are consumed either way, which keeps the following fields aligned.
template <class Number>
void DecodeNumber(ICodec& codec, ProtocolBuffer& buffer, void* place, std::string_view owner, std::string_view name) {
  Number number = 0;
  codec.DecodeInto(buffer, &number);
  if (std::isfinite(number)) {
    *static_cast<Number*>(place) = number;
  } else {
    Log::LoggerOf<FieldCodecs>().Warn(FormatText("Ignored {0}.{1}: the received value is {2}", owner, name, number));
  }
}

}  // namespace

// Drops fields that are too new for the protocol version, then sorts by Order and, for equal
// orders, by name. Without any orders, the fields of MovementState would go as AngularVelocity,
// Orientation, Position, Velocity, whatever their declaration order.
std::vector<FieldEntry> FieldCodecs::InOrder(const IProtocol& protocol, const ClassInfo& owner,
                                             std::vector<FieldEntry> entries) {
  std::erase_if(entries, [&](const FieldEntry& entry) {
    return MemberAttributes::Of(owner, entry.Name).MinVersion > protocol.ProtocolVersion;
  });
  std::stable_sort(entries.begin(), entries.end(), [&](const FieldEntry& a, const FieldEntry& b) {
    const std::int32_t first = MemberAttributes::Of(owner, a.Name).Order;
    const std::int32_t second = MemberAttributes::Of(owner, b.Name).Order;
    return first != second ? first < second : CompareOrdinal(a.Name, b.Name) < 0;
  });
  return entries;
}

// Must get the same start address that Encode and DecodeInto get later, since offsets are measured
// from it. The version filter is applied here, so a later change of ProtocolVersion does not
// affect a list already learned.
void FieldCodecs::Learn(IProtocol& protocol, const ClassInfo& owner, std::vector<FieldEntry> entries,
                        const void* object) {
  std::vector<Member> found;
  for (const FieldEntry& entry : InOrder(protocol, owner, std::move(entries))) {
    auto offset = static_cast<const char*>(entry.Value) - static_cast<const char*>(object);
    found.push_back({entry.Name, entry.Kind, offset, &protocol.GetCodec(*entry.Kind)});
  }
  // Stored only after every codec was found; if a lookup throws, the list stays unknown and the
  // next use tries again.
  members = std::move(found);
  type = &owner;
  areKnown = true;
}

void FieldCodecs::Encode(ProtocolBuffer& buffer, const void* object) const {
  for (const Member& member : members) {
    try {
      member.Codec->Encode(buffer, static_cast<const char*>(object) + member.Offset);
    } catch (const std::exception&) {
      // Each level of nesting wraps the error once more, so the chain of inner exceptions leads
      // from the outermost field to the cause.
      throw ProtocolException(FormatText("cannot write {0}.{1}", type->Name, member.Name), std::current_exception());
    }
  }
}

void FieldCodecs::DecodeInto(ProtocolBuffer& buffer, void* object) const {
  for (const Member& member : members) {
    void* place = static_cast<char*>(object) + member.Offset;
    try {
      if (member.Kind->Type == typeid(float)) {
        DecodeNumber<float>(*member.Codec, buffer, place, type->Name, member.Name);
      } else if (member.Kind->Type == typeid(double)) {
        DecodeNumber<double>(*member.Codec, buffer, place, type->Name, member.Name);
      } else {
        member.Codec->DecodeInto(buffer, place);
      }
    } catch (const std::exception&) {
      throw ProtocolException(Describe(member, object), std::current_exception());
    }
  }
}

std::string FieldCodecs::Describe(const Member& failed, const void* object) const {
  std::string text = FormatText("cannot read {0}.{1}", type->Name, failed.Name);
  for (const Member& member : members) {
    // The failed field is a reference into the same list, so comparing addresses finds it. Only
    // the fields before it have been read and are worth showing.
    if (&member == &failed) break;
    text += FormatText(&member == &members.front() ? "; so far {0}" : " {0}", member.Name);
    if (auto* write = member.Kind->WriteText) text += "=" + write(static_cast<const char*>(object) + member.Offset);
  }
  return text;
}

const FieldCodecs& ObjectCodec::FieldsOfObject(Described& object) {
  // Casting to void* gives the start of the complete object, even where its Described base lies at
  // another address. Encode and DecodeInto use the same cast, so the offsets fit.
  if (!fields.AreKnown()) fields.Learn(*protocol, type, FieldsOf(object), dynamic_cast<void*>(&object));
  return fields;
}

void ObjectCodec::Encode(ProtocolBuffer& buffer, const void* value) {
  Described& object = CodecGuard::RequireValue(*static_cast<const ObjectPointer*>(value));
  FieldsOfObject(object).Encode(buffer, dynamic_cast<void*>(&object));
}

void ObjectCodec::DecodeInto(ProtocolBuffer& buffer, void* value) {
  NestedRead nested(buffer);
  auto& object = *static_cast<ObjectPointer*>(value);
  // An existing object is filled in place, so other holders of the pointer see the new values.
  if (!object) object.reset(type.Create());
  FieldsOfObject(*object).DecodeInto(buffer, dynamic_cast<void*>(object.get()));
}

const FieldCodecs& RecordCodec::FieldsOfRecord(const void* record) {
  if (!fields.AreKnown()) {
    struct Collector : FieldVisitor {
      std::vector<FieldEntry> Entries;
      void Field(std::string_view name, const FieldKind& kind, void* value) override {
        Entries.push_back({name, &kind, value});
      }
    } collector;
    // The cast only satisfies the visitor's signature: the collector stores the addresses and
    // writes nothing through them.
    kind.Fields(const_cast<void*>(record), collector);
    fields.Learn(*protocol, FindClass(kind.Type), std::move(collector.Entries), record);
  }
  return fields;
}

void RecordCodec::Encode(ProtocolBuffer& buffer, const void* value) { FieldsOfRecord(value).Encode(buffer, value); }

void RecordCodec::DecodeInto(ProtocolBuffer& buffer, void* value) {
  NestedRead nested(buffer);
  FieldsOfRecord(value).DecodeInto(buffer, value);
}

void ObjectPointerCodec::Encode(ProtocolBuffer& buffer, const void* value) {
  Described* object = kind.Object(value);
  if (!object) CodecGuard::ThrowNullValue();
  // Sharing ownership with an empty pointer gives a non-null pointer without a reference count. It
  // must not be kept beyond this call, since it does not keep the object alive.
  ObjectPointer pointer(ObjectPointer(), object);  // does not own the object
  ofFamily ? ofFamily->Encode(buffer, &pointer) : protocol->WriteObject(buffer, pointer);
}

void ObjectPointerCodec::DecodeInto(ProtocolBuffer& buffer, void* value) {
  ObjectPointer object;
  ofFamily ? ofFamily->DecodeInto(buffer, &object) : void(object = protocol->ReadObject(buffer));
  kind.SetObject(value, object);
  // A field that is still empty means the object has the wrong class for it, or that none was
  // decoded; RequireValue throws for the latter before the cast error is built.
  if (!kind.Object(value)) ThrowInvalidCast(ClassOf(CodecGuard::RequireValue(object)).Rtti, kind.Base().Rtti);
}

void TypeCodec::Encode(ProtocolBuffer& buffer, const ClassInfo* const& type) {
  if (!type) CodecGuard::ThrowNullValue();
  // Writing needs only the class's number, but Decode finds the class only if it was registered
  // with the reading protocol.
  buffer.Writer().Write(protocol->UidOf(*type));
}

const ClassInfo* TypeCodec::Decode(ProtocolBuffer& buffer) {
  return &protocol->TypeByUid(buffer.Reader().Read<std::int64_t>());
}

}  // namespace game
