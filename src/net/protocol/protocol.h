#pragma once

#include "framework/services/sequential_loader.h"
#include "net/protocol/codec.h"

namespace game {

/// How values travel. Fields go in the order of their names, unless `PROTOCOL_ORDER` says otherwise; `std::optional<T>`
/// may be absent, `std::shared_ptr<Base>` brings its class with it, `const ClassInfo*` is a class,
/// `std::shared_ptr<IEntity>` an entity by its id.
class IProtocol {
 public:
  virtual ~IProtocol() = default;

  std::int32_t ProtocolVersion = 0;  // newer fields stay at home

  virtual ICodec& GetCodec(const FieldKind& kind) = 0;  // CodecNotFoundException
  virtual ICodec& GetCodec(const ClassInfo& type) = 0;  // of objects of this very class: ObjectPointer
  template <class T>
  ICodec& GetCodec() {
    return GetCodec(KindOf<T>);
  }
  ICodec& CodecByUid(std::int64_t uid) { return GetCodec(TypeByUid(uid)); }

  /// DuplicateKeyError for a type that has one.
  virtual void RegisterCodec(const ClassInfo& type, std::unique_ptr<ICodec> codec) = 0;
  template <class T>
  void RegisterCodec(std::unique_ptr<ICodec> codec) {
    RegisterCodec(ClassOf<T>(), std::move(codec));
  }
  /// Serves the class and all that derive from it.
  virtual void RegisterAssignableCodec(const ClassInfo& type, std::unique_ptr<ICodec> codec) = 0;

  virtual std::int64_t UidOf(const ClassInfo& type) = 0;     // MissingTypeUidException
  virtual const ClassInfo& TypeByUid(std::int64_t uid) = 0;  // UnregisteredTypeUidException
  virtual void Register(const ClassInfo& type) = 0;          // DuplicateTypeUidException

  virtual BufferPools::Rented RentBuffer() = 0;

  /// Objects with their class in front. `existing` may offer one of that class to read into.
  using FindExisting = std::function<ObjectPointer(const ClassInfo& type)>;
  virtual void WriteObject(ProtocolBuffer& buffer, const ObjectPointer& object) = 0;
  virtual ObjectPointer ReadObject(ProtocolBuffer& buffer, const FindExisting& existing = nullptr) = 0;
};

/// The number of a class on the wire: its own `Uid`, else one made of its name.
struct TypeUid {
  static std::int64_t Get(const ClassInfo& type);  // MissingTypeUidException unless it is shared, or a group
};

/// The two ends of a connection write objects that bring their class with them in different forms: the client puts a
/// block around the fields, the server does not.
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
  CodecTable codecs, objectCodecs;  // of values, and of objects of a class
  std::vector<std::pair<const ClassInfo*, std::unique_ptr<ICodec>>> assignable;
  std::unordered_map<std::int64_t, const ClassInfo*> typesByUid;
};

struct ProtocolSetup {
  static void RegisterService();  // the one IProtocol of the program
};

/// The step of the start that does it.
struct ProtocolServiceStep final : ILoadStep {
  void Start(std::function<void()> done) override;
};

}  // namespace game
