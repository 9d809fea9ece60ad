#pragma once

#include "framework/event.h"
#include "framework/injected.h"

namespace game {

class IEntity;
class ITimeSource;

/// To the target of a DelayedTextEvent.
struct TextSettledEvent : EcsEvent {};

/// Tells an entity when the text of the input on its object has stopped changing.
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
