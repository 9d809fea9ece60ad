/*
 * Builds and controls the module cards of the upgrade window and the slots that hold them.
 * `ItemSlotView` wraps an `UpgradeItemView` and keeps three facts, its model and whether it is
 * selected and available, from which `Refresh` derives the state that the animator shows. Pointer
 * events change the look for a moment or raise the click events, but do not select the card
 * themselves. `WindowSlot` reads its card from the `DropSlot`, so `Init` must come before the
 * methods that use the content. During an intro the slot is lifted onto a canvas of its own, and
 * `ResetPlacement` takes that back.
 */
#include "menus/upgrades/window/item_slot_view.h"

#include "menus/items/upgradable_item.h"
#include "menus/upgrades/upgrade_item_view.h"
#include "menus/upgrades/window/slot_drop_controller.h"
#include "platform/animation/animator.h"
#include "platform/ui/ui.h"
#include "ui/building/clicked_controls.h"
#include "ui/building/component_util.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/tooltips/tooltip.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {

namespace {

// These names are used both to build the card and to find its parts again in `CardClips`. The path
// must match the children that `Prefab` creates.
constexpr std::string_view Surface = "Icon/Frame", ChosenBar = "Chosen", ReadyMark = "Ready";

// Each state sets all three parts, the surface colour, the bar and the mark, so nothing is left
// over from the state before.
Controller CardClips() {
  using enum ItemSlotView::State;
  Controller clips;
  const auto add = [&](ItemSlotView::State state, const Color& surface) {
    clips.State(ToText(state))
        .When(ItemSlotView::StateParameter, static_cast<int>(state))
        .Write([=](GameObject& card, float) {
          card.GetTransform()->Find(Surface)->GetComponent<Image>()->SetColor(surface);
          card.GetTransform()->Find(ChosenBar)->GetGameObject()->SetActive(state == Pressed);
          card.GetTransform()->Find(ReadyMark)->GetGameObject()->SetActive(state == Upgradeable);
        });
  };
  add(Normal, UiSurface::Raised);
  add(Pressed, UiSurface::Raised);
  add(Hovered, UiSurface::Hovered);
  add(Upgradeable, UiSurface::Raised);
  return clips;
}

/// Animates the copy that follows the pointer during a drag.
Controller GhostClips() {
  Controller clips;
  clips.State("FromSlot");
  clips.State("FromCard", 0.1f).When(SlotDropController::CardDropFlag).Write(&CanvasGroup::Alpha, 1, 0.9f);
  return clips;
}
// The rest state writes nothing, so the surface keeps the look it was built with until the ghost
// parameter becomes 1.
Controller GhostSurfaceClips() {
  Controller clips;
  clips.State("Rest");
  clips.State("Dragged").When(SlotDropController::GhostStateParameter, 1).Write([](GameObject& surface, float) {
    surface.GetComponent<Image>()->SetColor(UiSurface::Hovered);
  });
  return clips;
}

}  // namespace

Ref<ItemSlotView> ItemSlotView::Prefab() {
  auto prefab = GameObject::Prefab("ItemSlotView", [](GameObject& object) {
    Ui::Fill(object);
    object.AddComponent<Image>()->SetColor(Color::Clear);  // invisible; receives the pointer on the whole card
    object.AddComponent<DragItem>();
    ClickedControls::Add(object);
    auto slot = object.AddComponent<ItemSlotView>();
    slot->ViewPrefab = UpgradeItemView::Prefab();
    slot->Animator = object.AddComponent<platform::Animator>();
    slot->Animator->Controller = CardClips();
    slot->Tooltip = object.AddComponent<TooltipSource>();
    slot->Tooltip->AcceptsData = true;
    Ui::Child(object, "Icon", [&](GameObject& icon) {
      icon.AddComponent<CanvasGroup>();
      icon.AddComponent<platform::Animator>()->Controller = GhostClips();
      Ui::Child(icon, "Frame", [](GameObject& frame) {
        // The frame must not catch the pointer, because the invisible image on the whole card
        // receives it.
        UiSurface::Control(frame)->RaycastTarget = false;
        frame.AddComponent<platform::Animator>()->Controller = GhostSurfaceClips();
      });
      slot->ViewHolder = Ui::Child(icon, "Holder")->GetTransform();
    });
    const Ref<Image> chosen = Ui::Picture(object, ChosenBar);
    chosen->SetColor(UiSurface::Main);
    chosen->GetRectTransform()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Bottom, 0, ControlLook::BarHeight);
    const Ref<SpriteByKeyImage> ready = WidgetTree::Sign(object, ReadyMark, "up", UiSurface::Main);
    Ui::Place(*ready->GetGameObject(), {1, 1}, {-20, -20}, {24, 24});
  });
  return prefab->GetComponent<ItemSlotView>();
}

// Does nothing from the second call on, so each method that needs the view can call it first.
void ItemSlotView::CreateView() {
  if (View) return;  // `Bind` can run before `Awake`
  auto view = Instantiate(ViewPrefab, ViewHolder);
  view->GetTransform()->SetLocalPosition({});
  View = view->GetComponent<UpgradeItemView>();
}

void ItemSlotView::Bind(std::shared_ptr<UpgradableItemViewModel> model) {
  Model = std::move(model);
  CreateView();
  // The view is given the id of the market item, and `OwnLevel` makes it take the level from the
  // model.
  View->Show(Model->Market().Id(), UpgradeItemView::OwnLevel, true, true);
  Refresh();
  Tooltip->SetData(Model);
}

// An unavailable card shows neither the upgrade mark nor the looks for hovering and pressing, but
// it still raises click events.
void ItemSlotView::SetAvailable(bool value) {
  Available = value;
  Refresh();
}

void ItemSlotView::SetSelected() {
  Selected = true;
  ShowPressed();
}

void ItemSlotView::ClearSelected() {
  Selected = false;
  Refresh();
}

void ItemSlotView::SetScale(float scale) {
  CreateView();
  View->GetTransform()->SetLocalScale(Vector3::One * scale);
}

void ItemSlotView::Show(State state) { Animator->SetInteger(StateParameter, static_cast<int>(state)); }

// A selected card looks pressed whatever else is true. The upgrade mark needs an available card
// with a model that can be upgraded, so a card without a model looks normal.
void ItemSlotView::Refresh() {
  Show(Selected ? State::Pressed : Available && Model && Model->CanUpgrade() ? State::Upgradeable : State::Normal);
}

void ItemSlotView::RefreshIfBound() {
  if (Model) Refresh();
}

// A double click raises `Clicked` for its first click and `DoubleClicked` for its second, so
// listeners of the second event must expect the first one before it.
void ItemSlotView::OnPointerClick(PointerEventData* data) {
  if (data->Button == PointerButton::Right || data->Dragging) return;  // the end of a drag is not a click
  (data->ClickCount > 1 ? DoubleClicked : Clicked).Invoke(this);
}

// Shows the pressed look without setting `Selected`, so the next `Refresh` takes it away unless
// the card has been selected by then.
void ItemSlotView::OnPointerDown(PointerEventData* data) {
  if (data->Button != PointerButton::Right && !Selected && Available) ShowPressed();
}

void ItemSlotView::OnPointerEnter(PointerEventData*) {
  if (!Selected && Available) ShowHover();
}

// Availability is not checked here, because the card may have lost it while the pointer was over
// it and must still drop the hovered look.
void ItemSlotView::OnPointerExit(PointerEventData*) {
  if (!Selected) Refresh();
}

void WindowSlot::Init() {
  Slot = GetComponent<DropSlot>();
  HideLooks();
}

void WindowSlot::HideLooks() {
  if (EmptyPlaceholder) EmptyPlaceholder->SetActive(false);
  if (ContentHolder) ContentHolder->SetActive(false);
}

// Null if the slot is empty or if its item is not a card.
Ref<ItemSlotView> WindowSlot::Content() const {
  auto item = Slot->Item();
  return item ? item->GetComponent<ItemSlotView>() : nullptr;
}

// Switches on the look for a filled or an empty slot, but does not switch off the other one, which
// is the work of `HideLooks`. The card in a shown slot becomes unavailable until `Clear`.
void WindowSlot::Show() {
  auto content = Content();
  if (auto look = content ? ContentHolder : EmptyPlaceholder) look->SetActive(true);
  if (content) content->SetAvailable(false);
}

// Resets only the looks and the availability. The item stays in the slot.
void WindowSlot::Clear() {
  HideLooks();
  if (auto content = Content()) content->SetAvailable(true);
}

void WindowSlot::PlaceChild(const Ref<ItemSlotView>& view) {
  auto rect = WidgetTree::RectOf(view);
  // The card's anchors are stretched, so a zero position and size difference make it fill its
  // parent exactly.
  rect->SetAnchoredPosition3D({});
  rect->SetSizeDelta({});
  view->SetScale(ScaleFactor);
}

void WindowSlot::AttachView(const Ref<ItemSlotView>& view) {
  view->GetTransform()->SetParent(GetTransform(), false);
  PlaceChild(view);
}

// Unlike `AttachView`, this leaves the parent alone, so the object must already be in its place.
void WindowSlot::AttachItemSlot(const Ref<GameObject>& object) {
  auto view = object->GetComponent<ItemSlotView>();
  PlaceChild(view);
  view->SetAvailable(true);
}

void WindowSlot::InheritShaderChannels(Canvas& canvas) {
  constexpr int UvNormalAndTangent = 1 | 8 | 16;
  auto parent = canvas.GetTransform()->Parent();
  // The search starts at the parent, because a search from the canvas itself would find that same
  // canvas.
  auto above = parent ? parent->GetComponentInParent<Canvas>() : nullptr;
  // Adds the needed bits (1, 8 and 16, together 25) to those of the canvas above. If that one has
  // 2, the result is 27.
  canvas.AdditionalShaderChannels = (above ? above->AdditionalShaderChannels : 0) | UvNormalAndTangent;
}

void WindowSlot::MakeTopCanvas(const Ref<GameObject>& object) {
  auto canvas = ComponentUtil::GetOrAdd<Canvas>(object);
  canvas->RenderMode = RenderMode::WorldSpace;
  canvas->OverrideSorting = true;
  canvas->SortingOrder = 30;
  InheritShaderChannels(*canvas);
  // A canvas of its own needs its own raycaster, or the pointer would not reach the graphics in
  // it.
  ComponentUtil::GetOrAdd<GraphicRaycaster>(object);
  auto group = ComponentUtil::GetOrAdd<CanvasGroup>(object);
  group->BlocksRaycasts = group->IgnoreParentGroups = true;
  group->Interactable = false;
}

void WindowSlot::StartIntro() {
  // A coroutine cannot be started on an inactive object.
  if (!TutorialOverlay::HoldLayout && GetGameObject()->ActiveInHierarchy()) StartCoroutine(LiftRoutine());
}

Routine WindowSlot::LiftRoutine() {
  co_await EndOfFrame();
  WidgetTree::SetZ(WidgetTree::RectOf(GetGameObject()), LiftDepth);
  MakeTopCanvas(GetGameObject());
}

void WindowSlot::ResetPlacement() {
  // Must come before the return below, or a lift that still waits for the end of the frame would
  // add the canvas after the reset.
  StopAllCoroutines();
  // Without a canvas the slot was not lifted, and there is nothing to undo.
  if (TutorialOverlay::HoldLayout || !GetComponent<Canvas>()) return;
  // Destroy the components now, because a new drag in this frame would add them again.
  DestroyImmediate(GetComponent<GraphicRaycaster>());
  // The raycaster depends on the canvas, so the canvas can go only after it.
  DestroyImmediate(GetComponent<Canvas>());
  DestroyImmediate(GetComponent<CanvasGroup>());
  WidgetTree::SetZ(WidgetTree::RectOf(GetGameObject()), 0);
}

}  // namespace game
