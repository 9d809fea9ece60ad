#include "platform/physics/simulation.h"

#include <algorithm>
#include <numeric>

#include "platform/core/per_run.h"
#include "platform/core/transform.h"
#include "platform/physics/frame_steps.h"
#include "platform/physics/layers.h"
#include "platform/physics/mass_properties.h"

namespace platform {
namespace {

constexpr float ContactMargin = 0.02f;  // surfaces this close are watched, so that contacts do not flicker
constexpr float TouchMargin = 0.001f;

bool IsFinite(const Quaternion& q) { return std::isfinite(q.X + q.Y + q.Z + q.W); }

Vector3 Inverse(const Vector3& v) { return {v.X > 0 ? 1 / v.X : 0, v.Y > 0 ? 1 / v.Y : 0, v.Z > 0 ? 1 / v.Z : 0}; }

Vector3 Damped(const Vector3& velocity, float damping, float seconds) {
  return velocity * std::max(0.0f, 1 - damping * seconds);
}

AxisBox Widened(const AxisBox& box, float by) {
  Vector3 reach{by, by, by};
  return {Vector3{box.Low[0], box.Low[1], box.Low[2]} - reach, Vector3{box.High[0], box.High[1], box.High[2]} + reach};
}

}  // namespace

Simulation& Simulation::Current() {
  static PerRun<Simulation> simulation;
  return simulation;
}

void PhysicsSteps::Simulate(float seconds) { Simulation::Current().Step(seconds); }
void PhysicsSteps::TellContacts() { Simulation::Current().TellContacts(); }

void Simulation::Step(float seconds) {
  world.NoticeFields();
  CollectMovers();
  for (Mover& mover : movers) ApplyForces(mover, seconds);
  FindContacts(seconds);
  SolveContacts(seconds);
  LetStillOnesSleep(seconds);
  MoveBodies(seconds);
  world.Update();
  FindTriggerPairs();
  NoteContacts();
}

// ---- forces

void Simulation::CollectMovers() {
  movers.resize(world.Bodies().size());
  for (std::size_t i = 0; i < movers.size(); ++i) {
    Mover& mover = movers[i];
    Rigidbody& body = *world.Bodies()[i];
    mover.Body = &body;
    mover.IsFree = mover.IsDone = mover.IsHeld = false;
    mover.Reach = 0;
    mover.Solver = -1;
    mover.Colliders.clear();
    if (body.IsKinematic) continue;
    if (!body.inertiaTensor) body.ResetInertiaTensor();
    mover.Position = body.Position();
    mover.Rotation = body.Rotation().Normalized();
    mover.Center = body.CenterOfMass();
    SolverBody& state = mover.State;
    state.Middle = mover.Position + mover.Rotation * mover.Center;
    state.Velocity = body.velocity;
    state.AngularVelocity = body.angularVelocity;
    state.InverseMass = 1 / std::max(body.mass, 1e-7f);
    state.InverseInertia = Inverse(*body.inertiaTensor);
    state.Frame = mover.Rotation * body.inertiaTensorRotation.Normalized();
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
  Vector3 force = std::exchange(body.force, {}), torque = std::exchange(body.torque, {});
  if (!mover.IsFree || body.isSleeping) return;
  if (force.SqrMagnitude() != 0 || torque.SqrMagnitude() != 0) body.stillTime = 0;
  SolverBody& state = mover.State;
  Vector3 acceleration = force * state.InverseMass;
  if (body.UseGravity) acceleration += Gravity;
  state.Velocity = Damped(state.Velocity + acceleration * seconds, body.LinearDamping, seconds);

  Vector3 turning = state.Frame * Vector3::Scale(state.InverseInertia, Quaternion::Inverse(state.Frame) * torque);
  state.AngularVelocity = Damped(state.AngularVelocity + turning * seconds, body.AngularDamping, seconds);
  float speed = state.AngularVelocity.Magnitude();
  if (speed > body.MaxAngularVelocity) state.AngularVelocity *= std::max(0.0f, body.MaxAngularVelocity) / speed;

  float size = 0;  // from the centre to the farthest point
  for (int index : mover.Colliders) {
    const AxisBox& box = world.Colliders()[index].Shape.Box;
    Vector3 low{box.Low[0], box.Low[1], box.Low[2]}, high{box.High[0], box.High[1], box.High[2]};
    size = std::max(size, Vector3::Max(high - state.Middle, state.Middle - low).Magnitude());
  }
  constexpr float farthest = 10;  // what is faster may pass through things
  mover.Reach = std::min((state.Velocity.Magnitude() + state.AngularVelocity.Magnitude() * size) * seconds, farthest);
}

// ---- contacts

Simulation::Mover* Simulation::MoverOf(int collider) {
  const Rigidbody* body = world.Colliders()[collider].Body;
  if (!body) return nullptr;
  Mover& mover = movers[body->worldIndex];
  return mover.IsFree ? &mover : nullptr;
}

bool Simulation::CanMeet(const PlacedCollider& a, const PlacedCollider& b) const {
  if (a.Body == b.Body) return false;  // parts of one thing, or both stand still
  if ((a.Body && !a.Body->DetectCollisions) || (b.Body && !b.Body->DetectCollisions)) return false;
  return Layers().DoCollide(a.Object->Layer, b.Object->Layer);
}

const Simulation::Pair* Simulation::Find(const std::vector<Pair>& in, const Pair& pair) {
  auto found = std::lower_bound(in.begin(), in.end(), pair);
  bool isSame = found != in.end() && found->A == pair.A && found->B == pair.B && found->ColliderA == pair.ColliderA &&
                found->ColliderB == pair.ColliderB;
  return isSame ? &*found : nullptr;
}

void Simulation::FindContacts(float seconds) {
  std::swap(contacts, lastContacts);
  contacts.Pairs.clear();
  contacts.Patches.clear();
  for (bool isAnyNew = true; isAnyNew;) {  // a moving body wakes those that it touches
    isAnyNew = false;
    for (Mover& mover : movers) {
      if (!mover.IsFree || mover.IsDone || mover.Body->isSleeping) continue;
      mover.IsDone = isAnyNew = true;
      for (int collider : mover.Colliders) FindContactsOf(collider, mover, seconds);
    }
  }
  KeepSleepingPairs();
  std::sort(contacts.Pairs.begin(), contacts.Pairs.end());
}

void Simulation::FindContactsOf(int index, const Mover& mover, float seconds) {
  const PlacedCollider& mine = world.Colliders()[index];
  auto lookout = [&](const PlacedCollider& place, const Mover& of) {
    return Widened(place.Shape.Box, ContactMargin + 2 * of.Reach);
  };
  world.Tree().VisitBox(lookout(mine, mover), [&](std::uint32_t found) {
    int other = static_cast<int>(found);
    const PlacedCollider& theirs = world.Colliders()[other];
    if (!theirs.IsSolid() || !CanMeet(mine, theirs)) return;
    Mover* otherMover = MoverOf(other);
    if (otherMover && otherMover->IsDone && lookout(theirs, *otherMover).Touches(mine.Shape.Box))
      return;  // has found it

    Pair pair{std::min(index, other), std::max(index, other), {}, {}};
    const PlacedCollider &a = world.Colliders()[pair.A], &b = world.Colliders()[pair.B];
    points.clear();
    finder.Find({a.Shape, MoverOf(pair.A) != nullptr}, {b.Shape, MoverOf(pair.B) != nullptr},
                ContactMargin + mover.Reach + (otherMover ? otherMover->Reach : 0), points);
    if (points.empty()) return;
    pair.ColliderA = a.Collider;
    pair.ColliderB = b.Collider;
    AddPatches(pair, seconds);
    contacts.Pairs.push_back(std::move(pair));
    if (otherMover && otherMover->Body->isSleeping) otherMover->Body->WakeUp();
  });
}

namespace {

/// The four points that hold a body best: the deepest, the one farthest from it, and those farthest to both sides.
int ChooseFour(std::span<const ContactPoint> points, int (&chosen)[SolverPatch::Most]) {
  auto best = [&](const auto& value) {
    int index = 0;
    for (int i = 1; i < static_cast<int>(points.size()); ++i) {
      if (value(points[i]) > value(points[index])) index = i;
    }
    return index;
  };
  constexpr float apart = 1e-4f;
  int count = 0;
  chosen[count++] = best([](const ContactPoint& p) { return -p.Distance; });
  const ContactPoint& first = points[chosen[0]];
  auto fromFirst = [&](const ContactPoint& p) { return (p.Point - first.Point).SqrMagnitude(); };
  int second = best(fromFirst);
  if (fromFirst(points[second]) <= apart) return count;
  chosen[count++] = second;
  Vector3 across = Vector3::Cross(points[second].Point - first.Point, first.Normal);
  for (float side : {1.0f, -1.0f}) {
    auto beside = [&](const ContactPoint& p) { return side * Vector3::Dot(p.Point - first.Point, across); };
    int next = best(beside);
    if (beside(points[next]) > apart) chosen[count++] = next;
  }
  return count;
}

}  // namespace

/// Sorts the found points by the direction in which they push, and keeps a few of each.
void Simulation::AddPatches(Pair& pair, float seconds) {
  constexpr int mostPatches = 4;
  constexpr float sameDirection = 0.95f;
  const Mover *a = MoverOf(pair.A), *b = MoverOf(pair.B);
  pair.FirstPatch = static_cast<int>(contacts.Patches.size());
  float limit = Mathf::Infinity;  // how deep an overlap may count, so that taking back its share is not too fast
  for (const Mover* mover : {a, b}) {
    if (mover) limit = std::min(limit, mover->Body->MaxDepenetrationVelocity * seconds / ContactSolver::PushShare);
  }
  std::span<ContactPoint> left = points;
  while (!left.empty() && pair.PatchCount < mostPatches) {
    auto deepest = std::min_element(left.begin(), left.end(), [](auto& p, auto& q) { return p.Distance < q.Distance; });
    Vector3 normal = deepest->Normal;
    auto end = std::stable_partition(left.begin(), left.end(), [&](const ContactPoint& point) {
      return Vector3::Dot(point.Normal, normal) > sameDirection;
    });
    std::span<ContactPoint> group(left.begin(), end);
    if (group.empty()) break;  // no direction at all
    left = left.subspan(group.size());

    SolverPatch& patch = contacts.Patches.emplace_back();
    ++pair.PatchCount;
    patch.A = a ? a->Body->worldIndex : -1;
    patch.B = b ? b->Body->worldIndex : -1;
    int chosen[SolverPatch::Most];
    patch.Count = ChooseFour(group, chosen);
    for (int i = 0; i < patch.Count; ++i) {
      ContactPoint& at = patch.Contacts[i].At = group[chosen[i]];
      if (!(at.Distance >= -limit)) at.Distance = -std::max(limit, 0.0f);
    }
  }
  Vector3 velocityOfA = a ? a->State.Velocity : Vector3::Zero, velocityOfB = b ? b->State.Velocity : Vector3::Zero;
  pair.RelativeVelocity = velocityOfB - velocityOfA;
  if (const Pair* last = Find(lastContacts.Pairs, pair)) {
    pair.IsTouching = last->IsTouching;
    TakeImpulses(*last, std::span(contacts.Patches).subspan(pair.FirstPatch));
  }
}

/// What held the bodies apart in the last step will do so again: the solver starts with it.
void Simulation::TakeImpulses(const Pair& last, std::span<SolverPatch> patches) const {
  constexpr float near = 0.05f, sameDirection = 0.95f;
  for (SolverPatch& patch : patches) {
    for (SolverContact& contact : std::span(patch.Contacts, patch.Count)) {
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
  auto moves = [](const Rigidbody* body) { return body && !body->IsKinematic; };
  for (const Pair& last : lastContacts.Pairs) {
    const PlacedCollider &a = world.Colliders()[last.A], &b = world.Colliders()[last.B];
    bool areThere = last.ColliderA && last.ColliderB && last.ColliderA == a.Collider && last.ColliderB == b.Collider;
    if (!areThere) continue;  // who lay there was woken when the other one went
    bool sleepsA = !moves(a.Body) || a.Body->isSleeping, sleepsB = !moves(b.Body) || b.Body->isSleeping;
    if (!sleepsA || !sleepsB || (!moves(a.Body) && !moves(b.Body))) continue;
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
  std::vector<SolverBody> bodies;
  for (Mover& mover : movers) {
    if (!mover.IsDone) continue;
    mover.Solver = static_cast<int>(bodies.size());
    bodies.push_back(mover.State);
  }
  std::span<SolverPatch> patches(contacts.Patches.data(), contacts.Patches.size() - contacts.SleepingPatches);
  for (SolverPatch& patch : patches) {
    if (patch.A >= 0) patch.A = movers[patch.A].Solver;
    if (patch.B >= 0) patch.B = movers[patch.B].Solver;
  }
  solver.Solve(bodies, patches, seconds);
  for (Mover& mover : movers) {
    if (mover.IsDone) mover.State = bodies[mover.Solver];
  }
  for (Pair& pair : contacts.Pairs) {
    float near = std::exchange(pair.IsTouching, false) ? ContactMargin : TouchMargin;
    for (int i = 0; i < pair.PatchCount; ++i) {
      const SolverPatch& patch = contacts.Patches[pair.FirstPatch + i];
      for (const SolverContact& contact : std::span(patch.Contacts, patch.Count)) {
        pair.IsTouching = pair.IsTouching || contact.Impulse.X > 0 || contact.At.Distance <= near;
      }
    }
    for (int collider : {pair.A, pair.B}) {
      if (Mover* mover = MoverOf(collider)) mover->IsHeld = mover->IsHeld || pair.IsTouching;
    }
  }
}

// ---- movement

/// Bodies that touch each other fall asleep together, once none of them has moved for a while.
void Simulation::LetStillOnesSleep(float seconds) {
  constexpr float slow = 0.05f, longEnough = 0.5f;
  std::vector<int> group(movers.size());
  std::iota(group.begin(), group.end(), 0);
  auto groupOf = [&](int mover) {
    while (group[mover] != mover) mover = group[mover] = group[group[mover]];
    return mover;
  };
  for (const Pair& pair : contacts.Pairs) {
    const Mover *a = MoverOf(pair.A), *b = MoverOf(pair.B);
    if (a && b && pair.IsTouching) group[groupOf(a->Body->worldIndex)] = groupOf(b->Body->worldIndex);
  }
  std::vector<bool> isRestless(movers.size());
  for (int i = 0; i < static_cast<int>(movers.size()); ++i) {
    const Mover& mover = movers[i];
    if (!mover.IsDone) continue;
    float limit = mover.IsHeld ? slow * slow : 0;  // what floats freely only looks still for a moment
    bool isStill = mover.State.Velocity.SqrMagnitude() <= limit && mover.State.AngularVelocity.SqrMagnitude() <= limit;
    mover.Body->stillTime = isStill ? mover.Body->stillTime + seconds : 0;
    if (mover.Body->stillTime < longEnough) isRestless[groupOf(i)] = true;
  }
  for (int i = 0; i < static_cast<int>(movers.size()); ++i) {
    if (movers[i].IsDone && !isRestless[groupOf(i)]) movers[i].Body->isSleeping = true;
  }
}

void Simulation::MoveBodies(float seconds) {
  struct Move {
    int Depth;  // in the tree of objects
    Transform* Object;
    Vector3 Position;
    Quaternion Rotation;
  };
  std::vector<Move> moves;
  for (Mover& mover : movers) {
    if (!mover.IsDone) continue;
    Rigidbody& body = *mover.Body;
    const SolverBody& state = mover.State;
    body.velocity = body.isSleeping ? Vector3::Zero : state.Velocity;
    body.angularVelocity = body.isSleeping ? Vector3::Zero : state.AngularVelocity;
    if (body.isSleeping) continue;

    Vector3 way = state.Push + state.Velocity * seconds;
    float angle = state.AngularVelocity.Magnitude() * seconds;  // radians
    Quaternion turn = state.Turn;
    if (angle > 0) {
      Vector3 axis = state.AngularVelocity * (seconds / angle * std::sin(angle / 2));
      turn = Quaternion(axis.X, axis.Y, axis.Z, std::cos(angle / 2)) * turn;
    }
    Vector3 position = mover.Position + way;
    Quaternion rotation = mover.Rotation;
    if (!turn.Equals(Quaternion::Identity)) {  // about the centre of mass
      rotation = (turn * rotation).Normalized();
      position += mover.Rotation * mover.Center - rotation * mover.Center;
    } else if (way.Equals(Vector3::Zero)) {
      continue;
    }
    Ref<Transform> transform = body.GetTransform();
    int depth = 0;
    for (Ref<Transform> above = transform->Parent(); above; above = above->Parent()) ++depth;
    moves.push_back({depth, transform.Pointer(), position, rotation});
  }
  // A body below another one is placed after it, so that it is not carried along.
  std::stable_sort(moves.begin(), moves.end(), [](const Move& a, const Move& b) { return a.Depth < b.Depth; });
  for (const Move& move : moves) move.Object->SetPose(move.Position, move.Rotation);
}

// ---- what listeners hear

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
      if (!theirs.IsOn() || (theirs.Collider->IsTrigger && other <= i) || !CanMeet(mine, theirs)) return;
      if (!finder.Overlap({mine.Shape, isHull(mine)}, {theirs.Shape, isHull(theirs)})) return;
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
    for (const Pair& pair : last) {
      if (pair.IsTouching && !wasTouching(pair, now)) Note(Exit, isTrigger, pair);
    }
    for (auto when : {Enter, Stay}) {
      for (const Pair& pair : now) {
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
  if (isTrigger || when == ContactMessage::Phase::Exit) return;
  for (int i = 0; i < pair.PatchCount; ++i) {
    const SolverPatch& patch = contacts.Patches[pair.FirstPatch + i];
    for (const SolverContact& contact : std::span(patch.Contacts, patch.Count)) {
      message.Points.push_back({contact.At.Point, contact.At.Normal, a, b, b->GetInstanceID()});
    }
  }
}

void Simulation::TellContacts() {
  for (const ContactMessage& message : std::exchange(messages, {})) Tell(message);
}

}  // namespace platform
