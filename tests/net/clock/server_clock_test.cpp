/*
 * Checks the clock that relates local time to server time by an offset in milliseconds, and the
 * codec that writes game time with it. The tests set the local time by hand and compare the
 * offset, which is server time minus local time: 1000000 - 2500 = 997500. It stays the same while
 * local time passes, until it is corrected or set.
 */
#include "net/clock/server_clock.h"

#include "net/clock/game_time_codec.h"
#include "net/protocol/wire.h"
#include "support/expected_errors.h"

using namespace game;

namespace {

class Clock : public testing::Test {
 protected:
  Clock() {
    ServiceRegistry::Instance().Register<ITimeSource>(std::make_shared<EngineTimeSource>());
    ServiceRegistry::Instance().Register<IServerClock>(clock);
    At(2.5);
  }
  ~Clock() override {
    ServiceRegistry::Reset();
    Clocks() = {};
  }
  static void At(double seconds) { Clocks().Real = seconds; }
  // Gives the server time that yields this offset at the present local time.
  static std::int64_t Difference(std::int64_t offset) { return offset + TruncToInt64(Clocks().Real * 1000); }

  std::shared_ptr<ServerClock> clock = std::make_shared<ServerClock>();
};

}  // namespace

TEST_F(Clock, OffsetThrowsBeforeTheServerHasSentItsTime) {
  EXPECT_THROW(clock->OffsetMs(), InvalidOperationError);
  EXPECT_THROW(clock->SetOffset(1), InvalidOperationError);
  clock->Start(1000000);
  EXPECT_EQ(clock->OffsetMs(), 997500);
  At(100);
  EXPECT_EQ(clock->OffsetMs(), 997500);
}

TEST_F(Clock, CorrectionChangesTheOffsetSlowly) {
  clock->Start(1000000);
  // The correction runs at 100 ms per second: of the missing 1000 ms, 500 are made up after 5 s
  // and all after 10 s.
  clock->Correct(998500);
  At(7.5);
  EXPECT_EQ(clock->OffsetMs(), 998000);
  At(12.5);
  EXPECT_EQ(clock->OffsetMs(), 998500);

  test::ExpectErrors(2);
  clock->Correct(998500 + 8000);
  At(12.5 + 25);
  EXPECT_EQ(clock->OffsetMs(), 998500 + 2500);
  At(12.5 + 50);
  EXPECT_EQ(clock->OffsetMs(), 998500 + 5000);
  clock->Correct(0);
  clock->SetOffset(3);
  EXPECT_EQ(clock->OffsetMs(), 3);
  clock->Correct(4000);
  clock->Start(Difference(100'000));  // a second sign-in
  EXPECT_EQ(clock->OffsetMs(), 100'000);
}

TEST_F(Clock, GameTimeIsSentAsServerTime) {
  clock->Start(1000000);
  GameTimeCodec codec;
  ProtocolBuffer buffer;
  // 4000 ms plus the offset 997500 is 1001500, or 0F481C in hexadecimal, written with the highest
  // byte first.
  codec.Encode(buffer, GameTime{4});
  EXPECT_EQ(Hex(buffer), "00 00 00 00 00 0F 48 1C");
  buffer.Rewind();
  EXPECT_EQ(codec.Decode(buffer).Seconds, 4);
  clock->SetOffset(1000000);
  for (auto [ms, seconds] : {std::pair{1000999, 0.999f}, {999000, -1.0f}}) {
    buffer.Clear();
    buffer.Writer().Write<std::int64_t>(ms);
    buffer.Rewind();
    EXPECT_EQ(codec.Decode(buffer).Seconds, seconds);
  }
  // The 1.5 ms lose their fraction.
  EXPECT_EQ(GameTime{0.0015f}.ToMilliseconds(1000000), 1000001);
}
