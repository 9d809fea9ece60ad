#include "menus/upgrades/module_nodes.h"

namespace game {

UpgradableItem Modules::ModelOf(IEntity& module) {
  auto* link = module.TryGetComponentOf<ItemLinkComponent>();
  UpgradableItem model = ItemModels->Get<UpgradableItemViewModel>(link ? link->MarketId : module.Id());
  if (!model) ThrowNullReference("model of a module");
  return model;
}

IEntity* Modules::In(const IEntity& slot) {
  for (MountedModuleNode& module : IEngine::NodesOfType<MountedModuleNode>()) {
    if (module.Mounted->SlotId == slot.Id() && IsKnown(module)) return module.Entity;
  }
  return nullptr;
}

bool Modules::IsKnown(const OwnedModuleNode& module) { return EntityLookup::HasEntity(module.Link->MarketId); }

bool Modules::IsOwn(const IEntity& entity) {
  const auto* user = IEngine::NodesOfType<NodeWith<CurrentUserComponent>>().First();
  if (!user) return false;
  if (auto* holder = entity.TryGetComponentOf<ItemHolder>()) return holder->UserId == user->Entity->Id();
  auto* player = entity.TryGetComponentOf<PlayerGroupComponent>();
  return !player || player->Key == user->Entity->Id();
}

std::vector<ModuleSlotNode*> Modules::Slots() {
  std::vector<ModuleSlotNode*> slots;
  for (ModuleSlotNode& slot : IEngine::NodesOfType<ModuleSlotNode>()) {
    if (slot.Kind->Kind <= 1 && slot.Slot->Index < SlotCount && IsOwn(*slot.Entity)) slots.push_back(&slot);
  }
  return slots;
}

std::shared_ptr<ItemModelAccessors> Modules::CarrierOf(std::uint8_t kind) {
  for (const auto& model : ItemModels->List(kind != 0 ? ItemSet::Weapons : ItemSet::Hulls)) {
    auto carrier = std::static_pointer_cast<ItemModelAccessors>(model);
    if (carrier->IsFlaggedOwned() && !carrier->ListB().empty()) return carrier;  // its main stat is what modules raise
  }
  return nullptr;
}

}  // namespace game
