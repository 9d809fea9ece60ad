#pragma once

#include "framework/component.h"

namespace game {

/// A trigger as large as the vehicle's bounds, on a layer of its own.
struct TriggerProxyComponent : PlainComponent {
  Ref<GameObject> Proxy;
  FIELDS(PlainComponent, Proxy)
};

}  // namespace game
