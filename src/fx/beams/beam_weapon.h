#pragma once

#include "framework/component.h"
#include "platform/core/color.h"

namespace game {

class BeamEffect;

/// On the turrets of beam weapons, and on markers that point with beams.
class BeamGroup : public Behaviour, public IComponent {
 public:
  float MaxDistance = 1000;           // metres
  float LinesMinDistance = 8;         // a nearer hit shows the spot only
  Ref<GameObject> BeamPrefab;         // with a BeamEffect
  float DirectionSmoothing = 0.333f;  // share of a new direction that each update takes
  FIELDS(Behaviour, MaxDistance, LinesMinDistance, BeamPrefab, DirectionSmoothing)
  std::vector<Ref<BeamEffect>> Beams;  // the oldest one first
  Vector3 LastDirection;

  Ref<BeamEffect> First() const { return Beams.empty() ? Ref<BeamEffect>() : Beams.front(); }
  void Add(const Ref<BeamEffect>& beam);
  void ReleaseAll();
};

/// Where the beam is seen to begin.
struct BeamStartAnchor : Behaviour, IComponent {};
struct BeamTint : Behaviour, IComponent {
  Color Tint = Color::White;
  FIELDS(Behaviour, Tint)
};

struct BeamReadyMarker : PlainComponent {};  // the weapon has its beam

}  // namespace game
