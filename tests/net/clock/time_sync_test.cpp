/*
 * Checks the exchange by which a client adjusts its clock. The server's first time value starts
 * the clock, a request is answered with the local time, and the result carries a server time that
 * belongs to the middle between the reply and the arrival of the result. A small difference is
 * then worked off slowly, a large one is applied at once.
 */
#include "net/clock/time_sync_system.h"
#include "net/sharing/server_values.h"
#include "services/loop/game_time.h"
#include "support/network_test.h"

using namespace game;

TEST_F(NetworkTest, ClientAdjustsItsClockToTheServer) {
  auto clock = std::make_shared<ServerClock>();
  ServiceRegistry::Instance().Register<ITimeSource>(std::make_shared<EngineTimeSource>());
  ServiceRegistry::Instance().Register<IServerClock>(clock);
  engine.RegisterSystem<ServerTimeSyncSystem>();
  Start();
  Injected<IServerValueSource>()->Changed.AddListener(
      [&](const std::shared_ptr<Described>& value) { clock->Start(Cast<ServerTimeValue>(*value).Milliseconds); });
  Clocks().Real = 9;
  Connect();
  remote->SendTime(20000);
  auto& battle = remote->Share(1, {std::make_shared<TimeSyncState>()});
  auto request = std::make_shared<TimeSyncRequestEvent>();
  request->Tag = 5;
  remote->Send(request, {&battle});
  std::optional<TimeSyncReplyEvent> reply;
  remote->OnEvent = [&](EcsEvent& event, auto&) {
    reply.emplace();
    CopyFields(*reply, event);
  };
  Clocks().Real = 10;
  Until([&] { return reply.has_value(); });
  EXPECT_EQ(reply->Tag, 5);
  EXPECT_EQ(reply->ClientTime, 10);
  EXPECT_EQ(clock->OffsetMs(), 10000);

  Clocks().Real = 10.5;
  auto result = std::make_shared<TimeSyncResultEvent>();
  result->ServerTimeMs = 20000;  // belongs to the local time 10.25 s
  remote->Send(result, {&battle});
  // Sent after the result, so once entity 2 is active the result has been handled too.
  remote->Share(2);
  Until([&] { return Entities().IsActive(2); });
  // The target is 20000 - 10250 = 9750, and 250 ms at 100 ms per second take 2.5 s.
  Clocks().Real = 10.5 + 1.25;
  EXPECT_EQ(clock->OffsetMs(), 9875);  // half of the correction
  Clocks().Real = 10.5 + 2.5;
  EXPECT_EQ(clock->OffsetMs(), 9750);

  result = std::make_shared<TimeSyncResultEvent>();
  result->ServerTimeMs = 1000000;
  remote->Send(result, {&battle});
  remote->Share(3);
  Until([&] { return Entities().IsActive(3); });
  // The reply is still the one from 10 s, so the middle to 13 s is 11.5 s.
  EXPECT_EQ(clock->OffsetMs(), 1000000 - 11500);  // too large for a slow correction
}
