#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/core/boxed.h"

namespace game {

// On an entity while data is loaded for it.
struct LoadingStatusComponent : PlainComponent {
  Boxed Subject;
  std::int64_t Value = 0;
};
struct LoadingPercentComponent : PlainComponent {
  double Percent = 0;
  FIELDS(PlainComponent, Percent)
};
struct LoadingChangedEvent : EcsEvent {};  // to that entity after each change

}  // namespace game
