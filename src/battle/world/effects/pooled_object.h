#pragma once

#include "framework/framework.h"

namespace game {

class ObjectPool;

/// A component of objects that return to a pool.
struct IPooledObject {
  virtual ~IPooledObject() = default;
  virtual Ref<ObjectPool> GetPool() const = 0;
  virtual void SetPool(const Ref<ObjectPool>& pool) = 0;
  virtual Ref<Transform> Place() const = 0;
  virtual void Release(bool checkDuplicate) = 0;  // with the check, a second call has no effect
};

}  // namespace game
