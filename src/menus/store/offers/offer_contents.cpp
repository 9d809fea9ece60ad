/*
 * Shows timed offers in two places: a card on the home screen and a panel that lists what the
 * offer contains. A click on the card sends an event to the offer, and the system answers by
 * giving the offer to the panel and opening it. To fill its rows, the panel sends a request along
 * the offer, the system writes names, icons and grades into that same request, and the panel reads
 * them right after. Card and panel each hold the offer they show, and the handlers compare it with
 * the offer of an event to decide whether they are concerned. When an offer expires or is removed,
 * the card moves on to another one and the panel goes home.
 */
#include "menus/store/offers/offer_contents.h"

#include "content/pictures/number_icons.h"
#include "framework/entities/entity_checks.h"
#include "framework/nodes/part_of.h"
#include "menus/items/item_text_format.h"
#include "menus/navigation/home_areas.h"
#include "menus/store/card_frame.h"
#include "menus/store/offers/home_offer.h"
#include "menus/store/store_panels_system.h"
#include "model/items/item_components.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/linear_layout_group.h"
#include "services/boot/engine_access.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/layout/visibility.h"
#include "ui/lists/growing_scroll.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/numbers/number_text.h"
#include "ui/popups/popup_window.h"

namespace game {

namespace {

class OfferScreenSystem : public StorePanelsSystem {
 public:
  using ContentsNode = NodeWith<OfferContentsPanel>;
  using SlotNode = NodeWith<OfferTimerSlot>;
  // An offer counts here only if it has all four components, so the handlers can read them without
  // a check.
  struct OfferNode : Node {
    Has<OfferMainItemComponent> Main;
    Has<OfferPrice> Price;
    Has<OfferDescription> Description;
    Has<OfferEndTime> End;
  };

  OfferScreenSystem() {
    On<&OfferScreenSystem::ShowCardTimer>();
    On<&OfferScreenSystem::ShowNewTerms>();
    On<&OfferScreenSystem::HideCardRoot>();
    On<&OfferScreenSystem::ShowContents>();
    On<&OfferScreenSystem::FillContentsRequest>();
    On<&OfferScreenSystem::Bind>();
    On<&OfferScreenSystem::ClearMethods>();
    On<&OfferScreenSystem::GoHome>();
  }

  // Changed terms are included because a new end time can make an offer eligible that ShowFirst
  // skipped before.
  void ShowCardTimer(AnyOf<When<ComponentAddedEvent, SlotNode>, When<ComponentAddedEvent, OfferNode>,
                           When<SaleTermsChangedEvent, OfferNode>>,
                     All<SlotNode> slot, All<NodeList<OfferNode>> offers) {
    ShowFirst(*slot->Its->View, offers, nullptr);
  }
  /// Shows a changed price or end time. An open purchase popup stays open.
  void ShowNewTerms(SaleTermsChangedEvent&, OfferNode& offer, All<ContentsNode> contents) {
    // SetOffer with the same offer clears the rows and fills them again, which also restarts the
    // countdown with the new end.
    if (contents->Its->Offer.get() == offer.Entity) contents->Its->SetOffer(offer.Entity->Share());
  }

  void HideCardRoot(AnyOf<OfferExpiredEvent, ComponentRemovedEvent>, OfferNode& offer, All<SlotNode> slot,
                    All<NodeList<OfferNode>> offers) {
    const Ref<OfferTimerView>& card = slot->Its->View;
    // The end of an offer that is not on the card leaves the card alone.
    if (!card || card->Offer.get() != offer.Entity) return;
    // The card is hidden first because ShowFirst does nothing when no other offer is left. The
    // ending offer is passed along so that it is not chosen again.
    UiExt::SetActive(*card, false);
    ShowFirst(*card, offers, offer.Entity);
  }

  void ShowContents(OfferScreenShowContentsEvent&, OfferNode& offer) {
    const Ref<ScreenStateManager> menu = ScreenStateManager::Instance();
    // `true` includes inactive objects, and the panel is built hidden.
    const Ref<OfferContentsPanel> panel = menu->GetComponentInChildren<OfferContentsPanel>(true);
    if (const auto switcher = panel->GetTransform()->Parent()->GetComponent<ChildSwitcher>())
      switcher->HideAllExcept("");
    // The offer is set before the panel becomes active, so OnEnable already finds it and can start
    // the countdown.
    panel->SetOffer(offer.Entity->Share());
    UiExt::SetActive(*panel, true);
    menu->EnterState6();
  }

  // Answers the request that OfferContentsPanel::Fill sends, by writing into the request itself.
  // Fill reads it directly after sending.
  void FillContentsRequest(OfferContentsRequest& request, OfferNode& offer,
                           All<NodeList<NodeWith<ItemLinkComponent>>> owned) {
    for (EntityId id : request.Ids) {
      // An unknown item gets no entry in Names, and Fill leaves out ids without one.
      if (!EntityChecks::HasAll<ItemTextComponent>(id)) {
        Logger->Format(LogLevel::Warn, "An offer contains the unknown item {0}, which is not shown", id);
        continue;
      }
      IEntity& item = GetEntityById(id);
      // A grade counts only together with GradeMarker. Otherwise the flag is false and the grade
      // stays 0.
      const auto* grade = item.HasComponentOf<GradeMarker>() ? item.TryGetComponentOf<GradeComponent>() : nullptr;
      request.Names[id] = ItemTextFormat::FullName(item);
      request.Icons[id] = IconOf(item);
      request.Flags[id] = grade != nullptr;
      request.Grades[id] = grade ? grade->Grade : 0;
      // Collects the ids in the offer that an existing item link already refers to through its
      // MarketId.
      if (std::any_of(owned.begin(), owned.end(), [=](auto& link) { return link.Its->MarketId == id; }))
        request.ExtraIds.Add(id);
    }
    std::tie(request.ExtraName, request.ExtraIcon) = Currency<PrimaryCurrencyMarker>("store.coins", "coin");
    std::tie(request.AmountName, request.AmountIcon) = Currency<SecondaryCurrencyMarker>("store.gems", "gem");
    request.MainId = offer.Main->Item;
    request.MainText = offer.Main->Text;
    request.MainName = offer.Main->Name;
    request.MainCount = offer.Main->Count;
    // The name, text and count of the main item come from the offer and are set by now. Only the
    // icon and the two flags need the item's entity, so they keep their initial values without it.
    if (!HasEntity(request.MainId)) return;
    const IEntity& main = GetEntityById(request.MainId);
    request.MainIcon = IconOf(main);
    // If the main item is a currency itself, that currency gets no second row further down.
    request.HideExtra = main.HasComponentOf<PrimaryCurrencyMarker>();
    request.HideAmount = main.HasComponentOf<SecondaryCurrencyMarker>();
  }

  void Bind(ComponentAddedEvent&, ContentsNode& contents) { BindPopup(*contents.Its); }

  void ClearMethods(ComponentRemovedEvent&, ContentsNode& contents) {
    // The popup is closed before the payment methods that belong to this panel are cleared.
    contents.Its->ClosePopupUnlessWaiting();
    contents.Its->PaymentMethods.clear();
    if (const Ref<OfferContentsPanel> panel(&*contents.Its); panel)
      panel->InvokeAfter(0, &OfferContentsPanel::Hide);  // so that other features can open this screen without it
  }

  /// Goes home later: a removed offer still exists during this event, and the home screen would show its card.
  void GoHome(AnyOf<OfferExpiredEvent, ComponentRemovedEvent>, OfferNode& offer, All<ContentsNode> contents) {
    if (contents->Its->Offer.get() == offer.Entity) contents->Its->InvokeAfter(0, &OfferContentsPanel::LeaveIfShown);
  }

 private:
  PanelList Panels() const override { return ShownPanels<OfferContentsPanel>(); }

  // Takes the first offer in list order that still has time left, not the one that ends soonest.
  // `gone` is an offer to pass over, or null. If none fits, the card keeps its state, so a caller
  // that wants it hidden must do that first.
  static void ShowFirst(OfferTimerView& card, const NodeList<OfferNode>& offers, const IEntity* gone) {
    for (OfferNode& offer : offers) {
      if (offer.Entity == gone || offer.End->SecondsLeft() <= 0) continue;
      card.SetOffer(offer.Entity->Share());
      card.SetIconKey(offer.Description->Icon);
      return UiExt::SetActive(card, true);
    }
  }

  static std::string IconOf(const IEntity& item) {
    const auto* icon = item.TryGetComponentOf<ItemIconComponent>();
    return icon ? icon->Key : "";
  }

  // Returns the localized name and the icon of a currency. The usual icon serves only when no
  // entity has the marker; an entity without an icon component gives an empty key.
  template <class Marker>
  static std::pair<std::string, std::string> Currency(std::string_view nameKey, std::string_view usualIcon) {
    const Node* item = NodesOfType<NodeWith<Marker>>().First();
    return {Localization::Get(nameKey), item ? IconOf(*item->Entity) : std::string(usualIcon)};
  }
};
INSTALL("StoreInstaller.Install", 13, OfferScreenSystem);

Ref<OfferContentRow> ContentRowPrefab() {
  return Ui::Prefab<OfferContentRow>("OfferContentRow", [](OfferContentRow& row, GameObject& root) {
    constexpr float height = 56, pictureSize = 40;
    BoxLayout::Line(root)->SetSpacing(Gap::Inside);
    BoxLayout::KeepHeight(root, height);
    Ui::Child(root, "Picture", [&](GameObject& picture) {
      BoxLayout::KeepSize(picture, {pictureSize, pictureSize});
      row.Icon = Ui::Icon(picture, "Icon");
    });
    row.NameText = Ui::Heading(root, "Name");
    // The name takes the free width, which pushes the level and the count to the end of the row.
    BoxLayout::TakeRest(*row.NameText->GetGameObject());
    Ui::Child(root, "Level", [&](GameObject& level) {
      BoxLayout::KeepSize(level, {height, height});
      const Ref<Image> frame = Ui::Picture(level, "Frame");
      frame->SetColor(UiSurface::Line);
      row.Frame = frame;
      row.Grade = Ui::Icon(level, "Grade");
      // Both lists hold the same four keys, ordered by level, because AddRow picks the icon by
      // index.
      row.Grade->Names = row.Grade->Keys = {"level1", "level2", "level3", "level4"};
    });
    row.Count = Ui::Heading(root, "Count");
    row.Count->SetLineBreaks(false);
  });
}

void BuildOfferContents(MenuScene& scene) {
  OfferTimerSlot::Build(HomeScreen::Offers(scene));
  // The panel has to be a direct child of the switcher, since ShowContents looks for the switcher
  // on the panel's parent.
  OfferContentsPanel::Build(
      *Ui::Add<ChildSwitcher>(scene.Screen(ScreenState::BattleResult), "Offers")->GetGameObject());
}
MENU_PART(800, BuildOfferContents);

}  // namespace

Ref<OfferContentsPanel> OfferContentsPanel::Build(GameObject& parent) {
  const Ref<GameObject> window = Ui::Hidden(parent, "OfferContents", [](GameObject& object) {
    // The height of 0 is only a start; FitHeight below adapts it to the content.
    Ui::Place(object, {0.5f, 0.5f}, {}, {640, 0});
    MakeWindow(object);
    // An opaque shade hides the battle results.
    object.GetTransform()->Find("Shade")->GetComponent<Image>()->SetColor(UiSurface::Ground);
    FitHeight(object);
    Ui::OwnEntity(object);
    const Ref<OfferContentsPanel> panel = object.AddComponent<OfferContentsPanel>();
    panel->RowPrefab = ContentRowPrefab();
    panel->TitleText = Ui::Title(object, "Title");
    panel->Label1Text = Ui::Label(object, "Label1");
    panel->Label2Text = Ui::Label(object, "Label2");
    // The countdown must be on the same object as the panel, because StartCountdown finds it with
    // GetComponent.
    object.AddComponent<OfferCountdown>()->Text = CardFrame::AddTime(object);
    panel->MainRowParent =
        Ui::Column(object, "Main", [](GameObject& rows) { BoxLayout::Stack(rows, 0); })->GetTransform();
    // This text shares its parent with the main row. ClearRows destroys only children with an
    // OfferContentRow, so the text survives a refill.
    panel->MainText = Ui::Label(*panel->MainRowParent->GetGameObject(), "Text");
    panel->MainText->SetColor(UiSurface::QuietText);
    constexpr float mostHeight = 352;  // a part of the next row shows that the list scrolls
    panel->RowsParent = GrowingScroll::BuildColumn(*Ui::Child(object, "Rows"), mostHeight).GetTransform();
    const Ref<Button> buy = Ui::Action(object, "Buy", "store.buyFor", panel, &OfferContentsPanel::Buy);
    BoxLayout::Line(*buy->GetGameObject())->SetChildAlignment(TextAnchor::MiddleCenter);
    panel->PriceText = Ui::Heading(*buy->GetGameObject(), "Price");
    Ui::MakeMain(buy);
    Ui::Action(object, "Close", "store.notNow", panel, &OfferContentsPanel::Leave);
  });
  return window->GetComponent<OfferContentsPanel>();
}

// Takes over the back action while the panel is active, and OnDisable gives it back. The countdown
// starts here as well as in SetOffer, so it also runs when a panel that already has an offer is
// activated again.
void OfferContentsPanel::OnEnable() {
  StartCountdown();
  BackOverride::Take(this, &OfferContentsPanel::Leave);
}

void OfferContentsPanel::OnDisable() { BackOverride::Leave(*this); }

void OfferContentsPanel::SetOffer(std::shared_ptr<IEntity> offer) {
  Offer = std::move(offer);
  // Null only lets go of the offer; the rows and texts stay as they were.
  if (!Offer) return;
  StartCountdown();
  // Fill only adds rows, so without this step a second call would list the contents twice.
  ClearRows();
  Fill(*Offer);
}

void OfferContentsPanel::StartCountdown() const {
  // The panel shares ownership of the entity and can hold it after its removal, hence the test for
  // a live one.
  if (Offer && Offer->IsAlive())
    GetComponent<OfferCountdown>()->StartFor(*Offer, [] { ScreenStateManager::Instance()->GoHome(); });
}

void OfferContentsPanel::Leave() { ScreenStateManager::Instance()->GoHome(); }
void OfferContentsPanel::LeaveIfShown() {
  // Tested when the delayed call runs, because the player may have left the panel by then.
  if (GetGameObject()->ActiveInHierarchy()) Leave();
}

Ref<GameObject> OfferContentsPanel::AddRow(std::string_view name, std::int64_t count, const Ref<Transform>& parent,
                                           std::string_view iconKey, bool showGrade, int gradeIndex) const {
  const Ref<OfferContentRow> row = Instantiate(RowPrefab, parent);
  row->NameText->SetContent(name);
  row->Icon->GetComponent<Image>()->SetPreserveAspect(true);
  CardFrame::ShowPicture(*row->Icon, iconKey);
  // A count of 0 means that no number is shown. Fill uses this for items that come without a
  // count, so they do not read "× 0".
  UiExt::SetActive(*row->Count, count > 0);
  row->Count->SetContent("× " + NumberText::FormatLong(count));
  // Only the frame and the icon are switched off. Their parent keeps its width, so names and
  // counts line up with those of rows that show a level.
  row->Frame->SetEnabled(showGrade);
  UiExt::SetActive(*row->Grade, showGrade);
  if (showGrade) ShowLevelIcon(*row->Grade, gradeIndex);
  // With a level, both parts shrink to 0.7, so the square of 56 appears about 39 wide, close to
  // the item picture of 40.
  for (const Ref<Transform>& part : {row->Frame->GetTransform(), row->Grade->GetTransform()})
    part->SetLocalScale(Vector3::One * (showGrade ? 0.7f : 1));
  return row->GetGameObject();
}

void OfferContentsPanel::AddMainRow(std::string_view name, std::int64_t count, std::string_view iconKey) const {
  // ClearRows has hidden this parent. The new row moves to the front so that it stands above the
  // main text.
  UiExt::SetActive(*MainRowParent, true);
  AddRow(name, count, MainRowParent, iconKey)->GetTransform()->SetAsFirstSibling();
}

void OfferContentsPanel::ClearRows() const {
  UiExt::SetActive(*MainRowParent, false);
  SceneObjectUtil::DestroyChildrenWith<OfferContentRow>(MainRowParent);
  SceneObjectUtil::DestroyChildrenWith<OfferContentRow>(RowsParent);
}

// An empty label is deactivated as well as cleared.
static void ShowText(Text& label, const std::string& text) {
  label.SetContent(text);
  UiExt::SetActive(label, !text.empty());
}

// Expects empty row lists and an offer with a description and a price. The other parts are
// optional and are tested for null.
void OfferContentsPanel::Fill(IEntity& offer) const {
  ShowText(*TitleText, PartOf<OfferDescription>(offer).Title);
  const auto* labels = offer.TryGetComponentOf<OfferLabels>();
  ShowText(*Label1Text, labels ? labels->Label1 : "");
  ShowText(*Label2Text, labels ? labels->Label2 : "");
  const auto& price = PartOf<OfferPrice>(offer);
  const auto* reduced = offer.TryGetComponentOf<PriceValue>();
  // A discounted price has priority. With a price of 9.99 and a PriceValue of 7.49, the button
  // shows 7.49.
  PriceText->SetContent(
      FormatText(Culture::Current(), "{0} {1}", reduced ? reduced->Amount : price.Amount, price.Currency));
  // The price may have changed its width, so the layout around the button is computed at once
  // instead of later in the frame.
  LayoutRebuilder::ForceRebuildLayoutImmediate(
      PriceText->GetTransform()->Parent()->Parent()->GetComponent<RectTransform>());

  const auto* contents = offer.TryGetComponentOf<OfferContents>();
  const auto* counts = offer.TryGetComponentOf<OfferItemCounts>();
  const std::vector<EntityId> single = contents ? contents->Ids : std::vector<EntityId>();
  const OrderedMap<EntityId, std::int64_t> counted = counts ? counts->Counts : OrderedMap<EntityId, std::int64_t>();
  // The request has to name the ids from both lists, because only requested ids get a name, and
  // addItem skips the rest.
  OfferContentsRequest request(single);
  for (const auto& [id, count] : counted) request.Ids.push_back(id);
  // The handler must have filled the request when this returns, as the next lines read the
  // results.
  EngineAccess::SendEvent(request, offer);

  AddMainRow(request.MainName, request.MainCount, request.MainIcon);
  ShowText(*MainText, request.MainText);
  auto addItem = [&](EntityId id, std::int64_t count) {
    // The main item already has its own row, so it is not repeated here even if the contents list
    // it.
    if (id != request.MainId && request.Names.Find(id))
      AddRow(request.Names.At(id), count, RowsParent, request.Icons.At(id), request.Flags.At(id),
             request.Grades.At(id));
  };
  // Counted items come first, then those without a count, then the currencies.
  for (const auto& [id, count] : counted) addItem(id, count);
  for (EntityId id : single) addItem(id, 0);
  auto addCurrency = [&](const GrantedAmount* amount, bool isHidden, std::string_view name, std::string_view icon) {
    // Count and bonus appear as one sum, so 100 with a bonus of 20 is shown as 120. A total of 0
    // gets no row.
    if (amount && amount->Total() > 0 && !isHidden) AddRow(name, amount->Total(), RowsParent, icon);
  };
  addCurrency(offer.TryGetComponentOf<OfferExtraAmount>(), request.HideExtra, request.ExtraName, request.ExtraIcon);
  addCurrency(offer.TryGetComponentOf<OfferAmount>(), request.HideAmount, request.AmountName, request.AmountIcon);
}

void OfferTimerView::ResetView() const {
  Title->SetContent("");
  GetComponent<OfferCountdown>()->Stop();
}

void OfferTimerView::SetOffer(std::shared_ptr<IEntity> offer) {
  Offer = std::move(offer);
  // Runs before the null test, so a card without an offer has no title and no running countdown.
  ResetView();
  if (!Offer) return;
  const std::string& title = PartOf<OfferDescription>(*Offer).Title;
  // An offer without a title of its own goes by the name of its main item.
  Title->SetContent(title.empty() ? PartOf<OfferMainItemComponent>(*Offer).Name : title);
  // At the end of the time the card only hides itself. HideCardRoot chooses the next offer when
  // the offer's own event arrives.
  GetComponent<OfferCountdown>()->StartFor(*Offer, [card = GetGameObject()] { card->SetActive(false); });
}

void OfferTimerView::SetIconKey(std::string_view key) const { CardFrame::ShowPicture(*Icon, key); }

// Leads to ShowContents, which opens the panel for this offer.
void OfferTimerView::Request() const { EngineAccess::SendEventToBoundEntity<OfferScreenShowContentsEvent>(Offer); }

Ref<OfferTimerSlot> OfferTimerSlot::Build(GameObject& parent) {
  return Ui::Add<OfferTimerSlot>(parent, "TimedOffer", [](OfferTimerSlot& slot) {
    Ui::OwnEntity(*slot.GetGameObject());
    const HomeOffer card = HomeOffer::Add(*slot.GetGameObject(), "Card");
    slot.View = card.Frame->AddComponent<OfferTimerView>();
    slot.View->Title = card.Title;
    slot.View->Icon = card.Icon;
    // Belongs on the same object as the view, because ResetView and SetOffer look for it there.
    card.Frame->AddComponent<OfferCountdown>()->Text = card.Time;
    card.Frame->GetComponent<Button>()->OnClick.Wire(slot.View, &OfferTimerView::Request);
  });
}

// Hides the card together with its slot, if Build has already set the view. ShowFirst activates it
// again once it finds an offer with time left.
void OfferTimerSlot::OnDisable() {
  if (View) UiExt::SetActive(*View, false);
}

REGISTER(OfferMainItemComponent);

}  // namespace game
