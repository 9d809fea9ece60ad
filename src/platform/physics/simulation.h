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
  void TellContacts();  // of that step

  Vector3 Gravity{0, -9.81f, 0};

 private:
  /// A body in the present step.
  struct Mover {
    Rigidbody* Body;
    Vector3 Position;
    Quaternion Rotation;
    Vector3 Center;  // of mass, in the body's frame
    SolverBody State;
    Vector3 Way;                 // in the step, unless something is met
    float Turn = 0;              // how far its turning may bring a point
    float Reach = 0;             // how far a point of it may come altogether
    bool IsFree = false;         // moves by forces and contacts
    bool IsDone = false;         // awake, and its contacts were looked for
    bool IsHeld = false;         // touches something
    int Solver = -1;             // its place among those that the solver sees
    std::vector<int> Colliders;  // solid ones
  };
  /// Two colliders that touch or are about to.
  struct Pair {
    int A, B;  // places in the world, the lower first
    Ref<Collider> ColliderA, ColliderB;
    bool IsTouching = false;
    Vector3 RelativeVelocity;  // of B, seen from A, before the contact acted
    int FirstPatch = 0, PatchCount = 0;

    bool operator<(const Pair& other) const { return std::pair(A, B) < std::pair(other.A, other.B); }
  };
  struct Contacts {
    std::vector<Pair> Pairs;  // in order
    std::vector<SolverPatch> Patches;
    int SleepingPatches = 0;  // at the end, not to be solved
  };
  static const Pair* Find(const std::vector<Pair>& in, const Pair& pair);  // of the same two colliders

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

  Mover* MoverOf(int collider);  // none for what stands still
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
