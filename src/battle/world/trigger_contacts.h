#pragma once

#include "battle/vehicle/contacts/entity_link.h"
#include "framework/event.h"
#include "framework/injected.h"
#include "framework/scene/behaviour_events.h"
#include "platform/physics/contacts.h"

namespace game {

class IEngineService;

struct BoxContactEvent : EcsEvent {};
struct AbilityContactEvent : EcsEvent {};

/// On a trigger: sends an event to the trigger's entity and to the entity of an object that enters.
class ContactRelay : public Behaviour, public ContactListener {
 public:
  FIELDS(Behaviour)
  Ref<GameObject> LastObject;
  std::shared_ptr<IEntity> Target;  // entity of the trigger

  void OnTriggerEnter(const Ref<Collider>& other) override { Relay(other); }
  virtual void Relay(const Ref<Component>& other) = 0;

  static inline Injected<IEngineService> Engine;

 protected:
  void Send(EcsEvent&& event, const Ref<Component>& other);  // first to the trigger's entity
};

class BoxContactRelay : public ContactRelay {
 public:
  FIELDS(ContactRelay)
  void Relay(const Ref<Component>& other) override { Send(BoxContactEvent(), other); }
};
/// Also reports collisions, so it can be on a solid object.
class AbilityContactRelay : public ContactRelay {
 public:
  FIELDS(ContactRelay)
  void Relay(const Ref<Component>& other) override { Send(AbilityContactEvent(), other); }
  void OnCollisionEnter(const Collision& collision) override { Relay(collision.Collider); }
};

/// To the trigger's entity and to the entity of an object that has entered.
struct TriggerEnteredEvent : EcsEvent {};

/// On a trigger of the map: sends TriggerEnteredEvent for each object that enters.
class TriggerRelay : public EntityBoundBehaviour, public ContactListener {
 public:
  FIELDS(EntityBoundBehaviour)
  void OnTriggerEnter(const Ref<Collider>& other) override;
  static void EnableColliders(const Ref<GameObject>& object);  // box colliders of the object and its children
};

}  // namespace game
