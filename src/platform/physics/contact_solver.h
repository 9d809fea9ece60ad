#pragma once

#include <span>
#include <vector>

#include "platform/core/quaternion.h"
#include "platform/physics/contact_finder.h"

namespace platform {

/// The state of a body for the solver, which changes its velocities and moves it.
struct SolverBody {
  Vector3 Middle;                     // its centre of mass
  Vector3 Velocity, AngularVelocity;  // before the step; the solver replaces them by those after it
  Vector3 Gain, AngularGain;          // change of velocity by forces in the step
  float InverseMass = 0;
  Vector3 InverseInertia;  // about the axes of Frame
  Quaternion Frame = Quaternion::Identity;

  // How the body moves in the step.
  Vector3 Movement;
  Quaternion Rotation = Quaternion::Identity;
};

struct SolverContact {
  ContactPoint At;
  Vector3 Impulse;         // along the normal and two tangents; starts with the impulse of the last step
  bool IsPressed = false;  // whether the contact has pushed during the step
};

/// Contacts between two bodies that share a direction.
struct SolverPatch {
  static constexpr int MostContacts = 8;
  int MoverA = -1, MoverB = -1;  // indexes in the simulation; -1 for a static collider
  int A = -1, B = -1;            // indexes among the bodies that are solved
  float PushSpeed = 0;           // highest speed at which overlapping bodies are separated
  float Friction = 0;
  int Count = 0;
  SolverContact Contacts[MostContacts];
};

/// Moves a body that touches nothing.
void MoveFreely(SolverBody& body, float seconds);

/// Moves bodies through a step. Contacts support them, slow them down by friction, and stop them.
void SolveContacts(std::span<SolverBody> bodies, std::span<SolverPatch> patches, float seconds);

}  // namespace platform
