/*
 * Connects the amounts of the savings members with the rows, bar, ring and buy button of the
 * panel. A change of gifts, members or rows sends PoolRefreshEvent to the members, and its
 * handlers recompute the display from the components. Amounts are obtained by sending request
 * events that handlers fill in before the sender reads them. Selecting a row draws a preview and
 * marks the row as previewed; confirming it replaces that marker with MarkedComponent, which
 * starts a gift or a price display. Rows and members find each other through the shared
 * PoolGroupComponent key.
 */
#include "menus/savings/savings_group.h"

#include <algorithm>

#include "account/notices/notice_cards.h"
#include "framework/nodes/latest_node.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/items/item_purchase_dialog.h"
#include "menus/items/pending_purchase.h"
#include "menus/savings/savings_views.h"
#include "model/items/item_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/selectable.h"
#include "platform/ui/text.h"
#include "ui/building/ui_ext.h"
#include "ui/buttons/slider_events.h"
#include "ui/gauges/radial_progress_view.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/entry_value_event.h"
#include "ui/lists/selection_events.h"
#include "ui/numbers/number_text.h"
#include "ui/text/localization.h"

namespace game {

REGISTER(PoolGroupComponent);
REGISTER(PoolMemberComponent);
REGISTER(OwnAmountComponent);
REGISTER(GoalComponent);
REGISTER(PoolRateComponent);
REGISTER(PoolNoGiftsMarker);
REGISTER(PoolRangeComponent);
REGISTER(PoolOfferComponent);
REGISTER(PoolClosedMarker);
REGISTER(PoolGiveEvent);

namespace {

struct PreviewAgainEvent : EcsEvent {};  // to a selected row, to update its preview

/// Keeps the panel of a savings group in step with its members.
class ContributionProgressSystem : public EntityLookup {
 public:
  struct MemberNode : Node {
    Has<PoolGroupComponent> Group;
    Has<NameTextComponent> Name;
    Has<PoolMemberComponent> Gifts;
    Has<GoalComponent> Goal;

    // Sums the gifts to others. An entry under the member's own id counts as 0, because that
    // amount does not leave the member.
    std::int64_t Given() const {
      std::int64_t sum = 0;
      for (const auto& [receiver, amount] : Gifts->Given) sum += receiver == Entity->Id() ? 0 : amount;
      return sum;
    }
  };
  struct SaverNode : MemberNode {
    Has<OwnAmountComponent> Own;
  };
  struct ViewerNode : SaverNode {
    Has<PoolRangeComponent> Range;
  };
  struct ClosedViewerNode : ViewerNode {
    Has<PoolClosedMarker> Closed;
  };
  struct RowNode : Node {
    Has<PoolGroupComponent> Group;
    Has<ProgressEntryView> View;
  };
  struct ConfirmedRowNode : RowNode {
    Has<MarkedComponent> Confirmed;
  };
  using PanelNode = NodeWith<SavingsPanel>;
  using OfferNode = NodeWith<PoolOfferComponent>;
  using Offers = All<NodeList<OfferNode>>;
  using Panel = All<PanelNode>;
  using Members = All<NodeList<MemberNode>>;
  using Rows = All<NodeList<RowNode>>;
  using OwnRows = Joined<PoolGroupComponent, NodeList<RowNode>>;  // a list, because two members can name the same group

  ContributionProgressSystem() {
    On<&ContributionProgressSystem::AnswerContributions>();
    On<&ContributionProgressSystem::AnswerGoal>();
    On<&ContributionProgressSystem::AnswerCurrentAmount>();
    On<&ContributionProgressSystem::AnswerSurplus>();
    On<&ContributionProgressSystem::AnswerExchange>();
    On<&ContributionProgressSystem::RefreshBar>();
    On<&ContributionProgressSystem::ShowRow>();
    On<&ContributionProgressSystem::RefreshAll>();
    On<&ContributionProgressSystem::AddRow>();
    On<&ContributionProgressSystem::AddRows>();
    On<&ContributionProgressSystem::RemoveRow>();
    On<&ContributionProgressSystem::RemoveRows>();
    // Late, so that ShowRow has updated IsComplete for the same event before the rows are counted.
    OnLate<&ContributionProgressSystem::CountCompleted>();
    On<&ContributionProgressSystem::ClearSelections>();
    On<&ContributionProgressSystem::PreviewTransfer>();
    // Late, so that RefreshBar has first written the new amounts, over which the preview is then
    // drawn again.
    OnLate<&ContributionProgressSystem::PreviewAgain>();
    On<&ContributionProgressSystem::ForgetCost>();
    On<&ContributionProgressSystem::KeepUnselected>();
    On<&ContributionProgressSystem::Transfer>();
    On<&ContributionProgressSystem::Buy>();
    On<&ContributionProgressSystem::SwitchOn>();
    On<&ContributionProgressSystem::SwitchOff>();
    On<&ContributionProgressSystem::SwitchByViewer>();
    On<&ContributionProgressSystem::GateButton>();
    On<&ContributionProgressSystem::OpenButton>();
    OnLate<&ContributionProgressSystem::LockButton>();  // late, because a closed membership also runs `OpenButton`
    On<&ContributionProgressSystem::ShowPrice>();
    On<&ContributionProgressSystem::ShowRoom>();
    On<&ContributionProgressSystem::HidePrice>();
  }

  // Gifts are stored with the giver, so the receiver's total is found by looking up its id in the
  // map of each other member. The handler adds to the request, which therefore has to start at 0.
  void AnswerContributions(ContributionRequest& request, MemberNode& member, Members members) {
    for (MemberNode& other : members) {
      const std::int64_t* gift = other.Gifts->Given.Find(member.Entity->Id());
      if (!gift || other.Entity == member.Entity) continue;
      request.Names.push_back(other.Name->Text);
      request.Total += *gift;
    }
  }
  void AnswerGoal(GoalAmountRequest& request, MemberNode& member) { request.Value += member.Goal->Amount; }
  // Capped at the goal: with a goal of 100, 80 of its own and 30 received, the answer is 100.
  // Gifts to others are not subtracted here.
  void AnswerCurrentAmount(CurrentAmountRequest& request, SaverNode& member) {
    request.Value += Smaller(member.Goal->Amount, member.Own->Amount + Received(member));
  }
  // Received gifts do not count, so they cannot be passed on: 150 of its own, 20 given and a goal
  // of 100 leave 30. The result is negative while the member's own goal is not covered.
  void AnswerSurplus(SurplusRequest& request, SaverNode& member) {
    request.Value = member.Own->Amount - member.Given() - member.Goal->Amount;
  }
  // Rounds up to a whole price: an amount of 10 with Multiplier 3 and Divisor 4 costs 7.5, so 8.
  // If the asked entity has no rate, Result keeps its 0.
  void AnswerExchange(ExchangeRequest& request, NodeWith<PoolRateComponent>& rate) {
    request.Result =
        TruncToInt64(std::ceil(static_cast<double>(request.Amount) * rate.Its->Multiplier / rate.Its->Divisor));
  }

  // Init also drops a preview, which is why PoolChangedEvent runs this handler too. With 150
  // owned, 10 received and 20 given, the bar shows 140 of Most.
  void RefreshBar(AnyOf<PoolRefreshEvent, PoolChangedEvent>, ViewerNode& viewer, Panel panel) {
    panel->Its->Bar->Init(viewer.Own->Amount + Received(viewer) - viewer.Given(), viewer.Range->Most);
    ShowOwnShare(*panel->Its->Ring, viewer);
  }

  // A member without OwnAmountComponent shows 0 even after receiving gifts, but its contributors
  // are still listed.
  void ShowRow(PoolRefreshEvent&, MemberNode& member, Self<Optional<NodeWith<OwnAmountComponent>>> own, OwnRows rows) {
    ContributionRequest received;
    ScheduleEventOnNode(received, member);
    for (RowNode& row : rows) {
      row.View->SetProgress(member.Name->Text, own ? own->Its->Amount + received.Total : 0, member.Goal->Amount);
      row.View->SetContributors(received.Total, received.Names);
    }
  }

  /// Refreshes all members, because a gift of one member changes the amounts of others.
  void RefreshAll(EntryValueEvent&, MemberNode&, Members members) { RefreshLater(members); }

  void CountCompleted(PoolRefreshEvent&, MemberNode&, Rows rows, Panel panel) {
    const auto done = std::count_if(rows.begin(), rows.end(), [](RowNode& row) { return row.View->IsComplete; });
    panel->Its->Completion->SetCount(static_cast<int>(done), static_cast<int>(rows.size()));
  }

  // Serves a member that appears while the panel exists; AddRows serves members that are already
  // there when the panel appears.
  void AddRow(ComponentAddedEvent&, MemberNode& member, Panel panel, Members members) {
    CreateRow(*panel->Its, member);
    RefreshLater(members);
  }
  void AddRows(ComponentAddedEvent&, PanelNode& panel, Members members) {
    for (MemberNode& member : members) CreateRow(*panel.Its, member);
    RefreshLater(members);
  }
  // Removes just one row, because another member with the same group key may still need its own.
  // The others are refreshed since the gifts of the removed member no longer count.
  void RemoveRow(ComponentRemovedEvent&, MemberNode&, OwnRows rows, Panel panel, Members members) {
    if (RowNode* row = LatestOf(rows)) panel->Its->List->RemoveRow(&*row->View);
    RefreshLater(members);
  }
  void RemoveRows(ComponentRemovedEvent&, PanelNode& panel) {
    // The list or its container may already be gone when the panel is taken down.
    if (panel.Its->List && panel.Its->List->Container) panel.Its->List->Clear();
  }

  void ClearSelections(PoolClearSelectionEvent&, Node&, Each<All<RowNode>> row) { row->View->ClearSelection(); }

  // Previews what the selected row's member lacks, either as a gift from the player's surplus or
  // as an amount to buy. It also runs on deselection, when only the reset of the bar takes effect.
  void PreviewTransfer(AnyOf<SliderValueEvent, RowSelectedEvent, PreviewAgainEvent>, RowNode& row,
                       Joined<PoolGroupComponent, NodeList<SaverNode>> targets, All<ViewerNode> viewer, Panel panel) {
    const std::int64_t goal = Ask<GoalAmountRequest>(*viewer), surplus = Ask<SurplusRequest>(*viewer);
    RadialProgressView& ring = *panel->Its->Ring;
    // Comes before the early returns so that deselecting a row restores the bar, and before the
    // preview, which it would otherwise erase.
    ScheduleEventOfTypeOnNode<PoolChangedEvent>(*viewer);
    SaverNode* target = LatestOf(targets);
    if (!target || !row.View->IsSelected()) return;

    // What the member still lacks: a goal of 100 with 60 owned and 10 received leaves 30. If the
    // player's surplus is 20, the gift is cut to 20; with no surplus, the full 30 is shown as an
    // amount to buy.
    std::int64_t amount = target->Goal->Amount - target->Own->Amount - Received(*target);
    // A member whose goal is reached needs nothing, so its row does not stay selected.
    if (amount <= 0) return row.View->ClearSelection();
    const bool canGive = !target->Entity->HasComponentOf<PoolNoGiftsMarker>() && surplus > 0;
    if (canGive) amount = Smaller(amount, surplus);
    row.View->SetInfo(amount, !canGive);
    canGive ? panel->Its->Bar->PreviewDecrease(amount) : panel->Its->Bar->Add(amount);
    // Measured against the player's own goal, not the receiver's: 20 of a goal of 200 gives 0.1.
    ring.Target2 = DualSliderBar::ShareOf(amount, goal);
    // Without this marker, ProgressEntryView::Confirm does nothing, so a row can be confirmed only
    // after its preview.
    row.Entity->AddComponentIfAbsent<PoolPreviewedMarker>();
  }

  /// Updates the preview of the selected row after amounts have changed.
  void PreviewAgain(PoolRefreshEvent&, ViewerNode&, Each<All<RowNode>> row) {
    if (row->View->IsSelected()) ScheduleEventOfTypeOnNode<PreviewAgainEvent>(*row);
  }

  /// Hides the cost of the previous selection.
  void ForgetCost(RowSelectedEvent&, RowNode&, Panel panel) {
    UiExt::SetActive(*panel->Its->GetComponentInChildren<PluralCountLabel>(true), false);
  }

  /// Clears the selection if the player is not a member, because only members can give.
  void KeepUnselected(RowSelectedEvent&, RowNode& row, All<Optional<ViewerNode>> viewer) {
    if (!viewer) row.View->ClearSelection();
  }

  // Runs when ProgressEntryView::Confirm has added MarkedComponent to the row. In info mode it
  // shows a price, otherwise it sends the gift.
  void Transfer(ComponentAddedEvent&, ConfirmedRowNode& row, Joined<PoolGroupComponent, NodeList<MemberNode>> members,
                All<NodeWith<CurrentUserComponent>> user, Panel panel, All<Optional<ViewerNode>> viewer) {
    if (viewer) ScheduleEventOfTypeOnNode<PoolChangedEvent>(*viewer);  // resets the bar, which still shows the preview
    const MemberNode* member = LatestOf(members);
    if (!member) return;
    // Clears the flag, the text and the preview marker but keeps InfoMode and InfoCount, which are
    // read next.
    row.View->ClearSelection();
    if (row.View->InfoMode) {
      ExchangeRequest exchange;
      exchange.Amount = row.View->InfoCount;
      ScheduleEventOnNode(exchange, *member);
      panel->Its->GetComponentInChildren<PluralCountLabel>(true)->SetCount(exchange.Amount, exchange.Result);
    } else {
      PoolGiveEvent give;
      // The event names only the receiver; the previewed amount is not sent along.
      give.Member = member->Entity->Id();
      ScheduleEventOnNode(give, *user);
    }
    // The marker has to go, because the next confirmation is noticed only when it is added again.
    row.Entity->RemoveComponentOf<MarkedComponent>();
  }

  void Buy(ContributionProgressBuyEvent&, PanelNode&, Offers offers, All<NodeWith<CurrentUserComponent>> user) {
    const OfferNode* offer = LatestOf(offers);
    if (!offer) return;
    const auto* gems = user->Entity->TryGetComponentOf<SecondaryBalanceComponent>();
    // A balance equal to the price is enough. If the user has no balance component, the check is
    // skipped and the purchase event is sent.
    if (gems && gems->Amount < offer->Its->Price)
      return ItemPurchaseDialog::Find()->ShowSecondaryShortfall(offer->Its->Price);
    PurchaseItemSecondaryEvent purchase;
    purchase.Quantity = offer->Its->Quantity;
    purchase.Price = offer->Its->Price;
    ScheduleEventOnNode(purchase, *offer);
  }

  void SwitchOn(ComponentAddedEvent&, ViewerNode&, Panel panel) { panel->Its->Completion->SetState(true); }
  void SwitchOff(ComponentRemovedEvent&, ViewerNode&, Panel panel) { panel->Its->Completion->SetState(false); }
  // Covers a panel that opens after the membership began, for which SwitchOn has already run.
  void SwitchByViewer(ComponentAddedEvent&, PanelNode& panel, All<Optional<ViewerNode>> viewer) {
    panel.Its->Completion->SetState(static_cast<bool>(viewer));
  }

  // The button needs a player who is a member and whose membership is not closed. Each trigger can
  // change one of these conditions or follows a selection, so the state is computed afresh instead
  // of being toggled.
  void GateButton(AnyOf<When<ComponentAddedEvent, PanelNode>, When<ComponentAddedEvent, ViewerNode>,
                        When<ComponentAddedEvent, ClosedViewerNode>, When<RowSelectedEvent, RowNode>>,
                  Panel panel, All<Optional<ViewerNode>> viewer) {
    panel->Its->BuyButton->SetInteractable(viewer && !viewer->Entity->HasComponentOf<PoolClosedMarker>());
  }
  void OpenButton(ComponentRemovedEvent&, ClosedViewerNode&, Panel panel) {
    panel->Its->BuyButton->SetInteractable(true);
  }
  /// Disables all actions when the player's membership ends.
  void LockButton(ComponentRemovedEvent&, ViewerNode&, Panel panel, Rows rows) {
    panel->Its->BuyButton->SetInteractable(false);
    for (RowNode& row : rows) row.View->ClearSelection();
  }

  /// Shows the price of the latest offer. Without an offer, the button is hidden.
  void ShowPrice(ComponentAddedEvent&, AnyOf<PanelNode, OfferNode>, Panel panel, Offers offers) {
    WritePrice(*panel->Its, LatestOf(offers));
  }
  // The offer is unchanged here, but new amounts can decide whether it still fits.
  void ShowRoom(PoolRefreshEvent&, ViewerNode&, Panel panel, Offers offers) {
    WritePrice(*panel->Its, LatestOf(offers));
  }
  void HidePrice(ComponentRemovedEvent&, OfferNode& gone, Panel panel, Offers offers) {
    // The removed offer is passed along to be left out, so that an older offer, if there is one,
    // takes its place.
    WritePrice(*panel->Its, LatestOf(offers, &gone));
  }

 private:
  // Writes the button for the given offer, or hides it for null. Subject is set in both cases, so
  // the lock does not keep pointing to an offer that is gone.
  void WritePrice(const SavingsPanel& panel, const OfferNode* offer) {
    UiExt::SetActive(panel.BuyButton, offer != nullptr);
    panel.BuyButton->GetComponent<PurchaseLock>()->Subject = offer ? offer->Entity->Share() : nullptr;
    if (!offer) return;
    bool hasRoom = true;
    for (const ViewerNode& viewer : NodesOfType<ViewerNode>())
      hasRoom = viewer.Own->Amount + offer->Its->Quantity <= viewer.Range->Most;
    // This switch is separate from SetInteractable in GateButton, so neither handler overwrites
    // the other's decision. With 90 owned, a quantity of 10 and a limit of 100, the offer just
    // fits; with 91 it does not. Without a member of the player, hasRoom stays true.
    panel.BuyButton->GetComponent<CanvasGroup>()->Interactable = hasRoom;
    panel.BuyButton->GetComponentInChildren<Text>(true)->SetContent(
        FormatText(Localization::Get(hasRoom ? "savingsBuyFor" : "savingsNoRoom"),
                   NumberText::FormatInt(offer->Its->Quantity), NumberText::FormatInt(offer->Its->Price)));
  }

  // Compares and returns by way of float: whole amounts up to 16,777,216 come back exactly, larger
  // ones may be rounded.
  static std::int64_t Smaller(std::int64_t a, std::int64_t b) {
    return TruncToInt64(std::min(static_cast<float>(a), static_cast<float>(b)));
  }

  // Sends the request and reads the answer straight after, so handlers must fill it in during the
  // call. If none matches the member, the result is 0.
  template <class Request>
  std::int64_t Ask(const Node& member) {
    Request request;
    ScheduleEventOnNode(request, member);
    return request.Value;
  }

  void ShowOwnShare(RadialProgressView& ring, const Node& viewer) {
    const std::int64_t goal = Ask<GoalAmountRequest>(viewer);
    ring.SetFirstTarget(DualSliderBar::ShareOf(Ask<CurrentAmountRequest>(viewer), goal));
  }

  // Cannot use Ask, because ContributionRequest answers in Total instead of Value.
  std::int64_t Received(const Node& member) {
    ContributionRequest request;
    ScheduleEventOnNode(request, member);
    return request.Total;
  }

  // Joining the row to the member's key is what lets the handlers find one from the other.
  static void CreateRow(SavingsPanel& panel, const MemberNode& member) {
    panel.List->AddRow()->GetComponent<EntityBehaviour>()->Entity->JoinGroup<PoolGroupComponent>(member.Group->Key);
  }

  // Delayed, so that the refresh does not run in the middle of the handler that is still adding or
  // removing rows.
  void RefreshLater(const Members& members) {
    for (MemberNode& member : members) NewEventOfType<PoolRefreshEvent>().AttachNode(member).ScheduleDelayed(0);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, ContributionProgressSystem);

}  // namespace

}  // namespace game
