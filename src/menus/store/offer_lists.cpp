/*
 * Shows the offers for the player's level as rows in a popup and as a short list of text lines,
 * and announces timed offers in a second popup. VisibleOffers chooses and sorts the offers for
 * both lists, which are filled again when an offer, a list or the level changes. A row shares the
 * entity of its offer while it is shown, so markers on the offer can change the row. Choosing a
 * row sends OfferRowChosenEvent with the user and the offer. The systems find both popups among
 * the children of the OfferScreen, so they must be built there.
 */
#include "menus/store/offer_lists.h"

#include <algorithm>

#include "framework/engine/event_dispatch.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/items/item_entry_view.h"
#include "menus/items/item_ui.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/offers/timed_offer_popup.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/scroll_rect.h"
#include "services/scene/scene_object_util.h"
#include "ui/animation/clips.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/input/answer_wait.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/lists/auto_scroll.h"
#include "ui/numbers/prices.h"
#include "ui/popups/popup_events.h"
#include "ui/popups/popup_window.h"

namespace game {

REGISTER(OfferLevelWindow);
REGISTER(OfferContent);
REGISTER(OfferTitle);
REGISTER(OfferSortKey);
REGISTER(OfferBoughtMarker);
REGISTER(UnannouncedOfferMarker);
REGISTER(PersonalOfferMarker);
REGISTER(RenewedOfferMarker);
REGISTER(OfferRowChosenEvent);

namespace {

constexpr float SecondsPerHour = 3600, SecondsPerDay = 86400;

// An offer is listed only when it has all of these components, so one that is still missing its
// price or title stays out of the lists.
struct OfferNode : Node {
  Has<OfferLevelWindow> Window;
  Has<OfferContent> Content;
  Has<OfferTitle> Title;
  Has<OfferSortKey> SortKey;
  Has<OfferPrice> Price;
  // The discount is a fraction: 0.25 on a price of 8 gives 6.
  double PriceWith(float discount) const { return static_cast<double>(1 - discount) * Price->Amount; }
};
struct UserNode : NodeWith<CurrentUserComponent> {
  Has<LevelComponent> Level;
};
using ScreenNode = NodeWith<OfferScreen>;

/// Returns the offers for the player's level, sorted by OfferSortKey and without `leaving`.
std::vector<OfferNode*> VisibleOffers(const IEntity* leaving) {
  std::vector<OfferNode*> offers;
  UserNode* user = IEngine::NodesOfType<UserNode>().First();
  // Without a user who has a level, there is nothing to compare the offers with, so the lists stay
  // empty.
  if (!user) return offers;
  for (OfferNode& offer : IEngine::NodesOfType<OfferNode>()) {
    const int level = user->Level->Level;
    // From is included and To is not: an offer from 5 to 10 is shown at levels 5 to 9. An offer
    // can still be found while its removal is being handled, so the caller names it in `leaving`.
    if (offer.Entity != leaving && offer.Window->From <= level && level < offer.Window->To) offers.push_back(&offer);
  }
  SafeSort(offers, [](auto* a, auto* b) { return a->SortKey->Order < b->SortKey->Order; });
  return offers;
}

/// To an offer whose discount was removed.
struct FullPriceEvent : EcsEvent {};
/// To a timed offer that players have not heard of yet.
struct OfferAnnouncementEvent : EcsEvent {};

/// Fills the lists of offers, and shows their popups.
class OfferRowListSystem : public EntityLookup {
 public:
  using ListNode = NodeWith<OfferRowList>;
  struct DiscountedNode : OfferNode {
    Has<DiscountFraction> Discount;
  };
  struct TimedNode : NodeWith<OfferEndTime> {
    Has<UnannouncedOfferMarker> Unannounced;
  };
  // The label belongs to a row and the end time to the offer, so this node exists only while a row
  // is attached to a timed offer.
  struct TimeLeftNode : NodeWith<OfferEndTime> {
    Has<OfferTimeLeftLabel> Label;
  };
  using BoughtNode = NodeWith<OfferBoughtMarker>;

  OfferRowListSystem() {
    On<&OfferRowListSystem::ShowOffers>();
    On<&OfferRowListSystem::AnnounceFullPrice>();
    On<&OfferRowListSystem::ClearRows>();
    On<&OfferRowListSystem::AnswerLevel>();
    On<&OfferRowListSystem::ShowOffersPopup>();
    On<&OfferRowListSystem::AwaitMarkers>();
    On<&OfferRowListSystem::AnnounceWaitingOffers>();
    On<&OfferRowListSystem::ShowTimedOfferPopup>();
    On<&OfferRowListSystem::HideTimedOfferPopup>();
    On<&OfferRowListSystem::OnOfferBought>();
    On<&OfferRowListSystem::OnOfferRenewed>();
    On<&OfferRowListSystem::ShowWhetherBought>();
    On<&OfferRowListSystem::ShowTimeLeft>();
  }

  using OfferChange =
      AnyOf<When<ComponentAddedEvent, ListNode>, When<ComponentAddedEvent, OfferNode>,
            When<ComponentAddedEvent, DiscountedNode>, When<ComponentRemovedEvent, OfferNode>,
            When<LevelChangedEvent, UserNode>, When<FullPriceEvent, OfferNode>, When<SaleTermsChangedEvent, OfferNode>>;
  // Builds all rows again, because a single change can affect the order, the price or the choice
  // of offers. The old rows are cleared first to release the entities that the new rows need.
  void ShowOffers(OfferChange change) {
    for (ListNode& list : NodesOfType<ListNode>()) {
      Clear(*list.Its);
      int index = 0;
      // Only a removal names an entity to leave out. For the other events it may be a list, the
      // user or an offer that has to be shown.
      for (OfferNode* offer : VisibleOffers(change.Is<ComponentRemovedEvent>() ? change.Entity : nullptr)) {
        // The index grows with each row, so after the loop it is also the number of rows.
        FillRow(*Object::Instantiate(list.Its->RowPrefab, list.Its->Container), *offer, index++);
      }
      list.Its->EmptyNote->SetActive(index == 0);
      list.Its->FitRows(index);
    }
  }
  /// Sends FullPriceEvent later, because the discount is removed only after this event.
  void AnnounceFullPrice(ComponentRemovedEvent&, DiscountedNode& offer) {
    NewEventOfType<FullPriceEvent>().AttachNode(offer).ScheduleDelayed(0);
  }
  void ClearRows(ComponentRemovedEvent&, ListNode& list) {
    // Clear reads the children of the container, which may already be gone when its list is
    // removed.
    if (!list.Its->Container) return;
    Clear(*list.Its);
  }

  void AnswerLevel(OfferLevelQuery& query, Node&, All<Optional<UserNode>> user) {
    // A level of 0 stands for a missing user.
    query.Level = user ? user->Level->Level : 0;
  }

  void ShowOffersPopup(OfferRowListShowOffersPopupEvent&, Node&, All<ScreenNode> screen) {
    // The argument `true` includes inactive objects, and a popup that is not open may be inactive.
    auto popup = screen->Its->GetComponentInChildren<OffersPopup>(true);
    // AnswerLevel fills in the query before ScheduleNew returns, so the level can be read at once.
    // RefreshPopup reacts only to level changes, so the title has to be set here for the first
    // time.
    popup->SetLevel(EventDispatch::ScheduleNew<OfferLevelQuery>().Level);
    popup->Show(ItemUi::Background());
  }

  /// Announces the offer later, when its other markers have arrived.
  void AwaitMarkers(ComponentAddedEvent&, TimedNode& offer) { AnnounceLater(offer); }
  // Handles the offers that arrived before the screen. They still have UnannouncedOfferMarker,
  // because there was no popup to show them in.
  void AnnounceWaitingOffers(ComponentAddedEvent&, ScreenNode&, All<NodeList<TimedNode>> offers) {
    for (TimedNode& offer : offers) AnnounceLater(offer);
  }
  void ShowTimedOfferPopup(OfferAnnouncementEvent&, TimedNode& offer, All<ScreenNode> screen) {
    Announce(offer, *screen);
  }
  void HideTimedOfferPopup(OfferRowListHideTimedOfferPopupEvent&, Node&, All<ScreenNode> screen) {
    screen->Its->GetComponentInChildren<TimedOfferPopup>(true)->Hide();
  }

  void OnOfferBought(ComponentAddedEvent&, BoughtNode& offer, All<ScreenNode> screen) {
    // The views come from a row or card attached to the offer. An offer that is not on display has
    // none, so both lookups may find nothing.
    if (auto* pair = offer.Entity->TryGetComponentOf<PairToggleView>()) Mark(*pair, true);
    if (auto* view = offer.Entity->TryGetComponentOf<ToggleHighlightView>()) {
      Mark(*view, true);
      view->Toggle();
    }
    screen->Its->GetComponentInChildren<OffersPopup>(true)->Hide();
  }
  void OnOfferRenewed(ComponentRemovedEvent&, BoughtNode& offer) {
    // Without the marker the offer can be bought again, so the row shows its price and accepts
    // clicks.
    if (auto* pair = offer.Entity->TryGetComponentOf<PairToggleView>()) Mark(*pair, false);
  }
  // Handles the opposite order to OnOfferBought: a row attached to an offer that was bought
  // earlier takes its look from the marker. This is also needed after each rebuild of the list.
  void ShowWhetherBought(ComponentAddedEvent&, AnyOf<NodeWith<PairToggleView>, NodeWith<ToggleHighlightView>> offer) {
    const bool isBought = offer.Entity->HasComponentOf<OfferBoughtMarker>();
    offer.Visit([=](auto& row) { Mark(*row.Its, isBought); });
  }

  void ShowTimeLeft(FrameEvent&, TimeLeftNode& offer) {
    // The time runs down without an event, so the text is updated every frame. Offers without an
    // end time do not match the node, and their label stays hidden.
    if (offer.Label->Enabled()) offer.Label->ShowTimeLeft(offer.Its->SecondsLeft());
  }

 private:
  void AnnounceLater(const TimedNode& offer) {
    // The event is for a TimedNode, so if an offer is announced twice, the second event finds
    // UnannouncedOfferMarker gone and shows nothing.
    NewEventOfType<OfferAnnouncementEvent>().AttachNode(offer).ScheduleDelayed(0);
  }
  static void Announce(TimedNode& node, ScreenNode& screen) {
    IEntity& offer = *node.Entity;
    // Rounds to the nearest day: 1.4 days become 1, and 1.6 days become 2.
    const int days = Mathf::RoundToInt(node.Its->SecondsLeft() / SecondsPerDay);
    // Both markers are read before the next lines remove them.
    const bool withUserLine = offer.HasComponentOf<PersonalOfferMarker>(),
               isRenewed = offer.HasComponentOf<RenewedOfferMarker>();
    offer.RemoveComponentIfPresent<PersonalOfferMarker>();
    offer.RemoveComponentIfPresent<RenewedOfferMarker>();
    // The marker is removed even if no popup follows. A renewed offer, or one that arrives while
    // another popup is open, is therefore not announced later.
    offer.RemoveComponentOf<UnannouncedOfferMarker>();
    if (isRenewed || !Select<NodeWith<PopupOpenMarker>>().empty()) return;
    screen.Its->GetComponentInChildren<TimedOfferPopup>(true)->Show(ItemUi::Background(), false, days, withUserLine);
  }

  // In the rows, A is the text for owned offers and B is the price, so a bought offer shows no
  // price and cannot be clicked.
  static void Mark(PairToggleView& view, bool isBought) {
    view.Set(isBought);
    view.GetComponent<Button>()->SetInteractable(!isBought);
  }
  static void Mark(ToggleHighlightView& view, bool isBought) { isBought ? view.SetTintWhite() : view.SetTintGrey(); }

  static void Clear(const OfferRowList& list) {
    for (auto& row : list.Container->Children()) {
      row->GetComponent<EntityBehaviour>()->DetachEntity();  // now, because the new row needs the entity at once
      SceneObjectUtil::Discard(row->GetGameObject());
    }
  }

  void FillRow(OfferRowView& row, OfferNode& offer, int index) {
    DiscountQuery query;
    // The handlers of the query fill in the discount before this call returns. The price and the
    // badge below both use it, so they cannot differ.
    ScheduleEventOnNode(query, offer);
    row.CountText->SetContent(offer.Content->FirstQuantity());
    row.NameText->SetContent(offer.Title->Name);
    // The culture decides the decimal separator, so 4.5 appears as 4.50 or as 4,50.
    row.PriceText->SetContent(
        FormatText(Culture::Current(), "{0:0.00} {1}", offer.PriceWith(query.Discount), offer.Price->Currency));
    row.Discount->SetDiscount(query.Discount);
    row.SpecialMarker->SetActive(offer.Content->ContainsSpecialItem());
    row.RowIndex = index;
    row.OfferEntity = offer.Entity->Share();
    // The entity is attached last, when the row is filled, because from here on handlers such as
    // ShowWhetherBought can reach the row.
    row.GetComponent<EntityBehaviour>()->AttachEntity(*offer.Entity);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, OfferRowListSystem);

// Fills rows that were built in advance, instead of creating them. The lines contain no price, so
// changes of discounts and sale terms are not handled here.
class OfferTextListSystem : public EntityLookup {
 public:
  using ListNode = NodeWith<OfferTextList>;

  OfferTextListSystem() {
    On<&OfferTextListSystem::FillTextRows>();
    On<&OfferTextListSystem::RefreshPopup>();
  }

  using OfferChange = AnyOf<When<ComponentAddedEvent, ListNode>, When<ComponentAddedEvent, OfferNode>,
                            When<ComponentRemovedEvent, OfferNode>, When<LevelChangedEvent, UserNode>>;
  void FillTextRows(OfferChange change) {
    for (ListNode& list : NodesOfType<ListNode>()) {
      const auto offers = VisibleOffers(change.Is<ComponentRemovedEvent>() ? change.Entity : nullptr);
      for (std::size_t i = 0; i < list.Its->Rows.size(); ++i) {
        // With 3 rows and 2 offers, the last row is hidden. With 5 offers, the last 2 are not
        // shown.
        UiExt::SetActive(list.Its->Rows[i], i < offers.size());
        if (i < offers.size()) FillTextRow(*offers[i], *list.Its->Rows[i]);
      }
    }
  }

  // ShowOffersPopup sets the level only when the popup opens, so a level gained after that is
  // shown from here.
  void RefreshPopup(LevelChangedEvent&, UserNode& user, All<ScreenNode> screen) {
    screen->Its->GetComponentInChildren<OffersPopup>(true)->SetLevel(user.Level->Level);
  }

 private:
  static void FillTextRow(OfferNode& offer, OfferTextRow& row) {
    const bool isSpecial = offer.Content->ContainsSpecialItem();
    row.Text->SetContent(
        FormatText("{0} {1} {2}", offer.Content->FirstQuantity(), offer.Title->Name, isSpecial ? "+" : ""));
    row.MarkerA->SetActive(isSpecial);
    row.MarkerB->SetActive(isSpecial);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, OfferTextListSystem);

Ref<OfferRowView> RowPrefab() {
  return GameObject::Prefab("ItemOfferRow",
                            [](GameObject& object) {
                              constexpr float icon = 24;
                              Ui::Fill(object);
                              BoxLayout::KeepHeight(object, OfferRowList::RowHeight);
                              const auto line = BoxLayout::Line(object);
                              line->SetPadding({16, 16, 0, 0});
                              line->SetSpacing(Gap::Inside);
                              auto row = object.AddComponent<OfferRowView>();
                              ButtonLook::Make(object)->OnClick.Wire(row, &OfferRowView::Choose);
                              row->CountText = Ui::Label(object, "Count");
                              row->NameText = Ui::Label(object, "Name");
                              // The name takes the free width, which pushes the parts after it to
                              // the right end of the row.
                              BoxLayout::TakeRest(*row->NameText->GetGameObject());
                              const Ref<SpriteByKeyImage> special = Ui::Icon(object, "Special");
                              special->Key = "special";
                              row->SpecialMarker = special->GetGameObject();
                              BoxLayout::KeepSize(*row->SpecialMarker, {icon, icon});
                              object.AddComponent<OfferTimeLeftLabel>()->Label = Ui::HiddenLabel(object, "TimeLeft");
                              row->Discount = object.AddComponent<DiscountBadgeView>();
                              row->Discount->Label = Ui::Label(object, "Discount");
                              row->Discount->Label->SetColor(UiSurface::Own);
                              // The badge is the label's own object, so hiding the badge also
                              // hides the text.
                              row->Discount->Badge = row->Discount->Label->GetGameObject();
                              row->PriceText = Ui::Label(object, "Price");
                              object.AddComponent<AnswerWait>()->Longest = AnswerWait::Payment;
                              // FillRow attaches the offer's entity to this component, and Clear
                              // detaches it.
                              object.AddComponent<EntityBehaviour>();
                              auto state = object.AddComponent<PairToggleView>();
                              // The owned text and the price take turns: PairToggleView shows one
                              // and hides the other.
                              state->A = Ui::HiddenLabel(object, "Bought", "items.owned")->GetGameObject();
                              state->B = row->PriceText->GetGameObject();
                            })
      ->GetComponent<OfferRowView>();
}

void BuildOffersPopup(GameObject& object) {
  MakePopup(object)->Controller = PopupClips(&PopupBase::FinishHide);
  Ui::OwnEntity(object);
  auto popup = object.AddComponent<OffersPopup>();
  auto list = object.AddComponent<OfferRowList>();
  GameObject& body = ItemUi::DialogBody(object);
  popup->LevelText = Ui::Title(body, "Level");
  list->EmptyNote = Ui::Label(body, "None", "items.offers.none")->GetGameObject();
  list->RowPrefab = RowPrefab();
  // FitRows sets the height of this outer view. The rows go into the scrolling content, which has
  // its own height.
  list->View = Ui::Child(body, "View");
  GameObject& rows = *WidgetTree::BuildScrollView(*list->View)->Content->GetGameObject();
  list->View->AddComponent<ScrollToTop>();
  rows.SetName("Rows");
  BoxLayout::Stack(rows, 0);
  // The content grows with its rows, so it becomes taller than the view and scrolls when there are
  // many.
  rows.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
  list->Container = rows.GetTransform();
  Ui::Action(body, "Close", "items.close", popup, &PopupBase::Close);
}

/// Builds a short list that shows each offer as a line of text.
void BuildTextList(GameObject& object) {
  constexpr int lines = 3;
  Ui::OwnEntity(object);
  BoxLayout::Stack(object, 0);
  auto list = object.AddComponent<OfferTextList>();
  for (int i = 0; i < lines; ++i) {
    list->Rows.push_back(Ui::Add<OfferTextRow>(object, FormatText("Offer{0}", i), [](OfferTextRow& row) {
      GameObject& line = *row.GetGameObject();
      // A line stays hidden until FillTextRows has an offer for it.
      line.SetActive(false);
      BoxLayout::Line(line);
      row.Text = Ui::Label(line, "Text");
      // Both markers are the same object here. FillTextRow gives them the same state, so setting
      // it twice does no harm.
      row.MarkerA = row.MarkerB = Ui::Hidden(line, "Special");
    }));
  }
}

}  // namespace

void OfferRowView::Choose() {
  EngineAccess::NewEventOfType<OfferRowChosenEvent>()
      .Attach(CurrentUser::Entity())
      .Attach(OfferEntity)
      .ScheduleDelayed(0);
  AnswerWait::Begin(*this, {OfferEntity});
}

void OfferRowList::FitRows(int count) const {
  constexpr int mostRows = 9;
  // Half a row shows that the list scrolls.
  const float shown = count > mostRows ? mostRows - 0.5f : static_cast<float>(count);
  // Up to 9 rows are shown in full, while 10 or more get the height of 8.5 rows. For 0 rows the
  // formula gives minus Gap::Small, which is raised to 0.
  BoxLayout::KeepHeight(*View, std::max(0.0f, shown * (RowHeight + Gap::Small) - Gap::Small));
}

void DiscountBadgeView::SetDiscount(float fraction) {
  Badge->SetActive(fraction > 0);
  // Without a discount the old text stays in the label, because the badge is hidden.
  if (fraction > 0) Label->SetContent(DiscountText(fraction));
}

void OffersPopup::SetLevel(int level) {
  LevelText->SetContent(FormatText(LocalizedKey{"items.offers.level"}.Text(), level));
}

void OfferTimeLeftLabel::ShowTimeLeft(float seconds) {
  // The label is built hidden and appears with its first time.
  UiExt::SetActive(Label, true);
  seconds = std::max(0.0f, seconds);  // the offer is still listed until the server removes it
  // Exactly one day still counts as hours. A time of 36 hours becomes 1.5 days, and 90 minutes
  // become 1.5 hours.
  const bool inDays = seconds / SecondsPerDay > 1;
  Label->SetContent(
      FormatText((inDays ? DayTemplate : HourTemplate).Text(),
                 FormatNumber(seconds / (inDays ? SecondsPerDay : SecondsPerHour), NumberFormat, Culture::Current())));
}

void PairToggleView::Set(bool showsA) {
  A->SetActive(showsA);
  B->SetActive(!showsA);
}

void ToggleHighlightView::SetTintWhite() { Graphic->SetColor(Color::White); }
void ToggleHighlightView::SetTintGrey() { Graphic->SetColor({0.5f, 0.5f, 0.5f, 1}); }
void ToggleHighlightView::Highlight() {
  if (!IsOpen) Animator->SetBool(HighlightFlag, true);
}
void ToggleHighlightView::Unhighlight() {
  if (IsOpen) Animator->SetBool(HighlightFlag, false);
}

Ref<OfferScreen> BuildOfferScreen(GameObject& object) {
  Ui::OwnEntity(object);
  Ui::Child(object, "List", &BuildOffersPopup);
  Ui::Child(object, "Timed", [](GameObject& popup) {
    TimedOfferPopup::Build(popup);
    GameObject& body = *popup.GetTransform()->Find("Body")->GetGameObject();
    // New parts are added at the end of the body. Taking the index of `next` puts the part
    // directly before it: if the footer is at 2, the list moves to 2 and the footer to 3. The body
    // must already have children with these names.
    const auto placeBefore = [&](const Ref<GameObject>& part, std::string_view next) {
      part->GetTransform()->SetSiblingIndex(body.GetTransform()->Find(next)->GetSiblingIndex());
    };
    placeBefore(Ui::Column(body, "Offers", &BuildTextList), "Footer");
    const auto look =
        Ui::MakeMain(EntityEvents::AddButton<OfferRowListHideTimedOfferPopupEvent>(body, "Look", "items.offers.look"));
    // The button itself sends the event that hides this popup. The second trigger opens the list
    // of offers with the same click.
    look->OnClick.Wire(popup.AddComponent<EntityEventTrigger<OfferRowListShowOffersPopupEvent>>(),
                       &EntityEventTrigger<OfferRowListShowOffersPopupEvent>::Send);
    placeBefore(look->GetGameObject(), "Close");
  });
  // Added last, because the arrival of the screen starts the announcements that were waiting, and
  // these need the popups built above.
  return object.AddComponent<OfferScreen>();
}

}  // namespace game
