#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/contacts.h"

namespace game {

/// Counts steps in which its object touched no zone of another vehicle.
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

/// The bounds of a ghost, which notice when it has left everybody's zone.
struct TriggerBodyComponent : PlainComponent {
  std::int64_t LastReported = -1;
  Ref<ZoneContactCounter> Counter;
  FIELDS(PlainComponent, LastReported, Counter)
};

/// A ghost touches nobody any more.
struct ZoneExitEvent : EcsEvent, SharedMarker {
  std::int64_t Value = 0;  // of the movement revision that it appeared with
  FIELDS(EcsEvent, Value)
};

}  // namespace game
