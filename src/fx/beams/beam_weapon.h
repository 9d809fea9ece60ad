#pragma once

#include "framework/component.h"
#include "platform/core/color.h"

namespace game {

class BeamEffect;

/// On the turrets of beam weapons, and on objects that mark targets with beams.
class BeamGroup : public Behaviour, public IComponent {
 public:
  float MaxDistance = 1000;           // metres
  float LinesMinDistance = 8;         // for a nearer hit, only the spot is visible
  Ref<GameObject> BeamPrefab;         // has a BeamEffect
  float DirectionSmoothing = 0.333f;  // share of the change in direction that each update applies
  FIELDS(Behaviour, MaxDistance, LinesMinDistance, BeamPrefab, DirectionSmoothing)
  std::vector<Ref<BeamEffect>> Beams;  // from the oldest to the newest
  Vector3 LastDirection;

  Ref<BeamEffect> First() const { return Beams.empty() ? Ref<BeamEffect>() : Beams.front(); }
  void Add(const Ref<BeamEffect>& beam);
  void ReleaseAll();
};

/// The visible start of the beam.
struct BeamStartAnchor : Behaviour, IComponent {};
struct BeamTint : Behaviour, IComponent {
  Color Tint = Color::White;
  FIELDS(Behaviour, Tint)
};

struct BeamReadyMarker : PlainComponent {};  // the weapon's beam was created

}  // namespace game
