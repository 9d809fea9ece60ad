/*
 * Chooses and caches a codec for each type and sends objects together with their class number.
 * Codecs are made on first request and stay in tables indexed by class, one for objects behind
 * pointers and one for other values; family codecs are kept apart in a list. Custom codecs must
 * therefore be registered before the first use of their type, and classes before an object of them
 * is read. Objects are framed as blocks towards the server but sent bare towards the client.
 */
#include "net/protocol/protocol.h"

#include "framework/exceptions.h"
#include "framework/group.h"
#include "framework/injected.h"
#include "net/protocol/object_codec.h"
#include "net/protocol/shared_marker.h"
#include "net/protocol/value_codecs.h"

namespace game {

void CodecGuard::ThrowNullValue() { throw NullValueException(); }

CodecNotFoundException::CodecNotFoundException(std::string_view type)
    : Error(FormatText("values of type {0} cannot be sent: there is no codec", type)) {}
MissingTypeUidException::MissingTypeUidException(const ClassInfo& type)
    : Error(FormatText("{0} cannot be sent: it lacks SharedMarker", type.Name)) {}
UnregisteredTypeUidException::UnregisteredTypeUidException(std::int64_t uid)
    : Error(FormatText("no class is registered with the number {0:X16}", uid)) {}
DuplicateTypeUidException::DuplicateTypeUidException(std::int64_t uid, const ClassInfo& registered,
                                                     const ClassInfo& type)
    : Error(FormatText("{0} and {1} have the same number {2:X16}", registered.Name, type.Name, uid)) {}
UnsupportedEnumException::UnsupportedEnumException(std::string_view type)
    : Error(FormatText("enumeration {0} cannot be sent: its type must be std::uint8_t", type)) {}

// An explicit number wins; otherwise the name is hashed, so renaming such a class changes its
// number and both ends must use the same name.
std::int64_t TypeUid::Get(const ClassInfo& type) {
  if (type.Uid != 0) return type.Uid;
  if (!type.Is(ClassOf<SharedMarker>()) && !type.Is(ClassOf<GroupComponent>())) throw MissingTypeUidException(type);
  std::uint64_t hash = 0xCBF29CE484222325;  // FNV-1a hash of the name
  // The conversion to an unsigned byte keeps characters above 0x7F from being sign-extended into
  // the whole hash. The product wraps modulo 2^64.
  for (char c : type.Name) hash = (hash ^ static_cast<std::uint8_t>(c)) * 0x100000001B3;
  return static_cast<std::int64_t>(hash);
}

Protocol::Protocol(ProtocolSide side) : side(side) { RegisterValueCodecs(*this); }
Protocol::~Protocol() = default;

// The earliest registered match wins, so a codec for a derived family must be registered before
// the one for its base.
ICodec* Protocol::FindAssignable(const ClassInfo& type) const {
  for (auto& [base, codec] : assignable) {
    if (type.Is(*base)) return codec.get();
  }
  return nullptr;
}

ICodec& Protocol::Keep(CodecTable& table, const ClassInfo& type, std::unique_ptr<ICodec> codec) {
  if (table.size() <= type.Index) table.resize(type.Index + 1);
  if (table[type.Index]) throw DuplicateKeyError(FormatText("a codec for {0} is already registered", type.Name));
  // Refers to the codec itself, not to its slot: Init may request further codecs and so resize the
  // table, which moves the slots.
  ICodec& kept = *(table[type.Index] = std::move(codec));
  try {
    kept.Init(*this);  // already in the table, for types that contain themselves
  } catch (...) {
    // Without this, later lookups would return a codec whose Init had failed. The slot is looked
    // up again because the table may have moved.
    table[type.Index].reset();
    throw;
  }
  return kept;
}

ICodec& Protocol::GetCodec(const FieldKind& kind) {
  const ClassInfo& type = FindClass(kind.Type);
  if (type.Index < codecs.size() && codecs[type.Index]) return *codecs[type.Index];
  return Keep(codecs, type, CreateCodec(kind));
}

std::unique_ptr<ICodec> Protocol::CreateCodec(const FieldKind& kind) {
  if (kind.Type == typeid(const ClassInfo*)) return std::make_unique<TypeCodec>();
  // The family codec is looked up once, when the pointer codec is made. A family registered later
  // is not noticed by it.
  if (kind.Base) return std::make_unique<ObjectPointerCodec>(kind, FindAssignable(kind.Base()));
  if (auto codec = CreateContainerCodec(kind)) return codec;
  if (kind.Fields) return std::make_unique<RecordCodec>(kind);
  throw CodecNotFoundException(FindClass(kind.Type).Name);
}

ICodec& Protocol::GetCodec(const ClassInfo& type) {
  if (type.Index < objectCodecs.size() && objectCodecs[type.Index]) return *objectCodecs[type.Index];
  // A codec for the exact class takes precedence over a family codec, and field-by-field coding is
  // the last resort.
  if (ICodec* codec = FindAssignable(type)) return *codec;
  return Keep(objectCodecs, type, std::make_unique<ObjectCodec>(type));
}

void Protocol::RegisterCodec(const ClassInfo& type, std::unique_ptr<ICodec> codec) {
  // The table decides what the codec receives: an ObjectPointer for classes derived from
  // Described, the plain value for other types.
  Keep(type.Is(ClassOf<Described>()) ? objectCodecs : codecs, type, std::move(codec));
}

void Protocol::RegisterAssignableCodec(const ClassInfo& type, std::unique_ptr<ICodec> codec) {
  if (std::any_of(assignable.begin(), assignable.end(), [&](auto& entry) { return entry.first == &type; })) {
    throw DuplicateKeyError(FormatText("a codec for {0} is already registered", type.Name));
  }
  // Runs before the codec joins the list, so a failure leaves nothing behind, but lookups made
  // during Init do not find this codec yet.
  codec->Init(*this);
  assignable.emplace_back(&type, std::move(codec));
}

std::int64_t Protocol::UidOf(const ClassInfo& type) { return TypeUid::Get(type); }

const ClassInfo& Protocol::TypeByUid(std::int64_t uid) {
  auto found = typesByUid.find(uid);
  if (found == typesByUid.end()) throw UnregisteredTypeUidException(uid);
  return *found->second;
}

void Protocol::Register(const ClassInfo& type) {
  std::int64_t uid = UidOf(type);
  // try_emplace keeps an existing entry, so registering the same class twice does nothing, while a
  // second class with the same number is reported.
  const ClassInfo* registered = typesByUid.try_emplace(uid, &type).first->second;
  if (registered != &type) throw DuplicateTypeUidException(uid, *registered, type);
}

void Protocol::WriteObject(ProtocolBuffer& buffer, const ObjectPointer& object) {
  const ClassInfo& type = ClassOf(CodecGuard::RequireValue(object));
  buffer.Writer().Write(UidOf(type));
  if (side == ProtocolSide::Server) return GetCodec(type).Encode(buffer, &object);
  // The fields go into a separate buffer first, so that they can be written as one complete block.
  // The class number stays outside the block.
  auto nested = RentBuffer();
  GetCodec(type).Encode(*nested, &object);
  BlockFraming::Write(*nested, buffer.Stream);
}

// Mirrors WriteObject of the other side: the client reads the fields straight from the buffer, the
// server from a block.
ObjectPointer Protocol::ReadObject(ProtocolBuffer& buffer, const FindExisting& existing) {
  NestedRead nested(buffer);
  const ClassInfo& type = TypeByUid(buffer.Reader().Read<std::int64_t>());
  ObjectPointer object;
  if (side == ProtocolSide::Client) {
    // Lets the caller supply an object to update. If it returns null, the codec gets an empty
    // pointer, for which ObjectCodec creates a new object.
    if (existing) object = existing(type);
    GetCodec(type).DecodeInto(buffer, &object);
    return object;
  }
  auto block = RentBuffer();
  // Carries the nesting depth over, so that it does not start afresh inside the block.
  block->Depth = buffer.Depth;
  if (!BlockFraming::TryRead(buffer.Stream, *block)) throw EndOfStreamException("an object is incomplete");
  GetCodec(type).DecodeInto(*block, &object);
  return object;
}

void ProtocolSetup::RegisterService() { ServiceRegistry::Instance().Register<IProtocol>(std::make_shared<Protocol>()); }

void ProtocolServiceStep::Start(std::function<void()> done) {
  // The service must be registered before done is called, since whatever runs next may already ask
  // for it.
  ProtocolSetup::RegisterService();
  done();
}

}  // namespace game
