#pragma once

#include <memory>
#include <span>
#include <vector>

#include "platform/core/quaternion.h"
#include "platform/physics/contact_finder.h"

namespace platform {

/// A body as contacts see it: they change its velocities, and push it out of what it overlaps.
struct SolverBody {
  Vector3 Middle;  // its centre of mass
  Vector3 Velocity, AngularVelocity;
  float InverseMass = 0;
  Vector3 InverseInertia;  // about the axes of the frame
  Quaternion Frame = Quaternion::Identity;

  // Out of what it overlaps, without getting faster.
  Vector3 Push;
  Quaternion Turn = Quaternion::Identity;
};

struct SolverContact {
  ContactPoint At;
  Vector3 Impulse;  // along the normal, and along two directions across it; starts with that of the last step
};

/// Up to four contacts between two bodies.
struct SolverPatch {
  static constexpr int Most = 4;
  int A = -1, B = -1;  // −1: stands still
  int Count = 0;
  SolverContact Contacts[Most];
};

/// Exchanges impulses until nothing moves into anything else.
class ContactSolver {
 public:
  ContactSolver();
  ~ContactSolver();
  void Solve(std::span<SolverBody> bodies, std::span<SolverPatch> patches, float seconds);

  static constexpr float PushShare = 0.2f;  // of an overlap is taken back in one step

 private:
  struct Engine;
  std::unique_ptr<Engine> engine;
};

}  // namespace platform
