/*
 * Implements the models of two kinds of market items: containers that are opened, and items that
 * are collected towards a target. SetMarketEntity leads to Init, which copies what the views need
 * from the components of the market entity. Opening a container is a request with a stored
 * callback: Open stores it and sends the event, and CompleteOpen runs it later.
 */
#include "menus/items/container_models.h"

#include "framework/engine/engine.h"
#include "framework/engine/iengine.h"
#include "framework/nodes/part_of.h"
#include "menus/items/item_model_provider.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"

namespace game {

REGISTER(ContainerContentsComponent);
REGISTER(ContentCaptionsComponent);
REGISTER(DescribedMarker);
REGISTER(BundleOfferMarker);
REGISTER(BundleOfferComponent);
REGISTER(ContainerGroupComponent);
REGISTER(ProgressTargetComponent);

namespace {

std::string TextOrEmpty(const OrderedMap<EntityId, std::string>& texts, EntityId item) {
  auto* text = texts.Find(item);
  return text ? *text : std::string();
}

}  // namespace

void ContainerItemViewModel::Init(std::shared_ptr<IEntity> entity) {
  // The call names the base class because the override in this class calls Init, which would
  // recurse without end.
  ItemViewModel::SetMarketEntity(std::move(entity));
  const IEntity& container = Market();
  Contents.clear();
  ContentCaptions.clear();
  Descriptions.clear();
  // AddContents can only set this to false, so it has to be true before the groups are read.
  isComplete = true;
  IsVariant = container.HasComponentOf<VariantMarker>();
  IconKey = PartOf<ItemIconComponent>(container).Key;
  if (container.HasComponentOf<DescribedMarker>()) Descriptions.Add(container.Id(), Description());
  auto* contents = container.TryGetComponentOf<ContainerContentsComponent>();
  // A variant keeps an empty list and counts as complete, even if it has contents.
  if (IsVariant || !contents) return;
  AddContents(contents->Main);
  AddContents(contents->Extra);
}

void ContainerItemViewModel::AddContents(const std::vector<ContentGroup>& groups) {
  auto* captions = Market().TryGetComponentOf<ContentCaptionsComponent>();
  for (const ContentGroup& group : groups) {
    // The caption is null if the container has no captions, the group has no key, or the key is
    // unknown.
    auto* caption = captions && !group.CaptionKey.empty() ? captions->Captions.Find(group.CaptionKey) : nullptr;
    for (const ContentEntry& entry : group.Entries) {
      // An item can be in several groups, and the first group with a caption decides.
      if (caption && !ContentCaptions.Contains(entry.ItemId)) ContentCaptions.Add(entry.ItemId, *caption);
      auto item = Registry->Find(entry.ItemId);
      const auto market = item ? item->MarketEntity() : nullptr;
      if (market && market->IsAlive()) {
        Contents.push_back(std::move(item));
      } else {
        // An item that is unknown or no longer on the market is left out of the list, but keeps
        // its caption.
        isComplete = false;
      }
    }
  }
}

std::string ContainerItemViewModel::ContentCaption(EntityId item) const { return TextOrEmpty(ContentCaptions, item); }
std::string ContainerItemViewModel::Description(EntityId item) const { return TextOrEmpty(Descriptions, item); }

void ContainerItemViewModel::AwaitRewards(std::function<void()> onOpened) {
  OpenCallback = std::move(onOpened);
  // Unscaled time goes on while the game time is paused or slowed.
  openedAt = Time::UnscaledTime();
}

void ContainerItemViewModel::Open(std::function<void()> onOpened) {
  // The callback is stored before the event is sent, so that it is in place when the answer comes.
  AwaitRewards(std::move(onOpened));
  EngineService->GetEngine().ScheduleEventOfType<OpenContainerEvent>(Owned());
}

bool ContainerItemViewModel::IsBeingOpened() const {
  constexpr float patience = 30;  // seconds; the server can refuse without an answer
  // A request made at second 100 counts as open until second 130. After that the callback is still
  // stored, so a late CompleteOpen can run it.
  return OpenCallback && Time::UnscaledTime() < openedAt + patience;
}

std::int32_t ContainerItemViewModel::OwnedCount(const ItemViewModel& item) {
  // Not owned and owned without a quantity both give 0.
  if (!item.OwnedItem || !item.OwnedItem->HasComponentOf<QuantityMarker>()) return 0;
  return static_cast<std::int32_t>(PartOf<OwnedQuantityComponent>(*item.OwnedItem).Quantity);
}

const OrderedMap<std::int32_t, std::int32_t>* ContainerItemViewModel::BundleOffers(const ItemViewModel& item) {
  if (!item.Market().HasComponentOf<BundleOfferMarker>()) return nullptr;
  // The pointer leads into the component of the market entity, so it must not be kept longer than
  // that component.
  return &PartOf<BundleOfferComponent>(item.Market()).Offers;
}

void ProgressItemViewModel::Init(std::shared_ptr<IEntity> entity) {
  ItemViewModel::SetMarketEntity(std::move(entity));
  IconKey = PartOf<ItemIconComponent>(Market()).Key;
}

std::int64_t ProgressItemViewModel::Target(const ItemViewModel& item) {
  return PartOf<ProgressTargetComponent>(item.Market()).Target;
}

const ItemViewModel* ProgressItemViewModel::Find(EntityId part) {
  // The first look-up accepts only entities with a target, so the registry is not asked for other
  // items.
  return EntityLooks::Find<ProgressTargetComponent>(part) ? &Registry->At(part) : nullptr;
}

std::shared_ptr<ItemViewModel> ProgressItemViewModel::LinkedItem(const ItemViewModel& item) {
  return Registry->GetOrCreate(PartOf<ProgressTargetComponent>(item.Market()).LinkedItemId);
}

std::string ProgressItemViewModel::ToText() const {
  // The linked item can be null, so its entity is read only after a check.
  const auto linked = LinkedItem(*this);
  return FormatText("{0} for {1}: \"{2}\", icon {3}, {4} of {5}", MarketEntity(),
                    linked ? linked->MarketEntity() : nullptr, Name(), IconKey, Progress(*this), Target(*this));
}

}  // namespace game
