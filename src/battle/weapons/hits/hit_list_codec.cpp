/*
 * Passes hit lists to a container codec, which Init must create before anything is encoded or
 * decoded.
 */
#include "battle/weapons/hits/hit_list_codec.h"

#include "battle/weapons/hits/hit_snapshot.h"
#include "net/protocol/value_codecs.h"

namespace game {

void HitListCodec::Init(IProtocol& protocol) {
  list = CreateContainerCodec(KindOf<std::vector<HitSnapshot>>);
  list->Init(protocol);
}

void HitListCodec::Encode(ProtocolBuffer& buffer, const void* value) { list->Encode(buffer, value); }

void HitListCodec::DecodeInto(ProtocolBuffer& buffer, void* value) {
  list->DecodeInto(buffer, value);
  auto& hits = *static_cast<std::vector<HitSnapshot>*>(value);
  // Cuts only after the full read, so the buffer stands behind the list; 70 hits become 64.
  if (hits.size() > MostHits) hits.resize(MostHits);
}

}  // namespace game
