#include "platform/physics/contact_solver.h"

#include <BulletCollision/NarrowPhaseCollision/btPersistentManifold.h>
#include <BulletDynamics/ConstraintSolver/btSequentialImpulseConstraintSolver.h>
#include <BulletDynamics/Dynamics/btRigidBody.h>

namespace platform {
namespace {

constexpr float Friction = 0.6f;

btVector3 ToBullet(const Vector3& v) { return {v.X, v.Y, v.Z}; }
btQuaternion ToBullet(const Quaternion& q) { return {q.X, q.Y, q.Z, q.W}; }
Vector3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
Quaternion FromBullet(const btQuaternion& q) { return {q.x(), q.y(), q.z(), q.w()}; }

std::unique_ptr<btRigidBody> NewBody() {
  return std::make_unique<btRigidBody>(btRigidBody::btRigidBodyConstructionInfo(0, nullptr, nullptr));
}

}  // namespace

struct ContactSolver::Engine {
  btSequentialImpulseConstraintSolver Solver;
  btContactSolverInfo Settings;
  std::unique_ptr<btRigidBody> Still = NewBody();
  std::vector<std::unique_ptr<btRigidBody>> Bodies;
  btAlignedObjectArray<btPersistentManifold> Manifolds;
  std::vector<btCollisionObject*> BodyList;
  std::vector<btQuaternion> Rotations;  // before solving
  std::vector<btPersistentManifold*> ManifoldList;

  Engine() {
    Settings.m_erp2 = PushShare;
    Settings.m_splitImpulsePenetrationThreshold = 0;  // pushing apart never adds speed
    Settings.m_solverMode = SOLVER_USE_WARMSTARTING | SOLVER_SIMD | SOLVER_USE_2_FRICTION_DIRECTIONS |
                            SOLVER_DISABLE_VELOCITY_DEPENDENT_FRICTION_DIRECTION;
  }

  void Take(const SolverBody& from, btRigidBody& body) {
    body.setFlags(0);  // no gyroscopic forces
    body.setMassProps(1 / from.InverseMass, {1, 1, 1});
    body.setInvInertiaDiagLocal(ToBullet(from.InverseInertia));
    body.setCenterOfMassTransform(btTransform(ToBullet(from.Frame), ToBullet(from.Middle)));
    body.setLinearVelocity(ToBullet(from.Velocity));
    body.setAngularVelocity(ToBullet(from.AngularVelocity));
  }

  void Take(const SolverPatch& from, btPersistentManifold& manifold) {
    auto body = [&](int index) { return index < 0 ? Still.get() : Bodies[index].get(); };
    manifold.setBodies(body(from.A), body(from.B));
    manifold.setNumContacts(from.Count);
    for (int i = 0; i < from.Count; ++i) {
      const auto& [at, impulse] = from.Contacts[i];
      btManifoldPoint& point = manifold.getContactPoint(i);
      point = {};
      point.m_positionWorldOnB = ToBullet(at.Point);
      point.m_positionWorldOnA = ToBullet(at.Point + at.Normal * at.Distance);
      point.m_normalWorldOnB = ToBullet(at.Normal);
      point.m_distance1 = at.Distance;
      point.m_combinedFriction = Friction;
      point.m_combinedRestitution = point.m_combinedRollingFriction = point.m_combinedSpinningFriction = 0;
      point.m_appliedImpulse = impulse.X;
      point.m_appliedImpulseLateral1 = impulse.Y;
      point.m_appliedImpulseLateral2 = impulse.Z;
    }
  }
};

ContactSolver::ContactSolver() : engine(std::make_unique<Engine>()) {}
ContactSolver::~ContactSolver() = default;

void ContactSolver::Solve(std::span<SolverBody> bodies, std::span<SolverPatch> patches, float seconds) {
  if (patches.empty()) return;
  Engine& e = *engine;
  while (e.Bodies.size() < bodies.size()) e.Bodies.push_back(NewBody());
  e.BodyList.clear();
  e.Rotations.clear();
  for (std::size_t i = 0; i < bodies.size(); ++i) {
    e.Take(bodies[i], *e.Bodies[i]);
    e.BodyList.push_back(e.Bodies[i].get());
    e.Rotations.push_back(e.Bodies[i]->getWorldTransform().getRotation());
  }
  e.ManifoldList.clear();
  if (e.Manifolds.size() < static_cast<int>(patches.size())) {
    e.Manifolds.resize(static_cast<int>(patches.size()), btPersistentManifold(nullptr, nullptr, 0, 0, SIMD_INFINITY));
  }
  for (std::size_t i = 0; i < patches.size(); ++i) {
    e.Take(patches[i], e.Manifolds[static_cast<int>(i)]);
    e.ManifoldList.push_back(&e.Manifolds[static_cast<int>(i)]);
  }
  e.Settings.m_timeStep = seconds;
  e.Solver.solveGroup(e.BodyList.data(), static_cast<int>(e.BodyList.size()), e.ManifoldList.data(),
                      static_cast<int>(e.ManifoldList.size()), nullptr, 0, e.Settings, nullptr, nullptr);

  for (std::size_t i = 0; i < bodies.size(); ++i) {
    const btRigidBody& body = *e.Bodies[i];
    bodies[i].Velocity = FromBullet(body.getLinearVelocity());
    bodies[i].AngularVelocity = FromBullet(body.getAngularVelocity());
    bodies[i].Push = FromBullet(body.getWorldTransform().getOrigin()) - bodies[i].Middle;
    btQuaternion rotation = body.getWorldTransform().getRotation();
    bool isTurned = rotation != e.Rotations[i];  // else rounding would turn what stands still
    bodies[i].Turn = isTurned ? FromBullet(rotation * e.Rotations[i].inverse()) : Quaternion::Identity;
  }
  for (std::size_t i = 0; i < patches.size(); ++i) {
    for (int c = 0; c < patches[i].Count; ++c) {
      const btManifoldPoint& point = e.ManifoldList[i]->getContactPoint(c);
      patches[i].Contacts[c].Impulse = {point.m_appliedImpulse, point.m_appliedImpulseLateral1,
                                        point.m_appliedImpulseLateral2};
    }
  }
}

}  // namespace platform
