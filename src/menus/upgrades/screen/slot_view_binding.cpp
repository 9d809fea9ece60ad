/*
 * Connects the tabs of the upgrade screen to the entities of the player's slots by adding the
 * tabs' views to those entities as components. From then on an entity with the right components
 * forms a node, and the handlers update its view when a level, icon, price or count changes.
 * Binding starts from both sides, as either the screen or a slot can arrive first, and removing
 * the screen takes all views off again.
 */
#include "menus/upgrades/screen/slot_view_binding.h"

#include <algorithm>

#include "content/pictures/sprite_by_key_image.h"
#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/players/entity_marker_view.h"
#include "menus/upgrades/currency_icons.h"
#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/screen/upgrade_screen.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/user/user_components.h"
#include "platform/ui/graphic.h"
#include "ui/gauges/busy_panel.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/selection_events.h"

namespace game {

REGISTER(ItemSlotGroupComponent);
REGISTER(StepThresholds);
REGISTER(SlotPriceGroupComponent);
REGISTER(SlotPriceComponent);
REGISTER(CommonSlotMarker);

void SlotButtons::Bind(const Ref<BusyPanel>& view, IEntity& slot) {
  if (!view) return;
  const auto& place = PartOf<SlotComponent>(slot);
  // Clears what an earlier slot may have left on the view. This has to come before the view is
  // added below: a slot that still waits then forms a BusyNode again, and ShowBusy turns the
  // spinner back on.
  view->SetBusy(false);
  view->Value = place.Value;
  view->TintWhite();
  view->SetStep(place.Index);
  view->Flag = PartOf<SlotFlagComponent>(slot).Flag;
  if (auto second = view->AltObject ? view->AltObject->GetComponent<Graphic>() : nullptr)
    second->SetColor(Color::White);
  // Takes off the view of an earlier binding first, so the slot does not end up with two.
  slot.RemoveComponentIfPresent<BusyPanel>();
  slot.AddComponent(view);
}

void SlotButtons::UnbindAll() {
  // Visits every entity with a SlotComponent, bound or not, so nobody has to remember which slots
  // were bound. Entities without these components are left as they are.
  for (auto& slot : IEngine::NodesOfType<NodeWith<SlotComponent>>()) {
    slot.Entity->RemoveComponentIfPresent<MarkedComponent>();  // ends the wait for an answer that may never come
    slot.Entity->RemoveComponentIfPresent<BusyPanel>();
    slot.Entity->RemoveComponentIfPresent<SlotViewAdapter>();
    slot.Entity->RemoveComponentIfPresent<SlotIconView>();
    slot.Entity->RemoveComponentIfPresent<SlotIndicator>();
  }
}

namespace {

/// Adds the buttons of slots to the slots' entities as components, and keeps the buttons up to date.
class SlotViewBindingSystem : public EntityLookup {
 public:
  struct SlotNode : Node {
    Has<SlotComponent> Slot;
    Has<SlotFlagComponent> Flag;
  };
  struct TabNode : SlotNode {  // a slot whose kind and owner are known
    Has<ItemKindComponent> Kind;
    Has<PlayerGroupComponent> Player;
  };
  // Complete only while the slot has both a view and the mark. The busy state therefore starts
  // when the second of them arrives, and ends when either is removed.
  struct BusyNode : SlotNode {
    Has<BusyPanel> View;
    Has<MarkedComponent> Waiting;
  };
  // The points and the thresholds lie on one entity, which slots reach through their
  // ItemSlotGroupComponent.
  struct StepsNode : NodeWith<StepThresholds> {
    Has<ProgressPointsComponent> Points;
  };
  struct IconNode : NodeWith<SlotIconView> {
    Has<IconKeyComponent> Key;
  };
  using TableNode = NodeWith<CurrencyIconTable>;
  struct PriceNode : NodeWith<SlotPriceComponent> {
    Has<SlotPriceGroupComponent> Group;
  };
  // The owned quantity can lie on another entity than the price; the group connects the two.
  struct QuantityNode : NodeWith<OwnedQuantityComponent> {
    Has<SlotPriceGroupComponent> Group;
  };
  using ScreenNode = NodeWith<UpgradeScreen>;
  using IndicatorNode = NodeWith<SlotIndicator>;
  using Slots = All<NodeList<SlotNode>>;

  SlotViewBindingSystem() {
    On<&SlotViewBindingSystem::BindScreenSlots>();
    On<&SlotViewBindingSystem::BindLateSlot>();
    On<&SlotViewBindingSystem::UnbindAll>();
    On<&SlotViewBindingSystem::ShowBusy>();
    On<&SlotViewBindingSystem::HideBusy>();
    On<&SlotViewBindingSystem::RefreshIndicator>();
    On<&SlotViewBindingSystem::RefreshIndicators>();
    On<&SlotViewBindingSystem::ShowLateSteps>();
    On<&SlotViewBindingSystem::CheckNextStep>();
    On<&SlotViewBindingSystem::HideIndicator>();
    On<&SlotViewBindingSystem::SetIconKey>();
    On<&SlotViewBindingSystem::ClearIconKey>();
    On<&SlotViewBindingSystem::UpdatePriceIcons>();
    On<&SlotViewBindingSystem::UpdatePriceIconsWithout>();
    OnLate<&SlotViewBindingSystem::UpdatePriceIconsForCount>();  // late, so that the count is up to date
  }

  // Handles the slots that were there before the screen; BindLateSlot handles those that are
  // completed while it is open.
  void BindScreenSlots(ComponentAddedEvent&, ScreenNode& screen, All<NodeList<TabNode>> slots) {
    for (TabNode& slot : slots) BindTab(*screen.Its, slot);
  }
  void BindLateSlot(ComponentAddedEvent&, TabNode& slot, All<ScreenNode> screen) { BindTab(*screen->Its, slot); }
  void UnbindAll(ComponentRemovedEvent&, ScreenNode&) { SlotButtons::UnbindAll(); }

  void ShowBusy(ComponentAddedEvent&, BusyNode& slot) { slot.View->SetBusy(true); }
  void HideBusy(ComponentRemovedEvent&, BusyNode& slot) {
    // This also runs while the view itself is being taken off, when its parts may already be gone.
    if (!slot.View->Spinner) return;
    slot.View->SetBusy(false);
    // Puts the slot's own value back, in case the view showed something else during the wait.
    slot.View->Value = slot.Slot->Value;
  }

  void RefreshIndicator(ComponentAddedEvent&, IndicatorNode& slot) { Refresh(slot); }
  void RefreshIndicators(LevelChangedEvent&, Node&, All<NodeList<IndicatorNode>> slots) {
    for (IndicatorNode& slot : slots) Refresh(slot);
  }
  // An indicator that was bound before its thresholds arrived was hidden for lack of them, so it
  // is checked again here.
  void ShowLateSteps(ComponentAddedEvent&, StepsNode&, Joined<ItemSlotGroupComponent, NodeList<IndicatorNode>> slots) {
    for (IndicatorNode& slot : slots) Refresh(slot);
  }
  void CheckNextStep(ItemLevelChangedEvent&, NodeWith<StepThresholds>&,
                     Joined<ItemSlotGroupComponent, NodeList<IndicatorNode>> slots) {
    for (IndicatorNode& slot : slots) {
      // Only switches indicators off. One that HideIndicator has hidden after a selection does not
      // come back here, even if a further step is possible.
      if (!CanStep(slot)) slot.Its->Indicator->SetActive(false);
    }
  }
  void HideIndicator(RowSelectedEvent&, IndicatorNode& slot) { slot.Its->Indicator->SetActive(false); }

  void SetIconKey(ComponentAddedEvent&, IconNode& slot) { slot.Its->Icon->SetKey(slot.Key->Key); }
  void ClearIconKey(ComponentRemovedEvent&, IconNode& slot) {
    if (slot.Its->Icon) slot.Its->Icon->SetKey({});
  }

  // The table, a price and a quantity can arrive in any order, so each of them updates all icons
  // anew.
  void UpdatePriceIcons(ComponentAddedEvent&, AnyOf<TableNode, PriceNode, QuantityNode>, All<TableNode> table,
                        Slots slots) {
    ShowPriceIcons(*table, slots);
  }
  void UpdatePriceIconsForCount(ItemCountChangedEvent&, QuantityNode&, All<TableNode> table, Slots slots) {
    ShowPriceIcons(*table, slots);
  }
  void UpdatePriceIconsWithout(ComponentRemovedEvent&, PriceNode& removed, All<TableNode> table, Slots slots) {
    ShowPriceIcons(*table, slots, removed.Entity);
  }

 private:
  /// Updates the icons of the prices. A price that is being removed is still in its group, so `removed` is ignored.
  static void ShowPriceIcons(TableNode& table, Slots slots, const IEntity* removed = nullptr) {
    for (SlotNode& slot : slots) {
      Ref<CurrencyIconView> icon = table.Its->Lookup(slot.Slot->Index);
      // Skips slots for which the table has no icon, and slots that belong to another table.
      if (!icon || !IsOfTable(*slot.Entity, *table.Entity)) continue;
      auto* price = GroupNodesOfType<SlotPriceGroupComponent, NodeWith<SlotPriceComponent>>(*slot.Entity).First();
      if (price && price->Entity == removed) price = nullptr;
      auto* counter =
          price ? GroupNodesOfType<SlotPriceGroupComponent, NodeWith<OwnedQuantityComponent>>(*price->Entity).First()
                : nullptr;
      // Without a price, the icon gets an empty key, which shows the placeholder. A price without
      // a counter uses ColourA, as does a quantity of 3; a quantity of 0 uses ColourB.
      icon->Set(price ? price->Its->SpriteKey : "", price && (!counter || counter->Its->Quantity > 0));
    }
  }

  /// Whether the table shows the price of this slot. A table without a group, as on the upgrade screen, shows the
  /// player's module slots.
  static bool IsOfTable(const IEntity& slot, const IEntity& table) {
    // The order of the tests matters: a common slot fits every table, even one whose group it is
    // not in. Only then does the group decide, and the player's own slots come last.
    if (slot.HasComponentOf<CommonSlotMarker>()) return true;
    if (table.HasComponentOf<ItemSlotGroupComponent>()) return slot.IsInSameGroup<ItemSlotGroupComponent>(table);
    return std::ranges::count(Modules::Slots(), &slot, [](const ModuleSlotNode* own) { return own->Entity; }) > 0;
  }

  /// Binds the slot to its tab. Ignores other players' slots, and slots without a tab.
  static void BindTab(const UpgradeScreen& screen, TabNode& slot) {
    // With 6 tabs, index 5 is the last one bound. SlotAt must not be asked for a tab beyond the
    // list.
    if (slot.Slot->Index >= std::ssize(screen.Tabs) || slot.Kind->Kind > 1 || !Modules::BelongsToPlayer(*slot.Entity))
      return;
    const Ref<GameObject>& tab = screen.SlotAt(slot.Slot->Index);
    SlotButtons::Bind(tab->GetComponent<BusyPanel>(), *slot.Entity);
    Bind<SlotViewAdapter>(*tab, *slot.Entity);
    Bind<SlotIconView>(*tab, *slot.Entity);
    Bind<SlotIndicator>(*tab, *slot.Entity);
  }

  template <class Part>
  static void Bind(const GameObject& tab, IEntity& slot) {
    // Removed even if the new tab has no such part, so the slot does not keep the view of another
    // tab.
    slot.RemoveComponentIfPresent<Part>();
    if (auto part = tab.GetComponent<Part>()) slot.AddComponent(part);
  }

  static void Refresh(IndicatorNode& slot) { slot.Its->Indicator->SetActive(CanStep(slot)); }
  static bool CanStep(IndicatorNode& slot) {
    StepsNode* steps = GroupNodesOfType<ItemSlotGroupComponent, StepsNode>(*slot.Entity).First();
    // Without thresholds and points in its group, a slot cannot step, and Refresh hides its
    // indicator.
    return steps && steps->Its->IsReachedBy(steps->Points->Points);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, SlotViewBindingSystem);

}  // namespace

}  // namespace game
