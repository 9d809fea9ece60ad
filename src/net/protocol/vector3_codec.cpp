/*
 * Sends vectors as three consecutive floats.
 */
#include "net/protocol/vector3_codec.h"

#include "net/protocol/byte_stream.h"
#include "net/protocol/protocol_buffer.h"

namespace game {

void Vector3Codec::Encode(ProtocolBuffer& buffer, const Vector3& value) {
  for (float part : {value.X, value.Y, value.Z}) buffer.Writer().Write(part);
}

Vector3 Vector3Codec::Decode(ProtocolBuffer& buffer) {
  BigEndianReader reader = buffer.Reader();
  // The declarations run from left to right, so the parts are read in the order in which `Encode`
  // wrote them.
  float x = reader.Read<float>(), y = reader.Read<float>(), z = reader.Read<float>();
  return {x, y, z};
}

}  // namespace game
