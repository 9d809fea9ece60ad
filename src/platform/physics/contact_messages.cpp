/*
 * Delivers contacts of two colliders to the listeners on both sides. `Tell` informs side A first
 * and then side B, each from its own point of view: for collisions, B gets the normals, the
 * velocity and the collider pair reversed. `Hearers` picks the objects and `TellListeners` walks
 * their listeners. Any callback may destroy a collider, so both are tested again along the way.
 */
#include "platform/physics/contact_messages.h"

#include "platform/core/debug.h"
#include "platform/core/game_object.h"
#include "platform/physics/rigidbody.h"
#include "platform/physics/testing.h"

namespace platform {
namespace {

/// Returns the objects whose listeners are informed of a contact: the body's object, and for triggers also the
/// collider's.
std::vector<Ref<GameObject>> Hearers(const Ref<Collider>& collider, bool isTrigger) {
  Ref<GameObject> object = collider->GetGameObject();
  Ref<Rigidbody> body = collider->AttachedRigidbody();
  Ref<GameObject> carrier = body ? body->GetGameObject() : object;
  // If the collider and its body share one object, it is listed once, so that its listeners do not
  // get the same trigger event twice.
  if (!isTrigger || carrier == object) return {carrier};
  return {object, carrier};
}

template <class Call>
void TellListeners(const Ref<Collider>& to, const Ref<Collider>& other, bool isTrigger, const Call& call) {
  if (!to) return;
  for (const Ref<GameObject>& object : Hearers(to, isTrigger)) {
    if (!object || !object->ActiveInHierarchy()) continue;
    for (const Ref<ContactListener>& listener : object->GetComponents<ContactListener>()) {
      // A listener called earlier may have destroyed a collider or the next listener, or
      // deactivated the object, so all of this is tested before each call and not just once before
      // the loop.
      if (!to || !other) return;
      if (listener && object->ActiveInHierarchy()) Guarded(Ref<Object>(listener.Slot()), [&] { call(*listener); });
    }
  }
}

void TellTrigger(ContactMessage::Phase when, const Ref<Collider>& to, const Ref<Collider>& other) {
  TellListeners(to, other, true, [&](ContactListener& listener) {
    switch (when) {
      case ContactMessage::Phase::Exit:
        return listener.OnTriggerExit(other);
      case ContactMessage::Phase::Enter:
        return listener.OnTriggerEnter(other);
      case ContactMessage::Phase::Stay:
        return listener.OnTriggerStay(other);
    }
  });
}

void TellCollision(ContactMessage::Phase when, const Ref<Collider>& to, const Ref<Collider>& other, Vector3 velocity,
                   std::vector<CollisionContact> points) {
  // `TellListeners` tests this too, but the description built below already reads the other
  // collider.
  if (!to || !other) return;
  Ref<Rigidbody> body = other->AttachedRigidbody();
  Collision collision{body ? body->GetTransform() : other->GetTransform(), body, other, velocity, std::move(points)};
  TellListeners(to, other, false, [&](ContactListener& listener) {
    switch (when) {
      case ContactMessage::Phase::Exit:
        return listener.OnCollisionExit(collision);
      case ContactMessage::Phase::Enter:
        return listener.OnCollisionEnter(collision);
      case ContactMessage::Phase::Stay:
        return listener.OnCollisionStay(collision);
    }
  });
}

}  // namespace

bool HasContactListener(const Collider& collider, bool isTrigger) {
  // Unlike `TellListeners`, this also counts objects that are inactive, so true does not mean that
  // a listener would be called right now.
  for (const Ref<GameObject>& object : Hearers(const_cast<Collider&>(collider), isTrigger)) {
    for (const Component* component : object->Components()) {
      if (component->Class().Is(ClassOf<ContactListener>())) return true;
    }
  }
  return false;
}

void Tell(const ContactMessage& message) {
  const auto& [when, isTrigger, a, b, velocity, points] = message;
  if (isTrigger) {
    TellTrigger(when, a, b);
    TellTrigger(when, b, a);
    return;
  }
  TellCollision(when, a, b, velocity, points);
  std::vector<CollisionContact> seenFromB = points;
  for (CollisionContact& point : seenFromB) {
    point.Normal = Vector3::Zero - point.Normal;
    std::swap(point.ThisCollider, point.OtherCollider);
    // If A was destroyed by its own listeners, the id of B stays here, but `TellCollision` then
    // returns before anyone reads it.
    if (a) point.OtherColliderId = a->GetInstanceID();
  }
  TellCollision(when, b, a, Vector3::Zero - velocity, std::move(seenFromB));
}

void Collide(const Ref<Collider>& a, const Ref<Collider>& b, const std::vector<Vector3>& points, const Vector3& normal,
             float speed) {
  // The velocity is that of b relative to a. With the normal (0, 1, 0) and a speed of 3, listeners
  // of a get (0, 3, 0) and those of b get (0, -3, 0).
  ContactMessage message{ContactMessage::Phase::Enter, false, a, b, normal * speed, {}};
  for (const Vector3& point : points) message.Points.push_back({point, normal, a, b, b->GetInstanceID()});
  Tell(message);
}
void Enter(const Ref<Collider>& trigger, const Ref<Collider>& other) {
  Tell({ContactMessage::Phase::Enter, true, trigger, other, {}, {}});
}
void Leave(const Ref<Collider>& trigger, const Ref<Collider>& other) {
  Tell({ContactMessage::Phase::Exit, true, trigger, other, {}, {}});
}

}  // namespace platform
