/*
 * Fills card strips and keeps their cards and selection up to date. For a strip with a group, one
 * system rebuilds all cards when the strip or an item appears or an item leaves, then schedules a
 * RowSelectedEvent. It handles that event too: it focuses the card and stores the entity in the
 * group's memory, from which the next refill restores the selection. For strips without a group, a
 * second system swaps single cards between a market item and the owned item linked to it.
 */
#include "extras/ui/cards/card_strip_filling.h"

#include <algorithm>

#include "framework/system.h"
#include "model/items/item_components.h"
#include "ui/cards/card_strip.h"
#include "ui/lists/selection_events.h"

namespace game {

REGISTER(StripGroupComponent);
REGISTER(StripItemComponent);
REGISTER(StripMemoryComponent);
REGISTER(StripPreferredMarker);
namespace {

/// Fills card strips from the entities of their group.
class CardStripFillSystem : public EntityLookup {
 public:
  template <class T>
  struct Member : NodeWith<T> {
    Has<StripGroupComponent> Group;
  };
  using StripNode = Member<ReorderableCardStrip>;
  using ItemNode = Member<StripItemComponent>;
  using MemoryNode = Member<StripMemoryComponent>;
  using Items = std::vector<ItemNode*>;

  CardStripFillSystem() {
    On<&CardStripFillSystem::FillStrip>();
    On<&CardStripFillSystem::RefillWith>();
    On<&CardStripFillSystem::RefillWithout>();
    On<&CardStripFillSystem::ClearStrip>();
    On<&CardStripFillSystem::FocusCardOf>();
    On<&CardStripFillSystem::RememberSelection>();
    On<&CardStripFillSystem::BroadcastToMembers>();
  }

  void FillStrip(ComponentAddedEvent&, StripNode& strip) { Fill(strip, nullptr); }
  void RefillWith(ComponentAddedEvent&, ItemNode&, Joined<StripGroupComponent, StripNode> strip) {
    Fill(*strip, nullptr);
  }
  // Passes on the leaving entity so that the refill skips it even if the group still lists it.
  // When an owned item leaves, the offer that it hid can return in the same refill.
  void RefillWithout(ComponentRemovedEvent&, ItemNode& item, Joined<StripGroupComponent, StripNode> strip) {
    Fill(*strip, item.Entity);
  }

  void ClearStrip(ComponentRemovedEvent&, StripNode& strip) {
    if (strip.Its->Content) strip.Its->Clear(true);
  }

  void FocusCardOf(RowSelectedEvent&, ItemNode& item, Joined<StripGroupComponent, StripNode> strip) {
    if (!strip->Its->ContainsCard(*item.Entity)) return;
    // The check ends the chain: when the event that FocusCard sends arrives here, the card is
    // already selected and only the scrolling is left.
    if (!strip->Its->IsSelected(*item.Entity)) strip->Its->FocusCard(*item.Entity);  // sends another RowSelectedEvent
    strip->Its->ScrollToCard(*item.Entity);
  }

  void RememberSelection(RowSelectedEvent&, ItemNode& item, Joined<StripGroupComponent, MemoryNode> memory) {
    memory->Its->Selected = item.Entity->Share();
  }

  void BroadcastToMembers(CardStripFillBroadcastToMembersEvent&, NodeWith<EntityListComponent>& list) {
    if (!list.Its->Entities.empty()) NewEventOfType<StripMembersEvent>().AttachAll(list.Its->Entities).Schedule();
  }

 private:
  template <class N>
  static Nodes<N> MembersOf(const StripNode& strip) {
    return GroupNodesOfType<StripGroupComponent, N>(*strip.Entity);
  }

  static Items Unsorted(const StripNode& strip, StripSection section, const IEntity* leaving) {
    Items items;
    for (ItemNode& item : MembersOf<ItemNode>(strip)) {
      if (item.Its->Section == section && item.Entity != leaving && item.Entity->IsAlive()) items.push_back(&item);
    }
    return items;
  }
  static Items Section(const StripNode& strip, StripSection section, const IEntity* leaving) {
    Items items = Unsorted(strip, section, leaving);
    // Leading cards keep the order of the group; Order counts only in the other sections.
    if (section != StripSection::Leading) SortByOrder(items);
    return items;
  }
  static void SortByOrder(Items& items) {
    SafeSort(items, [](auto* a, auto* b) { return a->Its->Order < b->Its->Order; });
  }

  /// Returns the latest offer of each item that the user does not own.
  static Items OthersMinusSecond(const StripNode& strip, const Items& owned, const IEntity* leaving) {
    OrderedMap<EntityId, ItemNode*> latest;
    // A later offer overwrites an earlier one with the same ItemId. With offers for 7, 7 and 9 and
    // an owned item for 9, only the second offer for 7 remains.
    for (ItemNode* item : Unsorted(strip, StripSection::Offered, leaving)) latest[item->Its->ItemId] = item;
    for (ItemNode* item : owned) latest.Remove(item->Its->ItemId);
    Items others;
    for (const auto& [id, item] : latest) others.push_back(item);
    SortByOrder(others);
    return others;
  }

  // Collects the sections before clearing the strip, adds their cards in section order and then
  // picks the selection. The owned items must be collected before the offers, which are filtered
  // by them.
  void Fill(StripNode& node, const IEntity* leaving) {
    const Items leading = Section(node, StripSection::Leading, leaving);
    const Items owned = Section(node, StripSection::Owned, leaving);
    const Items offered = OthersMinusSecond(node, owned, leaving);
    const Items trailing = Section(node, StripSection::Trailing, leaving);
    ReorderableCardStrip& strip = *node.Its;
    strip.Clear(true);
    for (const Items* section : {&leading, &owned, &offered, &trailing}) {
      for (ItemNode* item : *section) strip.AddCard(*item->Entity);
    }
    if (strip.CardCount() == 0) return ScheduleEventOfTypeOnNode<StripEmptyEvent>(node);

    IEntity* chosen = nullptr;
    if (auto* memory = MembersOf<MemoryNode>(node).First()) {
      // Selected is a weak pointer, so this gives null if nothing was remembered or the entity no
      // longer exists.
      chosen = memory->Its->Selected.lock().get();
      if (!chosen || !chosen->IsAlive() || chosen == leaving)
        chosen = DefaultChoice(node, {&owned, &trailing, &offered});
      // The chosen entity can be a market item whose offer is now hidden. If entity 7 was selected
      // and the user then got it, the owned item with ItemId 7 is selected instead.
      if (chosen && !strip.ContainsCard(*chosen)) chosen = &FindInSecondById(owned, *chosen);
    }
    // Nothing is chosen if the group has no memory, or if DefaultChoice finds nothing, as with
    // leading cards alone.
    ScheduleEventOfType<RowSelectedEvent>(chosen ? *chosen : *strip.Entities().front());
  }

  // A marked entity wins, otherwise the front of the first section that is not empty. The order is
  // the caller's: Fill puts trailing items before offers, although their cards come later in the
  // strip.
  static IEntity* DefaultChoice(const StripNode& strip, std::initializer_list<const Items*> sections) {
    if (auto* preferred = MembersOf<Member<StripPreferredMarker>>(strip).First()) return preferred->Entity;
    for (const Items* section : sections) {
      if (!section->empty()) return section->front()->Entity;
    }
    return nullptr;
  }

  /// Returns the user's own item if there is one, otherwise the market item.
  static IEntity& FindInSecondById(const Items& owned, IEntity& marketItem) {
    auto found = std::ranges::find_if(owned, [&](auto* item) { return item->Its->ItemId == marketItem.Id(); });
    return found == owned.end() ? marketItem : *(*found)->Entity;
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CardStripFillSystem);

/// Replaces the card of an item that the user buys or uses up, in strips that other code fills.
class CardReplacementSystem : public EntityLookup {
 public:
  // Lacking the group component keeps out strips that CardStripFillSystem fills, so the two
  // systems do not both change one strip.
  struct StripNode : Node {
    Has<ReorderableCardStrip> Strip;
    Lacks<StripGroupComponent> FillsItself;
  };
  struct OwnedNode : Node {
    Has<OwnedMarker> Owned;
    Has<ItemLinkComponent> Link;
  };
  using EachStrip = Each<All<StripNode>>;

  CardReplacementSystem() {
    On<&CardReplacementSystem::ReplaceIfListed>();
    On<&CardReplacementSystem::ReplaceOrRemove>();
  }

  void ReplaceIfListed(ComponentAddedEvent&, OwnedNode& owned, EachStrip strip) {
    IEntity* market = MarketItemOf(owned);
    if (market && Lists(*strip, *market)) Replace(*strip, *market, *owned.Entity);
  }

  // Undoes ReplaceIfListed: the market item takes the card's place if it exists and is not listed
  // yet, which avoids a second card for it. Otherwise the card is removed, and a lost selection
  // moves to the first remaining card.
  void ReplaceOrRemove(ComponentRemovedEvent&, OwnedNode& owned, EachStrip strip) {
    if (!Lists(*strip, *owned.Entity)) return;
    if (IEntity* market = MarketItemOf(owned); market && !Lists(*strip, *market))
      return Replace(*strip, *owned.Entity, *market);
    bool wasSelected = Remove(*strip, *owned.Entity);
    if (strip->Strip->CardCount() == 0) {
      ScheduleEventOfTypeOnNode<StripEmptyEvent>(*strip);
    } else if (wasSelected) {
      ScheduleEventOfType<RowSelectedEvent>(*strip->Strip->Entities().front());
    }
  }

 private:
  static bool Lists(StripNode& strip, IEntity& entity) { return strip.Strip->ContainsCard(entity); }
  static IEntity* MarketItemOf(OwnedNode& owned) {
    return HasEntity(owned.Link->MarketId) ? &GetEntityById(owned.Link->MarketId) : nullptr;
  }

  /// Returns whether the removed card was selected.
  static bool Remove(StripNode& strip, IEntity& entity) {
    const bool wasSelected = strip.Strip->IsSelected(entity);
    strip.Strip->RemoveCard(entity);
    return wasSelected;
  }

  void Replace(StripNode& strip, IEntity& old, IEntity& next) {
    // Parent and index must be read before Remove takes the old card out of the strip.
    auto holder = strip.Strip->CardObject(old)->GetTransform()->Parent();
    int place = strip.Strip->CardSiblingIndex(old);
    bool wasSelected = Remove(strip, old);
    strip.Strip->AddCard(next);
    // The parent comes before the index, because a sibling index counts within one parent. If the
    // old card had index 2, the new one ends up at 2, wherever AddCard put it.
    strip.Strip->CardObject(next)->GetTransform()->SetParent(holder, false);
    strip.Strip->SetCardSiblingIndex(next, place);
    if (wasSelected) ScheduleEventOfType<RowSelectedEvent>(next);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CardReplacementSystem);

}  // namespace
}  // namespace game
