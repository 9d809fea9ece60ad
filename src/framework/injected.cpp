#include "framework/injected.h"

namespace game {

ServiceRegistry& ServiceRegistry::Instance() {
  static PerRunState<ServiceRegistry> instance;
  return *instance;
}

void ServiceRegistry::Reset() { Instance().Clear(); }

void ServiceRegistry::Clear() {
  while (!services.empty()) {  // in reverse order, because a service may need earlier services in its destructor
    Service last = std::move(services.back());
    services.pop_back();
    if (last.Slot->Get() == last.Object) *last.Slot = nullptr;
  }
}

void ServiceRegistry::Keep(Service service) {
  if (!*service.Slot) *service.Slot = service.Object;
  services.push_back(std::move(service));
}

}  // namespace game
