// Tests the bits and bytes of each command. Servers of other developers must read and write the same.

#include "framework/entities/entity_builder.h"
#include "framework/entities/template_registry.h"
#include "net/clock/server_clock.h"
#include "net/connection/command_codec.h"
#include "net/protocol/wire.h"
#include "net/sharing/server_values.h"
#include "services/loop/game_time.h"
#include "support/network_test.h"

using namespace game;

namespace {

// The expected bytes contain the Uid as eight bytes that end in 31. Label is optional, so it also
// takes a bit: 1 when it is empty, 0 when a text follows. The bytes of Label come before those of
// Weight, although Weight is declared first.
struct Crate : PlainComponent, SharedMarker {
  static constexpr std::int64_t Uid = 0x31;
  std::int16_t Weight = 0;
  std::optional<std::string> Label;
  FIELDS(PlainComponent, Weight, Label)
};
struct Knock : EcsEvent, SharedMarker {
  static constexpr std::int64_t Uid = 0x32;
  std::int8_t Power = 0;
  FIELDS(EcsEvent, Power)
};
// At travels as a moment of the server's clock in milliseconds, so it can be converted only when
// that clock is known.
struct Departure : PlainComponent, SharedMarker {
  static constexpr std::int64_t Uid = 0x33;
  GameTime At;
  FIELDS(PlainComponent, At)
};
struct DepotTemplate : IEntityTemplate {
  TemplateId Id{0x34};
};
REGISTER(Crate);
REGISTER(Knock);
REGISTER(Departure);

std::shared_ptr<Crate> CrateOf(std::int16_t weight) {
  auto crate = std::make_shared<Crate>();
  crate->Weight = weight;
  return crate;
}

// Builds a buffer from readable text: a '1' is a set bit, and the bytes are hexadecimal numbers
// with spaces between them. Rewind puts the buffer back to its start, ready for decoding.
ProtocolBuffer BufferOf(std::string_view bits, const std::string& bytes) {
  ProtocolBuffer buffer;
  for (char bit : bits) buffer.Bits.WriteBit(bit == '1');
  std::istringstream hex(bytes);
  // The number is read as unsigned, since a stream would read a single character into an eight-bit
  // type.
  for (unsigned byte; hex >> std::hex >> byte;) buffer.Stream.WriteByte(static_cast<std::uint8_t>(byte));
  buffer.Rewind();
  return buffer;
}

/// One side of a connection. Both sides know entity 7, which has a crate.
struct End {
  explicit End(ProtocolSide side) : protocol(side) {
    templates.Register<DepotTemplate>();
    protocol.Register(ClassOf<Crate>());
    protocol.Register(ClassOf<Knock>());
    seven->AddComponent(CrateOf(1));
    // The codec finds entities through this function. Id 7 gives the same object each time, while
    // another id gives a new one. The function holds this, so an End must stay where it was
    // created.
    commands.Init(
        protocol, [this](EntityId id) { return id == 7 ? seven : std::make_shared<ServerEntity>(id); }, &groups);
  }
  // Returns the command as hexadecimal text, with the bits, if there are some, before the bytes.
  std::string Written(const std::shared_ptr<INetCommand>& command) {
    ProtocolBuffer buffer;
    commands.Encode(buffer, command);
    return Hex(buffer);
  }

  GroupRegistry groups;
  TemplateRegistry templates;
  Protocol protocol;
  std::shared_ptr<ServerEntity> seven = std::make_shared<ServerEntity>(7, "seven");
  // Declared last, so that the templates, groups and protocol it uses exist before it and are
  // destroyed after it.
  CommandCodec commands{&templates};
};

}  // namespace

TEST(CommandWire, ClientWritesTheExpectedBytes) {
  End client(ProtocolSide::Client);
  auto sent = std::make_shared<SendEventCommand>();
  auto knock = std::make_shared<Knock>();
  knock->Power = 5;
  sent->Event = knock;
  // The targets are written in this order after their number: 02, then the ids 7 and 9.
  sent->Entities = {client.seven, std::make_shared<ServerEntity>(9)};
  auto add = std::make_shared<ComponentAddCommand>();
  add->Entity = client.seven;
  // 258 is 0x0102, so the expected bytes 01 02 show that the high byte comes first.
  add->Component = CrateOf(258);
  auto remove = std::make_shared<ComponentRemoveCommand>();
  remove->Entity = client.seven;
  // A removal names only the class, so the message ends with the Uid and has no fields.
  remove->ComponentType = &ClassOf<Crate>();
  auto change = std::make_shared<ComponentChangeCommand>();
  change->Entity = client.seven;
  change->Component = CrateOf(258);
  // Objects are sent with their class, and their fields are a separate block.
  EXPECT_EQ(client.Written(sent),
            "01 00 00 00 00 00 00 00 32 FF 00 00 00 00 00 00 00 00 01 05 "
            "02 00 00 00 00 00 00 00 07 00 00 00 00 00 00 00 09");
  // After the Uid come FF 00, the number of bits (1), the number of bytes (2), the bits filled up
  // to a whole byte (80) and the weight (01 02). The single bit is 1 because the label is empty.
  EXPECT_EQ(client.Written(add),
            "04 00 00 00 00 00 00 00 07 00 00 00 00 00 00 00 31 FF 00 00 00 00 01 00 00 00 02 80 01 02");
  EXPECT_EQ(client.Written(remove), "05 00 00 00 00 00 00 00 07 00 00 00 00 00 00 00 31");
  EXPECT_EQ(client.Written(change),
            "06 00 00 00 00 00 00 00 07 00 00 00 00 00 00 00 31 FF 00 00 00 00 01 00 00 00 02 80 01 02");
}

TEST(CommandWire, ClientReadsTheExpectedCommands) {
  End client(ProtocolSide::Client), server(ProtocolSide::Server);
  // Each row has the bits, the bytes and the text of the command. The fields directly follow the
  // Uid here, without the separate block that the client writes.
  for (auto [bits, bytes, meaning] : std::initializer_list<std::array<std::string, 3>>{
           {"", "01 00 00 00 00 00 00 00 32 05 01 00 00 00 00 00 00 00 07", "event Knock to seven (7)"},
           {"010", "02 00 00 00 00 00 00 00 08 00 00 00 00 00 00 00 34 01 70 01 00 00 00 00 00 00 00 31 01 02 01 74",
            "share 8 () with Crate"},
           {"", "03 00 00 00 00 00 00 00 07", "unshare seven (7)"},
           {"1", "04 00 00 00 00 00 00 00 07 00 00 00 00 00 00 00 31 01 02", "add Crate to seven (7)"},
           {"", "05 00 00 00 00 00 00 00 07 00 00 00 00 00 00 00 31", "remove Crate from seven (7)"},
           {"0", "06 00 00 00 00 00 00 00 07 00 00 00 00 00 00 00 31 01 61 01 02",
            "change seven (7): Crate(Weight=258, Label=a)"},
           {"1", "07 00 00 00 00 00 00 00 31 01 02", "value Crate"},
           {"", "09 00 00 00 00 00 00 00 32 05", "notify Knock"}}) {
    ProtocolBuffer buffer = BufferOf(bits, bytes);
    auto command = client.commands.Decode(buffer);
    EXPECT_EQ(command->ToText(), meaning);
    // Encoding the decoded command on the server side must give the same message again, so a row
    // checks both directions.
    EXPECT_EQ(server.Written(command), bits.empty() ? bytes : bits + " " + bytes);
  }
}

// Both commands are in one block. If all of it were decoded before the first command took effect,
// the departure would be converted with a clock that has not started.
TEST_F(NetworkTest, ServerTimeIsSetBeforeTheRestOfItsBlock) {
  ServiceRegistry::Instance().Register<ITimeSource>(std::make_shared<EngineTimeSource>());
  auto clock = std::make_shared<ServerClock>();
  ServiceRegistry::Instance().Register<IServerClock>(clock);
  // Starts the clock as soon as the value arrives, which has to happen between the two commands.
  Injected<IServerValueSource>()->Changed.AddListener(
      [&](const std::shared_ptr<Described>& value) { clock->Start(Cast<ServerTimeValue>(*value).Milliseconds); });
  Start();
  Connect();
  // The server's time is 5000 ms; entity 7 departs at 6000 ms.
  ProtocolBuffer block = BufferOf("11",
                                  "07 7E B5 4C 00 93 8A 09 90 00 00 00 00 00 00 13 88 "
                                  "02 00 00 00 00 00 00 00 07 01 00 00 00 00 00 00 00 33 00 00 00 00 00 00 17 70");
  // Framing turns the separate bits and bytes into the one sequence that is sent over the
  // connection.
  MemoryCodecStream framed;
  BlockFraming::Write(block, framed);
  remote->SendBytes({framed.Content().begin(), framed.Content().end()});
  Until([&] { return Entities().IsActive(7); });
  // 0x1770 - 0x1388 is 6000 - 5000 = 1000 ms, so the departure is one second from now. The
  // tolerance covers the time that the test itself takes.
  EXPECT_NEAR(Entities().TryGetEntity(7)->GetComponentOf<Departure>().At.Seconds, Time::RealtimeSinceStartup() + 1,
              0.5f);
}
