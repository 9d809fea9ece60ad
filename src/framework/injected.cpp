#include "framework/injected.h"

namespace game {
namespace {

std::unique_ptr<ServiceRegistry>& Current() {
  static auto& current = *new std::unique_ptr<ServiceRegistry>(new ServiceRegistry);
  return current;
}

}  // namespace

ServiceRegistry& ServiceRegistry::Instance() { return *Current(); }

void ServiceRegistry::Reset() {
  auto old = std::exchange(Current(), std::make_unique<ServiceRegistry>());
  for (void** slot : old->slots) *slot = nullptr;
  while (!old->owners.empty()) old->owners.pop_back();  // the last one first: services use those before them
}

void ServiceRegistry::Keep(void** slot, void* object, std::shared_ptr<void> owner) {
  owners.push_back(std::move(owner));
  if (*slot) return;
  *slot = object;
  slots.push_back(slot);
}

}  // namespace game
