#pragma once

#include <span>
#include <vector>

#include "platform/core/quaternion.h"
#include "platform/physics/contact_finder.h"

namespace platform {

/// A body as contacts see it. They change its velocities and move it.
struct SolverBody {
  Vector3 Middle;                     // its centre of mass
  Vector3 Velocity, AngularVelocity;  // before the step; afterwards the new ones
  Vector3 Gain, AngularGain;          // that forces give it in the step
  float InverseMass = 0;
  Vector3 InverseInertia;  // about the axes of the frame
  Quaternion Frame = Quaternion::Identity;

  Vector3 Way;  // on which it went in the step
  Quaternion Turn = Quaternion::Identity;
};

struct SolverContact {
  ContactPoint At;
  Vector3 Impulse;         // along the normal, and two directions across it; starts with that of the last step
  bool IsPressed = false;  // at some time during the step
};

/// Contacts between two bodies that share a direction.
struct SolverPatch {
  static constexpr int Most = 8;
  int MoverA = -1, MoverB = -1;  // places in the simulation; −1: stands still
  int A = -1, B = -1;            // the same among the bodies that are solved
  float PushSpeed = 0;           // with which overlaps are taken back at most
  float Friction = 0;
  int Count = 0;
  SolverContact Contacts[Most];
};

/// Moves a body that touches nothing.
void MoveFreely(SolverBody& body, float seconds);

/// Moves bodies through a step so that they rest on, rub at and stop at what they touch.
void SolveContacts(std::span<SolverBody> bodies, std::span<SolverPatch> patches, float seconds);

}  // namespace platform
