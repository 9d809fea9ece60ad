/*
 * Writes an event with a list of hits into a buffer and reads it back, to check that a list is cut
 * to 64 entries on reading without harm to the fields after it.
 */
#include "battle/weapons/hits/hit_list_codec.h"

#include <gtest/gtest.h>

#include "battle/weapons/hits/hit_list_event.h"
#include "net/protocol/protocol.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

// Writes and reads no bytes at all, so that both directions agree and the test needs no real
// entities.
struct NoEntityCodec : ValueCodec<std::shared_ptr<IEntity>> {
  using ValueCodec::Encode;
  void Encode(ProtocolBuffer&, const std::shared_ptr<IEntity>&) override {}
  std::shared_ptr<IEntity> Decode(ProtocolBuffer&) override { return {}; }
};

}  // namespace

TEST(HitListCodec, AListThatIsTooLongIsCutWhenItIsRead) {
  Runtime runtime;
  Protocol protocol;
  protocol.RegisterCodec<std::shared_ptr<IEntity>>(std::make_unique<NoEntityCodec>());
  protocol.RegisterCodec<std::vector<HitSnapshot>>(std::make_unique<HitListCodec>());
  ICodec& codec = protocol.GetCodec(ClassOf<HitListEvent>());
  for (auto [sent, expected] : {std::pair{3, 3u}, {30000, 64u}}) {
    std::vector<HitSnapshot> hits(sent);
    // The third entry exists in the short list and lies within the first 64 of the long one, so
    // one check serves both cases.
    hits[2].Distance = 7;
    ObjectPointer event = std::make_shared<HitListEvent>(hits, StaticHit{{1, 2, 3}, Vector3::Up}), received;
    auto buffer = protocol.RentBuffer();
    codec.Encode(*buffer, &event);
    buffer->Rewind();
    codec.DecodeInto(*buffer, &received);
    const auto& shot = dynamic_cast<HitListEvent&>(*received);
    ASSERT_EQ(shot.Hits.size(), expected);
    EXPECT_EQ(shot.Hits[2].Distance, 7);
    // The entries beyond 64 have to be read past, or the surface would be taken from the middle of
    // the list.
    EXPECT_EQ(shot.Surface->Point, Vector3(1, 2, 3)) << "what follows the list is read, too";
  }
}
