#pragma once

namespace platform {

/// Implemented by components that can disable the selectable on the same object, even if it is interactable itself.
struct IControlLock {
  virtual bool IsLocked() const = 0;

 protected:
  ~IControlLock() = default;
};

}  // namespace platform
