/*
 * Builds the panel that shows one module and keeps its widgets, its highlight and its entity in
 * agreement. OnAttach ties the view to an entity and LeaveEntity unties it. The setters depend on
 * each other: fullness follows from the points and the maximum, and the caption from the level and
 * fullness, so the level has to be set before the points. The remaining code searches and sorts
 * the views below an object, and asks for the module's tooltip when the pointer enters its view.
 */
#include "menus/upgrades/screen/upgrade_progress_view.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/engine/event_dispatch.h"
#include "menus/items/item_ui.h"
#include "menus/items/upgradable_item.h"
#include "menus/upgrades/level_captions.h"
#include "model/items/item_components.h"
#include "platform/machine/input.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/slider.h"
#include "platform/ui/text.h"
#include "platform/ui/toggle.h"
#include "services/boot/engine_access.h"
#include "services/boot/engine_state.h"
#include "ui/building/box_layout.h"
#include "ui/building/clicked_controls.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/toggle_events.h"
#include "ui/buttons/toggles.h"
#include "ui/gauges/fill_bar.h"
#include "ui/looks/ui_surface.h"
#include "ui/tooltips/tooltip_trigger.h"

namespace game {
namespace {

bool AreTooltipsBlocked() { return EventDispatch::ScheduleNew<PointerBlockQuery>().Blocked; }

}  // namespace

Ref<GameObject> UpgradeProgressView::Prefab() {
  return Ui::Prefab("UpgradeProgressView", [](GameObject& object) {
    auto view = object.AddComponent<UpgradeProgressView>();
    object.AddComponent<EntityBehaviour>();  // otherwise the view would be a component of the screen's entity
    object.AddComponent<CanvasGroup>();
    UiSurface::Control(object);
    // The relay works on its Model, which OnAttach sets and LeaveEntity clears, so the toggle
    // needs no link to the entity itself.
    ClickedControls::Add<Toggle>(object)->OnValueChanged.Wire(object.AddComponent<ToggleRelay>(), &ToggleRelay::Apply);
    auto tooltip = object.AddComponent<UpgradeHoverTooltip>();
    tooltip->AcceptsData = true;
    tooltip->ContentPrefab = UpgradeTooltipView::Prefab();
    ItemUi::SetHeight(object, 136);
    const auto addEdge = [&](std::string_view name, float width) {
      const Ref<Image> edge = Ui::Picture(object, name);
      edge->SetColor(UiSurface::Line);
      edge->GetRectTransform()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Left, 0, width);
      return edge->GetGameObject();
    };
    view->FirstStateObject = addEdge("Passive", 2);
    view->SecondStateObject = addEdge("Active", 6);
    view->Icon = Ui::Icon(object, "Icon");
    Ui::Place(*view->Icon->GetGameObject(), {0, 0.5f}, {48, 0}, {48, 48});
    view->Root = Ui::Column(object, "Texts", [&](GameObject& texts) {
      UiArea rest = UiArea().Inset(Gap::Inside);
      rest.CutLeft(56, Gap::Inside);  // space for the icon
      rest.Place(texts);
      texts.GetComponent<VerticalLayoutGroup>()->SetSpacing(0);
      // SetHighlighted needs this group and the caption's own one to keep the texts bright while
      // the rest is dimmed.
      texts.AddComponent<CanvasGroup>();
      view->NameText = Ui::Label(texts, "Name");
      Ref<GameObject> level = Ui::Row(texts, "Level");
      level->GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
      Ui::Note(*level, "Caption", "upgradeLevel");
      view->LevelText = Ui::Note(*level, "Number");
      Ref<GameObject> points = Ui::Row(texts, "Points");
      points->GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
      view->ProgressBar = FillBar::AddSlider(*points, "Bar");
      BoxLayout::TakeRest(*view->ProgressBar->GetGameObject());
      view->ProgressText = Ui::Note(*points, "Progress");
      view->CaptionText = Ui::Note(texts, "Caption");
      view->CaptionText->SetColor(UiSurface::Main);
      view->CaptionText->GetGameObject()->AddComponent<CanvasGroup>();
    });
    ControlLook::AddTo(object, {view->NameText});
  });
}

EntityId UpgradeProgressView::ItemId() const {
  auto* link = Entity ? Entity->TryGetComponentOf<ItemLinkComponent>() : nullptr;
  return link ? link->MarketId : 0;
}

Ref<ToggleRelay> UpgradeProgressView::Relay() const { return GetComponent<ToggleRelay>(); }

void UpgradeProgressView::SetIcon(std::string_view key) { Icon->SetKey(key); }
void UpgradeProgressView::SetItemName(std::string_view text) { NameText->SetContent(text); }

void UpgradeProgressView::SetOwnedState(bool first) {
  FirstStateObject->SetActive(first);
  SecondStateObject->SetActive(!first);
}

// Call SetProgress afterwards, as the caption is not updated here. A level of -1 is written as 0,
// and the view is then dimmed unless isFull remains from the last SetProgress.
void UpgradeProgressView::SetLevel(std::int32_t value) {
  level = value;
  LevelText->SetContent(FormatNumber(std::max(level, 0)));
  SetHighlighted(level > 0 || isFull);
}

void UpgradeProgressView::SetMaximum(std::int32_t value) {
  maximum = value;
  ProgressBar->SetMaxValue(static_cast<float>(maximum));
  // The text and the fullness depend on the maximum too, so the stored points are shown again.
  // SetMaxValue comes first, because the slider limits its value to the maximum.
  SetProgress(progress);
  UiExt::SetActive(*ProgressBar->GetTransform()->Parent(), maximum > 0);
}

void UpgradeProgressView::SetProgress(std::int32_t value) {
  progress = value;
  ProgressText->SetContent(UpgradableItemViewModel::PointsText(progress, maximum));
  ProgressBar->SetValue(static_cast<float>(progress));
  // Without the second condition 0 of 0 points would count as full.
  const bool full = progress >= maximum && maximum > 0;
  level > 0 ? ShowUpgradeCaption(full) : ShowObtainCaption(full);
}

// Dims the object through its CanvasGroup to DimAlpha, but the texts ignore that group and stay
// fully opaque, so the icon and the edges are what fades.
void UpgradeProgressView::SetHighlighted(bool on) {
  isHighlighted = on;
  GetComponent<CanvasGroup>()->Alpha = on ? 1 : DimAlpha;
  Root->GetComponent<CanvasGroup>()->IgnoreParentGroups = !on;
  CaptionText->GetComponent<CanvasGroup>()->IgnoreParentGroups = !on;
}

void UpgradeProgressView::ShowCaption(bool show, std::string_view text) {
  UiExt::SetActive(*CaptionText, show);
  CaptionText->SetContent(text);
  // A caption brightens a dimmed view, but hiding it does not dim the view again; SetLevel decides
  // that.
  if (show && !isHighlighted) SetHighlighted(true);
}

void UpgradeProgressView::OnAttach(IEntity& entity) { Relay()->Model = Entity = entity.Share(); }

void UpgradeProgressView::LeaveEntity() {
  // Entity is cleared first, so a second call, such as the one from OnDestroy after an explicit
  // call, has no entity left to change.
  const auto entity = std::exchange(Entity, nullptr);
  if (auto relay = Relay()) relay->Model = nullptr;
  // The components are left alone if the engine or the entity is gone, or if the entity already
  // has a different view, whose selection must not be lost.
  if (!entity || !EngineState::Exists() || !entity->IsAlive() ||
      entity->TryGetComponentOf<UpgradeProgressView>() != this)
    return;
  entity->RemoveComponentIfPresent<ToggleOnComponent>();
  entity->RemoveComponentOf<UpgradeProgressView>();
}

Ref<UpgradeProgressView> ProgressViewSlots::FindByItemId(const Component& root, EntityId id) {
  for (const auto& view : root.GetComponentsInChildren<UpgradeProgressView>(true)) {
    if (view->Entity && view->ItemId() == id) return view;
  }
  return nullptr;
}

int ProgressViewSlots::DestroyAll(const Component& root) {
  const auto views = root.GetComponentsInChildren<UpgradeProgressView>(true);
  for (const auto& view : views) {
    view->LeaveEntity();  // `Destroy` would do so later, but the screen can appear again in this frame
    // Destroy takes effect at the end of the frame, so the object is hidden now; SortInSlot then
    // skips it too, because it searches active objects.
    view->GetGameObject()->SetActive(false);
    Object::Destroy(view->GetGameObject());
  }
  return static_cast<int>(views.size());
}

int ProgressViewSlots::SortInSlot(const Component& slot) {
  const auto views = slot.GetComponentsInChildren<UpgradeProgressView>();
  for (const auto& view : views) {
    // Each match goes to the very front, so these views end up in reverse order: with the codes
    // A0, B1, C0 the result is C0, A0, B1.
    if (view->GroupCode == 0) view->GetTransform()->SetAsFirstSibling();
  }
  return static_cast<int>(views.size());
}

int ProgressViewSlots::AttachAndSort(const Component& slot, const UpgradeProgressView& view) {
  view.GetTransform()->SetParent(slot.GetTransform(), false);
  return SortInSlot(slot);
}

void UpgradeHoverTooltip::OnHover() {
  Hovered = true;
  const std::shared_ptr<IEntity> module = GetComponent<UpgradeProgressView>()->Entity;
  if (!AreTooltipsBlocked()) EngineAccess::SendEventToBoundEntity<TooltipRequestEvent>(module);
}

void UpgradeHoverTooltip::OnPointerExit(PointerEventData*) {
  const auto shared = TooltipPresenter::Instance();  // null if it was destroyed at the end of the scene
  // Hide is called if the pointer was over this view, so disabling another view does not close a
  // tooltip that belongs elsewhere. Hovered is cleared even without a presenter.
  if (std::exchange(Hovered, false) && shared) shared->Hide();
}

void UpgradeHoverTooltip::ShowAtMouse(const Boxed& content) {
  // Checked again, because a block can begin between the request and the arrival of the content.
  if (AreTooltipsBlocked()) return;
  TooltipPresenter::Instance()->ShowAt(Input::MousePosition(), content, AcceptsData ? ContentPrefab : nullptr, true);
}

}  // namespace game
