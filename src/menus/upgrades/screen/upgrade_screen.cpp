#include "menus/upgrades/screen/upgrade_screen.h"

#include <random>

#include "content/pictures/sprite_by_key_image.h"
#include "framework/entities/entity_builder.h"
#include "framework/entities/entity_internal.h"
#include "framework/entities/template_registry.h"
#include "menus/items/item_view_model.h"
#include "menus/upgrades/level_captions.h"
#include "menus/upgrades/screen/slot_view_binding.h"
#include "menus/upgrades/screen/upgrade_progress_view.h"
#include "menus/upgrades/stats/stat_bars.h"
#include "menus/upgrades/upgrade_costs.h"
#include "menus/upgrades/upgrade_events.h"
#include "platform/ui/canvas_group.h"
#include "ui/building/ui_ext.h"
#include "ui/buttons/send_on_click.h"
#include "ui/buttons/toggles.h"
#include "ui/gauges/busy_panel.h"
#include "ui/tooltips/tooltip_trigger.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace game {
namespace {

constexpr int ModuleColumns = 3;

void SwitchOn(const ToggleRelay& relay) { relay.Toggle()->SetIsOn(true); }

Ref<GameObject> AddTab(GameObject& side, int index) {
  const Ref<Toggle> toggle = Ui::Checkbox(side, FormatText("Slot{0}", index));
  GameObject& tab = *toggle->GetGameObject();
  tab.AddComponent<EntityBehaviour>();  // its parts belong to the slot's entity, not to the screen's
  toggle->OnValueChanged.Wire(tab.AddComponent<ToggleRelay>(), &ToggleRelay::Apply);
  tab.AddComponent<CanvasGroup>();
  auto panel = tab.AddComponent<BusyPanel>();
  panel->MainObject = panel->Caption = tab.GetComponentInChildren<Text>(true);
  panel->CaptionKey = {"upgradeSlotNumber"};
  panel->Spinner = Ui::Hidden(tab, "Spinner")->GetTransform();
  auto tooltip = tab.AddComponent<TooltipTrigger>();
  tooltip->TextKey = {"upgradeSlotEmpty"};
  tooltip->SuppliedContentPrefab = UpgradeTooltipView::Prefab();
  tab.AddComponent<TooltipTriggerData>();
  tab.AddComponent<SlotIconView>()->Icon = Ui::Icon(tab, "Icon");
  Ui::Place(*tab.GetComponent<SlotIconView>()->Icon->GetGameObject(), {0, 1}, {15, -15}, {30, 30});
  tab.AddComponent<SlotIndicator>()->Indicator = Ui::HiddenLabel(tab, "Ready", "upgradeCanUpgrade")->GetGameObject();
  return Ref<GameObject>(&tab);
}

Ref<CanvasGroup> AddSide(UpgradeScreen& screen, GameObject& parent, std::string_view name, std::uint8_t kind) {
  Ref<GameObject> side = Ui::Row(parent, name);
  for (int i = 0; i < UpgradeScreen::TabsOfASide; ++i)
    screen.Tabs.push_back(AddTab(*side, static_cast<int>(screen.Tabs.size())));
  GameObject& total =
      *EntityEvents::AddButton<UpgradeStatToggleTooltipEvent>(*side, "Total", "upgradeStats")->GetGameObject();
  Ui::OwnEntity(total);
  auto view = total.AddComponent<KindUpgradeView>();
  view->Kind = kind;
  view->Bar = AddSegmentedBar(total, "Bar");
  Ui::Span(*view->Bar->GetGameObject(), {0.05f, 0}, {0.95f, 0.4f});  // below the caption
  view->Tooltip = screen.StatPanel;
  Ui::Add<TwoModeCaption>(*side, "Notice", [&](TwoModeCaption& notice) {
    Ui::OwnEntity(*notice.GetGameObject());
    notice.Group = kind;
    notice.Text = Ui::Label(*notice.GetGameObject(), "Text");
  });
  return side->AddComponent<CanvasGroup>();
}

void BuildButtons(UpgradeScreen& screen, GameObject& row) {
  Ref<Text> mount = Ui::Label(row, "Mount");
  mount->RaycastTarget = true;
  mount->GetGameObject()->AddComponent<CanvasGroup>();
  SendOnClick<UpgradeScreenSendPairEvent>(*mount->GetGameObject());
  screen.MountButton = mount->GetGameObject()->AddComponent<LevelCaptionView>();
  screen.MountButton->CaptionA = {"upgradeMount"};
  screen.MountButton->CaptionB = {"upgradeUnmount"};
  screen.UnlockButton =
      EntityEvents::AddButton<UpgradeScreenUnlockEvent>(row, "Unlock", "upgradeObtain")->GetGameObject();
  ShowCostOn<RequirementView>(*EntityEvents::AddButton<UpgradeScreenUpgradePrimaryEvent>(row, "Primary"), "upgradeBuy");
  ShowCostOn<RequirementViewCompact>(*EntityEvents::AddButton<UpgradeScreenUpgradeSecondaryEvent>(row, "Secondary"),
                                     "upgradeBuy");
}

void BuildDetails(UpgradeScreen& screen, GameObject& column) {
  screen.Icon = Ui::Icon(column, "Icon");
  screen.NameText = Ui::Label(column, "Name");
  screen.CurrentLevelText = Ui::Label(column, "Level");
  screen.SecondText = Ui::Label(column, "Description");
  screen.ThirdText = Ui::Label(column, "Kind");
  Ref<GameObject> levels = Ui::Row(column, "Levels");
  screen.CurrentLevelLabel = Ui::Label(*levels, "Current");
  screen.NextLevelLabel = Ui::Label(*levels, "Next");
  screen.StatBars = AddStatBars(column);
  BuildButtons(screen, *Ui::Row(column, "Buttons"));
}

}  // namespace

Ref<UpgradeScreen> UpgradeScreen::Build(GameObject& parent) {
  GameObject& object = *Ui::Hidden(parent, "Upgrades", &Ui::OwnEntity);
  auto screen = object.AddComponent<UpgradeScreen>();
  screen->ItemViewPrefab = UpgradeProgressView::Prefab();
  screen->TitleText = Ui::Label(Ui::Area(object, "Title", {0.05f, 0.82f}, {0.5f, 0.88f}), "Text");
  screen->CaptionText = Ui::Label(Ui::Area(object, "Caption", {0.05f, 0.62f}, {0.5f, 0.68f}), "Text");
  Ui::Row(Ui::Area(object, "Modules", {0.05f, 0.15f}, {0.55f, 0.6f}), "Columns", [](GameObject& columns) {
    columns.AddComponent<ToggleGroup>();
    for (int i = 0; i < ModuleColumns; ++i) Ui::Column(columns, "Column")->AddComponent<UpgradeScreenSlot>();
  });
  BuildDetails(*screen, *Ui::Column(Ui::Area(object, "Module", {0.6f, 0.15f}, {0.98f, 0.88f}), "Details"));
  GameObject& sides = Ui::Area(object, "Sides", {0.05f, 0.7f}, {0.55f, 0.8f});
  sides.AddComponent<ToggleGroup>();
  screen->StatPanel = StatTooltip::Build(*Ui::Child(sides, "Stats"));
  screen->StatPanel->ItemSource = screen;
  screen->SideGroup0 = AddSide(*screen, sides, "Weapon", 1);
  screen->SideGroup1 = AddSide(*screen, sides, "Hull", 0);
  return screen;
}

void UpgradeScreen::CacheSlots() {
  Slots = GetComponentsInChildren<UpgradeScreenSlot>(true);
  for (const Ref<GameObject>& tab : Tabs)
    tab->GetComponent<Toggle>()->SetGroup(tab->GetComponentInParent<ToggleGroup>());
}

void UpgradeScreen::SetItem(std::shared_ptr<ItemModelAccessors> model) {
  Item = std::move(model);
  TitleText->SetContent(Item->Name());
  ApplySide();
}

void UpgradeScreen::ApplySide() {
  SetGroupVisible(*SideGroup0, Item->KindIndex == 0);
  SetGroupVisible(*SideGroup1, Item->KindIndex == 1);
  const auto tab = At(Tabs, Item->KindIndex * TabsOfASide)->GetComponent<ToggleRelay>();
  tab->Toggle()->IsOn() ? tab->Apply() : SwitchOn(*tab);
}

void UpgradeScreen::SetGroupVisible(CanvasGroup& group, bool visible) {
  group.Interactable = group.BlocksRaycasts = visible;
  group.Alpha = visible ? 1 : 0;
}

Ref<UpgradeProgressView> UpgradeScreen::AttachItemView(IEntity& module) {
  const auto& slot =
      At(Slots, std::clamp<std::ptrdiff_t>(module.GetComponentOf<ItemSlotComponent>().Slot, 0, std::ssize(Slots) - 1));
  const auto view = Instantiate(ItemViewPrefab)->GetComponent<UpgradeProgressView>();
  view->GroupCode = module.GetComponentOf<ItemGradeComponent>().Grade;
  ProgressViewSlots::AttachAndSort(*slot, *view);
  view->Relay()->Toggle()->SetGroup(slot->GetComponentInParent<ToggleGroup>());
  if (auto* old = module.TryGetComponentOf<UpgradeProgressView>()) old->LeaveEntity();
  module.AddComponent(view);
  return view;
}

void UpgradeScreen::ClearSlots() {
  for (const auto& slot : Slots) ProgressViewSlots::DestroyAll(*slot);
}

Ref<UpgradeProgressView> UpgradeScreen::FindViewById(EntityId id) const {
  for (const auto& slot : Slots) {
    if (auto view = ProgressViewSlots::FindByItemId(*slot, id)) return view;
  }
  return nullptr;
}

void UpgradeScreen::SelectView(EntityId id, std::uint8_t group) {
  if (!Item) return;
  auto views = GetComponentsInChildren<UpgradeProgressView>(true);
  std::erase_if(views, [](const auto& view) { return !view->Entity; });
  auto isOfSide = [this](const auto& view) { return view->SideCode == 1 - Item->KindIndex; };
  bool isChosen = std::any_of(views.begin(), views.end(), [&](const auto& view) {
    return view->GetGameObject()->ActiveSelf() && view->Relay()->Toggle()->IsOn() && view->GroupCode == group &&
           isOfSide(view);
  });
  for (const auto& view : views) {
    if (!isOfSide(view)) view->Relay()->TurnOff();  // hidden, its group would no longer do that
    UiExt::SetActive(*view, isOfSide(view));
  }
  for (const auto& view : views) {
    if (!isOfSide(view) || (id != 0 ? view->ItemId() != id : isChosen || view->GroupCode != group)) continue;
    SwitchOn(*view->Relay());
    isChosen = true;
  }
  if (TutorialTrigger) TutorialTrigger->Activate();
}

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
  const bool isHull = Item->KindIndex == ItemModelAccessors::Hull;
  StatPanel->Show(Item, isHull ? hullNow : weaponNow, isHull ? hullNext : weaponNext);
}

void UpgradeScreen::InvokeCallback() {
  if (auto callback = DeferredAction) callback();
}

void TwoModeCaption::SetMode(int mode) {
  Mode = mode;
  const bool isShown = mode == CanObtain || mode == CanUpgrade;
  Text->SetContent("! " + (isShown ? (mode == CanObtain ? FirstKey : SecondKey).Text() : ""));
  UiExt::SetActive(*Text, isShown);
}

Color UpgradeScreenUtil::ColorForObject(const IEntity& entity) {
  std::mt19937 generator(static_cast<std::uint32_t>(entity.Id()));
  auto draw = [&] { return static_cast<float>(generator() >> 8) / (1 << 24); };
  return {draw(), draw(), draw(), 1};
}

bool UpgradeScreenUtil::IsTemplateOf(IEntity& entity, const ClassInfo& templateType) {
  const auto config = Internal(entity).Config();
  return config && config->Template && config->Template->TemplateType().Is(templateType);
}

}  // namespace game
