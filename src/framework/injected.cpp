#include "framework/injected.h"

namespace game {

ServiceRegistry& ServiceRegistry::Instance() {
  // Never destroyed, because other static objects can use it until the end.
  static auto& instance = *new ServiceRegistry;
  return instance;
}

void ServiceRegistry::Reset() {
  auto& services = Instance().services;
  while (!services.empty()) {  // in reverse order, because a service may need earlier services in its destructor
    Service last = std::move(services.back());
    services.pop_back();
    if (*last.Slot == last.Object) *last.Slot = nullptr;
  }
}

void ServiceRegistry::Keep(Service service) {
  if (!*service.Slot) *service.Slot = service.Object;
  services.push_back(std::move(service));
}

}  // namespace game
