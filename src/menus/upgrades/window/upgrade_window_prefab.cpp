#include "menus/items/item_owner_list.h"
#include "menus/items/item_ui.h"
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
#include "platform/ui/event_system.h"
#include "platform/ui/execute_events.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/scroll_rect.h"
#include "platform/ui/toggle.h"
#include "ui/building/box_layout.h"
#include "ui/building/clicked_controls.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/gauges/fill_bar.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/layout/wrapping_row.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/numbers/animated_counter_text.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

Ref<Image> AddEdge(GameObject& object, std::string_view name, RectTransform::Edge side, float width) {
  const Ref<Image> edge = Ui::Picture(object, name);
  edge->GetRectTransform()->SetInsetAndSizeFromParentEdge(side, 0, width);
  return edge;
}

/// Adds a frame that shows during a drag that a module can be dropped on the object.
Ref<GameObject> AddDropFrame(GameObject& object, std::string_view name, const Color& color) {
  return Ui::Child(object, name, [&](GameObject& frame) { UiSurface::Frame(frame, color, 2); });
}

template <class T>
Ref<T> MakeSlot(GameObject& object) {
  UiSurface::Control(object)->SetColor(UiSurface::Ground);
  object.AddComponent<DropSlot>();
  auto slot = object.AddComponent<T>();
  slot->EmptyPlaceholder = AddDropFrame(object, "DropHere", UiSurface::Own);
  slot->ContentHolder = AddDropFrame(object, "Replace", UiSurface::Main);
  return slot;
}

Ref<GameObject> AddSign(GameObject& object, std::string_view name, std::string_view icon) {
  const Ref<SpriteByKeyImage> sign = WidgetTree::Sign(object, name, icon, UiSurface::QuietText);
  Ui::Place(*sign->GetGameObject(), {0.5f, 0.7f}, {}, {32, 32});
  return sign->GetGameObject();
}

/// Lets the keyboard select a module, in the list or in a slot, and click it.
class CardKeys : public Selectable, public ISubmitHandler {
 public:
  Ref<GameObject> Frame;  // visible while the keyboard has selected the module
  FIELDS(Selectable, Frame)

  static void AddTo(GameObject& object) {
    object.AddComponent<CardKeys>()->Frame =
        Ui::Hidden(object, "Focus", [](GameObject& frame) { UiSurface::Frame(frame, UiSurface::Text, 2); });
  }

  /// Like the pointer, ignores the canvas group of the vehicle part, which only disables the part's tab.
  bool IsInteractable() const override { return Interactable() && ClickTarget(); }
  void OnSubmit(BaseEventData* data) override {
    PointerEventData click(data->System);
    click.ClickCount = 1;
    ExecuteEvents::Execute<IPointerClickHandler>(ClickTarget(), &click);
  }
  void Update() override {
    const Ref<EventSystem> system = EventSystem::Current();
    Frame->SetActive(system && system->ShowsSelection && system->CurrentSelectedGameObject() == GetGameObject());
    if (Frame->ActiveSelf()) Frame->GetTransform()->SetAsLastSibling();  // in front of the card
  }

 private:
  /// Returns the card of a module that the player has, or the row of any other module. Returns null in an empty slot.
  Ref<GameObject> ClickTarget() const {
    if (const auto card = GetComponentInChildren<ItemSlotView>()) return card->GetGameObject();
    return GetComponent<ItemCellView>() ? GetGameObject() : nullptr;
  }
};

Ref<UpgradeSlot> AddSlot(WindowTriple& triple, GameObject& row, std::string_view name) {
  GameObject& object = *Ui::Child(row, name);
  auto slot = MakeSlot<UpgradeSlot>(object);
  slot->HoverText = object.AddComponent<TooltipSource>();
  slot->LockMarker = AddSign(object, "Lock", "lock");
  slot->EmptyMarker = AddSign(object, "Empty", "plus");
  slot->HintText = Ui::Note(object, "Hint");
  slot->HintText->SetAlignment(TextAnchor::MiddleCenter);
  Ui::Span(*slot->HintText->GetGameObject(), {0.05f, 0.05f}, {0.95f, 0.5f});
  const Ref<Image> filled = AddEdge(object, "Filled", RectTransform::Edge::Bottom, 2);
  filled->SetColor(UiSurface::Own);
  triple.Markers.push_back(filled->GetGameObject());
  CardKeys::AddTo(object);
  return slot;
}

/// Adds a row of texts, each as wide as its content.
Ref<GameObject> AddLine(GameObject& parent, std::string_view name) {
  return Ui::Row(parent, name,
                 [](GameObject& row) { row.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false); });
}

Ref<WindowTriple> BuildTriple(GameObject& object, std::string_view captionKey, std::string_view icon) {
  UiSurface::Window(object);
  object.AddComponent<ClickRelay>();
  object.AddComponent<CanvasGroup>();
  auto triple = object.AddComponent<WindowTriple>();
  triple->CaptionKey = {std::string(captionKey)};
  UiArea rest = UiArea().Inset(Gap::Inside);
  Ref<GameObject> top = AddLine(rest.CutTop(40, Gap::Inside).Add(object, "Top"), "Header");
  triple->HeaderIcon = Ui::Icon(*top, "Icon");
  triple->HeaderIcon->Key = icon;
  triple->HeaderIcon->GetGameObject()->AddComponent<LayoutElement>()->SetPreferredWidth(32);
  triple->NameText = Ui::Heading(*top, "Name");
  triple->NameText->SetLineBreaks(false);
  BoxLayout::TakeRest(*triple->NameText->GetGameObject());
  triple->CaptionText = Ui::Label(*top, "Level");
  triple->CaptionText->SetColor(UiSurface::QuietText);
  Ref<GameObject> places = Ui::Row(rest.CutTop(144).Add(object, "Middle"), "Slots");
  places->GetComponent<HorizontalLayoutGroup>()->SetSpacing(Gap::Inside);
  triple->GroupCanvas = places->AddComponent<CanvasGroup>();
  triple->SlotA = AddSlot(*triple, *places, "First");
  triple->SlotB = AddSlot(*triple, *places, "Second");
  triple->SlotC = AddSlot(*triple, *places, "Third");
  GameObject& bottom = rest.CutBottom(72).Add(object, "Bottom");
  Ref<GameObject> total = AddLine(bottom, "Total");
  Ui::Span(*total, {0, 0.4f}, {1, 1});
  triple->ValueText = Ui::Label(*total, "Value");
  triple->DeltaLabel = Ui::Label(*total, "Gain");
  triple->DeltaLabel->SetColor(UiSurface::Own);
  triple->UpgradeBar = AddSegmentedBar(bottom, "Bar");
  Ui::Span(*triple->UpgradeBar->GetGameObject(), {0, 0}, {1, 0.4f});
  const Ref<Image> chosen = AddEdge(object, "Chosen", RectTransform::Edge::Bottom, ControlLook::BarHeight);
  chosen->SetColor(UiSurface::Main);
  object.AddComponent<Animator>()->Controller = ItemUi::SwitchClips(UpgradeTabSwitch::SelectedFlag, "Chosen");
  return triple;
}

constexpr Vector2 CardSize{248, 200};

/// Adds a note to the lower edge of a card: the module can be obtained or upgraded.
Ref<GameObject> AddReadyNote(GameObject& card, std::string_view name, std::string_view key) {
  const Ref<Text> note = Ui::Note(card, name, key);
  note->SetColor(UiSurface::Main);
  note->SetAlignment(TextAnchor::MiddleCenter);
  Ui::Span(*note->GetGameObject(), {0, 0.04f}, {1, 0.18f});
  return note->GetGameObject();
}

Ref<GameObject> ItemRowPrefab() {
  return Ui::Prefab("UpgradableItemRow", [](GameObject& object) {
    auto row = MakeSlot<UpgradableItemRow>(object);
    object.GetComponent<Image>()->SetColor(UiSurface::Surface);
    const auto size = object.AddComponent<LayoutElement>();
    size->SetMinWidth(CardSize.X);
    size->SetMinHeight(CardSize.Y);
    row->Tooltip = object.AddComponent<TooltipSource>();
    row->Tooltip->AcceptsData = true;
    row->Tooltip->ContentPrefab = UpgradeInfoView::Prefab();
    ClickedControls::Add(object);
    row->Cell = object.AddComponent<ItemCellView>();
    row->Cell->MainGraphic = AddEdge(object, "Selected", RectTransform::Edge::Bottom, ControlLook::BarHeight);
    row->Cell->AltGraphic = AddEdge(object, "Frame", RectTransform::Edge::Top, 2);
    row->Icon = Ui::Icon(object, "Icon");
    Ui::Span(*row->Icon->GetGameObject(), {0, 0.56f}, {1, 0.92f});
    row->NameText = Ui::Label(object, "Name");
    row->ProgressText = Ui::Note(object, "Points");
    for (auto [text, low] : {std::pair{row->NameText, 0.36f}, {row->ProgressText, 0.2f}}) {
      Ui::Span(*text->GetGameObject(), {0, low}, {1, low + 0.16f});
      text->SetAlignment(TextAnchor::MiddleCenter);
    }
    const Ref<Text> mounted = Ui::Note(object, "Mounted", "upgradeMounted");
    mounted->SetAlignment(TextAnchor::MiddleCenter);
    Ui::Span(*mounted->GetGameObject(), {0, 0.2f}, {1, 0.36f});
    row->MountedNote = mounted->GetGameObject();
    row->UpgradeReadyMarker = AddReadyNote(object, "CanUpgrade", "upgradeCanUpgrade");
    row->ObtainReadyMarker = AddReadyNote(object, "CanObtain", "upgradeCanObtain");
    CardKeys::AddTo(object);
  });
}

void PackTight(HorizontalOrVerticalLayoutGroup& group) {
  group.SetSpacing(Gap::Inside);
  group.SetChildForceExpandWidth(false);
  group.SetChildForceExpandHeight(false);
}

UpgradableItemList::Group AddGroup(GameObject& parent, std::string_view name) {
  const Ref<GameObject> root = Ui::Column(parent, name);
  PackTight(*root->GetComponent<VerticalLayoutGroup>());
  const auto addCards = [&](std::string_view kind, std::string_view key) {
    const Ref<GameObject> section = Ui::Column(*root, kind);
    section->SetActive(false);
    PackTight(*section->GetComponent<VerticalLayoutGroup>());
    Ui::Label(*section, "Caption", key)->SetColor(UiSurface::QuietText);
    return Ui::Add<WrappingRow>(*section, "Cards")->GetTransform();
  };
  const auto passive = addCards("Passive", "upgradePassive"), active = addCards("Active", "upgradeActive");
  return {root, passive, active, Ui::Label(*root, "None", "upgradeNone")->GetGameObject()};
}

Ref<Toggle> AddTab(GameObject& tabs, std::string_view name, std::string_view key) {
  Ref<Toggle> toggle;
  Ui::Row(tabs, name, [&](GameObject& tab) {
    tab.AddComponent<Image>()->SetColor(Color::Clear);
    tab.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
    toggle = ClickedControls::Add<Toggle>(tab);
    toggle->SetGroup(tabs.GetComponent<ToggleGroup>());
    const Ref<Text> words = Ui::Heading(tab, "Label", key);
    words->SetLineBreaks(false);
    ControlLook::AddTo(tab, {words})->IsTab = true;
  });
  return toggle;
}

Ref<UpgradableItemList> BuildList(GameObject& object) {
  auto list = object.AddComponent<UpgradableItemList>();
  list->RowPrefab = ItemRowPrefab();
  list->GradeZeroSlotPrefab = list->OtherGradeSlotPrefab = Ui::Prefab("UpgradableItemPlace", [](GameObject& place) {
    place.SetActive(false);
    PackTight(*place.AddComponent<VerticalLayoutGroup>());
    place.AddComponent<UpgradableItemPlace>()->Anchor = place.GetTransform();
  });
  UiArea rest;
  rest.CutTop(ButtonLook::TabHeight, Gap::Small);
  Ref<GameObject> tabs = ButtonLook::AddTabRow(object);
  tabs->AddComponent<ToggleGroup>();
  list->KindOneTab = AddTab(*tabs, "Weapon", "upgradeWeapon");
  list->OtherKindsTab = AddTab(*tabs, "Hull", "upgradeHull");
  GameObject& view = rest.Add(object, "Groups");
  const Ref<ScrollRect> scroll = WidgetTree::BuildScrollView(view);
  view.GetComponent<Image>()->SetColor(Color::Clear);
  GameObject& groups = *scroll->Content->GetGameObject();
  const auto column = groups.AddComponent<VerticalLayoutGroup>();
  column->SetChildForceExpandHeight(false);
  column->SetSpacing(Gap::Inside);
  groups.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
  list->KindOne = AddGroup(groups, "Weapon");
  list->OtherKinds = AddGroup(groups, "Hull");
  return list;
}

// Columns of a `StatCompareRow`, in fractions of its width.
constexpr Vector2 NowColumn{0.45f, 0.7f}, NextColumn{0.72f, 1};

Ref<Text> AddAtRight(GameObject& parent, std::string_view name, std::string_view key) {
  const Ref<Text> note = Ui::Note(parent, name, key);
  note->SetAlignment(TextAnchor::MiddleRight);
  return note;
}

/// Builds a `StatCompareRow`. The bar of the next value is behind the bar of the current value.
Ref<GameObject> CompareRowPrefab() {
  return Ui::Prefab("StatCompareRow", [](GameObject& object) {
    ItemUi::SetHeight(object, 72);
    auto row = object.AddComponent<StatCompareRow>();
    const auto addBar = [](GameObject& parent, std::string_view name) {
      const Ref<Image> bar = Ui::Picture(parent, name);
      Ui::Place(*bar->GetGameObject(), {0.5f, 0}, {0, Gap::Inside}, {0, FillBar::Thickness});
      bar->GetRectTransform()->SetAnchorMin({0, 0});
      bar->GetRectTransform()->SetAnchorMax({1, 0});
      return bar;
    };
    const auto addText = [](GameObject& parent, std::string_view name, const Vector2& column) {
      const Ref<Text> text = Ui::Label(parent, name);
      Ui::Span(*text->GetGameObject(), {column.X, 0.35f}, {column.Y, 1});
      return text;
    };
    addBar(object, "Track")->SetColor(FillBar::RestColor);
    row->Icon = Ui::Icon(object, "Icon");
    Ui::Place(*row->Icon->GetGameObject(), {0, 0.65f}, {12, 0}, {24, 24});
    row->LabelText = addText(object, "Label", {0.07f, NowColumn.X});
    row->CurrentText = addText(object, "Current", NowColumn);
    row->CurrentText->SetColor(UiSurface::QuietText);
    row->CurrentText->SetAlignment(TextAnchor::MiddleRight);
    row->NextPart = Ui::Child(object, "Next");
    row->NextText = addText(*row->NextPart, "Value", NextColumn);
    row->NextText->SetColor(UiSurface::Own);
    row->NextText->SetAlignment(TextAnchor::MiddleRight);
    row->NextBar = FillBar::AddFill(*addBar(*row->NextPart, "Bar")->GetGameObject(), "Fill", UiSurface::Own);
    row->NextBar->GetTransform()->Parent()->GetComponent<Image>()->SetColor(Color::Clear);
    const Ref<Image> current = addBar(object, "Bar");
    current->SetColor(Color::Clear);
    row->CurrentBar = FillBar::AddFill(*current->GetGameObject(), "Fill", FillBar::FullColor);
  });
}

Ref<UpgradeCostPanel> BuildCostPanel(GameObject& object) {
  UiSurface::Window(object);
  auto panel = object.AddComponent<UpgradeCostPanel>();
  panel->RowPrefab = CompareRowPrefab();
  panel->RatingIconA = "target";
  panel->RatingIconB = "shield";
  UiArea rest = UiArea().Inset(Gap::Groups);
  panel->TitleText = Ui::Title(rest.CutTop(56).Add(object, "Title"), "Text");
  const UiArea steps = rest.CutBottom(200, Gap::Groups);
  GameObject& stats = rest.Add(object, "Stats");
  BoxLayout::Stack(stats, 0);
  panel->AboutText = Ui::Label(stats, "About");
  panel->AboutText->SetColor(UiSurface::QuietText);
  panel->PlaceText = Ui::HiddenLabel(stats, "Place");
  panel->PlaceText->SetColor(UiSurface::Main);
  panel->Columns = Ui::Child(stats, "Columns", [](GameObject& columns) {
    ItemUi::SetHeight(columns, 24);
    Ui::Span(*AddAtRight(columns, "Now", "upgradeNow")->GetGameObject(), {NowColumn.X, 0}, {NowColumn.Y, 1});
    Ui::Span(*AddAtRight(columns, "Next", "upgradeNext")->GetGameObject(), {NextColumn.X, 0}, {NextColumn.Y, 1});
  });
  const Ref<GameObject> rows = Ui::Column(stats, "Rows");
  rows->GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  panel->RowContainer = rows->GetTransform();
  GameObject& column = *Ui::Column(steps.Add(object, "Requirement"), "Steps");
  column.GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  column.GetComponent<VerticalLayoutGroup>()->SetChildAlignment(TextAnchor::LowerCenter);
  const auto add = [&](const Ref<Button>& button, std::string_view key, float height) {
    ItemUi::SetHeight(*button->GetGameObject(), height);
    return ShowCostOn<CostAmountView>(*button, key);
  };
  panel->UnlockArea = add(Ui::MakeMain(EntityEvents::AddButton<UpgradeWindowRequestMarketItemEvent>(column, "Unlock")),
                          "upgradeUnlock", 72);
  panel->PrimaryCostArea =
      add(Ui::MakeMain(EntityEvents::AddButton<UpgradeWindowUpgradePrimaryEvent>(column, "Primary")), "upgradeBuy", 72);
  panel->SecondaryCostArea =
      add(EntityEvents::AddButton<UpgradeWindowUpgradeSecondaryEvent>(column, "Secondary"), "upgradeBuy", 64);
  panel->MessageArea = Ui::Column(column, "Message");
  panel->MessageText = Ui::Label(*panel->MessageArea, "Text");
  panel->MessageText->SetAlignment(TextAnchor::MiddleCenter);
  EntityEvents::AddButton<PopupClosedEvent>(*panel->MessageArea, "FindPoints", "upgradeFindPoints");
  return panel;
}

Ref<AnimatedCounterText> AddBalance(GameObject& bar, std::string_view name, std::string_view icon, const Color& color) {
  const Ref<Button> button = ButtonLook::WithIcon(Ui::AddButton(bar, name), icon);
  button->GetComponent<Image>()->SetColor(Color::Clear);
  button->GetTransform()->Find("Icon")->GetComponent<Image>()->SetColor(color);
  auto counter = button->GetGameObject()->AddComponent<AnimatedCounterText>();
  counter->Text = counter->GetComponentInChildren<Text>(true);
  counter->Format = "{0:N0}";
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
  UiSurface::Page(object);
  object.AddComponent<CanvasGroup>();
  object.AddComponent<Animator>()->Controller = WindowClips();
  auto window = object.AddComponent<UpgradeDetailsPanel>();
  window->ItemViewPrefab = ItemSlotView::Prefab()->GetGameObject();
  UiArea rest;
  const UiArea bar = rest.CutTop(64, Gap::Groups);
  rest = rest.Inset(Gap::Edge, 0);
  rest.CutBottom(Gap::Edge);
  const UiArea costs = rest.CutRight(528, Gap::Groups);
  const auto [weapon, hull] = rest.CutTop(328, Gap::Inside).Halves(Gap::Groups);
  window->TripleA = BuildTriple(weapon.Add(object, "Weapon"), "upgradeWeaponRating", "turret");
  window->TripleB = BuildTriple(hull.Add(object, "Hull"), "upgradeHullRating", "hull");
  window->ItemList = BuildList(rest.Add(object, "List"));
  window->CostPanel = BuildCostPanel(costs.Add(object, "Costs"));
  GameObject& top = bar.Add(object, "Top");
  UiSurface::Window(top);
  UiArea buttons = UiArea().Inset(Gap::Edge, 0);
  buttons.CutLeft(288).Place(*Ui::Title(top, "Title", "upgradeModules")->GetGameObject());
  window->OwnerList = DropdownPopup::Build<ItemOwnerList>(buttons.CutLeft(400).Inset(0, Gap::Small).Add(top, "Owners"),
                                                          HolderRow::Prefab());
  GameObject& row = *AddLine(top, "Buttons");
  buttons.Place(row);
  row.GetComponent<HorizontalLayoutGroup>()->SetChildAlignment(TextAnchor::MiddleRight);
  window->PrimaryBalance = AddBalance(row, "Primary", "coin", UiSurface::Coins);
  window->SecondaryBalance = AddBalance(row, "Secondary", "gem", UiSurface::Gems);
  window->CloseButton = ButtonLook::WithIcon(Ui::AddButton(row, "Close", "upgradeClose"), "close");
  window->DropController = object.AddComponent<SlotDropController>();
  window->DropController->List = window->ItemList;
  window->DropController->PanelA = window->TripleA;
  window->DropController->PanelB = window->TripleB;
  window->DropController->DragOverlay = SlotDropController::BuildOverlay(object);
  Ui::OwnEntity(holder);
  holder.AddComponent<UpgradeWindowHolder>()->Window = window;
  return window;
}

}  // namespace game
