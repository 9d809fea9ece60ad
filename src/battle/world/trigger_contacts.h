#pragma once

#include "battle/world/entity_link.h"
#include "framework/event.h"
#include "framework/injected.h"
#include "framework/scene/behaviour_events.h"
#include "platform/physics/contacts.h"

namespace game {

class IEngineService;

struct BoxContactEvent : EcsEvent {};
struct AbilityContactEvent : EcsEvent {};

/// On a trigger: tells its entity and that of whatever comes in.
class ContactRelay : public Behaviour, public ContactListener {
 public:
  FIELDS(Behaviour)
  Ref<GameObject> LastObject;
  std::shared_ptr<IEntity> Target;  // its entity

  void OnTriggerEnter(const Ref<Collider>& other) override { Relay(other); }
  virtual void Relay(const Ref<Component>& other) = 0;

  static inline Injected<IEngineService> Engine;

 protected:
  void Send(EcsEvent&& event, const Ref<Component>& other);  // first to its own entity
};

class BoxContactRelay : public ContactRelay {
 public:
  FIELDS(ContactRelay)
  void Relay(const Ref<Component>& other) override { Send(BoxContactEvent(), other); }
};
/// Solid objects as well.
class AbilityContactRelay : public ContactRelay {
 public:
  FIELDS(ContactRelay)
  void Relay(const Ref<Component>& other) override { Send(AbilityContactEvent(), other); }
  void OnCollisionEnter(const Collision& collision) override { Relay(collision.Collider); }
};

/// To the relay's entity and to that of the object that came in.
struct TriggerEnteredEvent : EcsEvent {};

/// On a trigger of the map: tells its entity what comes in.
class TriggerRelay : public EntityBoundBehaviour, public ContactListener {
 public:
  FIELDS(EntityBoundBehaviour)
  void OnTriggerEnter(const Ref<Collider>& other) override;
  static void EnableColliders(const Ref<GameObject>& object);  // the boxes at and below it
};

}  // namespace game
