/*
 * Fills the rows of a RowList with amounts from a component on the same entity, and turns on a
 * hint for containers that have ready content rows. When a list and its amounts are both present,
 * the rows are hidden, then filled from the top and shown again. Each filled row gets an event,
 * whose handler writes the label from the stored amount.
 */
#include "extras/menus/containers/container_amounts.h"

#include "extras/ui/lists/row_list.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "platform/ui/text.h"
#include "ui/gauges/loading_indicator.h"

namespace game {

REGISTER(ContentAmountLists);
REGISTER(ContentAmountTables);

namespace {

/// Fills a RowList with the amounts on the same entity.
class ContentAmountRowsSystem : public EntityLookup {
 public:
  template <class Amounts>
  struct ListNode : Node {
    Has<RowList> List;
    Has<Amounts> Its;
  };

  ContentAmountRowsSystem() {
    On<&ContentAmountRowsSystem::FillFromLists>();
    On<&ContentAmountRowsSystem::FillFromTables>();
    On<&ContentAmountRowsSystem::ShowAmount>();
  }

  void FillFromLists(ComponentAddedEvent&, ListNode<ContentAmountLists>& node) {
    Fill(*node.List, node.Its->Marked, node.Its->Indicated);
  }
  // The keys of the tables are dropped: the rows get only the amounts, in the order that Values()
  // gives.
  void FillFromTables(ComponentAddedEvent&, ListNode<ContentAmountTables>& node) {
    Fill(*node.List, node.Its->Marked.Values(), node.Its->Indicated.Values());
  }
  void ShowAmount(AmountRowFilledEvent&, NodeWith<AmountHolder>& row) {
    row.Its->Label->SetContent(FormatNumber(row.Its->Amount));
  }

 private:
  using Amounts = std::vector<std::int32_t>;

  void Fill(RowList& list, const Amounts& marked, const Amounts& indicated) {
    list.HideAll();
    // The inner call runs first and returns the next free row, where the indicated amounts begin.
    // With four rows, marked {5, 0, 2} and indicated {7}, rows 0 and 1 show 5 and 2, row 2 shows
    // 7, and row 3 stays hidden.
    FillRows(list, indicated, FillRows(list, marked, 0, true, false), false, true);
  }
  int FillRows(RowList& list, const Amounts& amounts, int next, bool mark, bool indicator) {
    for (std::int32_t amount : amounts) {
      // Zero and negative amounts take no row, and amounts beyond the last row are dropped.
      if (amount > 0 && next < std::ssize(list.Rows)) SetRow(list, amount, next++, mark, indicator);
    }
    return next;
  }
  void SetRow(RowList& list, std::int32_t amount, int index, bool mark, bool indicator) {
    Ref<GameObject> row = At(list.Rows, index)->GetGameObject();
    auto holder = row->GetComponent<AmountHolder>();
    // ShowAmount reads this value, so it must be set before the event below is scheduled.
    holder->Amount = amount;
    holder->Mark->SetActive(mark);
    row->GetComponent<LoadingIndicator>()->SetVisible(indicator);
    row->SetActive(true);
    NewEventOfType<AmountRowFilledEvent>().Attach(row->GetComponent<EntityBehaviour>()->Entity).Schedule();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ContentAmountRowsSystem);

class ContentsHintSystem : public EntityLookup {
 public:
  ContentsHintSystem() { On<&ContentsHintSystem::ShowHint>(); }

  void ShowHint(ComponentAddedEvent&, NodeWith<ContentsHintView>& view) {
    // Without the container the hint keeps its state, as it does for a container without ready
    // rows.
    if (!HasEntity(view.Its->ContainerId)) return;
    IEntity& container = GetEntityById(view.Its->ContainerId);
    if (!GroupNodesOfType<ContainerGroupComponent, NodeWith<ContentRowReadyMarker>>(container).empty())
      view.Its->SetHintActive(true);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ContentsHintSystem);

}  // namespace

void ContentsHintView::SetHintActive(bool isActive) {
  GetComponentInChildren<ContentsHint>(true)->GetGameObject()->SetActive(isActive);
}

}  // namespace game
