/*
 * Feeds arbitrary bytes to four entry points of the client's protocol code: whole command blocks,
 * an object with many kinds of fields, packed bits, and an object that depends on registries and a
 * clock. The types declared first exist to give the codecs something to decode. One Reader holds
 * the registrations and is shared by successive inputs. Errors of type Error end an input quietly,
 * and other exceptions leave FuzzProtocol.
 */
#include "support/protocol_fuzz.h"

#include "framework/entities/template_registry.h"
#include "framework/template.h"
#include "net/clock/game_time_codec.h"
#include "net/clock/time_sync.h"
#include "net/connection/command_codec.h"
#include "net/connection/network_module.h"
#include "net/movement/movement_codecs.h"
#include "net/protocol/value_codecs.h"
#include "net/server/game_server.h"

namespace test {
namespace {

using namespace game;

// The fixed underlying type lets this enum hold any byte value, not only the named one.
enum class Gear : std::uint8_t { Neutral };

// Combines plain values, optional values and nested collections, so one object reaches many
// codecs. Inner makes the type recursive, so the data can nest objects.
struct Everything : Described, SharedMarker {
  bool Truth = false;
  char16_t Letter = 0;
  std::int16_t Short = 0;
  double Number = 0;
  std::string Text;
  Gear Speed{};
  DateTime Date;
  Vector3 Place;
  std::vector<std::optional<std::string>> Texts;
  OrderedMap<std::int32_t, std::vector<std::int8_t>> Lists;
  OrderedSet<std::string> Names;
  std::optional<std::shared_ptr<Everything>> Inner;
  std::optional<std::shared_ptr<IEntity>> Entity;
  std::optional<const ClassInfo*> Type;
  MovementPacket Movement;
  FIELDS(Described, Truth, Letter, Short, Number, Text, Speed, Date, Place, Texts, Lists, Names, Inner, Entity, Type,
         Movement)
};
REGISTER(Everything);

class FuzzedGroup : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
REGISTER(FuzzedGroup);

struct FuzzedTemplate : IEntityTemplate {
  TemplateId Id{1};
};

/// Has fields whose codecs need a registry or a clock.
struct Appointment : Described {
  std::shared_ptr<EntityConfig> Config;
  std::shared_ptr<FuzzedGroup> Group;
  GameTime Time;
  FIELDS(Described, Config, Group, Time)
};
REGISTER(Appointment);

// Start and Correct do nothing, so the offset stays as the data has set it.
struct StandingClock : IServerClock {
  std::int64_t Offset = 0;
  std::int64_t OffsetMs() override { return Offset; }
  void SetOffset(std::int64_t value) override { Offset = value; }
  void Start(std::int64_t) override {}
  void Correct(std::int64_t) override {}
};

struct Reader {
  Reader() {
    protocol.RegisterCodec<MovementState>(std::make_unique<MovementStateCodec>());
    protocol.RegisterCodec<MovementPacket>(std::make_unique<MovementPacketCodec>());
    protocol.RegisterCodec<GameTime>(std::make_unique<GameTimeCodec>());
    protocol.Register(ClassOf<Everything>());
    protocol.Register(ClassOf<FuzzedGroup>());
    templates.Register<FuzzedTemplate>();
    for (const ClassInfo* type :
         {&ClassOf<ServerTimeValue>(), &ClassOf<TimeSyncState>(), &ClassOf<TimeSyncRequestEvent>()}) {
      protocol.Register(*type);
    }
    // Entity 1 is the same object on each lookup, with a component that commands can refer to. Any
    // other id gets a fresh entity.
    commands->Init(
        protocol, [this](EntityId id) { return id == 1 ? known : std::make_shared<ServerEntity>(id); }, &groups);
    known->AddComponent(std::make_shared<TimeSyncState>());
  }
  GroupRegistry groups;
  // Must stay above `commands`, whose initialiser takes the address of this member.
  TemplateRegistry templates;
  Protocol protocol;
  std::shared_ptr<CommandCodec> commands = std::make_shared<CommandCodec>(&templates);
  EntityPointer known = std::make_shared<ServerEntity>(1);
};

void ReadBlocks(Reader& reader, std::span<const std::uint8_t> data) {
  PacketCodec codec(reader.protocol, reader.commands);
  CommandBatch batch;
  while (!data.empty()) {
    // The first byte of the rest sets the size of the next piece, from 1 to 64, and is itself part
    // of that piece. A byte of 130 gives 1 + 130 % 64 = 3 bytes. Blocks thus reach the codec split
    // at arbitrary places.
    const std::size_t piece = std::min<std::size_t>(data.size(), 1 + data[0] % 64);
    codec.Append(data.first(piece));
    data = data.subspan(piece);
    while (codec.TryReadCommands(batch)) {
      for (auto& command : batch.Commands) command->ToText();
      batch.Clear();
    }
  }
}

/// Reads an object. The first bytes of the data are used as bits, the others as bytes. An object that was read must
/// also be writable.
void ReadObject(Reader& reader, const ClassInfo& type, std::span<const std::uint8_t> data) {
  ProtocolBuffer buffer, copy;
  // Up to four bytes become bits. Three bytes of data give 24 bits and an empty stream.
  const std::size_t bits = std::min<std::size_t>(data.size(), 4);
  buffer.Bits.AppendBits(data.first(bits), static_cast<int>(bits) * 8);
  buffer.Stream.Write(data.data() + bits, data.size() - bits);
  buffer.Rewind();
  ObjectPointer object;
  reader.protocol.GetCodec(type).DecodeInto(buffer, &object);
  reader.protocol.GetCodec(type).Encode(copy, &object);
}

/// Reads an object with times. The data also sets the clock of the server.
void ReadAppointment(Reader& reader, std::span<const std::uint8_t> data) {
  auto clock = std::make_shared<StandingClock>();
  // The first eight bytes are the clock's offset, and shorter inputs cannot supply it.
  if (data.size() < sizeof clock->Offset) return;
  std::memcpy(&clock->Offset, data.data(), sizeof clock->Offset);
  ServiceRegistry::Instance().Register<IServerClock>(clock);
  // The reset also happens when decoding throws, so the clock does not stay registered for the
  // next input.
  ScopeExit end([] { ServiceRegistry::Reset(); });
  ReadObject(reader, ClassOf<Appointment>(), data.subspan(sizeof clock->Offset));
}

void ReadCompactBits(std::span<const std::uint8_t> data) {
  MemoryCodecStream stream;
  stream.Write(data.data(), data.size());
  stream.Rewind();
  BitBuffer bits;
  BitBuffer::ReadCompact(stream, bits);
}

}  // namespace

void FuzzProtocol(std::span<const std::uint8_t> data) {
  // Created by the first call and never destroyed, so the registrations are made once and no
  // destructor runs at exit.
  static Reader& reader = *new Reader;
  if (data.empty()) return;
  // A first byte of 6 gives 6 % 4 = 2, which reads packed bits.
  const int choice = data[0] % 4;
  // Clears groups left by the previous input. Assigning in place keeps the address that `commands`
  // received in Init.
  reader.groups = {};
  data = data.subspan(1);
  try {
    if (choice == 0) ReadBlocks(reader, data);
    if (choice == 1) ReadObject(reader, ClassOf<Everything>(), data);
    if (choice == 2) ReadCompactBits(data);
    if (choice == 3) ReadAppointment(reader, data);
  } catch (const Error&) {
  }
}

}  // namespace test
