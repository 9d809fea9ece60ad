#pragma once

#include "framework/component.h"
#include "platform/physics/contacts.h"

namespace game {

/// On the body's prefab: lets a vehicle turn that stands at a wall or at another vehicle.
///
/// Tracks hold the hull against each push, so a corner that turns into an obstacle would stay there and end the turn.
/// Instead the hull gives way as fast as the corner comes. A hull that is held at both ends cannot: while it pushes
/// another vehicle, it stops turning until that vehicle has moved.
class PushOff : public Behaviour, public ContactListener {
 public:
  void OnCollisionEnter(const Collision& collision) override { Note(collision); }
  void OnCollisionStay(const Collision& collision) override { Note(collision); }

  /// Last in a step, when the body's forces and its spin are known.
  void GiveWay(Rigidbody& body, float seconds);

 private:
  struct Touch {
    Vector3 Point, Away;   // level
    Ref<Rigidbody> Other;  // null for what stands still
  };
  void Note(const Collision& collision);
  /// Whether obstacles hold both ends, and the thrust goes against another vehicle only.
  bool PushesStraight(const Rigidbody& body);

  std::vector<Touch> touches;
  struct Push {
    Ref<Rigidbody> Vehicle;  // null while the hull can turn
    Vector3 From;            // its position when the push began
    double Since = 0;        // on the fixed clock
  };
  Push push;
  double notedAt = 0;  // of the fixed clock
};

}  // namespace game
