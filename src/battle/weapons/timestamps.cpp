#include "battle/weapons/timestamps.h"

#include "framework/needs/clock.h"

namespace game {

TimestampedEvent::TimestampedEvent() : CreatedMs(TruncToInt32(FrameClock::TimeSinceLevelLoad() * 1000)) {}

}  // namespace game
