#pragma once

#include "fx/tracks/track_wheels.h"
#include "platform/graphics/material.h"

namespace game {

/// On the prefab of a visible hull: how its tracks run and its wheels follow the ground.
class TrackVisualSettings : public Behaviour, public IComponent {
 public:
  TrackWheelsData LeftWheels, RightWheels;
  float WheelRayLift = 1, WheelDroop = 1;  // metres that wheels can rise, and hang down
  float MaxPairStretch = 1.04f;            // of the distance between neighbours
  bool PairBumps = true;                   // wheels roll over what stands between them
  float ScrollScale = 1;                   // textures per metre
  float WheelSpeed = 1;                    // m/s, up and down
  FIELDS(Behaviour, LeftWheels, RightWheels, WheelRayLift, WheelDroop, MaxPairStretch, PairBumps, ScrollScale,
         WheelSpeed)
  Ref<Material> TrackMaterial;
  float LeftTrackDistance = 0, RightTrackDistance = 0;  // metres
};

}  // namespace game
