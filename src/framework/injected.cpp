#include "framework/injected.h"

namespace game {

ServiceRegistry& ServiceRegistry::Instance() {
  static auto& instance = *new ServiceRegistry;  // never destroyed: statics that end later may still ask
  return instance;
}

void ServiceRegistry::Reset() {
  auto& services = Instance().services;
  while (!services.empty()) {  // the last one first: a service may need those before it to its end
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
