#pragma once

#include "framework/component.h"

namespace game {

/// A trigger of the shape of the entity's box, on a layer of its own.
struct TriggerProxyComponent : PlainComponent {
  Ref<GameObject> Proxy;
  FIELDS(PlainComponent, Proxy)
};

}  // namespace game
