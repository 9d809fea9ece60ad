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
    if (module.Mounted->SlotId == slot.Id()) return module.Entity;
  }
  return nullptr;
}

std::shared_ptr<ItemModelAccessors> Modules::CarrierOf(std::uint8_t kind) {
  for (const auto& model : ItemModels->List(kind != 0 ? ItemSet::Weapons : ItemSet::Hulls)) {
    if (model->IsFlaggedOwned()) return std::static_pointer_cast<ItemModelAccessors>(model);
  }
  return nullptr;
}

}  // namespace game
