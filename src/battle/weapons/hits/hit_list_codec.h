#pragma once

#include "net/protocol/codec.h"

namespace game {

/// Reads lists of hits, and drops all hits beyond `MostHits`. Lists of other players must be limited, because each hit
/// creates effects.
class HitListCodec final : public ICodec {  // for std::vector<HitSnapshot>
 public:
  static constexpr std::size_t MostHits = 64;  // more than any shot of the game has

  void Init(IProtocol& protocol) override;
  void Encode(ProtocolBuffer& buffer, const void* value) override;
  void DecodeInto(ProtocolBuffer& buffer, void* value) override;

 private:
  std::unique_ptr<ICodec> list;
};

}  // namespace game
