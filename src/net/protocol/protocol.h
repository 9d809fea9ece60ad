#pragma once

#include "framework/services/sequential_loader.h"
#include "net/protocol/codec.h"

namespace game {

/// Defines how values are sent. Fields are sorted by name, unless `PROTOCOL_ORDER` says otherwise. `std::optional<T>`
/// may be empty, `std::shared_ptr<Base>` is sent with its class, `const ClassInfo*` as the number of the class, and
/// `std::shared_ptr<IEntity>` as the entity's id.
class IProtocol {
 public:
  virtual ~IProtocol() = default;

  std::int32_t ProtocolVersion = 0;  // fields of newer versions are not sent

  virtual ICodec& GetCodec(const FieldKind& kind) = 0;  // throws CodecNotFoundException
  virtual ICodec& GetCodec(const ClassInfo& type) = 0;  // for objects of exactly this class
  template <class T>
  ICodec& GetCodec() {
    return GetCodec(KindOf<T>);
  }
  ICodec& CodecByUid(std::int64_t uid) { return GetCodec(TypeByUid(uid)); }

  /// Throws DuplicateKeyError if the type already has a codec.
  virtual void RegisterCodec(const ClassInfo& type, std::unique_ptr<ICodec> codec) = 0;
  template <class T>
  void RegisterCodec(std::unique_ptr<ICodec> codec) {
    RegisterCodec(ClassOf<T>(), std::move(codec));
  }
  /// Registers a codec for the class and all classes derived from it.
  virtual void RegisterAssignableCodec(const ClassInfo& type, std::unique_ptr<ICodec> codec) = 0;

  virtual std::int64_t UidOf(const ClassInfo& type) = 0;     // throws MissingTypeUidException
  virtual const ClassInfo& TypeByUid(std::int64_t uid) = 0;  // throws UnregisteredTypeUidException
  virtual void Register(const ClassInfo& type) = 0;          // throws DuplicateTypeUidException

  virtual BufferPools::Rented RentBuffer() = 0;

  /// Write and read an object after the number of its class. `existing` may return an object to read into. The server
  /// always reads into a new object, because it can refuse the client's change.
  using FindExisting = std::function<ObjectPointer(const ClassInfo& type)>;
  virtual void WriteObject(ProtocolBuffer& buffer, const ObjectPointer& object) = 0;
  virtual ObjectPointer ReadObject(ProtocolBuffer& buffer, const FindExisting& existing = nullptr) = 0;
};

/// The number that identifies a class in messages: its `Uid`, or a hash of its name.
struct TypeUid {
  static std::int64_t Get(const ClassInfo& type);  // throws MissingTypeUidException if the class is not shared
};

/// The side of the connection. Objects that are sent with their class look different: the client writes their fields as
/// a block of its own, the server does not.
enum class ProtocolSide { Client, Server };

class Protocol : public IProtocol {
 public:
  explicit Protocol(ProtocolSide side = ProtocolSide::Client);
  ~Protocol() override;

  using IProtocol::GetCodec;
  using IProtocol::RegisterCodec;
  ICodec& GetCodec(const FieldKind& kind) override;
  ICodec& GetCodec(const ClassInfo& type) override;
  void RegisterCodec(const ClassInfo& type, std::unique_ptr<ICodec> codec) override;
  void RegisterAssignableCodec(const ClassInfo& type, std::unique_ptr<ICodec> codec) override;
  std::int64_t UidOf(const ClassInfo& type) override;
  const ClassInfo& TypeByUid(std::int64_t uid) override;
  void Register(const ClassInfo& type) override;
  BufferPools::Rented RentBuffer() override { return pools.RentBuffer(); }
  void WriteObject(ProtocolBuffer& buffer, const ObjectPointer& object) override;
  ObjectPointer ReadObject(ProtocolBuffer& buffer, const FindExisting& existing = nullptr) override;

 private:
  ICodec* FindAssignable(const ClassInfo& type) const;
  std::unique_ptr<ICodec> CreateCodec(const FieldKind& kind);
  using CodecTable = std::vector<std::unique_ptr<ICodec>>;  // by ClassInfo::Index
  ICodec& Keep(CodecTable& table, const ClassInfo& type, std::unique_ptr<ICodec> codec);

  const ProtocolSide side;
  BufferPools pools;
  CodecTable codecs, objectCodecs;  // codecs of values, and codecs of objects
  std::vector<std::pair<const ClassInfo*, std::unique_ptr<ICodec>>> assignable;
  std::unordered_map<std::int64_t, const ClassInfo*> typesByUid;
};

struct ProtocolSetup {
  static void RegisterService();  // registers the program's only IProtocol
};

/// Registers the protocol at the start of the game.
struct ProtocolServiceStep final : ILoadStep {
  void Start(std::function<void()> done) override;
};

}  // namespace game
