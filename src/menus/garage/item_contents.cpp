/*
 * Fills a panel with one row for each item that belongs to a hull or weapon, and a bar for that
 * part's progress. The part to show is held in an `ItemContentsData` on the view's entity: adding
 * it builds the rows, removing it clears them, and the item events that `Follow` listens to
 * rebuild them. Two such panels are placed in the vehicle overview, where `MountedContents` marks
 * them so that the system attaches the mounted hull to one and the mounted weapon to the other.
 * `Build` makes the objects and the row template that the system later clones.
 */
#include "menus/garage/item_contents.h"

#include <algorithm>

#include "content/pictures/sprite_by_key_image.h"
#include "framework/injected.h"
#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/garage/item_carousel_screen.h"
#include "menus/items/item_collections.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_text_format.h"
#include "menus/items/item_ui.h"
#include "menus/upgrades/upgrade_levels.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/items/module_components.h"
#include "platform/ui/ui.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/moving_bars.h"
#include "ui/lists/selection_events.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/numbers/number_text.h"

namespace game {
namespace {

/// On the same object as an `ItemContentsView` that shows the mounted hull or weapon.
class MountedContents : public Behaviour, public IComponent {
 public:
  bool OfHull = false;
  FIELDS(Behaviour, OfHull)
};

void AddMountedContents(MenuScene& scene) {
  for (bool ofHull : {true, false}) {
    // Both side objects are found by name and used without a null check, so they must already
    // exist in the screen when this part runs.
    const auto side =
        scene.Screen(ScreenState::VehicleOverview).GetTransform()->Find(ofHull ? "HullSide" : "WeaponSide");
    GameObject& area = *Ui::Child(*side->GetGameObject(), ofHull ? "HullContents" : "WeaponContents");
    ItemContentsView::Build(area);
    area.AddComponent<MountedContents>()->OfHull = ofHull;
  }
}
MENU_PART(510, AddMountedContents);

class ItemContentsSystem : public EntityLookup {
 public:
  struct ViewNode : Node {
    Has<ItemContentsView> View;
    Has<ItemContentsData> Data;
  };
  using OwnedNode = NodeWith<OwnedMarker>;
  // Matches an owned item once it carries `FlaggedMarker`, so `FollowMounted` runs when a hull or
  // weapon becomes the mounted one.
  struct MountedNode : OwnedItemNode {
    Has<FlaggedMarker> Mounted;
  };
  using EachView = Each<All<ViewNode>>;

  ItemContentsSystem() {
    On<&ItemContentsSystem::ChooseItem>();
    OnLate<&ItemContentsSystem::FollowMounted>();
    On<&ItemContentsSystem::Show>();
    On<&ItemContentsSystem::Clear>();
    On<&ItemContentsSystem::AnswerRequest>();
    OnLate<&ItemContentsSystem::Follow>();  // late, so that the models are up to date
  }

  // Gives a new panel its first part. Outside the menu there is no carousel, and a default item
  // that is null or of another type casts to null; in these cases no data is attached and the
  // panel has no rows until `FollowMounted` chooses a part.
  void ChooseItem(ComponentAddedEvent&, NodeWith<MountedContents>& view, All<NodeWith<ScreenStateManager>>) {
    const Ref<ItemCarouselScreen> items = ItemCarouselScreen::Instance();
    if (!items) return;
    const auto item =
        std::dynamic_pointer_cast<ItemModelAccessors>(view.Its->OfHull ? items->DefaultItemA : items->DefaultItemB);
    if (item) Choose(*view.Entity, item);
  }
  void FollowMounted(ComponentAddedEvent&, MountedNode& item, Each<All<NodeWith<MountedContents>>> view) {
    const auto part = std::dynamic_pointer_cast<ItemModelAccessors>(models->Find(item.Link->MarketId));
    if (!part || part->OwnedItem.get() != item.Entity) return;  // the item belongs to another player
    // Compares two booleans, so the hull panel takes only hulls and the other panel takes every
    // part that isn't a hull. A weapon gives false on the right, which matches the panel whose
    // `OfHull` is false.
    if (view->Its->OfHull == (part->KindIndex == ItemModelAccessors::Hull)) Choose(*view->Entity, part);
  }

  void Show(ComponentAddedEvent&, ViewNode& node) { Refresh(node); }
  void Clear(ComponentRemovedEvent&, ViewNode& node) { ClearRows(*node.View); }
  // Refreshes each view whatever item the event was about, because a change to a contained item
  // can alter the rows of the part that holds it.
  void Follow(AnyOf<When<ItemCountChangedEvent, Node>, When<ItemLevelChangedEvent, Node>, When<RowSelectedEvent, Node>,
                    When<ComponentAddedEvent, OwnedNode>, When<ComponentRemovedEvent, OwnedNode>>,
              EachView node) {
    Refresh(*node);
  }

  // Offers the linked items of all parts except skins. It doesn't look at who asks; `ShowRows`
  // picks out those of its own container.
  void AnswerRequest(ContainedItemsRequestEvent& request, Node&) {
    for (auto& [id, model] : models->ViewModels) {
      auto* linked = dynamic_cast<LinkedItemViewModel*>(model.get());
      if (linked && linked->CategoryIndex != LinkedItemViewModel::Skin) request.Items.push_back(model);
    }
  }

 private:
  // Replaces the component instead of assigning `Item`, since `Clear` and `Show` react to removal
  // and addition. An assignment alone would leave the old rows standing until one of the followed
  // events came.
  static void Choose(IEntity& view, const std::shared_ptr<ItemModelAccessors>& item) {
    view.RemoveComponentIfPresent<ItemContentsData>();
    view.AddComponentOf<ItemContentsData>([&](ItemContentsData& data) { data.Item = item; });
  }

  // Needs `Item` to be set, as it is dereferenced here. The rows are cleared first because
  // `AddRow` only appends; without that each refresh would repeat the list.
  void Refresh(ViewNode& node) {
    ClearRows(*node.View);
    ShowRows(*node.View, *node.Data->Item, *node.Entity);
    ShowProgress(*node.Data->Item, *node.View);
  }

  static void ClearRows(ItemContentsView& view) {
    // The exchange empties `Rows` before the first object is discarded, so the view never lists a
    // row that is already gone.
    for (auto& row : std::exchange(view.Rows, {})) SceneObjectUtil::Discard(row);
  }

  // Takes a copy of `Children`, so adding, erasing and sorting here leave the container's own list
  // as it is.
  void ShowRows(ItemContentsView& view, const ItemModelAccessors& container, IEntity& target) {
    ItemList items = container.Children;
    ContainedItemsRequestEvent request;
    // The request is a local that the handler fills by reference, and its items are read in the
    // very next step, so it has to be answered within this call.
    ScheduleEvent(request, target);
    // Parents are compared by address: an item is kept only if its parent is this very container
    // object, not merely a similar one.
    std::ranges::copy_if(request.Items, std::back_inserter(items), [&](auto& item) {
      auto* linked = dynamic_cast<LinkedItemViewModel*>(item.get());
      return linked && linked->Parent().get() == &container;
    });
    // Drops items of which there are none, then sorts the rest by rising count: counts of 5, 0 and
    // 1 become rows with 1 and 5.
    std::erase_if(items, [](auto& item) { return item->StackCount() < 1; });
    SafeSort(items, &CompareByStackCount);
    for (auto& item : items) AddRow(view, *item);
  }

  // Must stay a strict comparison: for equal counts it is false both ways, which sorting relies
  // on.
  static bool CompareByStackCount(const std::shared_ptr<ItemViewModel>& a, const std::shared_ptr<ItemViewModel>& b) {
    return a->StackCount() < b->StackCount();
  }

  static void AddRow(ItemContentsView& view, const ItemViewModel& item) {
    // The clone is stored in `Rows` as it is made, which is how `ClearRows` finds it later.
    auto row = view.Rows.emplace_back(Object::Instantiate(view.RowTemplate, view.RowParent))
                   ->GetComponent<ItemContentRowView>();
    row->Title->SetContent(
        ItemTextFormat::InCategory(ItemTextFormat::CategoryName(&item.Market()), ItemTextFormat::DisplayName(item)));
    // A countable item with a stack of 3 shows the count text followed by 3; one that can't be
    // counted shows the fixed text instead.
    row->Count->SetContent(item.IsCountable() ? FormatText("{0} {1}", view.CountText.Text(), item.StackCount())
                                              : view.NoCountText.Text());
    row->Icon->SetKey(PartOf<ItemIconComponent>(item.Market()).Key);
  }

  // Does nothing for a part that isn't owned or has no `ProgressComponent`, since there is no
  // progress to read.
  static void ShowProgress(const ItemModelAccessors& container, ItemContentsView& view) {
    if (!container.OwnedItem || !container.OwnedItem->HasComponentOf<ProgressComponent>()) return;
    view.GetGameObject()->SetActive(true);
    if (container.Level() == UpgradeLevels::Max) {
      // Starting from zero makes the bar run from empty to full at the top level, on each refresh,
      // rather than from wherever it stood.
      view.Progress->SetImmediate(0);
      view.Progress->AnimateTo(1);
      view.ProgressText->SetContent(view.MaxLevelText.Text());
      return;
    }
    const std::int32_t done = container.Remaining(), total = container.Component().Required;
    // The casts avoid integer division, which would give 0 for any part of the total: 30 of 120
    // gives 0.25. A total of 0 leaves the bar empty instead of dividing by zero.
    view.Progress->AnimateTo(total == 0 ? 0 : static_cast<float>(done) / static_cast<float>(total));
    view.ProgressText->SetContent(FormatText("{0} / {1}", NumberText::FormatInt(done), NumberText::FormatInt(total)));
  }

  static inline Injected<ItemModelProvider> models;
};
INSTALL("MenuScreensInstaller.Install", 500, ItemContentsSystem);

}  // namespace

Ref<ItemContentsView> ItemContentsView::Build(GameObject& object) {
  Ui::OwnEntity(object);
  auto view = object.AddComponent<ItemContentsView>();
  ItemUi::MakePanel(object);
  ItemUi::Line(object, "Top", [&](GameObject& line) {
    ItemUi::Caption(line, "Caption", "upgradePointsLeft");
    view->ProgressText = Ui::Label(line, "Progress");
  });
  GameObject& bar = *Ui::Child(object, "Bar");
  ItemUi::SetHeight(bar, Gap::Inside);
  view->Progress = bar.AddComponent<RevealPairTween>();
  view->Progress->AddParts(bar);
  const Ref<GameObject> rows = Ui::Column(object, "Rows");
  rows->GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  view->RowParent = rows->GetTransform();
  // `AddRow` uses the title, count and icon of each clone without checking them, so all three have
  // to be set on the template here.
  view->RowTemplate = Ui::Prefab("ContentRow", [](GameObject& root) {
    auto row = root.AddComponent<ItemContentRowView>();
    ItemUi::SetHeight(root, 32);
    Ui::Row(root, "Line", [&](GameObject& line) {
      line.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
      row->Icon = Ui::Icon(line, "Icon");
      row->Icon->GetGameObject()->AddComponent<LayoutElement>()->SetPreferredWidth(24);
      row->Title = Ui::Label(line, "Title");
      row->Title->SetLineBreaks(false);
      BoxLayout::KeepWidth(*row->Title->GetGameObject(), 0);  // the count gets its width first, the title the rest
      BoxLayout::TakeRest(*row->Title->GetGameObject());
      row->Count = Ui::Label(line, "Count");
      row->Count->SetColor(UiSurface::QuietText);
    });
  });
  return view;
}

}  // namespace game
