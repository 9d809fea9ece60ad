/*
 * Translates between local `GameTime` and the server's milliseconds, using the clock's offset at
 * the moment of each call. Both directions therefore need a started clock, and while a correction
 * runs, the same milliseconds can decode to different local times.
 */
#include "net/clock/game_time_codec.h"

#include "framework/needs/log.h"

namespace game {

void GameTimeCodec::Encode(ProtocolBuffer& buffer, const GameTime& time) {
  buffer.Writer().Write(time.ToMilliseconds(Clock->OffsetMs()));
}

GameTime GameTimeCodec::Decode(ProtocolBuffer& buffer) {
  const auto ms = buffer.Reader().Read<std::int64_t>(), offset = Clock->OffsetMs();
  GameTime time{GameTime::SecondsBetween(offset, ms)};
  ILog& log = Log::LoggerOf<GameTimeCodec>();
  if (log.IsEnabled(LogLevel::Info))
    log.Info(FormatText("Server time {0} ms with offset {1} ms is local time {2} s", ms, offset, time));
  return time;
}

}  // namespace game
