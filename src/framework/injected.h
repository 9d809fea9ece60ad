#pragma once

#include "framework/framework.h"

namespace game {

/// One slot for each service class; the class need not be complete.
template <class T>
inline void* ServiceSlot = nullptr;

/// `static inline Injected<IInputService> Input;` is filled while the service is registered, and throws otherwise.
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

/// Services by their class. A service that has several interfaces is registered once for each.
class ServiceRegistry {
 public:
  static ServiceRegistry& Instance();
  static void Reset();  // ends every service; all Injected are empty again

  /// The first object of a class stays; a later one is kept, but reaches nobody.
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
