/*
 * Fills a view with a row for each item in a container, smallest stack first, and shows the
 * container's upgrade progress. Rows are built when a node has both view and data, destroyed when
 * it loses one, and rebuilt from nothing after a change of count, level, selection or ownership.
 * They come from the container's children and from linked models, which the system collects with a
 * request event that it answers itself.
 */
#include "ui/widgets/item_contents.h"

#include <algorithm>

#include "content/sprite_by_key_image.h"
#include "framework/injected.h"
#include "framework/system.h"
#include "menus/items/item_components.h"
#include "menus/items/item_events.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_text_format.h"
#include "menus/navigation/node_with.h"
#include "menus/navigation/upgrade_levels.h"
#include "menus/upgrades/module_components.h"
#include "platform/ui/text.h"
#include "ui/core/value_tweens.h"
#include "ui/widgets/selection_events.h"
#include "ui/widgets/widget_tree.h"

namespace game {
namespace {

class ItemContentsSystem : public EntityLookup {
 public:
  struct ViewNode : Node {
    Has<ItemContentsView> View;
    Has<ItemContentsData> Data;
  };
  using OwnedNode = NodeWith<OwnedMarker>;
  using EachView = Each<All<ViewNode>>;

  ItemContentsSystem() {
    On<&ItemContentsSystem::Show>();
    On<&ItemContentsSystem::Clear>();
    On<&ItemContentsSystem::AnswerRequest>();
    // Late: the models have taken the change in by then.
    OnLate<&ItemContentsSystem::Follow<ItemCountChangedEvent, Node>>();
    OnLate<&ItemContentsSystem::Follow<ItemLevelChangedEvent, Node>>();
    OnLate<&ItemContentsSystem::Follow<RowSelectedEvent, Node>>();
    OnLate<&ItemContentsSystem::Follow<ComponentAddedEvent, OwnedNode>>();
    OnLate<&ItemContentsSystem::Follow<ComponentRemovedEvent, OwnedNode>>();
  }

  void Show(ComponentAddedEvent&, ViewNode& node) { Refresh(node); }
  void Clear(ComponentRemovedEvent&, ViewNode& node) { ClearRows(*node.View); }
  template <class Event, class Item>
  void Follow(Event&, Item&, EachView node) {
    Refresh(*node);
  }

  // Offers the linked models of all containers except skins; ShowRows then picks those that belong
  // to its own container.
  void AnswerRequest(ContainedItemsRequestEvent& request, Node&) {
    for (auto& [id, model] : models->ViewModels) {
      auto* linked = dynamic_cast<LinkedItemViewModel*>(model.get());
      if (linked && linked->CategoryIndex != LinkedItemViewModel::Skin) request.Items.push_back(model);
    }
  }

 private:
  void Refresh(ViewNode& node) {
    ClearRows(*node.View);
    ShowRows(*node.View, *node.Data->Item, *node.Entity);
    ShowProgress(*node.Data->Item, *node.View);
  }

  static void ClearRows(ItemContentsView& view) {
    // The exchange empties the view's list first, so Rows holds no discarded row while the loop
    // runs.
    for (auto& row : std::exchange(view.Rows, {})) WidgetTree::Discard(row);
  }

  void ShowRows(ItemContentsView& view, const ItemModelAccessors& container, IEntity& target) {
    // A copy, since the additions, removals and sorting below must not change the container's own
    // list.
    ItemList items = container.Children;
    ContainedItemsRequestEvent request;
    // The answer has to be complete when this returns, because the next statement reads
    // request.Items.
    ScheduleEvent(request, target);
    std::ranges::copy_if(request.Items, std::back_inserter(items), [&](auto& item) {
      auto* linked = dynamic_cast<LinkedItemViewModel*>(item.get());
      // Parents are compared by address: the container must be the very model that the link points
      // to, not an equal one.
      return linked && linked->Parent().get() == &container;
    });
    // Stacks of 3, 0 and 1 become two rows, 1 before 3.
    std::erase_if(items, [](auto& item) { return item->StackCount() < 1; });
    SafeSort(items, &CompareByStackCount);
    for (auto& item : items) AddRow(view, *item);
  }

  static bool CompareByStackCount(const std::shared_ptr<ItemViewModel>& a, const std::shared_ptr<ItemViewModel>& b) {
    return a->StackCount() < b->StackCount();
  }

  static void AddRow(ItemContentsView& view, const ItemViewModel& item) {
    auto row = view.Rows.emplace_back(Object::Instantiate(view.RowTemplate, view.RowParent))
                   ->GetComponent<ItemContentRowView>();
    row->Title->SetContent(ItemTextFormat::CategoryName(&item.Market()) + " " + ItemTextFormat::DisplayName(item));
    row->Count->SetContent(item.IsCountable() ? FormatText("{0} {1}", view.CountText.Text(), item.StackCount())
                                              : view.NoCountText.Text());
    row->Icon->SetKey(item.Market().GetComponentOf<ItemIconComponent>().Key);
  }

  static void ShowProgress(const ItemModelAccessors& container, ItemContentsView& view) {
    if (!container.OwnedItem || !container.OwnedItem->HasComponentOf<ProgressComponent>()) return;
    view.GetGameObject()->SetActive(true);
    if (container.Level() == UpgradeLevels::Max) {
      // Starting from empty makes the bar visibly fill up even if it was full before.
      view.Progress->SetImmediate(0);
      view.Progress->AnimateTo(1);
      view.ProgressText->SetContent(view.MaxLevelText.Text());
      return;
    }
    auto done = static_cast<float>(container.Remaining());
    auto total =
        static_cast<float>(container.Component().Required) - static_cast<float>(container.Component().LevelStart);
    // With Required 300, LevelStart 100 and Remaining() 50, the total is 200 and the bar goes to
    // 0.25. A total of 0 would otherwise divide by zero.
    view.Progress->AnimateTo(total == 0 ? 0 : done / total);
    view.ProgressText->SetContent(FormatText("{0} / {1}", done, total));
  }

  static inline Injected<ItemModelProvider> models;
};
INSTALL("MenuScreensInstaller.Install", 500, ItemContentsSystem);

}  // namespace
}  // namespace game
