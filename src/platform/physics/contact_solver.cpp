#include "platform/physics/contact_solver.h"

#include <algorithm>
#include <ranges>

// Each step is divided into small ones. In each of them, every contact acts like a stiff, strongly damped spring, and
// the bodies move. Then the contacts act without springs, which removes the speed that the springs have added. High
// stacks are more stable this way than with many iterations in one step (Macklin and others, "Small Steps in Physics
// Simulation", 2019).

namespace platform {
namespace {

constexpr int SmallSteps = 4;

struct SymmetricMatrix {
  float XX = 0, YY = 0, ZZ = 0, XY = 0, XZ = 0, YZ = 0;
  Vector3 operator*(const Vector3& v) const {
    return {XX * v.X + XY * v.Y + XZ * v.Z, XY * v.X + YY * v.Y + YZ * v.Z, XZ * v.X + YZ * v.Y + ZZ * v.Z};
  }
};

struct MovingBody {
  Vector3 Velocity, AngularVelocity;
  Vector3 Movement, Angle;  // since the step began
  float InverseMass = 0;
  SymmetricMatrix InverseInertia;
  bool CanMove = false;
};

SymmetricMatrix InWorld(const SolverBody& body) {
  SymmetricMatrix sum;
  for (auto [axis, value] :
       {std::pair(Vector3::Right, body.InverseInertia.X), std::pair(Vector3::Up, body.InverseInertia.Y),
        std::pair(Vector3::Forward, body.InverseInertia.Z)}) {
    Vector3 a = body.Frame * axis;
    sum.XX += a.X * a.X * value;
    sum.YY += a.Y * a.Y * value;
    sum.ZZ += a.Z * a.Z * value;
    sum.XY += a.X * a.Y * value;
    sum.XZ += a.X * a.Z * value;
    sum.YZ += a.Y * a.Z * value;
  }
  return sum;
}

/// One direction in which a contact acts: how a unit impulse rotates both bodies, and the mass that it has to move.
struct Row {
  Vector3 Direction, TurnA, TurnB;  // the last two are its cross products with the arms of both bodies
  Vector3 SpinA, SpinB;             // change of angular velocity per unit of impulse
  float Mass = 0;

  Row() = default;
  Row(const Vector3& way, const Vector3& armA, const Vector3& armB, const MovingBody& a, const MovingBody& b)
      : Direction(way),
        TurnA(Vector3::Cross(armA, way)),
        TurnB(Vector3::Cross(armB, way)),
        SpinA(a.InverseInertia * TurnA),
        SpinB(b.InverseInertia * TurnB) {
    float yield = a.InverseMass + b.InverseMass + Vector3::Dot(TurnA, SpinA) + Vector3::Dot(TurnB, SpinB);
    Mass = yield > 0 ? 1 / yield : 0;
  }
  float Speed(const MovingBody& a, const MovingBody& b) const {  // speed at which the bodies separate
    float speed = 0;
    if (a.CanMove) speed += Vector3::Dot(Direction, a.Velocity) + Vector3::Dot(TurnA, a.AngularVelocity);
    if (b.CanMove) speed -= Vector3::Dot(Direction, b.Velocity) + Vector3::Dot(TurnB, b.AngularVelocity);
    return speed;
  }
  float Gain(const MovingBody& a, const MovingBody& b) const {  // growth of the distance since the step began
    float gain = 0;
    if (a.CanMove) gain += Vector3::Dot(Direction, a.Movement) + Vector3::Dot(TurnA, a.Angle);
    if (b.CanMove) gain -= Vector3::Dot(Direction, b.Movement) + Vector3::Dot(TurnB, b.Angle);
    return gain;
  }
  void Push(MovingBody& a, MovingBody& b, float impulse) const {
    if (a.CanMove) {
      a.Velocity += Direction * (a.InverseMass * impulse);
      a.AngularVelocity += SpinA * impulse;
    }
    if (b.CanMove) {
      b.Velocity -= Direction * (b.InverseMass * impulse);
      b.AngularVelocity -= SpinB * impulse;
    }
  }
};

/// A spring for one small step: how fast it closes a gap, and which share of the rigid impulse it keeps.
struct Spring {
  float Rate, MassShare, ImpulseShare;
  Spring(float hertz, float seconds) {
    constexpr float damping = 10;
    float omega = 2 * Mathf::Pi * hertz, a = 2 * damping + seconds * omega, b = seconds * omega * a;
    Rate = omega / a;
    MassShare = b / (1 + b);
    ImpulseShare = 1 / (1 + b);
  }
};

struct Constraint {
  MovingBody *A, *B;
  SolverContact* Contact;
  float PushSpeed, Friction;
  const Spring* Stiffness = nullptr;
  Row Normal, Across[2];
};

void Rub(Constraint& c) {
  Vector3& impulse = c.Contact->Impulse;
  float across = impulse.Y - c.Across[0].Speed(*c.A, *c.B) * c.Across[0].Mass;
  float beside = impulse.Z - c.Across[1].Speed(*c.A, *c.B) * c.Across[1].Mass;
  float most = c.Friction * impulse.X, size = std::sqrt(across * across + beside * beside);
  float share = size > most ? most / size : 1;
  c.Across[0].Push(*c.A, *c.B, across * share - impulse.Y);
  c.Across[1].Push(*c.A, *c.B, beside * share - impulse.Z);
  impulse.Y = across * share;
  impulse.Z = beside * share;
}

void Press(Constraint& c, bool isSprung, float seconds) {
  float& impulse = c.Contact->Impulse.X;
  float distance = c.Contact->At.Distance + c.Normal.Gain(*c.A, *c.B);
  float speed = c.Normal.Speed(*c.A, *c.B), wanted;
  if (distance > 0) {  // bodies may close the gap, but not overlap
    wanted = impulse - c.Normal.Mass * (speed + distance / seconds);
  } else if (isSprung) {
    const auto& [rate, massShare, impulseShare] = *c.Stiffness;
    float push = std::max(distance * rate, -c.PushSpeed);
    wanted = impulse - c.Normal.Mass * massShare * (speed + push) - impulseShare * impulse;
  } else {
    wanted = impulse - c.Normal.Mass * speed;
  }
  float allowed = std::max(wanted, 0.0f);  // a contact can push but not pull
  c.Normal.Push(*c.A, *c.B, allowed - impulse);
  impulse = allowed;
  c.Contact->IsPressed = c.Contact->IsPressed || allowed > 0;
}

/// Solves the contacts forwards and backwards: always using the same order would push bodies aside.
void PressAll(std::span<Constraint> constraints, bool areSprung, float seconds) {
  for (Constraint& c : constraints) Press(c, areSprung, seconds);
  for (Constraint& c : std::views::reverse(constraints)) Press(c, areSprung, seconds);
}

Quaternion RotationBy(const Vector3& angle) {  // `angle` is an axis whose length is the angle in radians
  float size = angle.Magnitude();
  Vector3 axis = size > 0 ? angle * (std::sin(size / 2) / size) : Vector3::Zero;
  return {axis.X, axis.Y, axis.Z, std::cos(size / 2)};
}

}  // namespace

void MoveFreely(SolverBody& body, float seconds) {
  body.Velocity += body.Gain;
  body.AngularVelocity += body.AngularGain;
  body.Movement = body.Velocity * seconds;
  body.Rotation = RotationBy(body.AngularVelocity * seconds);
}

void SolveContacts(std::span<SolverBody> bodies, std::span<SolverPatch> patches, float seconds) {
  float small = seconds / SmallSteps;
  std::vector<MovingBody> moving(bodies.size() + 1);
  MovingBody& still = moving.back();
  for (std::size_t i = 0; i < bodies.size(); ++i) {
    const SolverBody& body = bodies[i];
    moving[i] = {body.Velocity, body.AngularVelocity, {}, {}, body.InverseMass, InWorld(body), true};
  }
  // Contacts with static colliders are twice as stiff.
  const float hertz = std::min(30.0f, 0.25f / small);
  const Spring soft(hertz, small), firm(2 * hertz, small);
  std::vector<Constraint> constraints;
  for (SolverPatch& patch : patches) {
    auto body = [&](int index) -> MovingBody& { return index < 0 ? still : moving[index]; };
    auto arm = [&](int index, const Vector3& point) { return index < 0 ? Vector3() : point - bodies[index].Middle; };
    for (SolverContact& contact : std::span(patch.Contacts, patch.Count)) {
      const auto& [point, normal, distance] = contact.At;
      MovingBody &a = body(patch.A), &b = body(patch.B);
      Vector3 armA = arm(patch.A, point + normal * distance), armB = arm(patch.B, point);
      Vector3 across = Vector3::Cross(normal, std::fabs(normal.X) < 0.6f ? Vector3::Right : Vector3::Up).Normalized();
      Constraint& c = constraints.emplace_back(&a, &b, &contact, patch.PushSpeed, patch.Friction);
      c.Stiffness = patch.A < 0 || patch.B < 0 ? &firm : &soft;
      c.Normal = Row(normal, armA, armB, a, b);
      c.Across[0] = Row(across, armA, armB, a, b);
      c.Across[1] = Row(Vector3::Cross(normal, across), armA, armB, a, b);
    }
  }

  for (int step = 0; step < SmallSteps; ++step) {
    for (std::size_t i = 0; i < bodies.size(); ++i) {
      moving[i].Velocity += bodies[i].Gain / SmallSteps;
      moving[i].AngularVelocity += bodies[i].AngularGain / SmallSteps;
    }
    for (Constraint& c : constraints) {
      const Vector3& impulse = c.Contact->Impulse;
      c.Normal.Push(*c.A, *c.B, impulse.X);
      c.Across[0].Push(*c.A, *c.B, impulse.Y);
      c.Across[1].Push(*c.A, *c.B, impulse.Z);
    }
    PressAll(constraints, true, small);
    for (Constraint& c : constraints) Rub(c);
    for (MovingBody& body : moving) {
      body.Movement += body.Velocity * small;
      body.Angle += body.AngularVelocity * small;
    }
    for (Constraint& c : std::views::reverse(constraints)) Rub(c);
    PressAll(constraints, false, small);
  }

  for (std::size_t i = 0; i < bodies.size(); ++i) {
    bodies[i].Velocity = moving[i].Velocity;
    bodies[i].AngularVelocity = moving[i].AngularVelocity;
    bodies[i].Movement = moving[i].Movement;
    bodies[i].Rotation = RotationBy(moving[i].Angle);
  }
}

}  // namespace platform
