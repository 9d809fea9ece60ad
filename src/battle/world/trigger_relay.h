#pragma once

#include "framework/scene/behaviour_events.h"
#include "platform/physics/contacts.h"

namespace game {

/// To the relay's entity and to that of the object that came in.
struct TriggerEnteredEvent : EcsEvent {};

/// On a trigger of the map: tells its entity what comes in.
class TriggerRelay : public EntityBoundBehaviour, public ContactListener {
 public:
  FIELDS(EntityBoundBehaviour)
  void OnTriggerEnter(const Ref<Collider>& other) override {
    SceneEventSender(Entity).Bind<TriggerEnteredEvent>(other);
  }
  static void EnableColliders(const Ref<GameObject>& object);  // the boxes at and below it
};

}  // namespace game
