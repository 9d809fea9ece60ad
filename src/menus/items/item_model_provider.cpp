/*
 * Looks up and creates the shared view models, keyed by the id of the market item. Owned items are
 * mapped to that id through their link, so both entities of an item lead to the same model.
 */
#include "menus/items/item_model_provider.h"

#include "framework/system.h"
#include "model/items/item_components.h"

namespace game {

std::shared_ptr<ItemViewModel> ItemModelProvider::Find(EntityId marketItem) const {
  auto* model = ViewModels.Find(marketItem);
  return model ? *model : nullptr;
}

std::shared_ptr<ItemViewModel> ItemModelProvider::GetOrCreate(EntityId marketItem) {
  // An existing model is returned before the entity is checked, so it stays available after its
  // entity is gone.
  if (auto model = Find(marketItem)) return model;
  if (!EntityLookup::HasEntity(marketItem)) return nullptr;
  IEntity& entity = EntityLookup::GetEntityById(marketItem);
  auto model = Get<ItemViewModel>(marketItem);
  model->SetMarketEntity(entity.Share());
  // Copied only when the model is created here; later calls return the model as it is.
  if (auto* icon = entity.TryGetComponentOf<ItemIconComponent>()) model->IconKey = icon->Key;
  return model;
}

std::shared_ptr<ItemViewModel> ItemModelProvider::GetOrCreateFor(IEntity& item) {
  auto* link = item.TryGetComponentOf<ItemLinkComponent>();
  return GetOrCreate(link ? link->MarketId : item.Id());
}

ItemViewModel& ItemModelProvider::At(EntityId marketItem) {
  auto model = GetOrCreate(marketItem);
  if (!model) ThrowNullReference("view model of an item");
  return *model;
}

}  // namespace game
