#pragma once

#include "net/protocol/codec.h"

namespace game {

/// Vectors on the wire: x, y, z.
class Vector3Codec final : public ValueCodec<Vector3> {
 public:
  void Encode(ProtocolBuffer& buffer, const Vector3& value) override;
  Vector3 Decode(ProtocolBuffer& buffer) override;
};

}  // namespace game
