/*
 * Builds the object tree of the upgrade screen and holds the methods that fill it. Build creates
 * the tabs of both sides, the module columns and the details; CacheSlots, run from Awake, then
 * collects the columns, which AttachItemView, ClearSlots and FindViewById work on. SetItem stores
 * the item whose KindIndex decides the visible side, and ApplySide, SelectView and ShowStats read
 * it later. Views enter a column through AttachItemView, and SelectView decides which of them are
 * visible and which one is switched on.
 */
#include "menus/upgrades/screen/upgrade_screen.h"

#include <random>

#include "content/pictures/sprite_by_key_image.h"
#include "framework/entities/entity_internal.h"
#include "framework/entities/template_registry.h"
#include "framework/nodes/part_of.h"
#include "menus/items/item_ui.h"
#include "menus/items/item_view_model.h"
#include "menus/items/pending_purchase.h"
#include "menus/upgrades/currency_icons.h"
#include "menus/upgrades/level_captions.h"
#include "menus/upgrades/screen/slot_view_binding.h"
#include "menus/upgrades/screen/upgrade_progress_view.h"
#include "menus/upgrades/stats/stat_bars.h"
#include "menus/upgrades/upgrade_costs.h"
#include "menus/upgrades/upgrade_events.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/scroll_rect.h"
#include "platform/ui/toggle.h"
#include "ui/building/box_layout.h"
#include "ui/building/clicked_controls.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_ext.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/toggles.h"
#include "ui/gauges/busy_panel.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/tooltips/tooltip_trigger.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace game {
namespace {

constexpr int ModuleColumns = 3;

void SwitchOn(const ToggleRelay& relay) { relay.Toggle()->SetIsOn(true); }

// The caption is inset by 56, which leaves room for the icon that AddTab places at the left edge.
Ref<Toggle> AddSlotToggle(GameObject& side, std::string_view name) {
  Ref<Toggle> toggle;
  Ui::Child(side, name, [&](GameObject& object) {
    UiSurface::Control(object);
    toggle = ClickedControls::Add<Toggle>(object);
    const Ref<Text> words = Ui::Label(object, "Label");
    Ui::Inset(*words->GetGameObject(), 56, Gap::Inside);
    ControlLook::AddTo(object, {words});
  });
  return toggle;
}

Ref<GameObject> AddTab(GameObject& side, int index) {
  const Ref<Toggle> toggle = AddSlotToggle(side, FormatText("Slot{0}", index));
  GameObject& tab = *toggle->GetGameObject();
  tab.AddComponent<EntityBehaviour>();  // otherwise the tab's parts would be components of the screen's entity
  // Apply runs on every change of the toggle. ApplySide also calls it directly when the tab is
  // already on.
  toggle->OnValueChanged.Wire(tab.AddComponent<ToggleRelay>(), &ToggleRelay::Apply);
  tab.AddComponent<CanvasGroup>();
  auto panel = tab.AddComponent<BusyPanel>();
  // Look up the label before the note "Ready" is added below, because that note brings a second
  // text into the tab.
  panel->MainObject = panel->Caption = tab.GetComponentInChildren<Text>(true);
  panel->CaptionKey = {"upgradeSlotNumber"};
  panel->Spinner = ItemUi::WaitingSign(tab)->GetTransform();
  auto tooltip = tab.AddComponent<TooltipTrigger>();
  tooltip->TextKey = {"upgradeSlotChoose"};
  tooltip->SuppliedContentPrefab = UpgradeTooltipView::Prefab();
  tab.AddComponent<TooltipTriggerData>();
  tab.AddComponent<SlotIconView>()->Icon = Ui::Icon(tab, "Icon");
  Ui::Place(*tab.GetComponent<SlotIconView>()->Icon->GetGameObject(), {0, 0.5f}, {28, 0}, {32, 32});
  const Ref<Text> ready = Ui::Note(tab, "Ready", "upgradeCanUpgrade");
  ready->SetColor(UiSurface::Main);
  Ui::Span(*ready->GetGameObject(), {0.1f, 0}, {1, 0.35f});
  // The note starts hidden; SlotIndicator keeps the object so that it can be shown later.
  ready->GetGameObject()->SetActive(false);
  tab.AddComponent<SlotIndicator>()->Indicator = ready->GetGameObject();
  return Ref<GameObject>(&tab);
}

/// Adds the icon of the slot's price next to the lock.
Ref<CurrencyIconView> AddPriceIcon(GameObject& tab) {
  Ref<CurrencyIconView> price;
  Ui::Child(tab, "Price", [&](GameObject& object) {
    Ui::Place(object, {1, 1}, {-52, -20}, {24, 24});
    price = object.AddComponent<CurrencyIconView>();
    price->Icon = Ui::Icon(object, "Icon");
    price->ImageObject = price->Icon->GetGameObject();
    price->TintedGraphic = price->Icon->GetComponent<Graphic>();
    price->Placeholder = Ui::Hidden(object, "None");
  });
  return price;
}

// Appends three tabs to `screen.Tabs`, so the order of the calls decides their indices: the first
// side gets 0 to 2, the second 3 to 5. The screen must already have its CurrencyIconTable and its
// StatPanel, because both are used here without a check.
Ref<CanvasGroup> AddSide(UpgradeScreen& screen, GameObject& parent, std::string_view name, std::uint8_t kind) {
  Ref<GameObject> side = Ui::Row(parent, name);
  for (int i = 0; i < UpgradeScreen::TabsOfASide; ++i) {
    // The index counts across both sides and is also the key of the price icon in the table.
    const auto index = static_cast<std::uint8_t>(screen.Tabs.size());
    screen.Tabs.push_back(AddTab(*side, index));
    screen.GetComponent<CurrencyIconTable>()->Entries.push_back({index, AddPriceIcon(*screen.Tabs.back())});
  }
  GameObject& total =
      *EntityEvents::AddButton<UpgradeStatToggleTooltipEvent>(*side, "Total", "upgradeStats")->GetGameObject();
  // Each side has a KindUpgradeView and a TwoModeCaption. With entities of their own, they do not
  // meet on the screen's entity.
  Ui::OwnEntity(total);
  auto view = total.AddComponent<KindUpgradeView>();
  view->Kind = kind;
  view->Bar = AddSegmentedBar(total, "Bar");
  Ui::Span(*view->Bar->GetGameObject(), {0.1f, 0}, {0.9f, 0.4f});  // below the caption
  // This copies the reference, so the panel must exist by now; otherwise the pointer handlers of
  // the view would have no tooltip to hold open.
  view->Tooltip = screen.StatPanel;
  Ui::Add<TwoModeCaption>(*side, "Notice", [&](TwoModeCaption& notice) {
    Ui::OwnEntity(*notice.GetGameObject());
    notice.Group = kind;
    notice.Text = Ui::Label(*notice.GetGameObject(), "Text");
    notice.Text->SetColor(UiSurface::Main);
  });
  return side->AddComponent<CanvasGroup>();
}

void BuildButtons(UpgradeScreen& screen, GameObject& buttons) {
  constexpr float others = 56, main = 72;
  GameObject& mount = *EntityEvents::AddButton<UpgradeScreenSendPairEvent>(buttons, "Mount")->GetGameObject();
  mount.AddComponent<CanvasGroup>();
  // One button serves both directions. SendPair reads `ShowsFirst` to tell whether a click mounts
  // or removes the module.
  screen.MountButton = mount.AddComponent<LevelCaptionView>();
  screen.MountButton->CaptionA = {"upgradeMount"};
  screen.MountButton->CaptionB = {"upgradeUnmount"};
  screen.UnlockButton =
      Ui::MakeMain(EntityEvents::AddButton<UpgradeScreenUnlockEvent>(buttons, "Unlock", "upgradeObtain"))
          ->GetGameObject();
  screen.UnlockButton->AddComponent<PurchaseLock>();
  const Ref<GameObject> primary = ShowCostOn<RequirementView>(
      *Ui::MakeMain(EntityEvents::AddButton<UpgradeScreenUpgradePrimaryEvent>(buttons, "Primary")), "upgradeBuy");
  const Ref<GameObject> secondary = ShowCostOn<RequirementViewCompact>(
      *EntityEvents::AddButton<UpgradeScreenUpgradeSecondaryEvent>(buttons, "Secondary"), "upgradeBuy");
  secondary->GetComponent<RequirementViewCompact>()->LockedCaptionKey = {"upgradeFindPoints"};  // opens the crates
  // The heights add up to 56 + 72 + 56 = 184 of the 200 that BuildDetails reserves, which leaves
  // 16 for the two gaps. "Unlock" and "Primary" get the same area, so only one of them should be
  // visible at a time.
  UiArea rest;
  const UiArea first = rest.CutTop(others, Gap::Small), second = rest.CutTop(main, Gap::Small);
  first.Place(mount);
  for (const auto& part : {screen.UnlockButton, primary}) second.Place(*part);
  rest.CutTop(others).Place(*secondary);
}

void BuildDetails(UpgradeScreen& screen, GameObject& panel) {
  constexpr float buttons = 200;
  UiSurface::Window(panel);
  Ui::Column(panel, "Details", [&](GameObject& column) {
    UiArea().Inset(Gap::Inside).Place(column);
    // The children keep their own heights, so the free height goes to the stat bars, which get a
    // flexible height below. This holds the buttons at the lower end.
    column.GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
    screen.Icon = Ui::Icon(column, "Icon");
    ItemUi::SetHeight(*screen.Icon->GetGameObject(), 64);
    // ShowDetails finds this column as the parent of the name, so the title must stay a direct
    // child of it.
    screen.NameText = Ui::Title(column, "Name");
    screen.CurrentLevelText = Ui::Label(column, "Level");
    screen.SecondText = Ui::Label(column, "Description");
    screen.ThirdText = Ui::Label(column, "Kind");
    for (const auto& text : {screen.CurrentLevelText, screen.ThirdText}) text->SetColor(UiSurface::QuietText);
    const auto heads = StatBarHeads::AddTo(column, "Levels");
    screen.CurrentLevelLabel = heads.Current;
    screen.NextLevelLabel = heads.Next;
    screen.StatBars = AddStatBars(column);
    screen.StatBars->Container->GetGameObject()->AddComponent<LayoutElement>()->SetFlexibleHeight(1);
    // Without this, a module with few stats would have its bars spread over the whole stretched
    // container.
    screen.StatBars->Container->GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
    Ui::Child(column, "Buttons", [&](GameObject& area) {
      ItemUi::SetHeight(area, buttons);
      BuildButtons(screen, area);
    });
  });
}

}  // namespace

// The object stays hidden while its parts are added, since CacheSlots needs the finished columns
// and tabs. Several steps depend on earlier ones, as noted below.
Ref<UpgradeScreen> UpgradeScreen::Build(GameObject& parent) {
  GameObject& object = *Ui::Hidden(parent, "Upgrades", &Ui::OwnEntity);
  UiSurface::Page(object);
  auto screen = object.AddComponent<UpgradeScreen>();
  object.AddComponent<CurrencyIconTable>();
  screen->ItemViewPrefab = UpgradeProgressView::Prefab();
  UiArea rest = UiArea().Inset(Gap::Edge, Gap::Groups);
  // This is cut off first, so the details take the full height, and the title, tabs and columns
  // share the width that remains.
  const UiArea details = rest.CutRight(528, Gap::Groups);
  screen->TitleText = Ui::Title(rest.CutTop(40, Gap::Small).Add(object, "Title"), "Text");
  const UiArea sides = rest.CutTop(96, Gap::Groups);  // added last, because the open stats cover the other parts
  screen->CaptionText = Ui::Label(rest.CutTop(40).Add(object, "Caption"), "Text");
  screen->CaptionText->SetColor(UiSurface::QuietText);
  GameObject& modules = rest.Add(object, "Modules");
  GameObject& columns = *WidgetTree::BuildScrollView(modules)->Content->GetGameObject();
  modules.GetComponent<Image>()->SetColor(Color::Clear);
  // One group above all columns lets the player select a single module across them. AttachItemView
  // finds it by searching upwards from a column.
  columns.AddComponent<ToggleGroup>();
  columns.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
  const auto row = columns.AddComponent<HorizontalLayoutGroup>();
  row->SetSpacing(Gap::Inside);
  // The columns keep their width of 424 when ArrangeColumns takes one out of the layout; the
  // others move together instead of growing.
  row->SetChildForceExpandWidth(false);
  row->SetChildForceExpandHeight(false);
  for (int i = 0; i < ModuleColumns; ++i) {
    const Ref<GameObject> column = Ui::Column(columns, "Column");
    column->AddComponent<UpgradeScreenSlot>();
    BoxLayout::KeepWidth(*column, 424);
    column->GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  }
  BuildDetails(*screen, details.Add(object, "Module"));
  // This needs the `NameText` that BuildDetails has just set.
  screen->ShowDetails(false);
  GameObject& slots = sides.Add(object, "Sides");
  // The tabs of both sides share this group, so choosing a tab on one side switches off the tab on
  // the other.
  slots.AddComponent<ToggleGroup>();
  // The stats open below the button "Total", the fourth of five columns.
  screen->StatPanel = StatTooltip::Build(Ui::Area(slots, "Stats", {0.6f, 0}, {0.8f, 1}));
  screen->StatPanel->ItemSource = screen;
  // The weapon side must come first: ApplySide expects its tabs at 0 to 2 and those of the hull at
  // 3 to 5.
  screen->SideGroup0 = AddSide(*screen, slots, "Weapon", 1);
  screen->SideGroup1 = AddSide(*screen, slots, "Hull", 0);
  // The panel was created before the sides because AddSide stores it. Now it has to move behind
  // them in the order of children, to be drawn over the tabs.
  screen->StatPanel->GetTransform()->SetAsLastSibling();
  return screen;
}

// `true` includes hidden columns. The position of a column in `Slots` is the number that
// AttachItemView uses.
void UpgradeScreen::CacheSlots() {
  Slots = GetComponentsInChildren<UpgradeScreenSlot>(true);
  for (const Ref<GameObject>& tab : Tabs)
    tab->GetComponent<Toggle>()->SetGroup(tab->GetComponentInParent<ToggleGroup>());
}

// `model` must not be null. After the move only `Item` may be used, because the parameter is
// empty.
void UpgradeScreen::SetItem(std::shared_ptr<ItemModelAccessors> model) {
  Item = std::move(model);
  TitleText->SetContent(Item->Name());
  ApplySide();
}

void UpgradeScreen::ApplySide() {
  // `KindIndex` counts the other way round from the kind passed to AddSide: 0 stands for the
  // weapon here and 1 for the hull.
  SetGroupVisible(*SideGroup0, Item->KindIndex == 0);
  SetGroupVisible(*SideGroup1, Item->KindIndex == 1);
  // Takes the first tab of the side: 0 * 3 = 0 for the weapon, 1 * 3 = 3 for the hull.
  const auto tab = At(Tabs, Item->KindIndex * TabsOfASide)->GetComponent<ToggleRelay>();
  // Switching on a tab that is already on is no change, so the relay is applied directly to
  // refresh the screen for the new item.
  tab->Toggle()->IsOn() ? tab->Apply() : SwitchOn(*tab);
}

// The group stays active and is only made transparent. It must also stop taking clicks, because
// both sides lie in the same area.
void UpgradeScreen::SetGroupVisible(CanvasGroup& group, bool visible) {
  group.Interactable = group.BlocksRaycasts = visible;
  group.Alpha = visible ? 1 : 0;
}

Ref<UpgradeProgressView> UpgradeScreen::AttachItemView(IEntity& module) {
  // A slot number beyond the columns goes to the last one: with three columns, 4 becomes 2.
  // `Slots` must not be empty, or the upper bound would lie below the lower one.
  const auto& slot =
      At(Slots, std::clamp<std::ptrdiff_t>(PartOf<ItemSlotComponent>(module).Slot, 0, std::ssize(Slots) - 1));
  const auto view = Instantiate(ItemViewPrefab)->GetComponent<UpgradeProgressView>();
  view->GroupCode = PartOf<ItemGradeComponent>(module).Grade;
  ProgressViewSlots::AttachAndSort(*slot, *view);
  view->Relay()->Toggle()->SetGroup(slot->GetComponentInParent<ToggleGroup>());
  // The old view has to leave the entity before the new one is added, so that the entity has one
  // view. SelectView passes over views without an entity.
  if (auto* old = module.TryGetComponentOf<UpgradeProgressView>()) old->LeaveEntity();
  module.AddComponent(view);
  // The column may have been empty until now and thus left out of the layout.
  ArrangeColumns();
  return view;
}

void UpgradeScreen::ClearSlots() {
  for (const auto& slot : Slots) ProgressViewSlots::DestroyAll(*slot);
}

// Searches the columns in order and returns null if no view has this id.
Ref<UpgradeProgressView> UpgradeScreen::FindViewById(EntityId id) const {
  for (const auto& slot : Slots) {
    if (auto view = ProgressViewSlots::FindByItemId(*slot, id)) return view;
  }
  return nullptr;
}

// Shows the views of the current side and switches on one of them. A given id decides alone,
// whatever the group; if no view has it, nothing is switched on. With id 0 and group 1, views of
// the groups 0, 1, 1 and none selected, the first is skipped, the second is switched on, and the
// third is skipped because `isChosen` is now true.
void UpgradeScreen::SelectView(EntityId id, std::uint8_t group) {
  if (!Item) return;
  auto views = GetComponentsInChildren<UpgradeProgressView>(true);
  std::erase_if(views, [](const auto& view) { return !view->Entity; });
  // `SideCode` is 0 for hulls and 1 for weapons, the reverse of `KindIndex`: index 0 gives 1,
  // index 1 gives 0.
  auto isOfSide = [this](const auto& view) { return view->SideCode == 1 - Item->KindIndex; };
  // This is determined before the loop below shows hidden views; a toggle that was on but hidden
  // must not count as the selection.
  bool isChosen = std::any_of(views.begin(), views.end(), [&](const auto& view) {
    return view->GetGameObject()->ActiveSelf() && view->Relay()->Toggle()->IsOn() && view->GroupCode == group &&
           isOfSide(view);
  });
  for (const auto& view : views) {
    UiExt::SetActive(*view, isOfSide(view));
    if (!isOfSide(view)) view->Relay()->TurnOff();  // a toggle group ignores hidden toggles
  }
  for (const auto& view : views) {
    if (!isOfSide(view) || (id != 0 ? view->ItemId() != id : isChosen || view->GroupCode != group)) continue;
    SwitchOn(*view->Relay());
    isChosen = true;
  }
  // This must follow the loop that shows and hides views, since it counts the visible ones.
  ArrangeColumns();
  if (TutorialTrigger) TutorialTrigger->Activate();
}

/// Removes empty columns from the layout.
void UpgradeScreen::ArrangeColumns() const {
  for (const auto& slot : Slots) {
    // Unlike the searches in CacheSlots and SelectView, this one leaves out inactive views. A
    // column with only views of the other side therefore counts as empty.
    const bool isEmpty = slot->GetComponentsInChildren<UpgradeProgressView>().empty();
    slot->GetComponent<LayoutElement>()->SetIgnoreLayout(isEmpty);
  }
}

// Switches the whole column "Details", the parent of the name. The window behind it stays.
void UpgradeScreen::ShowDetails(bool isShown) { UiExt::SetActive(NameText->GetTransform()->Parent(), isShown); }

// Returns the text that is visible in the label, or an empty string for a negative level, so that
// SetCurrentLevel can repeat it below the name. Level 0 is shown.
std::string UpgradeScreen::ShowLevel(Text& label, std::int32_t level) const {
  label.SetContent(FormatText("{0} {1}", LevelWord.Text(), level));
  UiExt::SetActive(label, level >= 0);
  return level >= 0 ? label.Content() : "";
}

void UpgradeScreen::SetCurrentLevel(std::int32_t level) {
  CurrentLevelText->SetContent(ShowLevel(*CurrentLevelLabel, level));
}
void UpgradeScreen::SetNextLevel(std::int32_t level) { ShowLevel(*NextLevelLabel, level); }
void UpgradeScreen::SetCaption(bool first) { CaptionText->SetContent((first ? CaptionA : CaptionB).Text()); }
void UpgradeScreen::SetIcon(std::string_view key) { Icon->SetKey(key); }

void UpgradeScreen::ShowStats(float hullNow, float weaponNow, float hullNext, float weaponNext) {
  // `Item` must be set. Of the two pairs of values, only the one for the kind of the item is used.
  const bool isHull = Item->KindIndex == ItemModelAccessors::Hull;
  StatPanel->Show(Item, isHull ? hullNow : weaponNow, isHull ? hullNext : weaponNext);
}

void UpgradeScreen::InvokeCallback() {
  // The callback is copied before the call, so it may replace or clear `DeferredAction` while it
  // runs. An empty one is skipped.
  if (auto callback = DeferredAction) callback();
}

// Any value other than the two shown modes hides the text.
void TwoModeCaption::SetMode(int mode) {
  Mode = mode;
  const bool isShown = mode == CanObtain || mode == CanUpgrade;
  Text->SetContent("! " + (isShown ? (mode == CanObtain ? FirstKey : SecondKey).Text() : ""));
  UiExt::SetActive(*Text, isShown);
}

Color UpgradeScreenUtil::ColorForObject(const IEntity& entity) {
  // The id is the seed, which makes the colour repeatable. The cast keeps its lower 32 bits.
  std::mt19937 generator(static_cast<std::uint32_t>(entity.Id()));
  // Keeps the upper 24 of 32 bits and divides by 2^24, so the result is at least 0 and below 1.
  // For example, 0x80000000 becomes 0x800000, which gives 0.5. A float holds 24 bits exactly, so
  // nothing is rounded up to 1.
  auto draw = [&] { return static_cast<float>(generator() >> 8) / (1 << 24); };
  // The braces guarantee evaluation from left to right, so red, green and blue always get the same
  // draws.
  return {draw(), draw(), draw(), 1};
}

bool UpgradeScreenUtil::IsTemplateOf(IEntity& entity, const ClassInfo& templateType) {
  // An entity without a configuration or a template is of no template type, so the result is
  // false.
  const auto config = Internal(entity).Config();
  return config && config->Template && config->Template->TemplateType().Is(templateType);
}

}  // namespace game
