/*
 * Stamps new components and events with the level clock in whole milliseconds, and turns a
 * component's stamp into its age in seconds.
 */
#include "battle/weapons/timestamps.h"

#include "framework/needs/clock.h"

namespace game {

TimestampedComponent::TimestampedComponent() : CreatedMs(TruncToInt32(FrameClock::TimeSinceLevelLoad() * 1000)) {}
TimestampedEvent::TimestampedEvent() : CreatedMs(TruncToInt32(FrameClock::TimeSinceLevelLoad() * 1000)) {}

float Elapsed(const TimestampedComponent& stamp) {
  return Time::TimeSinceLevelLoad() - static_cast<float>(stamp.CreatedMs) / 1000;
}

}  // namespace game
