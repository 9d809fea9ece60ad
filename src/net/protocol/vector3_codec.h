#pragma once

#include "net/protocol/codec.h"

namespace game {

/// Sends a vector as x, y and z.
class Vector3Codec final : public ValueCodec<Vector3> {
 public:
  void Encode(ProtocolBuffer& buffer, const Vector3& value) override;
  Vector3 Decode(ProtocolBuffer& buffer) override;
};

}  // namespace game
