#pragma once

#include <deque>

#include "framework/component.h"
#include "platform/physics/collider.h"

namespace game {

/// On weapons: the point where a piece flies out with every shot.
class EjectionPoint : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;  // has an EjectedPiece
  float SpinSpeed = 0;     // radians per second, around the point's up axis
  float PushSpeed = 0;     // m/s, forwards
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
  void Arm();  // makes the piece solid, and returns it to its pool after the delay

 private:
  void Release();
};

/// On vehicles: their pieces on the ground, from the oldest to the newest.
struct PieceQueue : PlainComponent {
  std::deque<Ref<GameObject>> Pieces;
};
/// Next to a PieceQueue: a maximum number of pieces or a short lifetime, depending on the graphics settings.
struct PieceLimit : PlainComponent {
  bool TimedRelease = false;
  int Limit = 0;
  FIELDS(PlainComponent, TimedRelease, Limit)
};

}  // namespace game
