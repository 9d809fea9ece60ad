#pragma once

#include "framework/framework.h"

namespace game {

/// Points to the service of a class. The class can be incomplete.
template <class T>
inline constinit RunPointer ServiceSlot;

/// Gives access to a registered service: `static inline Injected<IInputService> Input;`. Throws if no such service is
/// registered.
template <class T>
class Injected {
 public:
  explicit operator bool() const { return ServiceSlot<T>.Get() != nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    void* service = ServiceSlot<T>.Get();
    if (!service) ThrowNullReference("service");
    return *static_cast<T*>(service);
  }
};

/// Owns the services of one game. A service with several interfaces is registered once for each interface.
class ServiceRegistry {
 public:
  ServiceRegistry() = default;
  ~ServiceRegistry() { Clear(); }
  ServiceRegistry(const ServiceRegistry&) = delete;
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
    RunPointer* Slot;
    void* Object;
    std::shared_ptr<void> Owner;
  };
  void Keep(Service service);
  void Clear();

  std::vector<Service> services;
};

}  // namespace game
