#pragma once

#include "platform/physics/contact_messages.h"
#include "platform/physics/contact_solver.h"
#include "platform/physics/physics_world.h"

namespace platform {

/// Moves the bodies of a run from one fixed step to the next.
class Simulation {
 public:
  static Simulation& Current();

  void Step(float seconds);
  void TellContacts();  // informs the listeners of the last step's contacts

  Vector3 Gravity{0, -9.81f, 0};

 private:
  /// A body during the step.
  struct Mover {
    Rigidbody* Body;
    Vector3 Position;
    Quaternion Rotation;
    Vector3 Center;  // centre of mass, in the body's local space
    SolverBody State;
    Vector3 Movement;            // in the step, if nothing stops the body
    float RotationDistance = 0;  // the largest distance that rotation can move a point of the body
    float PointDistance = 0;     // the largest distance that any of its points can move
    bool IsFree = false;         // moves by forces and contacts
    bool WasSearched = false;    // the body is awake, and its contacts were searched
    bool IsTouching = false;     // touches another collider
    int Solver = -1;             // index among the bodies that are solved
    std::vector<int> Colliders;  // indexes of its solid colliders
  };
  /// Two colliders that touch or are about to.
  struct Pair {
    int A, B;  // indexes in the world, in ascending order
    Ref<Collider> ColliderA, ColliderB;
    bool IsTouching = false;
    Vector3 RelativeVelocity;  // of B relative to A, before the contact acted
    int FirstPatch = 0, PatchCount = 0;

    bool operator<(const Pair& other) const { return std::pair(A, B) < std::pair(other.A, other.B); }
  };
  struct Contacts {
    std::vector<Pair> Pairs;  // sorted
    std::vector<SolverPatch> Patches;
    // Number of patches at the end of the list that are not solved, because their bodies sleep.
    int SleepingPatches = 0;
  };
  static const Pair* Find(const std::vector<Pair>& in, const Pair& pair);  // finds the pair with the same colliders

  void CollectMovers();
  void ApplyForces(Mover& mover, float seconds);
  void FindContacts();
  void FindContactsOf(int collider, const Mover& mover);
  void AddPatches(Pair& pair);
  void TakeImpulses(const Pair& last, std::span<SolverPatch> patches) const;
  void KeepSleepingPairs();
  void SolveContacts(float seconds);
  void LetStillOnesSleep(float seconds);
  void MoveBodies();
  void FindTriggerPairs();
  void NoteContacts();
  void Note(ContactMessage::Phase when, bool isTrigger, const Pair& pair);

  Mover* MoverOf(int collider);  // null if contacts cannot move the collider
  bool CanMeet(const PlacedCollider& a, const PlacedCollider& b) const;

  PhysicsWorld& world = PhysicsWorld::Current();
  std::vector<Mover> movers;  // one for each body of the world
  Contacts contacts, lastContacts;
  std::vector<Pair> triggers, lastTriggers;
  std::vector<ContactMessage> messages;

  ContactFinder finder;
  std::vector<ContactPoint> points;
};

}  // namespace platform
