#include "menus/items/item_owner_list.h"
#include "menus/upgrades/level_captions.h"
#include "menus/upgrades/stats/stat_bars.h"
#include "menus/upgrades/upgrade_costs.h"
#include "menus/upgrades/upgrade_events.h"
#include "menus/upgrades/upgrade_item_summary.h"
#include "menus/upgrades/upgrade_purchase.h"
#include "menus/upgrades/window/slot_drop_controller.h"
#include "menus/upgrades/window/upgrade_cost_panel.h"
#include "menus/upgrades/window/upgrade_window.h"
#include "menus/upgrades/window/window_triple.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/gauges/fill_bar.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/numbers/animated_counter_text.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

Ref<Image> AddMark(GameObject& object, std::string_view name, Vector2 low, Vector2 high) {
  const Ref<Image> mark = Ui::Picture(object, name);
  Ui::Span(*mark->GetGameObject(), low, high);
  return mark;
}

/// At the right edge of a row: something can be done with its item.
Ref<GameObject> AddReadyMark(GameObject& row, std::string_view name, const Color& color) {
  const Ref<Image> mark = Ui::Picture(row, name);
  mark->SetColor(color);
  Ui::Place(*mark->GetGameObject(), {1, 0.5f}, {-14, 0}, {14, 14});
  return mark->GetGameObject();
}

template <class T>
Ref<T> MakeSlot(GameObject& object) {
  UiSurface::Control(object);
  object.AddComponent<DropSlot>();
  auto slot = object.AddComponent<T>();
  slot->EmptyPlaceholder = AddMark(object, "DropHere", {0.1f, 0}, {0.9f, 0.05f})->GetGameObject();
  slot->ContentHolder = AddMark(object, "Replace", {0.1f, 0.95f}, {0.9f, 1})->GetGameObject();
  return slot;
}

Ref<UpgradeSlot> AddSlot(WindowTriple& triple, GameObject& row, std::string_view name) {
  GameObject& object = *Ui::Child(row, name);
  auto slot = MakeSlot<UpgradeSlot>(object);
  slot->HoverText = object.AddComponent<TooltipSource>();
  const Ref<Text> lock = Ui::Label(object, "Lock", "navLocked");
  lock->SetAlignment(TextAnchor::MiddleCenter);
  Ui::Span(*lock->GetGameObject(), {0, 0.6f}, {1, 0.9f});
  slot->LockMarker = lock->GetGameObject();
  slot->EmptyMarker = AddMark(object, "Empty", {0.3f, 0.48f}, {0.7f, 0.52f})->GetGameObject();
  triple.Markers.push_back(AddMark(object, "Filled", {0.95f, 0}, {1, 1})->GetGameObject());
  return slot;
}

Ref<WindowTriple> BuildTriple(GameObject& object, std::string_view captionKey) {
  UiSurface::Window(object);
  object.AddComponent<ClickRelay>();
  object.AddComponent<Animator>();
  object.AddComponent<CanvasGroup>();
  auto triple = object.AddComponent<WindowTriple>();
  triple->CaptionKey = {std::string(captionKey)};
  Ref<GameObject> header = Ui::Row(Ui::Area(object, "Top", {0, 0.7f}, {1, 1}), "Header");
  triple->HeaderIcon = Ui::Icon(*header, "Icon");
  triple->NameText = Ui::Label(*header, "Name");
  triple->CaptionText = Ui::Label(*header, "Level");
  Ref<GameObject> slots = Ui::Row(Ui::Area(object, "Middle", {0, 0.2f}, {1, 0.7f}), "Slots");
  triple->GroupCanvas = slots->AddComponent<CanvasGroup>();
  triple->SlotA = AddSlot(*triple, *slots, "First");
  triple->SlotB = AddSlot(*triple, *slots, "Second");
  triple->SlotC = AddSlot(*triple, *slots, "Third");
  Ref<GameObject> total = Ui::Row(Ui::Area(object, "Bottom", {0, 0}, {1, 0.2f}), "Total");
  triple->ValueText = Ui::Label(*total, "Value");
  triple->DeltaLabel = Ui::Label(*total, "Gain");
  triple->UpgradeBar = AddSegmentedBar(*total, "Bar");
  return triple;
}

Ref<GameObject> ItemRowPrefab() {
  return Ui::Prefab("UpgradableItemRow", [](GameObject& object) {
    auto row = MakeSlot<UpgradableItemRow>(object);
    row->Tooltip = object.AddComponent<TooltipSource>();
    row->Tooltip->AcceptsData = true;
    row->Tooltip->ContentPrefab = UpgradeInfoView::Prefab();
    row->Cell = object.AddComponent<ItemCellView>();
    row->Cell->MainGraphic = AddMark(object, "Selected", {0, 0}, {0.03f, 1});
    row->Cell->AltGraphic = AddMark(object, "Frame", {0, 0}, {1, 0.03f});
    row->Icon = Ui::Icon(object, "Icon");
    row->UpgradeReadyMarker = AddReadyMark(object, "CanUpgrade", {0.45f, 0.85f, 0.5f});
    row->ObtainReadyMarker = AddReadyMark(object, "CanObtain", {1, 0.75f, 0.3f});
    row->ProgressText = Ui::Label(object, "Points");
    Ui::Span(*row->ProgressText->GetGameObject(), {0.08f, 0}, {1, 1});
  });
}

UpgradableItemList::Group AddGroup(GameObject& parent, std::string_view name) {
  Ref<GameObject> root = Ui::Column(parent, name);
  return {root, Ui::Row(*root, "Passive")->GetTransform(), Ui::Row(*root, "Active")->GetTransform()};
}

Ref<UpgradableItemList> BuildList(GameObject& object) {
  auto list = object.AddComponent<UpgradableItemList>();
  list->RowPrefab = ItemRowPrefab();
  list->GradeZeroSlotPrefab = list->OtherGradeSlotPrefab = Ui::Prefab("UpgradableItemPlace", [](GameObject& place) {
    place.AddComponent<UpgradableItemPlace>()->Anchor = place.GetTransform();
  });
  Ref<GameObject> tabs = Ui::Row(Ui::Area(object, "Top", {0, 0.85f}, {1, 1}), "Tabs");
  list->KindOneTab = Ui::Checkbox(*tabs, "Weapon", "upgradeWeapon");
  list->OtherKindsTab = Ui::Checkbox(*tabs, "Hull", "upgradeHull");
  const auto group = tabs->AddComponent<ToggleGroup>();
  for (const Ref<Toggle>& tab : {list->KindOneTab, list->OtherKindsTab}) tab->SetGroup(group);
  GameObject& groups = Ui::Area(object, "Groups", {0, 0}, {1, 0.85f});
  list->KindOne = AddGroup(groups, "Weapon");
  list->OtherKinds = AddGroup(groups, "Hull");
  return list;
}

Ref<GameObject> CompareRowPrefab() {
  return Ui::Prefab("StatCompareRow", [](GameObject& object) {
    object.AddComponent<HorizontalLayoutGroup>();
    auto row = object.AddComponent<StatCompareRow>();
    row->Icon = Ui::Icon(object, "Icon");
    row->LabelText = Ui::Label(object, "Label");
    row->CurrentText = Ui::Label(object, "Current");
    row->CurrentBar = FillBar::AddThinBar(object, "Bar");
    row->NextPart = Ui::Row(object, "Next");
    row->NextText = Ui::Label(*row->NextPart, "Value");
    row->NextBar = FillBar::AddThinBar(*row->NextPart, "Bar");
  });
}

Ref<UpgradeCostPanel> BuildCostPanel(GameObject& object) {
  auto panel = object.AddComponent<UpgradeCostPanel>();
  panel->RowPrefab = CompareRowPrefab();
  GameObject& title = Ui::Area(object, "Title", {0, 0.9f}, {1, 1});
  panel->TitleText = EntityEvents::AddButton<UpgradeWindowShowSecondaryDialogEvent>(title, "Details")
                         ->GetComponentInChildren<Text>(true);
  panel->RowContainer = Ui::Column(Ui::Area(object, "Stats", {0, 0.3f}, {1, 0.9f}), "Rows")->GetTransform();
  GameObject& steps = *Ui::Column(Ui::Area(object, "Requirement", {0, 0}, {1, 0.3f}), "Steps");
  panel->UnlockArea = ShowCostOn<CostAmountView>(
      *EntityEvents::AddButton<UpgradeWindowRequestMarketItemEvent>(steps, "Unlock"), "upgradeUnlock");
  panel->PrimaryCostArea = ShowCostOn<CostAmountView>(
      *EntityEvents::AddButton<UpgradeWindowUpgradePrimaryEvent>(steps, "Primary"), "upgradeBuy");
  panel->SecondaryCostArea = ShowCostOn<CostAmountView>(
      *EntityEvents::AddButton<UpgradeWindowUpgradeSecondaryEvent>(steps, "Secondary"), "upgradeBuy");
  panel->MessageArea = Ui::Column(steps, "Message");
  panel->MessageText = Ui::Label(*panel->MessageArea, "Text");
  EntityEvents::AddButton<PopupClosedEvent>(*panel->MessageArea, "FindPoints", "upgradeFindPoints");
  return panel;
}

Ref<AnimatedCounterText> AddBalance(GameObject& bar, std::string_view name, std::string_view currency) {
  auto counter = Ui::AddButton(bar, name)->GetGameObject()->AddComponent<AnimatedCounterText>();
  counter->Text = counter->GetComponentInChildren<Text>(true);
  counter->Format.append(currency);
  return counter;
}

Controller WindowClips() {
  Controller clips;
  clips.State("Open", 0.3f)
      .Unless(UpgradeDetailsPanel::ClosingFlag)
      .Write(&CanvasGroup::Alpha, 0, 1)
      .AtEnd(&UpgradeDetailsPanel::NotifyClosed);
  clips.State("Closing", 0.2f).When(UpgradeDetailsPanel::ClosingFlag).Write(&CanvasGroup::Alpha, 1, 0).Deactivate();
  return clips;
}

void BuildUpgradeWindow(MenuScene& scene) {
  Ui::Child(*scene.Popups, "Upgrades", [](GameObject& holder) { UpgradeDetailsPanel::Build(holder); });
  UpgradeDialogHolder::Build(*Ui::Child(*scene.Popups, "UpgradeQuestion"));
  const auto open = EntityEvents::AddButton<UpgradeWindowOpenEvent>(*scene.Bar, "Modules", "upgradeModules");
  ButtonLook::WithIcon(ButtonLook::Tab(open), "modules");
  open->GetTransform()->SetSiblingIndex(scene.Bar->GetTransform()->Find("Garage")->GetSiblingIndex() + 1);
}
MENU_PART(500, BuildUpgradeWindow);

}  // namespace

Ref<UpgradeDetailsPanel> UpgradeDetailsPanel::Build(GameObject& holder) {
  GameObject& object = *Ui::Hidden(holder, "Window", &Ui::OwnEntity);
  UiSurface::Window(object);
  object.AddComponent<CanvasGroup>();
  object.AddComponent<Animator>()->Controller = WindowClips();
  auto window = object.AddComponent<UpgradeDetailsPanel>();
  window->ItemViewPrefab = ItemSlotView::Prefab()->GetGameObject();
  window->TripleA = BuildTriple(Ui::Area(object, "Weapon", {0.02f, 0.55f}, {0.32f, 0.9f}), "upgradeWeaponRating");
  window->TripleB = BuildTriple(Ui::Area(object, "Hull", {0.34f, 0.55f}, {0.64f, 0.9f}), "upgradeHullRating");
  window->ItemList = BuildList(Ui::Area(object, "List", {0.02f, 0.05f}, {0.64f, 0.5f}));
  window->CostPanel = BuildCostPanel(Ui::Area(object, "Costs", {0.68f, 0.05f}, {0.98f, 0.9f}));
  window->OwnerList = DropdownPopup::Build<ItemOwnerList>(Ui::Area(object, "Owners", {0.02f, 0.93f}, {0.3f, 0.98f}),
                                                          HolderRow::Prefab());
  GameObject& bar = *Ui::Row(Ui::Area(object, "Top", {0.5f, 0.93f}, {0.98f, 0.98f}), "Buttons");
  window->PrimaryBalance = AddBalance(bar, "Primary", PrimaryCurrencyMark);
  window->SecondaryBalance = AddBalance(bar, "Secondary", SecondaryCurrencyMark);
  window->CloseButton = Ui::AddButton(bar, "Close", "upgradeClose");
  window->DropController = object.AddComponent<SlotDropController>();
  window->DropController->List = window->ItemList;
  window->DropController->PanelA = window->TripleA;
  window->DropController->PanelB = window->TripleB;
  window->DropController->DragOverlay = Ui::Picture(object, "DragOverlay")->GetGameObject();
  Ui::OwnEntity(holder);
  holder.AddComponent<UpgradeWindowHolder>()->Window = window;
  return window;
}

}  // namespace game
