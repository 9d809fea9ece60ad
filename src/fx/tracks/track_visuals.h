#pragma once

#include "fx/tracks/track_wheels.h"
#include "platform/graphics/material.h"

namespace game {

/// On the prefab of a visible hull: how its tracks move and its wheels follow the ground.
class TrackVisualSettings : public Behaviour, public IComponent {
 public:
  TrackWheelsData LeftWheels, RightWheels;
  float WheelRayLift = 1, WheelDroop = 1;  // metres that wheels can move up and down from their rest position
  float MaxPairStretch = 1.04f;            // largest distance of neighbouring wheels; 1 is that on level ground
  bool PairBumps = true;                   // wheels also roll over obstacles between them
  float ScrollScale = 1;                   // textures per metre
  float WheelSpeed = 1;                    // vertical speed in m/s
  FIELDS(Behaviour, LeftWheels, RightWheels, WheelRayLift, WheelDroop, MaxPairStretch, PairBumps, ScrollScale,
         WheelSpeed)
  Ref<Material> TrackMaterial;
  float LeftTrackDistance = 0,
        RightTrackDistance = 0;  // half the metres that each track has moved; turns wheels, scrolls textures
};

}  // namespace game
