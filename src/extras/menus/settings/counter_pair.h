#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

class AnimatedCounterText;

/// Two totals of a player, which the server increases.
struct CounterPairComponent : PlainComponent, SharedMarker {
  std::int32_t First = 0, Second = 0;
  FIELDS(PlainComponent, First, Second)
};
struct CounterPairAddEvent : EcsEvent, SharedMarker {
  std::int32_t First = 0, Second = 0;
  FIELDS(EcsEvent, First, Second)
};
struct CounterPairClearEvent : EcsEvent, SharedMarker {};
struct FirstCounterChangedEvent : EcsEvent {};
struct SecondCounterChangedEvent : EcsEvent {};

/// Shows one of the user's two totals.
class CounterPairView : public Behaviour, public IComponent {
 public:
  Ref<AnimatedCounterText> Counter;
  bool ShowsSecond = false;
  FIELDS(Behaviour, Counter, ShowsSecond)

  std::int64_t Value() const;
  void AnimateTo(std::int64_t value);
  void SetImmediate(std::int64_t value);
};

}  // namespace game
