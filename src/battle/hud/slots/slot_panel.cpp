/*
 * Fills the slot panel for the player's own vehicle, reacts to the slot keys and keeps the
 * cooldown displays up to date. HudSlotSetupSystem spawns a HudSlotIndicator in the matching place
 * and attaches it to the slot's entity; the other handlers then find it there through
 * IndicatorNode. HudIndicatorSystem turns a key press into a SlotUseRequest or a denied signal.
 * HudSlotCooldownSystem passes charges, cooldowns, rates and availability from the slot's
 * components to the indicator.
 */
#include "battle/hud/slots/slot_panel.h"

#include "battle/hud/hud_canvases.h"
#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/input/key_text.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/objects/deploy_placement.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "model/groups.h"
#include "model/vehicle/slot_state.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"
#include "ui/text/localization.h"
#include "ui/tooltips/tooltip.h"

namespace game {

Ref<Transform> HudSlotPanel::SlotFor(int index) const {
  for (const HudSlotPlace& place : Places) {
    if (IndexMatches(place, index)) return place.Slot;
  }
  return {};
}

// The panel becomes active even if the index has no place; the result is then empty and no
// SlotIndicatorShown is sent.
Ref<EntityBehaviour> HudSlotPanel::Show(int index) {
  GetGameObject()->SetActive(true);
  auto slot = SlotFor(index);
  if (!slot) return {};
  auto indicator = Spawn(slot);
  Send(SlotIndicatorShown{});
  return indicator;
}

Ref<EntityBehaviour> HudSlotPanel::Spawn(const Ref<Transform>& slot) {
  // Child 0 is what the slot shows while it has no indicator. The indicator is added behind it, so
  // child 0 stays the same object, on which Clear and Remove rely when they show it again.
  slot->GetChild(0)->GetGameObject()->SetActive(false);
  auto indicator = Instantiate(IndicatorPrefab, slot);
  Spawned.push_back(indicator->GetGameObject());
  auto rect = indicator->GetComponent<RectTransform>();
  // Stretches the indicator over the whole slot: the anchors are at its corners, and the zero
  // offset and size difference leave no margin.
  rect->SetAnchorMin({0, 0});
  rect->SetAnchorMax({1, 1});
  rect->SetAnchoredPosition({0, 0});
  rect->SetSizeDelta({0, 0});
  return indicator;
}

void HudSlotPanel::Clear() {
  GetGameObject()->SetActive(false);
  // Spawned is emptied before anything is destroyed, so a Remove for one of these indicators finds
  // no entry and returns.
  for (auto& indicator : std::exchange(Spawned, {})) DestroyImmediate(indicator);
  for (const HudSlotPlace& place : Places) place.Slot->GetChild(0)->GetGameObject()->SetActive(true);
}

void HudSlotPanel::Remove(const Ref<GameObject>& indicator) {
  // An indicator that isn't in the list is left alone. Its parent leads to child 0 of the slot, so
  // that step comes before the indicator is discarded.
  if (std::erase(Spawned, indicator) == 0) return;
  indicator->GetTransform()->Parent()->GetChild(0)->GetGameObject()->SetActive(true);
  HudCanvases::Discard(*indicator->GetTransform());
}

// Finds the key by the slot's position among its siblings, not by its slot index: position 4 leads
// to key 6, and positions from 5 on have no hint. The indicator must be a direct child of its
// slot. An unbound key also gives an empty text, and of several bound keys the first is shown.
std::string HudSlotPanel::KeyHint(const Component& indicator) {
  constexpr std::array keyAtPosition{0, 1, 2, 3, 6};
  auto slot = indicator.GetTransform()->Parent();
  int position = slot->GetSiblingIndex();
  if (position >= static_cast<int>(keyAtPosition.size())) return {};
  std::string_view key = SlotActions::Keys[keyAtPosition[position]];
  auto binding =
      Input->FindBinding({std::string(SlotActions::Group), std::string(key)}, {std::string(SlotActions::Group)});
  return binding && !binding->Keys.empty() ? KeyText::ForKeyCode(binding->Keys[0]) : std::string();
}

namespace {

struct SlotNode : Node {
  Has<SlotIndexComponent> Place;
};
struct IndicatorNode : Node {
  Has<SlotIndexComponent> Place;
  Has<HudSlotIndicator> Indicator;

  bool IsUsable() const { return Entity->HasComponentOf<SlotUsableComponent>(); }
  bool IsBlocked() const {  // by the server, or because of the vehicle's position
    return Entity->HasComponentOf<SlotBlockedComponent>() || Entity->HasComponentOf<UnavailableMarker>();
  }
  bool IsAvailable() const { return IsUsable() && !IsBlocked(); }
};
struct CooldownNode : IndicatorNode {
  Has<SlotCooldownComponent> Cooldown;
};

class HudSlotSetupSystem : public EntityLookup {
 public:
  struct PanelNode : Node {
    Has<HudSlotPanel> Panel;
  };
  struct FilledNode : IndicatorNode {
    Has<SlotIconComponent> Icon;
    Has<SlotChargesComponent> Charges;
  };
  struct StockedNode : IndicatorNode {
    Has<SlotStockComponent> Stock;
  };
  struct CoveredNode : IndicatorNode {
    Has<SlotOverlayMarker> IsCovered;
  };
  struct OwnVehicleNode : Node {
    Has<DriveInputComponent> Driver;
  };
  struct BattleNode : Node {
    Has<BattleComponent> Battle;
  };
  struct StockNode : Node {
    Has<SlotStockComponent> Stock;
  };

  // Slot, panel and vehicle can arrive in any order, so each has its own handler that spawns what
  // is missing. Spawn ignores a slot that already has an indicator, so overlapping handlers don't
  // add a second one.
  HudSlotSetupSystem() {
    On<&HudSlotSetupSystem::SpawnIndicator>();
    On<&HudSlotSetupSystem::SpawnMissingIndicators>();
    On<&HudSlotSetupSystem::SpawnForVehicle>();
    On<&HudSlotSetupSystem::Cover>();
    On<&HudSlotSetupSystem::Uncover>();
    On<&HudSlotSetupSystem::RemoveIndicator>();
    On<&HudSlotSetupSystem::SetUpIndicator>();
    On<&HudSlotSetupSystem::ShowKey>();
    On<&HudSlotSetupSystem::ShowStock>();
    On<&HudSlotSetupSystem::SendStockQuery>();
    On<&HudSlotSetupSystem::AnswerStockQuery>();
    On<&HudSlotSetupSystem::ClearPanel>();
    OnArrival<&HudSlotSetupSystem::ShowPlaces>(*this);
    On<&HudSlotSetupSystem::HidePlaces>();
  }

  // Only the slots of the player's own vehicle are visible.
  void SpawnIndicator(ComponentAddedEvent&, SlotNode& slot, Joined<VehicleGroupComponent, OwnVehicleNode>,
                      All<PanelNode> panel) {
    Spawn(slot, *panel->Panel);
  }
  void SpawnMissingIndicators(ComponentAddedEvent&, PanelNode& panel, Each<All<OwnVehicleNode>>,
                              Each<Joined<VehicleGroupComponent, SlotNode>> slot) {
    Spawn(*slot, *panel.Panel);
  }
  void SpawnForVehicle(ComponentAddedEvent&, OwnVehicleNode&, Each<Joined<VehicleGroupComponent, SlotNode>> slot,
                       All<PanelNode> panel) {
    Spawn(*slot, *panel->Panel);
  }

  void Cover(ComponentAddedEvent&, CoveredNode& slot, All<PanelNode> panel) {
    panel->Panel->SpawnOverlay(*slot.Indicator);
  }
  void Uncover(ComponentRemovedEvent&, CoveredNode& slot) { HudSlotPanel::RemoveOverlay(*slot.Indicator); }
  void RemoveIndicator(ComponentRemovedEvent&, IndicatorNode& slot, All<PanelNode> panel) {
    panel->Panel->Remove(slot.Indicator->GetGameObject());
  }

  // Pips are built before SetCharges, which shows and hides just the pips in the list. The key is
  // set only if the slot belongs to the own vehicle; if the vehicle's part arrives later, ShowKey
  // sets it.
  void SetUpIndicator(ComponentAddedEvent&, FilledNode& slot,
                      Joined<VehicleGroupComponent, Optional<OwnVehicleNode>> ownVehicle) {
    slot.Indicator->SetIconKey(slot.Icon->Key);
    if (auto hint = slot.Indicator->GetComponent<TooltipSource>()) {
      hint->Text = Localization::Get("hudSlot." + slot.Icon->Key);
    }
    if (ownVehicle) slot.Indicator->SetKeyHint(HudSlotPanel::KeyHint(*slot.Indicator));
    slot.Indicator->BuildPips(slot.Charges->Max);
    slot.Indicator->SetCharges(slot.Charges->Charges);
  }
  void ShowKey(ComponentAddedEvent&, OwnVehicleNode&, Each<Joined<VehicleGroupComponent, FilledNode>> slot) {
    slot->Indicator->SetKeyHint(HudSlotPanel::KeyHint(*slot->Indicator));
  }

  void ShowStock(AnyOf<ComponentAddedEvent, SlotChangedEvent>, StockedNode& slot) {
    slot.Indicator->SetStock(slot.Stock->Count);
  }

  // The local query is filled in by AnswerStockQuery while ScheduleEventOnNode runs, which is why
  // HasStock can be read right after the call.
  void SendStockQuery(SlotChangedEvent&, IndicatorNode& slot) {
    SlotStockQuery query;
    ScheduleEventOnNode(query, slot);
    if (query.HasStock) ScheduleEventOfTypeOnNode<SlotStockedEvent>(slot);
  }
  void AnswerStockQuery(SlotStockQuery& query, SlotNode& slot) {
    auto items = GroupNodesOfType<SlotGroupComponent, StockNode>(*slot.Entity);
    // A slot with no stock node in its group counts as stocked; otherwise the count of the first
    // node decides. The |= keeps a yes that is already in the query.
    query.HasStock |= items.empty() || items[0].Stock->Count > 0;
  }

  /// Shows the places only to players with a vehicle. Spectators see no slots, not even empty ones.
  void ShowPlaces(EcsEvent&, OwnVehicleNode&, All<PanelNode> panel) {
    panel->Panel->GetComponent<CanvasGroup>()->Alpha = 1;
  }
  void HidePlaces(ComponentRemovedEvent&, OwnVehicleNode&, All<PanelNode> panel) {
    panel->Panel->GetComponent<CanvasGroup>()->Alpha = 0;
  }

  void ClearPanel(ComponentRemovedEvent&, BattleNode&, All<PanelNode> panel) { panel->Panel->Clear(); }

 private:
  static void Spawn(SlotNode& slot, HudSlotPanel& panel) {
    if (slot.Entity->HasComponentOf<HudSlotIndicator>()) return;
    auto indicator = panel.Show(slot.Place->Index);
    if (!indicator) return;
    // Attached last, when the indicator already has its parent, because KeyHint looks up the slot
    // through that parent.
    indicator->AttachEntity(*slot.Entity);
  }
};

/// Uses slots when the player presses their keys.
class HudIndicatorSystem : public EntityLookup {
 public:
  struct WreckNode : Node {
    Has<DriveInputComponent> Driver;
    Has<DestroyedComponent> IsDestroyed;
  };

  HudIndicatorSystem() { On<&HudIndicatorSystem::OnSlotKeys>(); }

  // A slot that isn't usable, or whose vehicle is destroyed, ignores its key without a sign. A
  // blocked one answers with the denied animation and sends no request.
  void OnSlotKeys(FrameEvent&, IndicatorNode& slot, Joined<VehicleGroupComponent, Optional<WreckNode>> wreck) {
    if (!slot.IsUsable() || wreck) return;
    const bool isBlocked = slot.IsBlocked();
    for (auto [key, index] : DisplayOrder) {
      if (!Input->IsActionTriggered(SlotActions::Keys[key]) || index != slot.Place->Index) continue;
      if (isBlocked) {
        slot.Indicator->TriggerDenied();
      } else {
        slot.Indicator->TriggerUse();
        ScheduleEventOfTypeOnNode<SlotUseRequest>(slot);
      }
    }
  }

 private:
  struct KeyOfSlot {
    int Key, Index;
  };
  // Each pair links a key to a slot index: key 2 uses slot 1, key 4 uses slot 2. Each index occurs
  // once, so a slot reacts to one key.
  static constexpr std::array<KeyOfSlot, 7> DisplayOrder{{{0, 0}, {2, 1}, {4, 2}, {1, 3}, {3, 4}, {5, 5}, {6, 6}}};
  static inline Injected<IInputService> Input;
};

class HudSlotCooldownSystem : public EntityLookup {
 public:
  struct ChargesNode : IndicatorNode {
    Has<SlotChargesComponent> Charges;
  };
  struct PlainCooldownNode : CooldownNode {
    Lacks<SlotChargesComponent> HasNoCharges;
  };
  struct StockNode : Node {
    Has<SlotStockComponent> Stock;
  };
  struct RateNode : IndicatorNode {
    Has<SlotRateComponent> Rate;
  };
  struct BlockedNode : IndicatorNode {
    Has<SlotBlockedComponent> Blocked;
  };
  struct UnavailableNode : IndicatorNode {
    Has<UnavailableMarker> Unavailable;
  };
  struct UsableNode : IndicatorNode {
    Has<SlotUsableComponent> Usable;
  };

  HudSlotCooldownSystem() {
    On<&HudSlotCooldownSystem::UpdateCharges>();
    On<&HudSlotCooldownSystem::AdoptRate>();
    On<&HudSlotCooldownSystem::BeginCooldown>();
    On<&HudSlotCooldownSystem::UpdateCooldown>();
    On<&HudSlotCooldownSystem::ResetTimer>();
    On<&HudSlotCooldownSystem::ShowAvailability>();
    On<&HudSlotCooldownSystem::ShowUnblocked>();
    On<&HudSlotCooldownSystem::ShowUnavailable>();
    On<&HudSlotCooldownSystem::Mark>();
    On<&HudSlotCooldownSystem::ChangeRate>();
    // ChangeRate leaves the old mode in ScaledMode for SetRate, so the switch to the new mode has
    // to follow it.
    On<&HudSlotCooldownSystem::ToggleRate>().After<&HudSlotCooldownSystem::ChangeRate>();
  }

  // An empty stock leaves the charges and the cooldown as they are. SetCharges comes before
  // StartCooldown, which reads ChargesRose and Charges.
  void UpdateCharges(SlotChangedEvent&, ChargesNode& slot, Self<Optional<StockNode>> stock,
                     Self<Optional<CooldownNode>> cooldown) {
    if (stock && stock->Stock->Count <= 0) return;
    slot.Indicator->SetCharges(slot.Charges->Charges);
    if (cooldown) StartCooldown(*cooldown);
  }
  void BeginCooldown(ComponentAddedEvent&, CooldownNode& slot) { StartCooldown(slot); }
  // Takes only slots without charges; for the others, UpdateCharges already restarts the cooldown
  // on the same event.
  void UpdateCooldown(SlotChangedEvent&, PlainCooldownNode& slot) { StartCooldown(slot); }

  void ResetTimer(ComponentRemovedEvent&, CooldownNode& slot) {
    slot.Indicator->EndCooldown();  // needed if the server ends the cooldown early
    slot.Indicator->SetAvailable(slot.IsAvailable());
  }
  void ShowAvailability(AnyOf<When<SlotChangedEvent, IndicatorNode>, When<ComponentAddedEvent, UsableNode>,
                              When<ComponentAddedEvent, BlockedNode>, When<ComponentAddedEvent, UnavailableNode>>,
                        Self<IndicatorNode> slot) {
    slot->Indicator->SetAvailable(slot->IsAvailable());
  }

  // Asks only for the other block, since IsBlocked would also count the one being removed if it is
  // still on the entity. When SlotBlockedComponent goes but UnavailableMarker stays, the slot
  // remains unavailable.
  void ShowUnblocked(ComponentRemovedEvent&, AnyOf<BlockedNode, UnavailableNode> slot) {
    const bool isStillBlocked = slot.Is<BlockedNode>() ? slot.Entity->HasComponentOf<UnavailableMarker>()
                                                       : slot.Entity->HasComponentOf<SlotBlockedComponent>();
    const IndicatorNode& shown = slot;
    shown.Indicator->SetAvailable(shown.IsUsable() && !isStillBlocked);
  }
  void ShowUnavailable(ComponentRemovedEvent&, UsableNode& slot) { slot.Indicator->SetAvailable(false); }
  void Mark(SlotStockedEvent&, IndicatorNode& slot) { slot.Indicator->SetMarked(); }

  /// Shows the rate of a slot whose rate was changed before the player joined.
  void AdoptRate(ComponentAddedEvent&, RateNode& slot) {
    if (slot.Rate->Factor == 1) return;
    // SetRate needs ScaledMode still false to pick the scaled colour and speed, so the mode is
    // changed after it.
    slot.Indicator->SetRate(slot.Rate->Factor);
    slot.Indicator->ScaledMode = true;
  }
  // Factor 2 sets ScaledMode to false, SetRate turns to the scaled look, and ToggleRate makes the
  // mode true; factor 1 goes the opposite way. As the mode is derived from the factor, a change
  // from 2 to 3 also ends in scaled mode.
  void ChangeRate(SlotRateChangedEvent&, RateNode& slot) {
    slot.Indicator->ScaledMode = slot.Rate->Factor == 1;  // the previous mode; `ToggleRate` switches to the new one
    slot.Indicator->SetRate(slot.Rate->Factor);
  }
  void ToggleRate(SlotRateChangedEvent&, RateNode& slot) {
    slot.Indicator->RateFactor = slot.Rate->Factor;
    slot.Indicator->ScaledMode = !slot.Indicator->ScaledMode;
  }

 private:
  static void StartCooldown(CooldownNode& slot) {
    HudSlotIndicator& indicator = *slot.Indicator;
    float remaining = slot.Cooldown->Remaining();
    if (indicator.ScaledMode) return indicator.StartScaledCooldown(remaining, slot.IsAvailable());
    indicator.StartCooldown(remaining, slot.IsAvailable());
    // When the first of several charges has just come back, for example 0 to 1 of 3, the start
    // trigger that was just set is withdrawn in favour of idle. The timer fill still runs on for
    // the next charge.
    if (indicator.ChargesRose && indicator.PipCount > 1 && indicator.Charges == 1) indicator.ResetTimerTriggers();
  }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, HudSlotSetupSystem);
INSTALL("HudInstaller.RegisterSystems", 12, HudIndicatorSystem);
INSTALL("HudInstaller.RegisterSystems", 500, HudSlotCooldownSystem);

}  // namespace game
