/*
 * Slides a row of tabs behind a masked window until the selected one is in place. `Build` creates
 * the objects and `Awake` connects the arrows; arrows and `SelectByValue` both end in `SelectTab`,
 * which stores the number, informs listeners and updates the arrows. `Update` only reads that
 * number and moves the container toward it. The tabs are looked up in the hierarchy on each use,
 * so no second list has to be kept in step.
 */
#include "ui/lists/tab_strip.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/nodes/part_of.h"
#include "framework/scene/entity_behaviour.h"
#include "model/items/item_components.h"
#include "platform/ui/linear_layout_group.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

constexpr float ArrowWidth = 40;

Ref<TabView> TabViewPrefab() {
  auto prefab = GameObject::Prefab("Tab", [](GameObject& object) {
    // The width of 400 equals the default `PageWidth`. `Update` moves by one `PageWidth` for each
    // tab, so the two must match.
    Ui::Place(object, {0.5f, 0.5f}, {}, {400, 60});
    object.AddComponent<EntityBehaviour>();  // so that the tab's components do not join the panel's entity
    auto tab = object.AddComponent<TabView>();
    tab->Label = Ui::Heading(object, "Label");
    Ui::Inset(*tab->Label->GetGameObject(), 64, Gap::Inside);
    tab->Icon = Ui::Icon(object, "Icon");
    Ui::Place(*tab->Icon->GetGameObject(), {0, 0.5f}, {32, 0}, {32, 32});
  });
  return prefab->GetComponent<TabView>();
}

}  // namespace

Ref<TabStrip> TabStrip::Build(GameObject& object) {
  auto strip = object.AddComponent<TabStrip>();
  strip->TabPrefab = TabViewPrefab();
  strip->PageOffset = 0;
  Ui::Child(object, "View", [&](GameObject& view) {
    Ui::Inset(view, ArrowWidth + Gap::Small, ArrowWidth + Gap::Small);
    UiSurface::Window(view);
    view.AddComponent<Mask>();
    strip->Container = WidgetTree::RectOf(Ui::Row(view, "Tabs", [](GameObject& tabs) {
      const auto row = tabs.GetComponent<HorizontalLayoutGroup>();
      row->SetSpacing(0);
      row->SetChildControlWidth(false);  // each tab keeps its own width
      row->SetChildForceExpandWidth(false);
    }));
  });
  strip->PreviousButton = ButtonLook::IconOnly(Ui::AddButton(object, "Previous"), "back");
  strip->NextButton = ButtonLook::IconOnly(Ui::AddButton(object, "Next"), "next");
  Ui::Place(*strip->PreviousButton->GetGameObject(), {0, 0.5f}, {ArrowWidth / 2, 0}, {ArrowWidth, 60});
  Ui::Place(*strip->NextButton->GetGameObject(), {1, 0.5f}, {-ArrowWidth / 2, 0}, {ArrowWidth, 60});
  return strip;
}

void TabStrip::Awake() {
  PreviousButton->OnClick.AddListener(this, &TabStrip::SelectPrevious);
  NextButton->OnClick.AddListener(this, &TabStrip::SelectNext);
}

// Neither selects the tab nor updates the arrows, so call `SelectTab` or `UpdateArrows` after the
// last tab is added.
Ref<TabView> TabStrip::AddTab(const IEntity& entity) {
  auto tab = Instantiate(TabPrefab, Container);
  UiExt::SetActive(tab, true);
  tab->Label->SetContent(PartOf<ItemTextComponent>(entity).Name + " " + TabSuffix.Text());
  tab->Icon->SetKey(PartOf<ItemIconComponent>(entity).Key);
  return tab;
}

void TabStrip::ClearTabs() { SceneObjectUtil::DestroyChildren(Container); }

// Tabs must exist first, since an empty strip ignores the call. The number must lie between 1 and
// `TabCount()`, because `CurrentTab` uses it as an index. Listeners already see the new
// `SelectedTab`, but the arrows change only after they return.
void TabStrip::SelectTab(int number) {
  if (TabCount() == 0) return;
  SelectedTab = number;
  SlidePaused = false;
  if (!OnTabSelected.IsEmpty()) OnTabSelected.Invoke(CurrentTab());
  UpdateArrows();
}

void TabStrip::SelectByValue(const IEntity* value) {
  auto tabs = Tabs();
  // A tab whose entity has expired compares as null, so a null value finds the first tab without a
  // live entity.
  auto found = std::find_if(tabs.begin(), tabs.end(), [&](auto& tab) { return tab->Value.lock().get() == value; });
  SelectTab(found == tabs.end() ? 1 : static_cast<int>(found - tabs.begin()) + 1);
}

// On the first of three tabs only the next arrow shows; with a single tab both are hidden.
void TabStrip::UpdateArrows() {
  UiExt::SetActive(PreviousButton, SelectedTab != 1);
  UiExt::SetActive(NextButton, SelectedTab != TabCount());
}

void TabStrip::Update() {
  if (SlidePaused) return;
  // With a page width of 400 and no offset, tab 3 has its target at -800. Each frame covers a
  // fraction of the remaining way, 2% at speed 1 and 0.02 s, so the slide slows down as it
  // arrives.
  float target = PageWidth * (1 - SelectedTab) - PageOffset;
  WidgetTree::SetX(Container, Mathf::Lerp(Container->AnchoredPosition().X, target, Time::DeltaTime() * SlideSpeed));
}

}  // namespace game
