#pragma once

#include "battle/weapons/entity_link.h"
#include "framework/event.h"
#include "framework/injected.h"
#include "platform/physics/contacts.h"

namespace game {

class IEngineService;

/// On a trigger: tells its entity and that of whatever comes in.
class ContactRelayBase : public Behaviour, public ContactListener {
 public:
  FIELDS(Behaviour)
  Ref<GameObject> LastObject;
  std::shared_ptr<IEntity> Target;

  void OnTriggerEnter(const Ref<Collider>& other) override { Relay(other); }
  virtual void Relay(const Ref<Component>& other) = 0;

  static inline Injected<IEngineService> Engine;

 protected:
  void Send(EcsEvent& event, const Ref<Component>& other);  // first to its own entity
};
template <class Event>
class ContactRelay : public ContactRelayBase {
 public:
  FIELDS(ContactRelayBase)
  void Relay(const Ref<Component>& other) override {
    Event event;
    Send(event, other);
  }
};

struct BoxContactEvent : EcsEvent {};
struct AbilityContactEvent : EcsEvent {};

class BoxContactRelay : public ContactRelay<BoxContactEvent> {
 public:
  FIELDS(ContactRelay<BoxContactEvent>)
};
/// Tells of contacts that last as well.
class AbilityContactRelay : public ContactRelay<AbilityContactEvent> {
 public:
  FIELDS(ContactRelay<AbilityContactEvent>)
  void OnCollisionEnter(const Collision& collision) override { Relay(collision.Collider); }
};

}  // namespace game
