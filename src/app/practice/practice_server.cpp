#include "app/practice/practice_server.h"

#include "app/practice/practice_player.h"
#include "net/movement/movement_codecs.h"
#include "net/protocol/protocol.h"
#include "services/loop/game_time.h"

namespace game {
namespace {

/// On the server a GameTime is the server's own time.
class ServerTimeCodec : public ValueCodec<GameTime> {
 public:
  using ValueCodec::Encode;
  void Encode(ProtocolBuffer& buffer, const GameTime& time) override { buffer.Writer().Write(time.ToMilliseconds(0)); }
  GameTime Decode(ProtocolBuffer& buffer) override {
    return {GameTime::SecondsBetween(0, buffer.Reader().Read<std::int64_t>())};
  }
};

}  // namespace

PracticeServer::PracticeServer() {
  server.OnConnect = [this](ServerClient& client) {
    IProtocol& protocol = client.GetProtocol();
    protocol.RegisterCodec<MovementState>(std::make_unique<MovementStateCodec>());
    protocol.RegisterCodec<MovementPacket>(std::make_unique<MovementPacketCodec>());
    protocol.RegisterCodec<GameTime>(std::make_unique<ServerTimeCodec>());
    client.OnClosed = [this, gone = &client] { players.erase(gone); };
    players.emplace(&client, std::make_unique<PracticePlayer>(client, now));
  };
}

PracticeServer::~PracticeServer() = default;

void PracticeServer::Poll(double seconds) {
  now = seconds;
  for (auto& [client, player] : players) player->Advance(now);
  server.Poll();
}

}  // namespace game
