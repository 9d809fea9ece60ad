/*
 * Handles the steps around getting or upgrading a module: the question to the player, the wait for
 * the server's answer, and the way to a container with the missing points.
 * `UpgradeDialogHolder::Ask` fills the dialog and leaves the action and the item on the dialog's
 * entity for whoever handles the answer. `LevelRequestComponent` keeps a module from being
 * requested twice. `UpgradeSources` ranks the containers with `GoToFirst`, first those the player
 * owns and then those on the market.
 */
#include "menus/upgrades/upgrade_purchase.h"

#include <algorithm>

#include "framework/nodes/part_of.h"
#include "framework/scene/entity_behaviour.h"
#include "menus/containers/container_rows.h"
#include "menus/items/item_info_dialog.h"
#include "menus/items/item_ui.h"
#include "menus/navigation/link_kind.h"
#include "menus/navigation/store_tabs.h"
#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/upgrade_events.h"
#include "ui/input/first_click.h"

namespace game {
namespace {

using SourceNode = NodeWith<UpgradeSourceComponent>;
using Rank = std::pair<std::int64_t, std::int64_t>;

// An owned container without a points component, or with 0 points, does not count.
bool IsAtHand(const SourceNode& source) {
  auto* points = source.Entity->TryGetComponentOf<ProgressPointsComponent>();
  return source.Entity->HasComponentOf<OwnedMarker>() && points && points->Points >= 1;
}

bool IsForSale(const SourceNode& source) { return source.Entity->HasComponentOf<CategoryMarker5>(); }

// A container without a sort order counts as order 0.
std::int64_t OrderOf(const SourceNode& source) {
  auto* order = source.Entity->TryGetComponentOf<SortOrderComponent>();
  return order ? order->Order : 0;
}

/// Opens the source with the lowest rank, and ignores sources without a rank. Returns false if no source has a rank.
bool GoToFirst(const std::function<std::optional<Rank>(const SourceNode&)>& rankOf) {
  IEntity* found = nullptr;
  std::optional<Rank> best;
  for (SourceNode& source : IEngine::NodesOfType<SourceNode>()) {
    const std::optional<Rank> rank = rankOf(source);
    // Pairs are compared by their first number, and by the second only if the first is equal. On a
    // tie the earlier container stays.
    if (!rank || (best && *best <= *rank)) continue;
    best = rank;
    found = source.Entity;
  }
  if (found) ContainerLinks::Open(found->Share(), found->HasComponentOf<VariantMarker>(), found);
  return found;
}

std::optional<Rank> RankIf(bool counts, Rank rank) { return counts ? std::optional(rank) : std::nullopt; }

}  // namespace

REGISTER(UpgradeSourceComponent);
REGISTER(SlotMountEvent);
REGISTER(SlotUnmountEvent);
REGISTER(UpgradePrimaryRequestEvent);
REGISTER(ItemRequestEvent);
REGISTER(MarketItemRequestEvent);

Ref<UpgradeDialogHolder> UpgradeDialogHolder::Build(GameObject& object) {
  Ui::OwnEntity(object);
  auto holder = object.AddComponent<UpgradeDialogHolder>();
  holder->Dialog = ItemInfoDialog::Build(*Ui::Hidden(object, "Question"));
  holder->Dialog->SubtitleKeyA = {"upgradePointsReady"};
  holder->Dialog->SubtitleKeyB = {"upgradeUnlockMissing"};
  return holder;
}

void UpgradeDialogHolder::Ask(const UpgradableItem& item, Action action) {
  const bool isSecondary = action == Action::PaySecondary;
  // An item that is not owned costs its base price, whatever the action is. For an owned item,
  // every action except `PaySecondary` shows the primary price, `FindPoints` included.
  const std::int32_t price = !item->OwnedItem ? item->UpgradeComponentObject().Price
                             : isSecondary    ? item->NextLevelValueC()
                                              : item->NextLevelValueB();
  Dialog->TitleKey = {item->OwnedItem ? "upgradeStepTitle" : "upgradeObtainTitle"};
  Dialog->ButtonKey = {action == Action::FindPoints ? "upgradeFindPoints"
                       : item->OwnedItem            ? "upgradeStep"
                                                    : "upgradeObtain"};
  Dialog->Setup(item->Name(), item->DescriptionViaInterface(), item->LinkedName(), price, !item->OwnedItem,
                (isSecondary ? SecondaryCaption : PrimaryCaption).Text(), action == Action::FindPoints);
  Dialog->Show(ItemUi::Background());
  IEntity& entity = *Dialog->GetComponent<EntityBehaviour>()->Entity;
  entity.RemoveComponentIfPresent<UpgradeConfirmationComponent>();  // the previous question may still be fading out
  auto& confirmation = entity.AddComponentOf<UpgradeConfirmationComponent>();
  confirmation.Meaning = action;
  confirmation.Item = item;
}

bool LevelRequestComponent::IsAwaited(const IEntity& module) {
  const auto* request = module.TryGetComponentOf<LevelRequestComponent>();
  if (!request) return false;
  // The server's answer is recognised by its effect: the module's level is no longer the one
  // stored with the request.
  const bool isAnswered = request->Level != PartOf<ItemLevelComponent>(module).Level;
  // The time runs from the sending in both cases. A request sent at second 100 blocks until second
  // 130 if the level stays the same. Once the level has changed, it blocks only for the length of
  // a double click, so that the second click does not buy another level.
  return Time::UnscaledTime() < request->SentAt + (isAnswered ? FirstClick::DoubleClick : Patience);
}

bool LevelRequestComponent::Begin(IEntity& module) {
  if (IsAwaited(module)) return false;
  // A request that has run out is still on the module and must go before the new one is added.
  module.RemoveComponentIfPresent<LevelRequestComponent>();
  auto& request = module.AddComponentOf<LevelRequestComponent>();
  request.Level = PartOf<ItemLevelComponent>(module).Level;
  request.SentAt = Time::UnscaledTime();
  return true;
}

void UpgradeSources::GoToBestFor(std::int32_t slotIndex, EntityId moduleData) {
  auto accepts = [=](const SourceNode& source) {
    return source.Its->AcceptsAll || std::ranges::count(source.Its->AcceptedIds, moduleData) > 0;
  };
  const bool isFound = GoToFirst([&](const SourceNode& source) {
    // The lowest rank wins, so the numbers are negated to put the highest order first, and then
    // the highest slot code. Orders 5 and 3 give -5 and -3, and the container with order 5 is
    // opened.
    return RankIf(IsAtHand(source) && source.Its->SlotLimit >= slotIndex && accepts(source),
                  {-OrderOf(source), -std::int64_t{source.Its->SlotCode}});
  });
  if (isFound) return;
  GoToFirst([&](const SourceNode& source) {
    // All matches get the same rank (0, 0), so the first one found is opened. The slot must match
    // exactly here, while an owned container may also have a higher limit.
    return RankIf(IsForSale(source) && source.Its->SlotCode == slotIndex && accepts(source), {});
  });
}

void UpgradeSources::GoToLeastFor(std::int32_t slotIndex) {
  const bool isFound = GoToFirst([=](const SourceNode& source) {
    // The lowest limit that still reaches the slot wins, and then the lowest order. For slot 1, a
    // container with limit 2 is preferred to one with limit 3. The accepted ids are not checked,
    // because no particular module is given.
    return RankIf(IsAtHand(source) && source.Its->SlotLimit >= slotIndex, {source.Its->SlotLimit, OrderOf(source)});
  });
  if (isFound) return;
  GoToFirst([=](const SourceNode& source) {
    return RankIf(IsForSale(source) && source.Its->SlotLimit >= slotIndex, {source.Its->SlotLimit, 0});
  });
}

void UpgradeSources::GoToExchange() { StoreTabs::Open(StoreTab::Exchange); }

}  // namespace game
