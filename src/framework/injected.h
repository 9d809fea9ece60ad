#pragma once

#include "framework/framework.h"

namespace game {

/// Points to the service of a class. The class can be incomplete.
template <class T>
inline void* ServiceSlot = nullptr;

/// Gives access to a registered service: `static inline Injected<IInputService> Input;`. Throws if no such service is
/// registered.
template <class T>
class Injected {
 public:
  explicit operator bool() const { return ServiceSlot<T> != nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!ServiceSlot<T>) ThrowNullReference("service");
    return *static_cast<T*>(ServiceSlot<T>);
  }
};

/// Owns the services. A service with several interfaces is registered once for each interface.
class ServiceRegistry {
 public:
  static ServiceRegistry& Instance();
  static void Reset();  // destroys all services

  /// Registers a service. A second service of the same class is kept alive, but not used.
  template <class T>
  void Register(std::shared_ptr<T> service) {
    if (!service) ThrowNullReference("service");
    T* object = service.get();
    Keep({&ServiceSlot<T>, object, std::move(service)});
  }

 private:
  struct Service {
    void** Slot;
    void* Object;
    std::shared_ptr<void> Owner;
  };
  void Keep(Service service);

  std::vector<Service> services;
};

}  // namespace game
