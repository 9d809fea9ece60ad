/*
 * Builds and fills a list of rows from entities. When a RowListComponent appears, the system sorts
 * the row entities that exist then and creates one view for each; when it is removed, the views
 * are destroyed. A label shows the key of the selected row, whichever of the two appears first. A
 * second small system sets panel groups back to their first panel.
 */
#include "extras/menus/lists/entity_row_list.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/system.h"
#include "platform/ui/linear_layout_group.h"
#include "services/scene/scene_object_util.h"
#include "ui/animation/animated_panel.h"
#include "ui/building/ui_tree.h"
#include "ui/lists/selection_events.h"

namespace game {

REGISTER(RowKeyComponent);
REGISTER(RowNameComponent);
REGISTER(RowIconComponent);
REGISTER(RowCountComponent);
REGISTER(RowDetailComponent);

void EntityRowView::SetNumber(std::int64_t number) { NumberText->SetContent(FormatText("#{0}", number)); }

void EntityRowView::SetCount(int count) {
  // The threshold hides the badge for 0 and for negative counts, and its text then keeps the old
  // content. A count of 15 shows "+15%".
  CountBadge->SetActive(count >= 1);
  if (count >= 1) CountText->SetContent(FormatText("+{0}%", count));
}

void EntityRowView::PrepareChild(const Ref<Component>& component) {
  // Only the first anchor found is changed, and a component without one is left alone.
  if (auto anchor = component->GetComponentInChildren<RowAnchor>()) {
    anchor->Mode = 6;
    anchor->Target = component;
  }
}

namespace {

// Runs while the prefab is built, not for each row. The layout group places the parts in the order
// they are created here, so moving a line moves its column.
void BuildRow(EntityRowView& row, GameObject& object) {
  object.AddComponent<HorizontalLayoutGroup>();
  row.NumberText = Ui::Label(object, "Number");
  row.Icon = Ui::Icon(object, "Icon");
  row.NameText = Ui::Label(object, "Name");
  row.DetailText = Ui::Label(object, "Detail");
  row.FlagPart = Ui::Child(object, "Flag");
  row.CountBadge = Ui::Child(object, "Badge");
  // The text is a child of the badge, so SetCount hides both by deactivating one object.
  row.CountText = Ui::Label(*row.CountBadge, "Count");
}

class EntityRowListSystem : public EntityLookup {
 public:
  using ListNode = NodeWith<RowListComponent>;
  using LabelNode = NodeWith<RowKeyLabel>;
  // An entity needs all five components to get a row; one that lacks its detail, for example, is
  // left out.
  struct RowNode : Node {
    Has<RowKeyComponent> Order;
    Has<RowNameComponent> Name;
    Has<RowIconComponent> Icon;
    Has<RowCountComponent> Count;
    Has<RowDetailComponent> Detail;
  };
  struct SelectedNode : Node {
    Has<RowKeyComponent> Order;
    Has<ListSelectedComponent> Selected;
  };

  EntityRowListSystem() {
    On<&EntityRowListSystem::OnBuildRows>();
    On<&EntityRowListSystem::OnClearRows>();
    On<&EntityRowListSystem::OnKeyText>();
    On<&EntityRowListSystem::OnKeyTextOfLabel>();
  }

  // Runs only when the list appears, so a row entity that arrives later does not add a view by
  // itself.
  void OnBuildRows(ComponentAddedEvent&, ListNode& list, All<NodeList<RowNode>> rows) {
    std::vector<RowNode*> sorted;
    for (RowNode& row : rows) sorted.push_back(&row);
    // Sorts pointers, so the nodes stay where they are. Keys 3, 1 and 2 give the rows "#1", "#2"
    // and "#3".
    SafeSort(sorted, [](RowNode* a, RowNode* b) { return a->Order->Key < b->Order->Key; });
    for (RowNode* row : sorted)
      FillRow(*Object::Instantiate(list.Its->RowPrefab, list.Its->Container)->GetComponent<EntityRowView>(), *row);
  }

  void OnClearRows(ComponentRemovedEvent&, ListNode& list) {
    // The container reference can be empty when the component goes away, and then there is nothing
    // to clear.
    if (list.Its->Container) SceneObjectUtil::DestroyChildren(list.Its->Container);
  }

  // Handles a selection made while labels exist. The text is set at that moment and does not
  // follow later changes of the key.
  void OnKeyText(ComponentAddedEvent&, SelectedNode& row, Each<All<LabelNode>> label) {
    label->Its->Label->SetContent(ToText(row.Order->Key));
  }
  // Handles the opposite order: the label appears when a row is already selected.
  void OnKeyTextOfLabel(ComponentAddedEvent&, LabelNode& label, All<SelectedNode> row) {
    label.Its->Label->SetContent(ToText(row->Order->Key));
  }

 private:
  static void FillRow(EntityRowView& view, const RowNode& row) {
    view.NameText->SetContent(row.Name->Name);
    view.Icon->SetKey(row.Icon->Key);
    view.SetCount(row.Count->Count);
    view.FlagPart->SetActive(row.Count->Flag);
    view.SetNumber(row.Order->Key);
    // The value comes before the unit, so 5 and "km" show as "5 km".
    view.DetailText->SetContent(FormatText("{0} {1}", row.Detail->Value, row.Detail->Unit));
    view.SetEntity(*row.Entity);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, EntityRowListSystem);

class RowChildResetSystem : public EntityLookup {
 public:
  RowChildResetSystem() { On<&RowChildResetSystem::OnNode>(); }

  void OnNode(ComponentAddedEvent&, NodeWith<RowPagesReset>& view) {
    // The view must have an AnimatedPanelGroup on itself or a child, since the result is used
    // unchecked.
    view.Its->GetComponentInChildren<AnimatedPanelGroup>()->ShowOnly(0);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, RowChildResetSystem);

}  // namespace

Ref<GameObject> EntityRowListPrefab() {
  return Ui::Prefab<RowListComponent>("EntityRows",
                                      [](RowListComponent& list, GameObject& object) {
                                        Ui::OwnEntity(object);
                                        // The row is a prefab of its own, which OnBuildRows copies
                                        // into Container for each entity.
                                        list.RowPrefab =
                                            Ui::Prefab<EntityRowView>("EntityRow", &BuildRow)->GetGameObject();
                                        list.Container = Ui::Column(object, "Rows")->GetTransform();
                                        object.AddComponent<RowKeyLabel>()->Label = Ui::Label(object, "Selected");
                                      })
      ->GetGameObject();
}

}  // namespace game
