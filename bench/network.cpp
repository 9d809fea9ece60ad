// Measures movement packets, and frames in which some of many shared entities have changed.

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "framework/engine/engine.h"
#include "framework/entities/entity_pool.h"
#include "net/connection/network_bridge.h"
#include "net/connection/socket_connection.h"
#include "net/movement/movement_codecs.h"
#include "net/protocol/protocol.h"
#include "net/protocol/shared_marker.h"

namespace {

std::size_t allocations = 0;

void Free(void* memory) { std::free(memory); }

}  // namespace

void* operator new(std::size_t size) {
  void* memory = std::malloc(size);
  if (!memory) throw std::bad_alloc();
  ++allocations;
  return memory;
}
void operator delete(void* memory) noexcept { Free(memory); }
void operator delete(void* memory, std::size_t) noexcept { Free(memory); }

namespace game {
namespace {

/// 100,000 packets should take less than 100 ms.
void MovementPackets(benchmark::State& state) {
  Protocol protocol;
  protocol.RegisterCodec<MovementState>(std::make_unique<MovementStateCodec>());
  protocol.RegisterCodec<MovementPacket>(std::make_unique<MovementPacketCodec>());
  ICodec& codec = protocol.GetCodec<MovementPacket>();
  MovementPacket packet, read;
  packet.State.emplace();
  packet.State->Position = {12.3f, -4.5f, 301.7f};
  packet.State->Orientation = Quaternion::Euler(3, 40, 5);
  packet.TurretAngle = 77;
  packet.MoveAxis = 1;
  ProtocolBuffer buffer;
  auto travel = [&] {
    buffer.Clear();
    codec.Encode(buffer, &packet);
    buffer.Rewind();
    codec.DecodeInto(buffer, &read);
    benchmark::DoNotOptimize(read);
  };
  travel();
  const std::size_t before = allocations;
  for (auto _ : state) {
    for (int i = 0; i < 100000; ++i) travel();
  }
  state.counters["allocations"] = static_cast<double>(allocations - before);
}
BENCHMARK(MovementPackets)->Unit(benchmark::kMillisecond);

struct Health : EcsComponent, SharedMarker {
  std::int32_t Points = 0;
  float Shield = 0;
  FIELDS(EcsComponent, Points, Shield)
};
REGISTER(Health);

struct DeafSocket : INetSocket {
  bool IsConnected() const override { return true; }
  std::size_t Available() override { return 0; }
  bool CanRead() override { return false; }
  bool CanWrite() override { return true; }
  void Connect(const std::string&, int, std::function<void()>) override {}
  void Poll() override {}
  std::size_t Receive(std::span<std::uint8_t>) override { return 0; }
  void Send(std::span<const std::uint8_t> data) override { Bytes += data.size(); }
  void Close() override {}
  std::size_t Bytes = 0;
};

/// Measures a frame with `range(1)` changes among `range(0)` shared entities, from the change to the bytes.
void Flush(benchmark::State& state) {
  auto engine = std::make_shared<Engine>(nullptr, std::make_shared<GroupRegistry>());
  engine->Start();
  ServiceRegistry& services = ServiceRegistry::Instance();
  services.Register<IEngineService>(engine);
  services.Register(std::make_shared<CommandListPool>());
  {
    Protocol protocol;
    EntityPool entities(*engine);
    auto codec = std::make_shared<CommandCodec>(nullptr);
    codec->Init(protocol);
    auto connection = std::make_shared<SocketConnection>(std::make_unique<PacketCodec>(protocol, codec),
                                                         std::make_unique<DeafSocket>());
    services.Register<INetClient>(connection);
    NetworkBridge bridge(*engine, *connection, entities);

    std::vector<Health*> all;
    for (EntityId id = 1; id <= state.range(0); ++id) {
      IEntity& entity = entities.Create(id);
      entities.Activate(id);
      all.push_back(&entity.AddComponentOf<Health>());
    }
    connection->Disconnect();
    auto frame = [&](std::int64_t changes) {
      for (std::int64_t i = 0; i < changes; ++i) {
        Health& health = *all[static_cast<std::size_t>(i * 7919 % state.range(0))];
        ++health.Points;
        health.NotifyChanged();
      }
      engine->Root().BeginObservers();
      connection->SendPending();
      engine->Root().EndObservers();
    };
    frame(1);
    for (auto _ : state) frame(state.range(1));
    state.SetItemsProcessed(state.iterations() * state.range(1));
  }
  ServiceRegistry::Reset();
}
BENCHMARK(Flush)->Args({2000, 0})->Args({2000, 10})->Args({2000, 100})->Args({2000, 1000})->Args({20000, 100});

}  // namespace
}  // namespace game
