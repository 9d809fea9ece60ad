/*
 * Answers questions about modules and their slots: which model belongs to a module, what is
 * mounted where, and what is the player's. Each query walks the engine's current nodes and keeps
 * no result, so answers follow the entities as they come and go.
 */
#include "menus/upgrades/module_nodes.h"

namespace game {

UpgradableItem Modules::ModelOf(IEntity& module) {
  auto* link = module.TryGetComponentOf<ItemLinkComponent>();
  // An owned module is looked up by the market item it links to, a market module by its own id, so
  // both lead to the same model.
  const EntityId id = link ? link->MarketId : module.Id();
  UpgradableItem model = ItemModels->Get<UpgradableItemViewModel>(id);
  if (!model) ThrowNullReference("model of a module");
  if (!model->MarketEntity() && EntityLookup::HasEntity(id))
    // Set the entity now. Without this line, the model gets the entity only when the item's category arrives.
    model->SetMarketEntity(EntityLookup::GetEntityById(id).Share());
  return model;
}

IEntity* Modules::In(const IEntity& slot) {
  for (MountedModuleNode& module : IEngine::NodesOfType<MountedModuleNode>()) {
    // A module whose market item or model has not arrived is skipped, and the slot reads as empty
    // until then. ModelOf would throw for a module without a model.
    if (module.Mounted->SlotId == slot.Id() && IsOnMarket(module)) return module.Entity;
  }
  return nullptr;
}

bool Modules::HasSpareFor(const IEntity& slot) {
  for (const ModuleSlotNode* own : Slots()) {
    if (own->Entity != &slot) continue;
    for (MarketModuleNode& module : IEngine::NodesOfType<MarketModuleNode>()) {
      // Slots 2 and 5 take grade 1, the others grade 0.
      const bool fits = module.Kind->Kind == own->Kind->Kind && module.Grade->Grade == own->Grade();
      if (fits && !ModelOf(*module.Entity)->AttachedObject) return true;
    }
  }
  return false;
}

bool Modules::IsOnMarket(const OwnedModuleNode& module) {
  return EntityLookup::HasEntity(module.Link->MarketId) &&
         ItemModels->Get<UpgradableItemViewModel>(module.Link->MarketId);
}

bool Modules::BelongsToPlayer(const IEntity& entity) {
  const auto* user = IEngine::NodesOfType<NodeWith<CurrentUserComponent>>().First();
  if (!user) return false;
  if (auto* holder = entity.TryGetComponentOf<ItemHolder>()) return holder->UserId == user->Entity->Id();
  auto* player = entity.TryGetComponentOf<PlayerGroupComponent>();
  // An entity with neither a holder nor a player group counts as the player's. A holder, if there
  // is one, decides alone.
  return !player || player->Key == user->Entity->Id();
}

std::vector<ModuleSlotNode*> Modules::Slots() {
  // Sorting by index puts the slots in order and keeps one for each index; of duplicates, the last
  // one found wins.
  std::array<ModuleSlotNode*, SlotCount> byIndex{};
  for (ModuleSlotNode& slot : IEngine::NodesOfType<ModuleSlotNode>()) {
    const int index = slot.Slot->Index;
    if (slot.Kind->Kind <= 1 && index >= 0 && index < SlotCount && BelongsToPlayer(*slot.Entity))
      byIndex[index] = &slot;
  }
  std::vector<ModuleSlotNode*> slots(byIndex.begin(), byIndex.end());
  // Closes the gaps, so a position in the result need not be the slot's index: slots 0, 1 and 5
  // end up at 0, 1 and 2.
  std::erase(slots, nullptr);
  return slots;
}

std::shared_ptr<ItemModelAccessors> Modules::CarrierOf(std::uint8_t kind) {
  for (const auto& model : ItemModels->List(kind != 0 ? ItemSet::Weapons : ItemSet::Hulls)) {
    auto carrier = std::static_pointer_cast<ItemModelAccessors>(model);
    // Modules raise the first stat, so the item needs one.
    if (carrier->IsFlaggedOwned() && !carrier->ListB().empty()) return carrier;
  }
  return nullptr;
}

}  // namespace game
