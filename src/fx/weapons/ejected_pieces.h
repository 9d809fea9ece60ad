#pragma once

#include <deque>

#include "framework/component.h"
#include "platform/physics/collider.h"

namespace game {

/// On weapons: with every shot a piece flies out here.
class EjectionPoint : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;  // an EjectedPiece
  float SpinSpeed = 0;     // radians per second, about the point's up axis
  float PushSpeed = 0;     // m/s, forward
  FIELDS(Behaviour, Prefab, SpinSpeed, PushSpeed)
};

class EjectedPiece : public Behaviour {
 public:
  float ReleaseDelay = 0;  // seconds
  FIELDS(Behaviour, ReleaseDelay)
  Ref<platform::Collider> Collider;
  bool Armed = false;

  void Awake() override { Init(); }
  void Init() { Collider = GetComponent<platform::Collider>(); }
  void Arm();  // from now on it is solid, and goes back after its delay

 private:
  void Release();
};

/// On vehicles: their pieces that lie about, the oldest first.
struct PieceQueue : PlainComponent {
  std::deque<Ref<GameObject>> Pieces;
};
/// Beside it, as the graphics settings want it: so many, or each for a short time only.
struct PieceLimit : PlainComponent {
  bool TimedRelease = false;
  int Limit = 0;
  FIELDS(PlainComponent, TimedRelease, Limit)
};

}  // namespace game
