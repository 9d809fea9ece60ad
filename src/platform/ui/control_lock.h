#pragma once

namespace platform {

/// A component that can disable the selectable on its own object, whatever that selectable's own flag says.
struct IControlLock {
  virtual bool IsLocked() const = 0;

 protected:
  ~IControlLock() = default;
};

}  // namespace platform
