#pragma once

#include "framework/event.h"
#include "framework/injected.h"

namespace game {

class IEntity;
class ITimeSource;

/// To the entity that is bound to a DelayedTextEvent: the player has stopped typing.
struct TextSettledEvent : EcsEvent {};

/// Sends a TextSettledEvent when the player has stopped typing in the input field on the same object.
class DelayedTextEvent : public Behaviour {
 public:
  static inline Injected<ITimeSource> Clock;

  float Delay = 0.5f;  // seconds
  FIELDS(Behaviour, Delay)

  void Bind(IEntity& entity);
  void StartTimer();
  void Update() override;

 private:
  std::shared_ptr<IEntity> target;
  std::optional<float> startTime;
};

}  // namespace game
