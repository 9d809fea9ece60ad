#pragma once

#include "framework/entity.h"

namespace game {

/// One item that can be bought, as the menus show it.
class ItemViewModel {
 public:
  virtual ~ItemViewModel() = default;

  std::shared_ptr<IEntity> OwnedItem;  // none while the player does not have it
  std::string IconKey;
  std::int32_t DiscountPercent = 0;  // 0 and less: none
  std::int32_t PriceExtra = 0;

  virtual std::shared_ptr<IEntity> MarketEntity() const { return marketEntity; }
  virtual void SetMarketEntity(std::shared_ptr<IEntity> entity) { marketEntity = std::move(entity); }
  std::string Name() const;           // empty without a market entity
  std::int32_t PrimaryPrice() const;  // with the discount
  std::int32_t SecondaryPrice() const;
  std::int32_t PrimaryFullPrice() const;  // without it
  std::int32_t SecondaryFullPrice() const;
  void QueryServiceForItem() const;  // the player looks at it

 private:
  std::int32_t ApplyDiscount(std::int32_t price) const;
  std::shared_ptr<IEntity> marketEntity;
};

}  // namespace game
