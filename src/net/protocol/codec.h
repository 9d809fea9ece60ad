#pragma once

#include "net/protocol/protocol_buffer.h"

namespace game {

class IProtocol;

/// Writes and reads values of one type. Most codecs derive from ValueCodec.
class ICodec {
 public:
  virtual ~ICodec() = default;
  virtual void Init(IProtocol& protocol) {}  // looks up the codecs of the fields or elements
  virtual void Encode(ProtocolBuffer& buffer, const void* value) = 0;
  virtual void DecodeInto(ProtocolBuffer& buffer, void* value) = 0;
};

/// Base class for the codec of a C++ type. Register it with `protocol.RegisterCodec<T>(std::make_unique<XCodec>())`.
template <class T>
class ValueCodec : public ICodec {
 public:
  virtual void Encode(ProtocolBuffer& buffer, const T& value) = 0;
  virtual T Decode(ProtocolBuffer& buffer) = 0;

  void Encode(ProtocolBuffer& buffer, const void* value) final { Encode(buffer, *static_cast<const T*>(value)); }
  void DecodeInto(ProtocolBuffer& buffer, void* value) final { *static_cast<T*>(value) = Decode(buffer); }
};

/// The value type of codecs for classes. Decoding fills an existing object, or creates one for a null pointer.
using ObjectPointer = std::shared_ptr<Described>;

struct CodecGuard {
  template <class T>
  static T& RequireValue(const std::shared_ptr<T>& value) {  // throws NullValueException
    if (!value) ThrowNullValue();
    return *value;
  }
  [[noreturn]] static void ThrowNullValue();
};

/// Says which field or element could not be written or read. The inner exception has the cause.
struct ProtocolException : Error {
  using Error::Error;
};
struct CodecNotFoundException : Error {
  explicit CodecNotFoundException(std::string_view type);
};
struct MissingTypeUidException : Error {
  explicit MissingTypeUidException(const ClassInfo& type);
};
struct UnregisteredTypeUidException : Error {
  explicit UnregisteredTypeUidException(std::int64_t uid);
};
struct DuplicateTypeUidException : Error {
  DuplicateTypeUidException(std::int64_t uid, const ClassInfo& registered, const ClassInfo& type);
};
struct UnsupportedEnumException : Error {
  explicit UnsupportedEnumException(std::string_view type);
};

}  // namespace game
