// Tests the connection between client and server, with and without faults.

#include "extras/net/connection/traffic_meter.h"
#include "net/connection/net_socket.h"
#include "net/connection/server_connector.h"
#include "net/connection/socket_connection.h"
#include "net/few_handles.h"
#include "net/sharing/server_values.h"
#include "support/expected_errors.h"
#include "support/network_test.h"

using namespace game;

namespace {

struct Crate : PlainComponent, SharedMarker {
  std::int32_t Weight = 0;
  std::string Label;
  FIELDS(PlainComponent, Weight, Label)
};
REGISTER(Crate);

// A new Note has no Receiver, and sharing it as it is throws. The test of the command that cannot
// be written relies on this.
struct Note : PlainComponent, SharedMarker {
  std::optional<std::string> Body = "Dear";
  EntityPointer Receiver;
  FIELDS(PlainComponent, Body, Receiver)
};
REGISTER(Note);

struct Knock : EcsEvent, SharedMarker {};
REGISTER(Knock);

std::shared_ptr<Crate> CrateOf(int weight) {
  auto crate = std::make_shared<Crate>();
  crate->Weight = weight;
  crate->Label = "fragile";
  return crate;
}

// Kept outside the system because the engine creates it, so the tests have no object to ask. They
// outlive a test and are reset by the fixture.
int losses, failures;

class LossSystem : public EntityLookup {
 public:
  LossSystem() {
    On<&LossSystem::Lose>();
    On<&LossSystem::Fail>();
  }
  void Lose(ConnectionLostEvent& event, Node& node) { ++losses; }
  void Fail(ConnectFailedEvent& event, Node& node) { ++failures; }
};

class Connection : public NetworkTest {
 protected:
  Connection() {
    engine.RegisterSystem<LossSystem>();
    Start();
    losses = failures = 0;
  }

  /// Runs until the client has closed the connection.
  void UntilClosed() {
    // Step may throw when the connection breaks, which is expected here. The waits are short for
    // the first 50 rounds and then 1 ms, so giving up takes about 2 s.
    for (int i = 0; i < 2000 && Client().IsConnected(); ++i) {
      try {
        Step();
      } catch (const NetworkConnectionException&) {
      }
      usleep(i < 50 ? 20 : 1000);
    }
    EXPECT_FALSE(Client().IsConnected());
  }
};

}  // namespace

TEST_F(Connection, InterruptedBlockIsNotExecuted) {
  Connect();
  remote->Share(1000, {CrateOf(1)});
  Settle();
  EntityId id = 0;
  // Each round cuts the connection one position later, until the block passes whole. New ids in
  // each round keep the result apart from earlier ones.
  for (std::int64_t end = 0; !Entities().IsActive(id); ++end) {
    Client().Disconnect();
    Connect();
    remote->Faults.CutAfter = end;
    ++id;
    remote->Share(id, {CrateOf(1)});
    remote->Share(id + 2000, {CrateOf(2)});
    for (int i = 0; i < 100 && Client().IsConnected(); ++i) Step();
    // Both entities travel in one block, so either both exist or neither does.
    EXPECT_EQ(Entities().IsActive(id), Entities().IsActive(id + 2000)) << end;
    ASSERT_LT(end, 1000);
  }
  EXPECT_GT(id, 50);
  EXPECT_EQ(Entities().TryGetEntity(id)->GetComponentOf<Crate>().Weight, 1);
}

TEST_F(Connection, NewConnectionRemovesTheOldEntities) {
  for (int weight : {1, 2}) {
    Connect();
    // Entities stay after a lost connection and are removed when the next one begins, so id 7 can
    // be used again.
    EXPECT_TRUE(Entities().EntitiesFromOutside().empty());
    remote->Share(7, {CrateOf(weight)});
    Settle();
    EXPECT_EQ(Entities().TryGetEntity(7)->GetComponentOf<Crate>().Weight, weight);
    remote->Close();
    UntilClosed();
  }
}

TEST_F(Connection, ChangesAfterALostConnectionAreNotSentToTheNextServer) {
  Connect();
  remote->Share(7, {CrateOf(1)});
  Settle();
  remote->Close();
  UntilClosed();
  // On an open connection this removal would be sent as a command. The next server shares the same
  // id, so a command left over would take away its crate.
  Entities().TryGetEntity(7)->RemoveComponentOf<Crate>();
  int commands = 0;
  server.OnConnect = [&](ServerClient& client) {
    remote = &client;
    remote->OnCommand = [&](INetCommand&) { ++commands; };
    remote->Share(7, {CrateOf(2)});
  };
  Connect();
  Settle();
  EXPECT_EQ(commands, 0);
  EXPECT_TRUE(remote->Get(7).HasComponentOf<Crate>());
}

TEST_F(Connection, HandlerCanReconnectWhileABlockIsRead) {
  Connect();
  int token = Injected<IServerValueSource>()->Changed.AddListener([&](const std::shared_ptr<Described>&) {
    Client().Disconnect();
    Client().Connect("127.0.0.1", server.Port(), nullptr);
  });
  remote->SendTime(1);
  // Belongs to the same block as the time. The handler has dropped the connection by then, so the
  // rest of the block must not be executed.
  remote->Share(7, {CrateOf(1)});
  remote = nullptr;  // until the game connects again
  Until([&] { return remote && Client().IsConnected(); });
  Injected<IServerValueSource>()->Changed.RemoveListener(token);
  EXPECT_FALSE(Entities().IsActive(7));
}

TEST_F(Connection, DamagedBlockEndsTheConnection) {
  for (std::int64_t damaged = 0; damaged < 60; ++damaged) {
    Connect();
    remote->Faults.CorruptAt = damaged;
    remote->Share(damaged + 1, {CrateOf(1)});
    // These bytes make the header invalid. Other damage looks like a block that has not arrived completely.
    if (damaged <= 7 && damaged != 5) {
      UntilClosed();
      continue;
    }
    // Such damage may raise an error or leave the client waiting for more bytes, so the round is
    // limited and an open connection is closed by hand.
    for (int i = 0; i < 20 && Client().IsConnected(); ++i) {
      try {
        Step();
      } catch (const NetworkConnectionException& error) {
        EXPECT_NE(error.Message().find("ProcessingFailed"), std::string::npos);
      }
    }
    if (Client().IsConnected()) Client().Disconnect();
  }
  Connect();
  remote->Share(500, {CrateOf(7)});
  Settle();
  EXPECT_TRUE(Entities().IsActive(500));

  remote->SendBytes({'H', 'T', 'T', 'P', '/', '1', '.', '1', ' ', '4', '0', '0'});
  UntilClosed();
}

TEST_F(Connection, CommandThatCannotBeWrittenIsNotSent) {
  Connect();
  remote->Share(1, {CrateOf(1)});
  // The crate can be written but the note cannot. What was already written for entity 2 must be
  // taken back, or entity 3 would arrive in a broken block.
  EXPECT_THROW(remote->Share(2, {CrateOf(2), std::make_shared<Note>()}), ProtocolException);
  remote->Share(3, {CrateOf(3)});
  Settle();
  EXPECT_FALSE(Entities().IsActive(2));
  EXPECT_EQ(Entities().TryGetEntity(3)->GetComponentOf<Crate>().Weight, 3);
}

TEST_F(Connection, BlocksAreExecutedInTheOrderOfTheirArrival) {
  Connect();
  remote->Faults.Reorder = true;
  remote->Faults.DelayPolls = 3;
  std::vector<int> heard;
  Injected<IServerValueSource>()->Changed.AddListener([&](const std::shared_ptr<Described>& value) {
    heard.push_back(static_cast<int>(Cast<ServerTimeValue>(*value).Milliseconds));
  });
  remote->SendTime(1);
  remote->EndBlock();
  // The first block is held back and arrives after the second, so 2 is heard before 1: the client
  // does not restore the order of sending.
  remote->SendTime(2);
  for (int i = 0; i < 3; ++i) Step();
  EXPECT_TRUE(heard.empty());
  Until([&] { return heard.size() == 2; });
  EXPECT_EQ(heard, (std::vector<int>{2, 1}));
}

TEST_F(Connection, TooManyUnknownEntitiesEndTheConnection) {
  Connect();
  for (EntityId id = 1; id <= 260'000; ++id) {
    // The client does not know this id and has to create an entity for it when the event arrives.
    // The limit lies between 200000 and 260000 of them.
    auto unknown = std::make_shared<ServerEntity>(id);
    remote->Send(std::make_shared<Knock>(), {unknown.get()});
    if (id % 10'000 == 0) remote->EndBlock();
  }
  UntilClosed();
  EXPECT_TRUE(Entities().TryGetEntity(200'000));
  EXPECT_FALSE(Entities().TryGetEntity(260'000));
}

TEST_F(Connection, ConnectionEndsWhenTheServerStopsReading) {
  Connect();
  remote->Share(1, {});
  Settle();
  remote->Faults.StopReading = true;
  auto& entity = Internal(*Entities().TryGetEntity(1));
  entity.AddComponentInternal(CrateOf(1));
  bool isClosed = false;
  for (int i = 0; i < 2000 && !isClosed; ++i) {
    // Each report makes another change to send. As the server reads nothing, the data piles up in
    // the client until Step gives up with an error.
    for (int change = 0; change < 1000; ++change) entity.OnComponentChanged(ClassOf<Crate>());
    try {
      Step();
    } catch (const NetworkConnectionException& error) {
      EXPECT_NE(error.Message().find("stopped reading"), std::string::npos);
      isClosed = true;
    }
  }
  EXPECT_TRUE(isClosed);
  EXPECT_FALSE(Client().IsConnected());
}

namespace {

class Connector : public Connection {
 protected:
  Connector() {
    closedPort = GameServer().Port();  // closed again, because the server ends here
  }
  // Drives the connector with frames of the runtime, and the server along with it. Returns whether
  // the condition holds in the end.
  bool Frames(const std::function<bool()>& condition) {
    for (int i = 0; i < 2000 && !condition(); ++i) {
      runtime.Frame(0.01f);
      server.Poll();
      usleep(100);
    }
    return condition();
  }
  Ref<ServerConnector> connector = GameObject::Create("connector")->AddComponent<ServerConnector>();
  int closedPort;
};

}  // namespace

TEST_F(Connector, ConnectorTriesItsPortsInOrder) {
  int attempts = 0;
  connector->ConnectWith("localhost", {closedPort, server.Port()}, 0, 0, [&] { ++attempts; });
  ASSERT_TRUE(Frames([&] { return Client().IsConnected() && remote; }));
  EXPECT_EQ(attempts, 2);
  remote->Share(3, {CrateOf(4)});
  ASSERT_TRUE(Frames([&] { return Entities().IsActive(3); }));
  Entities().TryGetEntity(3)->RemoveComponentOf<Crate>();
  ASSERT_TRUE(Frames([&] { return !remote->Get(3).HasComponentOf<Crate>(); }));

  test::ExpectErrors(1);
  remote->Close();
  ASSERT_TRUE(Frames([&] { return !connector->Enabled(); }));
  EXPECT_EQ(losses, 1);

  // Names no port; the connector still reaches the server, whose port was given in the first call.
  connector->Connect("localhost", {});
  ASSERT_TRUE(Frames([&] { return Client().IsConnected(); }));
  Object::Destroy(connector);
  ASSERT_TRUE(Frames([&] { return !Client().IsConnected(); }));
}

TEST_F(Connector, ConnectorFailsWhenNoPortAnswers) {
  test::ExpectErrors(1);
  connector->Connect("127.0.0.1", {closedPort, closedPort});
  ASSERT_TRUE(Frames([&] { return !connector->Enabled(); }));
  // The failure is reported once, after the last port, and not once per port.
  EXPECT_EQ(failures, 1);
  EXPECT_FALSE(Client().IsConnected());
}

TEST_F(Connector, ConnectorFailsWhenTheHostIsUnknown) {
  test::ExpectErrors(1);
  // Names under .invalid are reserved and never resolve.
  connector->Connect("no.such.host.invalid", {server.Port()});
  ASSERT_TRUE(Frames([&] { return !connector->Enabled(); }));
  EXPECT_EQ(failures, 1);
}

TEST_F(Connector, ConnectorFailsWithoutFreeFileHandles) {
  if (!test::FewHandles::WorksInThisBuild) GTEST_SKIP();
  for (int free : {0, 1, 2}) {  // a connection needs more
    // Gives the handles back at the end of the round, so the connection after the loop succeeds.
    // Failures add up over the rounds: 1, 2, 3.
    const test::FewHandles few(free);
    test::ExpectErrors(1);
    connector->Connect("127.0.0.1", {server.Port()});
    ASSERT_TRUE(Frames([&] { return !connector->Enabled(); })) << free;
    EXPECT_EQ(failures, free + 1);
  }
  connector->Connect("127.0.0.1", {server.Port()});
  EXPECT_TRUE(Frames([&] { return Client().IsConnected(); }));
}

TEST_F(Connector, ConnectorFailsWhenTheServerSendsNothing) {
  test::ExpectErrors(1);
  // The server still accepts the client but has nothing to send, so the connector waits for a
  // first block in vain.
  server.OnConnect = nullptr;
  connector->Connect("127.0.0.1", {server.Port()});
  ASSERT_TRUE(Frames([&] { return Client().IsConnected(); }));
  // Stops 2 short of the patience; the 4 added below go 2 beyond it.
  runtime.Advance(ServerConnector::Patience - 2, 1);
  EXPECT_TRUE(Client().IsConnected());
  runtime.Advance(4, 1);
  EXPECT_FALSE(Client().IsConnected());
  EXPECT_EQ(failures, 1);
}

TEST_F(Connector, ConnectorKeepsASilentConnectionAfterTheFirstBlock) {
  connector->Connect("127.0.0.1", {server.Port()});
  ASSERT_TRUE(Frames([&] { return Client().IsConnected() && remote; }));
  remote->Share(3, {});
  ASSERT_TRUE(Frames([&] { return Entities().IsActive(3); }));
  // Once a block has arrived the patience no longer applies, and silence does not end the
  // connection.
  runtime.Advance(10 * ServerConnector::Patience, 1);
  EXPECT_TRUE(Client().IsConnected());
}

TEST_F(Connection, ConnectionEndsWhenWaitingDataCannotBeSent) {
  TcpListener listener(0);
  auto owned = std::make_unique<TcpSocket>();
  TcpSocket& socket = *owned;
  SocketConnection connection(nullptr, std::move(owned));
  socket.Connect("127.0.0.1", listener.Port(), nullptr);
  std::unique_ptr<INetSocket> other;
  Until([&] {
    socket.Poll();
    if (!other) other = listener.Accept();
    return socket.IsConnected() && other;
  });
  socket.Send(std::vector<std::uint8_t>(24 << 20));  // more than the connection can buffer
  other->Close();
  // CanRead also becomes true when the other side has closed, so the loss has reached this side
  // before SendPending tries to write.
  Until([&] { return socket.CanRead(); });
  EXPECT_THROW(connection.SendPending(), NetworkConnectionException);
  EXPECT_FALSE(connection.IsConnected());
}

TEST(TcpSocket, SocketsExchangeData) {
  TcpListener listener(0);
  TcpSocket socket;
  EXPECT_FALSE(socket.IsConnected());
  EXPECT_EQ(socket.Available(), 0u);
  EXPECT_THROW(socket.CanRead(), NullReferenceError);
  int done = 0;
  socket.Connect("localhost", listener.Port(), [&] { ++done; });
  std::unique_ptr<INetSocket> other;
  for (int i = 0; i < 1000 && !(done && other); ++i, usleep(100)) {
    socket.Poll();
    if (!other) other = listener.Accept();
  }
  ASSERT_TRUE(socket.IsConnected() && other);
  EXPECT_EQ(done, 1);
  EXPECT_THROW(socket.Connect("localhost", listener.Port(), nullptr), InvalidOperationError);

  std::vector<std::uint8_t> sent(3 << 20), got;  // more than the connection can buffer
  // A changing pattern, so that lost or swapped pieces show in the comparison.
  for (std::size_t i = 0; i < sent.size(); ++i) sent[i] = static_cast<std::uint8_t>(i * 7 >> 3);
  socket.Send(sent);
  for (int i = 0; i < 100000 && got.size() < sent.size(); ++i) {
    // Called for its effect: nothing else in the loop acts on the sender, and the part that Send
    // could not pass on goes out here.
    socket.CanWrite();
    std::vector<std::uint8_t> piece(other->Available());
    if (piece.empty()) continue;
    piece.resize(other->Receive(piece));
    got.insert(got.end(), piece.begin(), piece.end());
  }
  EXPECT_EQ(got, sent);
  other->Close();
  for (int i = 0; i < 1000 && !socket.CanRead(); ++i) usleep(100);
  // Readable with nothing available is how a socket shows that the other side has closed.
  EXPECT_TRUE(socket.CanRead());
  EXPECT_EQ(socket.Available(), 0u);
  socket.Close();
  EXPECT_FALSE(socket.IsConnected());
}

TEST(TrafficMeter, MeterOnlyCountsTheLastSeconds) {
  TrafficMeter meter(10);
  meter.Add(5, 20);
  meter.Add(7, 21);
  EXPECT_EQ(meter.SumInWindow(21), 12u);
  // The window reaches back 10 s to 20.5, so the 5 added at 20 no longer count. Add returns the
  // start of its window, below 50 - 10 = 40.
  EXPECT_EQ(meter.SumInWindow(30.5f), 7u);
  EXPECT_EQ(meter.SumInWindow(32), 0u);
  EXPECT_EQ(meter.Add(3, 50), 40);
  EXPECT_EQ(meter.SumInWindow(50), 3u);
}
