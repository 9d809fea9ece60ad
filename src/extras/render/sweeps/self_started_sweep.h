#pragma once

#include "render/sweeps/vehicle_sweeps.h"

namespace game {

/// Started by its builder; ends when SweepWantedMarker is removed.
struct SelfStartedSweepKit : SweepKit, IComponent {
  FIELDS(SweepKit)
};
/// To the vehicle: ends a sweep that its builder has started.
struct SweepEndEvent : EcsEvent {};

}  // namespace game
