/*
 * Advances the bodies of the world by one fixed step. Forces give each free body a wanted change
 * of velocity, contact points are searched within the distance it may cover, the solver works on
 * both, and the new poses go to the transforms. Movers hold the working state of a step and share
 * their indices with the world's bodies. Contacts and triggers are kept beside those of the step
 * before, so that impulses can be reused and the start and end of a touch recognised. Messages are
 * gathered in the step and delivered later by a separate call.
 */
#include "platform/physics/simulation.h"

#include <algorithm>
#include <numeric>

#include "platform/core/per_run.h"
#include "platform/core/transform.h"
#include "platform/physics/drawn_poses.h"
#include "platform/physics/frame_steps.h"
#include "platform/physics/layers.h"
#include "platform/physics/mass_properties.h"

namespace platform {
namespace {

constexpr float ContactMargin = 0.02f;  // contacts start at this distance, so that they do not flicker
constexpr float TouchMargin = 0.001f;

// One NaN or infinite component makes the sum NaN or infinite too, so a single test covers all
// four.
bool IsFinite(const Quaternion& q) { return std::isfinite(q.X + q.Y + q.Z + q.W); }

// A component of 0 stays 0 instead of becoming infinite, so torque cannot turn the body about that
// axis: (2, 0, 4) gives (0.5, 0, 0.25).
Vector3 Inverse(const Vector3& v) { return {v.X > 0 ? 1 / v.X : 0, v.Y > 0 ? 1 / v.Y : 0, v.Z > 0 ? 1 / v.Z : 0}; }

Vector3 Damped(const Vector3& velocity, float damping, float seconds) {
  // The factor stops at 0, so strong damping halts a body instead of reversing it: damping 60 for
  // 0.02 s would otherwise give 1 − 1.2 = −0.2.
  return velocity * std::max(0.0f, 1 - damping * seconds);
}

}  // namespace

Simulation& Simulation::Current() {
  static PerRun<Simulation> simulation;
  return simulation;
}

void PhysicsSteps::Simulate(float seconds) { Simulation::Current().Step(seconds); }
void PhysicsSteps::ShowBodies() { DrawnPoses::Current().Show(); }
void PhysicsSteps::ReturnBodies() { DrawnPoses::Current().Hide(); }
void PhysicsSteps::TellContacts() { Simulation::Current().TellContacts(); }

// The order matters. Forces set the distances within which contacts are searched, sleep is judged
// by the solved velocities, and it is decided before the bodies move, so that those which fall
// asleep keep their pose.
void Simulation::Step(float seconds) {
  world.NoticeFields();
  CollectMovers();
  for (Mover& mover : movers) ApplyForces(mover, seconds);
  FindContacts();
  SolveContacts(seconds);
  LetStillOnesSleep(seconds);
  MoveBodies();
  // Triggers are tested where the bodies have ended up, so the shapes must follow the new
  // transforms first.
  world.Update();
  FindTriggerPairs();
  NoteContacts();
}

void Simulation::CollectMovers() {
  // The elements and the storage of their lists are reused, so the loop resets each field that a
  // previous step may have left behind.
  movers.resize(world.Bodies().size());
  for (std::size_t i = 0; i < movers.size(); ++i) {
    Mover& mover = movers[i];
    Rigidbody& body = *world.Bodies()[i];
    mover.Body = &body;
    mover.IsFree = mover.WasSearched = mover.IsTouching = false;
    mover.PointDistance = mover.RotationDistance = 0;
    mover.Movement = {};
    mover.Solver = -1;
    mover.Colliders.clear();
    if (body.IsKinematic) continue;
    // This also fills the rotation of the tensor, which is read below together with it.
    if (!body.inertiaTensor) body.ResetInertiaTensor();
    mover.Position = body.Position();
    mover.Rotation = body.Rotation().Normalized();
    mover.Center = body.CenterOfMass();
    SolverBody& state = mover.State = {};
    state.Middle = mover.Position + mover.Rotation * mover.Center;
    state.Velocity = body.velocity;
    state.AngularVelocity = body.angularVelocity;
    // The lower bound keeps a mass of 0 from giving an infinite inverse. A NaN mass passes through
    // and is caught by the test for finite values.
    state.InverseMass = 1 / std::max(body.mass, 1e-7f);
    state.InverseInertia = Inverse(*body.inertiaTensor);
    // The world rotation of the axes along which the inertia is one factor each.
    state.Frame = mover.Rotation * body.inertiaTensorRotation.Normalized();
    // A body with a NaN or infinite value here is not moved in this step. `MoverOf` returns null
    // for it, so others meet it like a static collider.
    mover.IsFree = IsFinite(state.Middle) && IsFinite(state.Frame) && IsFinite(state.Velocity) &&
                   IsFinite(state.AngularVelocity) && std::isfinite(state.InverseMass) &&
                   IsFinite(state.InverseInertia) && IsFinite(body.force) && IsFinite(body.torque);
  }
  for (int i = 0; i < static_cast<int>(world.Colliders().size()); ++i) {
    const PlacedCollider& place = world.Colliders()[i];
    if (place.Body && place.IsSolid()) movers[place.Body->worldIndex].Colliders.push_back(i);
  }
}

void Simulation::ApplyForces(Mover& mover, float seconds) {
  Rigidbody& body = *mover.Body;
  // Taken before the early return, so that forces on a kinematic body do not pile up and act all
  // at once when it is released.
  Vector3 force = std::exchange(body.force, {}), torque = std::exchange(body.torque, {});
  if (!mover.IsFree || body.isSleeping) return;
  if (force.SqrMagnitude() != 0 || torque.SqrMagnitude() != 0) body.stillTime = 0;
  SolverBody& state = mover.State;
  Vector3 acceleration = force * state.InverseMass;
  if (body.UseGravity) acceleration += Gravity;
  // Damping acts on the old velocity and the gain together: 2 m/s with 10 m/s² for 0.02 s gives
  // 2.2, and damping 1 leaves 2.2 · 0.98 = 2.156 m/s.
  Vector3 velocity = Damped(state.Velocity + acceleration * seconds, body.LinearDamping, seconds);

  Vector3 turning = state.Frame * Vector3::Scale(state.InverseInertia, Quaternion::Inverse(state.Frame) * torque);
  Vector3 angular = Damped(state.AngularVelocity + turning * seconds, body.AngularDamping, seconds);
  float speed = angular.Magnitude();
  // Scales the whole vector, so the axis stays the same: 20 rad/s with a limit of 10 is halved.
  if (speed > body.MaxAngularVelocity) angular *= std::max(0.0f, body.MaxAngularVelocity) / speed;
  // The state keeps the velocity from the start of the step, and the change is handed over
  // separately.
  state.Gain = velocity - state.Velocity;
  state.AngularGain = angular - state.AngularVelocity;

  float size = 0;  // from the centre to the farthest point
  for (int index : mover.Colliders) {
    const AxisBox& box = world.Colliders()[index].Shape.Box;
    Vector3 low = box.Min(), high = box.Max();
    // Takes the farther side on each axis, which gives an upper bound: a box from −1 to 3 on X
    // around a centre at 0 counts as 3.
    size = std::max(size, Vector3::Max(high - state.Middle, state.Middle - low).Magnitude());
  }
  constexpr float farthest = 10;  // metres in a step; faster bodies may pass through others
  mover.Movement = velocity * seconds;
  // The longest way that turning can carry a point: 10 rad/s at 0.5 m for 0.02 s is 0.1 m.
  mover.RotationDistance = angular.Magnitude() * size * seconds;
  // The cap limits how far contacts are searched, not `Movement` itself.
  mover.PointDistance = std::min(mover.Movement.Magnitude() + mover.RotationDistance, farthest);
}

// Null means that contacts cannot move this side: it is static, kinematic, or has invalid values.
// Needs the movers of the current step, since `worldIndex` is used as their index.
Simulation::Mover* Simulation::MoverOf(int collider) {
  const Rigidbody* body = world.Colliders()[collider].Body;
  if (!body) return nullptr;
  Mover& mover = movers[body->worldIndex];
  return mover.IsFree ? &mover : nullptr;
}

bool Simulation::CanMeet(const PlacedCollider& a, const PlacedCollider& b) const {
  if (a.Body == b.Body) return false;  // they belong to the same body, or both are static
  if ((a.Body && !a.Body->DetectCollisions) || (b.Body && !b.Body->DetectCollisions)) return false;
  return Layers().DoCollide(a.Object->Layer, b.Object->Layer);
}

const Simulation::Pair* Simulation::Find(const std::vector<Pair>& in, const Pair& pair) {
  // The list must be sorted. The colliders are compared as well as the indices, because a place in
  // the world can pass to another collider, which must not inherit the old pair.
  auto found = std::lower_bound(in.begin(), in.end(), pair);
  bool isSame = found != in.end() && found->A == pair.A && found->B == pair.B && found->ColliderA == pair.ColliderA &&
                found->ColliderB == pair.ColliderB;
  return isSame ? &*found : nullptr;
}

void Simulation::FindContacts() {
  // The last contacts stay readable for impulses, sleeping pairs and messages, while the storage
  // of the step before them is reused.
  std::swap(contacts, lastContacts);
  contacts.Pairs.clear();
  contacts.Patches.clear();
  for (bool isAnyNew = true; isAnyNew;) {  // repeated, because a moving body wakes the bodies that it touches
    isAnyNew = false;
    for (Mover& mover : movers) {
      if (!mover.IsFree || mover.WasSearched || mover.Body->isSleeping) continue;
      // Marked before the search, so each mover is searched at most once and the outer loop ends.
      // A body that is woken meanwhile is taken up later in this pass or in the next one.
      mover.WasSearched = isAnyNew = true;
      for (int collider : mover.Colliders) FindContactsOf(collider, mover);
    }
  }
  // Must follow the search, so that the patches of sleeping pairs stand behind all new ones and
  // `SolveContacts` can cut them off.
  KeepSleepingPairs();
  // `Find` needs the order. Sorting leaves the patches in place, since pairs refer to them by
  // index.
  std::sort(contacts.Pairs.begin(), contacts.Pairs.end());
}

void Simulation::FindContactsOf(int index, const Mover& mover) {
  const PlacedCollider& mine = world.Colliders()[index];
  // Two bodies with reaches p and q can meet within margin + p + q, and twice the larger reach
  // covers this. With 0.3 and 0.1 the need is 0.42: the faster body looks 0.62 far, the slower one
  // 0.22. So the slower one may miss a pair, but the faster one finds it.
  auto lookout = [&](const PlacedCollider& place, const Mover& of) {
    return place.Shape.Box.Widened(ContactMargin + 2 * of.PointDistance);
  };
  world.Tree().VisitBox(lookout(mine, mover), [&](std::uint32_t found) {
    int other = static_cast<int>(found);
    const PlacedCollider& theirs = world.Colliders()[other];
    if (!theirs.IsSolid() || !CanMeet(mine, theirs)) return;
    Mover* otherMover = MoverOf(other);
    bool hasLooked = otherMover && otherMover->WasSearched;
    // The other body has already found this pair.
    if (hasLooked && lookout(theirs, *otherMover).Touches(mine.Shape.Box)) return;

    // The lower index goes first, so two colliders give the same pair whichever is searched first,
    // and the pair of the last step can be found.
    Pair pair{std::min(index, other), std::max(index, other), {}, {}};
    const PlacedCollider &a = world.Colliders()[pair.A], &b = world.Colliders()[pair.B];
    const Mover still{}, *moverA = MoverOf(pair.A), *moverB = MoverOf(pair.B);
    const Mover &ofA = moverA ? *moverA : still, &ofB = moverB ? *moverB : still;
    points.clear();
    // The movement is that of A relative to B, so two bodies that move side by side at the same
    // velocity have none.
    finder.Find({a.Shape, moverA != nullptr}, {b.Shape, moverB != nullptr},
                ContactMargin + ofA.PointDistance + ofB.PointDistance,
                {ofA.Movement - ofB.Movement, ofA.RotationDistance + ofB.RotationDistance, !moverA || !moverB}, points);
    if (points.empty()) return;
    pair.ColliderA = a.Collider;
    pair.ColliderB = b.Collider;
    AddPatches(pair);
    contacts.Pairs.push_back(std::move(pair));
    // The search loop then takes up this body too. `ApplyForces` has already passed it over, so
    // gravity acts on it from the next step on.
    if (otherMover && otherMover->Body->isSleeping) otherMover->Body->WakeUp();
  });
}

namespace {

/// Chooses a few points that support a body as well as all of them: the corners of their area, and the deepest point.
int ChooseSome(std::span<const ContactPoint> points, std::size_t enough, int (&chosen)[SolverPatch::MostContacts]) {
  if (points.size() <= enough) {
    std::iota(chosen, chosen + points.size(), 0);
    return static_cast<int>(points.size());
  }
  auto best = [&](const auto& value) {
    int index = 0;
    for (int i = 1; i < static_cast<int>(points.size()); ++i) {
      if (value(points[i]) > value(points[index])) index = i;
    }
    return index;
  };
  int count = 0;
  auto choose = [&](int index) {
    // Points less than 1 cm apart count as one, so the result may hold fewer points than were
    // offered.
    constexpr float samePlace = 1e-4f;  // squared distance
    bool isNew = std::none_of(chosen, chosen + count, [&](int other) {
      return (points[other].Point - points[index].Point).SqrMagnitude() < samePlace;
    });
    if (isNew) chosen[count++] = index;
  };
  Vector3 middle;
  for (const ContactPoint& point : points) middle += point.Point / static_cast<float>(points.size());
  auto farthestFrom = [&](const Vector3& place) {
    return best([&](const ContactPoint& p) { return (p.Point - place).SqrMagnitude(); });
  };
  // Up to five points are chosen: two ends, one on each side of the line between them, and the
  // deepest. For a square, the ends are opposite corners and the sides add the other two.
  choose(farthestFrom(middle));
  const ContactPoint& first = points[chosen[0]];
  choose(farthestFrom(first.Point));
  // Lies in the contact plane, at a right angle to the line between the ends. If all points are
  // within 1 cm of the first, it is zero, and the choices below add nothing.
  Vector3 across = Vector3::Cross(points[chosen[count - 1]].Point - first.Point, first.Normal);
  for (float side : {1.0f, -1.0f}) {
    choose(best([&](const ContactPoint& p) { return side * Vector3::Dot(p.Point - first.Point, across); }));
  }
  choose(best([](const ContactPoint& p) { return -p.Distance; }));
  return count;
}

}  // namespace

/// Groups the points by the direction in which they push, and keeps a few of each group.
void Simulation::AddPatches(Pair& pair) {
  constexpr int mostPatches = 4;
  constexpr float sameDirection = 0.95f;
  const Mover *a = MoverOf(pair.A), *b = MoverOf(pair.B);
  pair.FirstPatch = static_cast<int>(contacts.Patches.size());
  // The lowest limit of the movers applies: 5 and 2 give 2. The search starts from a mover, so at
  // least one side sets it.
  float pushSpeed = Mathf::Infinity;
  for (const Mover* mover : {a, b}) {
    if (mover) pushSpeed = std::min(pushSpeed, std::max(0.0f, mover->Body->MaxDepenetrationVelocity));
  }
  auto frictionOf = [&](int index) {
    const Ref<PhysicMaterial>& material = world.Colliders()[index].Collider->Material;
    return material ? std::max(0.0f, material->Friction) : 0.6f;
  };
  // The smoother surface decides: 0.1 against the default 0.6 gives 0.1.
  const float friction = std::min(frictionOf(pair.A), frictionOf(pair.B));
  auto isMesh = [&](int index) { return world.Colliders()[index].Shape.Is == ColliderShape::Kind::Mesh; };
  std::size_t enough =
      // Fewer for meshes, because neighbouring triangles repeat points.
      isMesh(pair.A) || isMesh(pair.B) ? 4 : SolverPatch::MostContacts;
  std::span<ContactPoint> left = points;
  while (!left.empty() && pair.PatchCount < mostPatches) {
    // Each round starts from the deepest point left and gathers the points whose normals are
    // within about 18° of its own, as cos 18° is about 0.95. If there are more than four
    // directions, the groups with the deepest points are therefore the ones that are kept.
    auto deepest = std::min_element(left.begin(), left.end(), [](auto& p, auto& q) { return p.Distance < q.Distance; });
    Vector3 normal = deepest->Normal;
    auto end = std::partition(left.begin(), left.end(), [&](const ContactPoint& point) {
      return Vector3::Dot(point.Normal, normal) > sameDirection;
    });
    std::span<ContactPoint> group(left.begin(), end);
    if (group.empty()) break;  // the remaining points have no valid direction
    left = left.subspan(group.size());

    SolverPatch& patch = contacts.Patches.emplace_back();
    ++pair.PatchCount;
    // An index among the movers, or −1 for a side that contacts cannot move.
    patch.MoverA = a ? a->Body->worldIndex : -1;
    patch.MoverB = b ? b->Body->worldIndex : -1;
    patch.PushSpeed = pushSpeed;
    patch.Friction = friction;
    int chosen[SolverPatch::MostContacts];
    patch.Count = ChooseSome(group, enough, chosen);
    for (int i = 0; i < patch.Count; ++i) patch.Contacts[i].At = group[chosen[i]];
  }
  // Includes the gain but not yet the effect of the contacts, so messages tell the speed of the
  // impact and not what is left after it.
  auto velocity = [](const Mover* mover) { return mover ? mover->State.Velocity + mover->State.Gain : Vector3::Zero; };
  pair.RelativeVelocity = velocity(b) - velocity(a);
  if (const Pair* last = Find(lastContacts.Pairs, pair)) {
    // `SolveContacts` reads this to decide how far apart the pair may be and still count as
    // touching.
    pair.IsTouching = last->IsTouching;
    TakeImpulses(*last, std::span(contacts.Patches).subspan(pair.FirstPatch));
  }
}

/// Starts the solver with the impulses of the last step, because they are nearly the same.
void Simulation::TakeImpulses(const Pair& last, std::span<SolverPatch> patches) const {
  constexpr float near = 0.05f, sameDirection = 0.95f;
  for (SolverPatch& patch : patches) {
    for (SolverContact& contact : std::span(patch.Contacts, patch.Count)) {
      // Each match lowers the limit, so the nearest old point within 5 cm with a similar normal
      // wins, from whichever patch of the pair. Without a match the impulse keeps its initial
      // value.
      float nearest = near * near;
      for (int i = 0; i < last.PatchCount; ++i) {
        const SolverPatch& before = lastContacts.Patches[last.FirstPatch + i];
        for (const SolverContact& old : std::span(before.Contacts, before.Count)) {
          float distance = (old.At.Point - contact.At.Point).SqrMagnitude();
          if (distance >= nearest || Vector3::Dot(old.At.Normal, contact.At.Normal) < sameDirection) continue;
          nearest = distance;
          contact.Impulse = old.Impulse;
        }
      }
    }
  }
}

void Simulation::KeepSleepingPairs() {
  contacts.SleepingPatches = 0;
  // Static and kinematic sides count as asleep, because they are not searched. If a side is awake,
  // its own search has already dealt with the pair.
  auto moves = [](const Rigidbody* body) { return body && !body->IsKinematic; };
  for (const Pair& last : lastContacts.Pairs) {
    const PlacedCollider &a = world.Colliders()[last.A], &b = world.Colliders()[last.B];
    bool areThere = last.ColliderA && last.ColliderB && last.ColliderA == a.Collider && last.ColliderB == b.Collider;
    if (!areThere) continue;  // a collider was removed, which has already woken the bodies on it
    bool sleepsA = !moves(a.Body) || a.Body->isSleeping, sleepsB = !moves(b.Body) || b.Body->isSleeping;
    if (!sleepsA || !sleepsB || (!moves(a.Body) && !moves(b.Body))) continue;
    // The pair can no longer collide, for example because a collider was disabled or became a
    // trigger. The body may have lost its support, so both wake; the search is over, so they move
    // from the next step on.
    if (!a.IsSolid() || !b.IsSolid() || !CanMeet(a, b)) {
      for (Rigidbody* body : {a.Body, b.Body}) {
        if (body) body->WakeUp();
      }
      continue;
    }
    Pair kept = last;
    kept.FirstPatch = static_cast<int>(contacts.Patches.size());
    for (int i = 0; i < last.PatchCount; ++i) {
      contacts.Patches.push_back(lastContacts.Patches[last.FirstPatch + i]);
      ++contacts.SleepingPatches;
    }
    contacts.Pairs.push_back(std::move(kept));
  }
}

void Simulation::SolveContacts(float seconds) {
  // Sleeping pairs are left out, so their patches keep the impulses for the step in which the
  // bodies wake.
  std::span<SolverPatch> patches(contacts.Patches.data(), contacts.Patches.size() - contacts.SleepingPatches);
  std::vector<SolverBody> bodies;
  // Gives a mover its place in the solver's list at its first patch and returns the same place
  // afterwards, so all its contacts act on one state.
  auto placeOf = [&](int index) {
    if (index < 0) return -1;
    Mover& mover = movers[index];
    if (mover.Solver < 0) {
      mover.Solver = static_cast<int>(bodies.size());
      bodies.push_back(mover.State);
    }
    return mover.Solver;
  };
  for (SolverPatch& patch : patches) {
    patch.A = placeOf(patch.MoverA);
    patch.B = placeOf(patch.MoverB);
  }
  // The qualifier is needed because the member function of the same name hides the free one.
  platform::SolveContacts(bodies, patches, seconds);
  for (Mover& mover : movers) {
    // Sleeping and kinematic bodies were not searched and keep their state.
    if (!mover.WasSearched) continue;
    if (mover.Solver >= 0) {
      mover.State = bodies[mover.Solver];
    } else {
      MoveFreely(mover.State, seconds);
    }
  }
  for (Pair& pair : contacts.Pairs) {
    // A new touch needs a gap of at most 1 mm or pressure, while an existing one lasts up to 2 cm.
    // At 5 mm without pressure, an old touch goes on, but a new one does not begin.
    float near = std::exchange(pair.IsTouching, false) ? ContactMargin : TouchMargin;
    for (int i = 0; i < pair.PatchCount; ++i) {
      const SolverPatch& patch = contacts.Patches[pair.FirstPatch + i];
      for (const SolverContact& contact : std::span(patch.Contacts, patch.Count)) {
        pair.IsTouching = pair.IsTouching || contact.IsPressed || contact.At.Distance <= near;
      }
    }
    for (int collider : {pair.A, pair.B}) {
      if (Mover* mover = MoverOf(collider)) mover->IsTouching = mover->IsTouching || pair.IsTouching;
    }
  }
}

/// Puts bodies that touch each other to sleep together, once none of them has moved for a while.
void Simulation::LetStillOnesSleep(float seconds) {
  constexpr float slow = 0.05f, longEnough = 0.5f;
  std::vector<int> group(movers.size());
  std::iota(group.begin(), group.end(), 0);
  // Finds the root of a group, which is the mover that points to itself, and shortens the path on
  // the way.
  auto groupOf = [&](int mover) {
    while (group[mover] != mover) mover = group[mover] = group[group[mover]];
    return mover;
  };
  for (const Pair& pair : contacts.Pairs) {
    const Mover *a = MoverOf(pair.A), *b = MoverOf(pair.B);
    // Links the two roots, so A on B and B on C make one group. Static sides do not link, so two
    // piles on the same floor can sleep separately.
    if (a && b && pair.IsTouching) group[groupOf(a->Body->worldIndex)] = groupOf(b->Body->worldIndex);
  }
  std::vector<bool> isRestless(movers.size());
  for (int i = 0; i < static_cast<int>(movers.size()); ++i) {
    const Mover& mover = movers[i];
    if (!mover.WasSearched) continue;
    // A floating body can stand still for a moment only, so it must touch something. A body without gravity stays
    // awake, because setting `UseGravity` would not wake it.
    float limit = mover.IsTouching ? slow * slow : 0;
    bool isStill = mover.Body->UseGravity && mover.State.Velocity.SqrMagnitude() <= limit &&
                   mover.State.AngularVelocity.SqrMagnitude() <= limit;
    // One step of movement starts the wait again. With steps of 0.02 s, it takes about 25 still
    // ones in a row.
    mover.Body->stillTime = isStill ? mover.Body->stillTime + seconds : 0;
    // One restless body keeps its whole group awake, so a pile does not fall asleep in parts.
    if (mover.Body->stillTime < longEnough) isRestless[groupOf(i)] = true;
  }
  // Needs its own pass, because a later member can still mark the group as restless in the first
  // one.
  for (int i = 0; i < static_cast<int>(movers.size()); ++i) {
    if (movers[i].WasSearched && !isRestless[groupOf(i)]) movers[i].Body->isSleeping = true;
  }
}

void Simulation::MoveBodies() {
  struct Move {
    int Depth;  // depth in the tree of objects
    const Mover* Of;
    Vector3 Position;
    Quaternion Rotation;
  };
  std::vector<Move> moves;
  for (Mover& mover : movers) {
    if (!mover.WasSearched) continue;
    Rigidbody& body = *mover.Body;
    const SolverBody& state = mover.State;
    // Clears the small speed that is left, so that the body wakes at rest.
    body.velocity = body.isSleeping ? Vector3::Zero : state.Velocity;
    body.angularVelocity = body.isSleeping ? Vector3::Zero : state.AngularVelocity;
    if (body.isSleeping) continue;

    Vector3 position = mover.Position + state.Movement;
    Quaternion rotation = mover.Rotation;
    if (!state.Rotation.Equals(Quaternion::Identity)) {  // rotates about the centre of mass
      rotation = (state.Rotation * rotation).Normalized();
      // Keeps the centre in place while the object turns around it. With the centre at (1, 0, 0),
      // half a turn about Y adds (1, 0, 0) − (−1, 0, 0), so the object shifts by 2 along X.
      position += mover.Rotation * mover.Center - rotation * mover.Center;
    } else if (state.Movement.Equals(Vector3::Zero)) {
      continue;
    }
    int depth = 0;
    for (Ref<Transform> above = body.GetTransform()->Parent(); above; above = above->Parent()) ++depth;
    moves.push_back({depth, &mover, position, rotation});
  }
  // Places parents first, so that they do not move their children afterwards.
  std::stable_sort(moves.begin(), moves.end(), [](const Move& a, const Move& b) { return a.Depth < b.Depth; });
  DrawnPoses& drawn = DrawnPoses::Current();
  drawn.BeginStep();
  for (const Move& move : moves) {
    Rigidbody& body = *move.Of->Body;
    body.GetTransform()->SetPose(move.Position, move.Rotation);
    if (body.Interpolation == 1) {
      drawn.Add({&body, move.Of->Position, move.Position, move.Of->Rotation, move.Rotation});
    }
  }
  drawn.EndStep();
}

void Simulation::FindTriggerPairs() {
  std::swap(triggers, lastTriggers);
  triggers.clear();
  auto isHull = [&](const PlacedCollider& place) {
    return place.Collider->IsTrigger || (place.Body && !place.Body->IsKinematic);
  };
  for (int i = 0; i < static_cast<int>(world.Colliders().size()); ++i) {
    const PlacedCollider& mine = world.Colliders()[i];
    if (!mine.IsOn() || !mine.Collider->IsTrigger) continue;
    world.Tree().VisitBox(mine.Shape.Box, [&](std::uint32_t found) {
      int other = static_cast<int>(found);
      const PlacedCollider& theirs = world.Colliders()[other];
      // Two triggers find each other twice, so the pair counts from the lower index; this also
      // drops the trigger itself. A trigger and a solid collider are found from the trigger's side
      // alone.
      if (!theirs.IsOn() || (theirs.Collider->IsTrigger && other <= i) || !CanMeet(mine, theirs)) return;
      if (!finder.Overlap({mine.Shape, isHull(mine)}, {theirs.Shape, isHull(theirs)})) return;
      // Counts as touching at once, since the shapes overlap, and carries no patches. The trigger
      // goes first even if its index is higher, in the same way in each step, so that `Find`
      // matches.
      triggers.push_back({i, other, mine.Collider, theirs.Collider, true});
    });
  }
  std::sort(triggers.begin(), triggers.end());
}

void Simulation::NoteContacts() {
  using enum ContactMessage::Phase;
  messages.clear();
  auto compare = [&](const std::vector<Pair>& last, const std::vector<Pair>& now, bool isTrigger) {
    auto wasTouching = [&](const Pair& pair, const std::vector<Pair>& in) {
      const Pair* other = Find(in, pair);
      return other && other->IsTouching;
    };
    // An exit shows up only in the old list, because a pair that has ended may be missing from the
    // new one.
    for (const Pair& pair : last) {
      if (pair.IsTouching && !wasTouching(pair, now)) Note(Exit, isTrigger, pair);
    }
    for (auto when : {Enter, Stay}) {
      for (const Pair& pair : now) {
        // Touching now but not before is `Enter`, and touching both times is `Stay`. The outer
        // loop puts all `Enter` messages ahead of the `Stay` ones.
        if (pair.IsTouching && wasTouching(pair, last) == (when == Stay)) Note(when, isTrigger, pair);
      }
    }
  };
  compare(lastTriggers, triggers, true);
  compare(lastContacts.Pairs, contacts.Pairs, false);
}

void Simulation::Note(ContactMessage::Phase when, bool isTrigger, const Pair& pair) {
  const auto &a = pair.ColliderA, &b = pair.ColliderB;
  if (!a || !b || (!HasContactListener(*a, isTrigger) && !HasContactListener(*b, isTrigger))) return;
  ContactMessage& message = messages.emplace_back(ContactMessage{when, isTrigger, a, b, pair.RelativeVelocity, {}});
  // An ended pair comes from the last contacts, so its patch indices do not fit the current list
  // and must not be used below.
  if (isTrigger || when == ContactMessage::Phase::Exit) return;
  // Surfaces that were still apart have met at the static one, or in the middle if both move.
  float share = !MoverOf(pair.A) ? 1 : !MoverOf(pair.B) ? 0 : 0.5f;
  for (int i = 0; i < pair.PatchCount; ++i) {
    const SolverPatch& patch = contacts.Patches[pair.FirstPatch + i];
    for (const SolverContact& contact : std::span(patch.Contacts, patch.Count)) {
      const ContactPoint& at = contact.At;
      // With a gap of 0.01 and a share of 0.5, the point moves 0.005 along the normal.
      message.Points.push_back({at.Point + at.Normal * (at.Distance * share), at.Normal, a, b, b->GetInstanceID()});
    }
  }
}

void Simulation::TellContacts() {
  // The list is taken out first, so a listener that causes new messages cannot change it during
  // the loop, and each message is told once.
  for (const ContactMessage& message : std::exchange(messages, {})) Tell(message);
}

}  // namespace platform
