#pragma once

#include "framework/framework.h"

namespace game {

class ObjectPool;

/// An object that goes back to its pool: one of its components is this.
struct IPooledObject {
  virtual ~IPooledObject() = default;
  virtual Ref<ObjectPool> GetPool() const = 0;
  virtual void SetPool(const Ref<ObjectPool>& pool) = 0;
  virtual Ref<Transform> Place() const = 0;
  virtual void Release(bool checkDuplicate) = 0;  // checked: harmless for one that is free already
};

}  // namespace game
