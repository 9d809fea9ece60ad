#pragma once

#include "net/clock/server_clock.h"
#include "net/protocol/codec.h"
#include "services/loop/game_time.h"

namespace game {

/// Sends a `GameTime` as milliseconds of the server's time.
class GameTimeCodec : public ValueCodec<GameTime> {
 public:
  using ValueCodec::Encode;
  void Encode(ProtocolBuffer& buffer, const GameTime& time) override;
  GameTime Decode(ProtocolBuffer& buffer) override;

  static inline Injected<IServerClock> Clock;
};

}  // namespace game
