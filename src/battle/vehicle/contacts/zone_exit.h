#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/contacts.h"

namespace game {

/// Counts steps. `Clear` tells whether its object has touched no zone of another vehicle in these steps.
class ZoneContactCounter : public Behaviour, public ContactListener {
 public:
  FIELDS(Behaviour)
  int Count = 0;
  bool Clear = false;

  void FixedUpdate() override;
  void OnTriggerEnter(const Ref<Collider>& other) override { Touch(other); }
  void OnTriggerStay(const Ref<Collider>& other) override { Touch(other); }
  void OnTriggerExit(const Ref<Collider>& other) override { Touch(other); }

 private:
  void Touch(const Ref<Collider>& other);
};

/// On a ghost: its bounds detect the zones of other vehicles.
struct TriggerBodyComponent : PlainComponent {
  std::int64_t LastReported = -1;
  Ref<ZoneContactCounter> Counter;
  FIELDS(PlainComponent, LastReported, Counter)
};

/// To the server, on the player's ghost: it has left the zones of all other vehicles.
struct ZoneExitEvent : EcsEvent, SharedMarker {
  std::int64_t Value = 0;  // the current `MovementRevisionComponent::Revision` of the vehicle
  FIELDS(EcsEvent, Value)
};

}  // namespace game
