#pragma once

#include "framework/group.h"
#include "menus/items/item_view_model.h"
#include "net/protocol/shared_marker.h"

namespace game {

class ItemModelProvider;

struct ContentEntry {
  EntityId ItemId = 0;
  RECORD(ItemId)
};
struct ContentGroup {
  std::vector<ContentEntry> Entries;
  std::string CaptionKey;  // may be empty
  RECORD(Entries, CaptionKey)
};

// Components of a container on the market.
struct ContainerContentsComponent : PlainComponent, SharedMarker {
  std::vector<ContentGroup> Main, Extra;
  FIELDS(PlainComponent, Main, Extra)
};
struct ContentCaptionsComponent : PlainComponent, SharedMarker {
  OrderedMap<std::string, std::string> Captions;
  FIELDS(PlainComponent, Captions)
};
struct DescribedMarker : PlainComponent, SharedMarker {};  // the list of contents shows the container's description
struct BundleOfferMarker : PlainComponent, SharedMarker {};
struct BundleOfferComponent : PlainComponent, SharedMarker {
  OrderedMap<std::int32_t, std::int32_t> Offers;  // number of containers, and their price in the second currency
  FIELDS(PlainComponent, Offers)
};

/// Joins a container, the rows of its contents, and the items that the container gives.
class ContainerGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

/// On a market item that the player collects to get another item.
struct ProgressTargetComponent : PlainComponent, SharedMarker {
  EntityId LinkedItemId = 0;
  std::int64_t Target = 0;
  FIELDS(PlainComponent, LinkedItemId, Target)
};

/// An item that the player opens to get other items.
class ContainerItemViewModel : public ItemViewModel {
 public:
  ItemList Contents;
  OrderedMap<EntityId, std::string> ContentCaptions, Descriptions;
  std::function<void()> OpenCallback;
  bool IsVariant = false;

  static inline Injected<ItemModelProvider> Registry;

  void SetMarketEntity(std::shared_ptr<IEntity> entity) override { Init(std::move(entity)); }
  void Init(std::shared_ptr<IEntity> entity);
  bool IsComplete() const { return isComplete; }  // whether all contents are on the market
  void DropContent(const std::shared_ptr<ItemViewModel>& item) {
    if (std::erase(Contents, item) > 0) isComplete = false;
  }

  using ItemViewModel::Description;
  std::string ContentCaption(EntityId item) const;  // empty if the item has no text
  std::string Description(EntityId item) const;

  void Open(std::function<void()> onOpened);
  void AwaitRewards(std::function<void()> onOpened);  // call it before another request to open the container
  bool IsBeingOpened() const;                         // true until the server answers
  void CompleteOpen() { RunOnce(OpenCallback); }

  static std::int32_t OwnedCount(const ItemViewModel& item);
  static const OrderedMap<std::int32_t, std::int32_t>* BundleOffers(const ItemViewModel& item);  // null without offers

 private:
  void AddContents(const std::vector<ContentGroup>& groups);

  bool isComplete = true;
  float openedAt = 0;
};

/// An item that the player collects until there are enough for another item.
class ProgressItemViewModel : public ItemViewModel {
 public:
  static inline Injected<ItemModelProvider> Registry;

  void SetMarketEntity(std::shared_ptr<IEntity> entity) override { Init(std::move(entity)); }
  void Init(std::shared_ptr<IEntity> entity);

  static std::int32_t Progress(const ItemViewModel& item) { return ContainerItemViewModel::OwnedCount(item); }
  static std::int64_t Target(const ItemViewModel& item);
  // Both return null while the item is not on the market.
  static const ItemViewModel* Find(EntityId part);
  static std::shared_ptr<ItemViewModel> LinkedItem(const ItemViewModel& item);
  std::string ToText() const;
};

}  // namespace game
