#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

class BeamEffect;

/// On the canvas of the screen: contains the markers of targets.
struct TargetMarkerCanvas : Behaviour, IComponent {
  Ref<GameObject> MarkerPrefab;  // has an Animator and a DelayedAction
  Ref<GameObject> BeamPrefab;
  FIELDS(Behaviour, MarkerPrefab, BeamPrefab)
};

// On the player's weapon, from the server:

struct TargetMarkerSettings : PlainComponent, SharedMarker {};  // marks the target that a shot would hit
struct MultiTargetMarker : PlainComponent, SharedMarker {};     // marks all targets that a shot would hit

/// Shows the direction of the barrels with beams.
struct BeamSightSettings : PlainComponent, SharedMarker {
  float Range = 300;    // metres
  float Margin = 0.5f;  // metres from the muzzle; a beam to a nearer target is not visible
  FIELDS(PlainComponent, Range, Margin)
};
struct BeamSightComponent : PlainComponent {
  float Range = 0, Margin = 0;
  Ref<GameObject> BeamPrefab;
  FIELDS(PlainComponent, Range, Margin, BeamPrefab)
  std::vector<Ref<BeamEffect>> Beams;  // one for each muzzle
  Vector3 LastDirection;
};
struct BeamSightMadeMarker : PlainComponent {};

}  // namespace game
