#pragma once

#include "framework/entity.h"

namespace game {

/// One item that can be bought, as the menus show it.
class ItemViewModel {
 public:
  virtual ~ItemViewModel() = default;

  std::shared_ptr<IEntity> OwnedItem;  // none while the player does not have it
  std::string IconKey;

  virtual std::shared_ptr<IEntity> MarketEntity() const { return marketEntity; }
  virtual void SetMarketEntity(std::shared_ptr<IEntity> entity) { marketEntity = std::move(entity); }
  std::string Name() const;          // empty without a market entity
  void QueryServiceForItem() const;  // the player looks at it

 private:
  std::shared_ptr<IEntity> marketEntity;
};

}  // namespace game
