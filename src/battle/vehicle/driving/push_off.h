#pragma once

#include "framework/component.h"
#include "platform/physics/contacts.h"

namespace game {

/// On the body's prefab: lets a vehicle turn while it touches a wall or another vehicle.
///
/// The grip of the tracks holds the hull in its place. A corner that turns into an obstacle would therefore get stuck
/// and end the turn. To prevent this, the hull moves away from the obstacle as fast as the corner approaches it. A hull
/// with obstacles at both ends has no room for this. While such a hull pushes another vehicle, it stops turning until
/// that vehicle has moved.
class PushOff : public Behaviour, public ContactListener {
 public:
  void OnCollisionEnter(const Collision& collision) override { Note(collision); }
  void OnCollisionStay(const Collision& collision) override { Note(collision); }

  /// Moves the body away from obstacles. Call it at the end of a step, because it needs all forces and the final
  /// rotation.
  void GiveWay(Rigidbody& body, float seconds);

 private:
  struct Touch {
    Vector3 Point, Away;   // Away is horizontal
    Ref<Rigidbody> Other;  // null if the obstacle is fixed
  };
  void Note(const Collision& collision);
  /// Whether the hull has obstacles at both ends and pushes only against another vehicle.
  bool PushesStraight(const Rigidbody& body);

  std::vector<Touch> touches;
  struct Push {
    Ref<Rigidbody> Vehicle;  // the vehicle that is pushed; null while the hull can turn
    Vector3 From;            // position of that vehicle when the push began
    double Since = 0;        // start of the push, on the fixed clock
  };
  Push push;
  double notedAt = 0;  // time of the last contact, on the fixed clock
};

}  // namespace game
