/*
 * Builds the widgets that let a player pick or buy items and drives them by pointer, wheel, drag,
 * time and events: a snapping strip, a paged carousel, a card grid, a contents view and two forms.
 * ItemSelectors supplies the world, the model provider, the user and a purchase dialog; Selector
 * and Carousel add a widget of their own. Carousel cards and the purchase form lead to that one
 * dialog, which is read through ItemPurchaseDialog::Find. Many results show only after World.Run
 * or World.Frames, since layout and animation advance with the frames.
 */
#include "account/login/form_state.h"
#include "content/pictures/sprite_by_key_image.h"
#include "menus/home/user_level_view.h"
#include "menus/items/item_contents.h"
#include "menus/items/item_grid.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_purchase_dialog.h"
#include "menus/items/item_text_format.h"
#include "menus/items/item_tile_view.h"
#include "menus/items/snap_item_selector.h"
#include "menus/store/paged_item_carousel.h"
#include "menus/store/purchase_form.h"
#include "menus/store/store_cards.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "ui/animation/animated_focus_panel.h"
#include "ui/animation/animator_resetter.h"
#include "ui/building/ui_tree.h"
#include "ui/cards/covered_card.h"
#include "ui/input/wheel_guard.h"
#include "ui/lists/selection_events.h"
#include "ui/looks/reveal_clip.h"
#include "ui/widget_world.h"

namespace {

struct ItemSelectors : testing::Test {
  WidgetWorld World{
      {"ItemGridSystem", "ItemContentsSystem", "PurchaseFormSystem", "PurchaseCheckSystem", "InputResultSystem"}};
  std::shared_ptr<ItemModelProvider> Models = std::make_shared<ItemModelProvider>();
  IEntity& User = World.Entity("user");

  // Models and the user must be in place before an item is made or a balance checked. The 100
  // tokens are what the form test measures its prices against.
  void SetUp() override {
    ServiceRegistry::Instance().Register<ItemModelProvider>(Models);
    User.AddComponentOf<CurrentUserComponent>();
    User.AddComponentOf<SecondaryBalanceComponent>().Amount = 100;
    CurrentUser::SetEntity(User.Share());
    World.Make<ItemTextFormat>();
    World.Add("Dialog", &BuildItemPurchaseDialog);
  }

  // Makes an item for sale at 30 and binds the model to it by hand. The extra markers go on before
  // the model is requested, so it meets a complete entity.
  template <class Model = ItemViewModel, class... Markers>
  std::shared_ptr<Model> Item(const std::string& name, int stack = 1) {
    IEntity& item = World.Entity(name);
    item.AddComponentOf<ItemTextComponent>().Name = name;
    item.AddComponentOf<ItemIconComponent>();
    item.AddComponentOf<SecondaryPriceComponent>().Price = 30;
    item.AddComponentOf<StackMarker>();
    item.AddComponentOf<StackComponent>().Count = stack;
    (item.AddComponentOf<Markers>(), ...);
    auto model = Models->Get<Model>(item.Id());
    model->SetMarketEntity(item.Share());
    return model;
  }
};

struct Selector : ItemSelectors {
  Ref<SnapItemSelector> Strip =
      World.Make({900, 200}, [](GameObject& object) { return SnapItemSelector::Build(object, ItemTilePrefab()); });
  ItemList Items;
  std::string Reported;

  void SetUp() override {
    ItemSelectors::SetUp();
    Items = {Item("a"), Item("b"), Item("c")};
    // The callback is set before the first selection, so Reported starts with "b" in the tests
    // below.
    Strip->SelectionChanged = [this](auto& tile) { Reported += tile->Item->Name(); };
    Strip->SetItems(Items);
    Strip->SelectEntity(Items[1], true);
    World.Run(0.2f);
  }
  // The two offsets cancel to 0 when the selected tile is at the origin.
  float Distance() const { return PlaceOf(Strip->Content).X + PlaceOf(Strip->SelectedView()).X; }
};

TEST_F(Selector, MovesTheSelectedTileToItsOriginInAFixedTime) {
  EXPECT_EQ(Distance(), 0);
  Strip->SelectEntity(Items[2], false);
  // This is the step from one tile to the next. Half of it is left after 0.1 s and nothing after
  // 0.25 s.
  const float way = Distance();
  EXPECT_GT(way, 0);
  World.Run(0.1f);
  EXPECT_NEAR(Distance(), way / 2, 0.01f);
  World.Run(0.15f);
  EXPECT_EQ(Distance(), 0);

  PointerEventData drag;
  // A drag of 1.6 steps to the right goes from index 2 to 0.4, whose nearest tile is 0, so "a" is
  // reported and tile 2 loses its mark.
  drag.Delta = {way * 1.6f, 0};
  Strip->OnBeginDrag(&drag);
  Strip->OnDrag(&drag);
  Strip->OnEndDrag(&drag);
  World.Frame();
  EXPECT_EQ(Reported, "bca");
  EXPECT_FALSE(Strip->Views[2]->Selected);
}

TEST_F(Selector, TheWheelStepsUnlessItIsSuppressed) {
  SetAxis("MouseWheel", 1);
  // The axis stays at 1 all along. One frame is skipped, then the strip steps to c, the last tile,
  // and reports nothing more.
  WheelGuard::SuppressOnce();
  World.Frame();
  EXPECT_EQ(Strip->SelectedIndex, 1);
  World.Run(1);
  EXPECT_EQ(Reported, "bc");
}

TEST_F(Selector, ANotchOverTheTilesIsOneStep) {
  MoveTo(Strip);
  World.Frame();
  // Counting a notch twice would take the strip from 2 straight to 0. A notch of -1 goes forward
  // here, whereas a positive axis value did so above.
  for (auto [notch, index] : {std::pair(-1.0f, 2), {1.0f, 1}, {1.0f, 0}}) {
    Scroll(notch);
    World.Run(1);
    EXPECT_EQ(Strip->SelectedIndex, index);
  }
  EXPECT_EQ(Reported, "bcba");
}

TEST_F(Selector, ReportsTheSamePlaceAgainAfterItsItemWasRemoved) {
  Strip->SetItems({Items[0], Items[1]});
  Strip->SelectEntity(Items[0], true);
  World.Frame();
  EXPECT_EQ(Strip->RemoveEntity(Items[0]->Market().Id()), 1);
  EXPECT_FALSE(Strip->HasSelection());
  // b has moved up to index 0, the place a had when last reported. Comparing indices alone would
  // miss the change and leave "ba".
  Strip->SelectEntity(Items[1], true);
  World.Frame();
  EXPECT_EQ(Reported, "bab");
}

struct Carousel : ItemSelectors {
  Ref<PagedItemCarousel> Panel = World.Make({1400, 620}, [](GameObject& object) {
    auto panel = PagedItemCarousel::Build(object);
    panel->DefaultTemplate = panel->EntityTemplate = Card("Card", 100, false, true);
    panel->EaseSpeed = 20;
    return panel;
  });

  static Ref<GameObject> Card(const char* name, int order, bool featured, bool compact) {
    return Ui::Prefab<EntityBoundView>(name,
                                       [=](EntityBoundView& view, GameObject& object) {
                                         view.SortOrder = order, view.Featured = featured, view.Compact = compact;
                                         Ui::AddButton(object, "Buy");
                                       })
        ->GetGameObject();
  }
  void AddPlain(int count) {
    while (count-- > 0) Panel->SetItem(World.Entity("offer"));
  }
  std::vector<int> CardsPerColumn() const {
    std::vector<int> counts;
    for (auto& column : Panel->Columns) counts.push_back(column->ChildCount());
    return counts;
  }
};

TEST_F(Carousel, AWideCardBesideTheFeaturedOneTakesTwoPlaces) {
  AddPlain(4);
  EXPECT_THAT(CardsPerColumn(), ElementsAre(0, 0, 0, 4));
  Panel->SetItem(World.Entity("featured"), Card("Featured", 1, true, false));
  EXPECT_THAT(CardsPerColumn(), ElementsAre(1, 1, 1, 2));
  AddPlain(1);
  IEntity& wide = World.Entity("wide");
  Panel->SetItem(wide, Card("Wide", 2, false, false));
  // Seven cards: the featured one, the wide one with an empty column for its second place, and
  // five plain ones in the last column.
  EXPECT_THAT(CardsPerColumn(), ElementsAre(1, 1, 0, 5));
  EXPECT_TRUE(Panel->PagingActive);
  // Setting the same entity without a card swaps its card for the compact default instead of
  // adding an eighth, and everything fits without paging.
  Panel->SetItem(wide);
  EXPECT_EQ(Panel->ItemCount, 7);
  EXPECT_FALSE(Panel->PagingActive);
}

TEST_F(Carousel, PagesStayWithinTheCards) {
  Panel->NextPage();
  AddPlain(9);
  IEntity& last = World.Entity("last");
  Panel->SetItem(last);
  EXPECT_EQ(std::pair(Panel->CurrentPage, Panel->PageCount), std::pair(1, 3));
  // Two clicks reach page 3; the third must stop there, with the arrow faded out.
  for (int i = 0; i < 3; ++i) World.ClickOn(Panel->RightArrow);
  EXPECT_EQ(Panel->CurrentPage, 3);
  EXPECT_EQ(Panel->RightArrow->GetComponent<CanvasGroup>()->Alpha, 0);
  MovePointer(0, 0);
  Panel->RemoveEntity(last);
  Panel->ScrollBehaviour->SetEnabled(false);  // so few cards leave it no room to scroll
  World.Run(1);
  EXPECT_NEAR(PlaceOf(Panel->Content).X, -250, 0.1f);

  Panel->OnBeginDrag(nullptr);
  // Let go at -120, the content is nearer to 0 than to -250, so it settles on page 1.
  Panel->Content->SetAnchoredPosition({-120, 0});
  Panel->OnEndDrag(nullptr);
  EXPECT_EQ(Panel->CurrentPage, 1);
}

TEST_F(Carousel, AnItemIsBoughtInTheDialogAndThenLeftOut) {
  auto item = Item("paint");
  for (int i = 0; i < 2; ++i) Panel->AddEntity(item->Market());
  EXPECT_FALSE(IsShown(Panel->EmptyState));
  World.Frames(2);
  World.ClickOn(Panel->FindItem(item->Market()));
  EXPECT_EQ(ItemPurchaseDialog::Find()->StoredPrice, 30);
  ItemPurchaseDialog::Find()->ConfirmSecondary();
  item->SetOwnedItem(World.Entity("owned").Share());
  // Ownership is set by hand here; cards of owned items are left out at the next layout.
  Panel->Relayout();
  EXPECT_EQ(Panel->ItemCount, 0);
  EXPECT_TRUE(IsShown(Panel->EmptyState));
}

TEST_F(Carousel, OffersDiscountsAndBundlesHaveCardsToo) {
  Panel->OfferTemplate = Panel->DataTemplate = Card("Card", 100, false, true);
  Panel->DiscountTemplate = DiscountLabel::Prefab()->GetGameObject();
  IEntity &offer = World.Entity("offer"), &source = World.Entity("source");
  // The badge belongs to the source, not the offer, yet the offer's card has to show it.
  source.AddComponentOf<CardBadgeMarker>();
  Panel->AddOffer(offer, source);
  World.Frames(2);
  EXPECT_TRUE(Panel->FindItem(offer)->GetComponent<EntityBoundView>()->HasBadge);
  World.ClickOn(Panel->FindItem(offer));
  EXPECT_EQ(World.Count("RowSelectedEvent"), 1);

  Panel->AddDiscount(0.25f);
  EXPECT_EQ(Panel->GetComponentInChildren<DiscountLabel>()->PercentLabel->Content(), "25%");
  auto item = Item("paint");
  // The price of 50 goes to the dialog instead of the item's own 30. The discount card counts too,
  // which makes 3 items.
  Panel->AddData({.Item = item->MarketEntity(), .Quantity = 3, .Price = 50});
  EXPECT_EQ(Panel->ItemCount, 3);
  World.Frames(2);
  World.ClickOn(Panel->FindItem(item->Market()));
  EXPECT_EQ(ItemPurchaseDialog::Find()->StoredPrice, 50);
}

TEST_F(ItemSelectors, AGridPlacesABatchInOrderAndConfirmsItOnce) {
  auto grid = World.Make<ItemGrid>([](ItemGrid& made, GameObject& object) {
    made.Rows = {Ui::Row(object, "Upper"), Ui::Row(object, "Lower")};
    // Two rows for 4 cards hold two each, and after the fourth card the grid presses its own
    // confirm button.
    made.FullCount = made.AutoSubmitCount = 4;
    made.PartialObject = made.FilledObjectA = made.FilledObjectB = Ui::Child(object, "Decoration");
    made.ConfirmButton = Ui::AddButton(object, "Confirm")->GetGameObject();
    Ui::OwnEntity(object);
  });
  int confirmed = 0;
  grid->ConfirmButton->GetComponent<Button>()->OnClick.AddListener([&] { ++confirmed; });
  auto card = Ui::Prefab<GridCard>("GridCard", [](GridCard& made, GameObject& object) {
    object.AddComponent<EntityBehaviour>();
    made.Label = Ui::Label(object, "Name");
    made.Resetter = object.AddComponent<AnimatorResetter>();
    made.Resetter->Animator = object.AddComponent<Animator>();
  });
  // While this entity exists the grid stays empty, so the whole batch can gather before it is
  // sorted.
  IEntity& block = World.Entity("block");
  block.AddComponentOf<GridBlockComponent>();
  auto addItem = [&](const char* name, int kind, float time) -> IEntity& {
    IEntity& item = Item(name)->Market();
    item.AddComponentOf<GridItemOrder>([&](auto& order) { order.Kind = kind, order.Time = time; });
    item.AddComponentOf<GridItemTiming>().Stagger = 0.2f;
    item.AddComponentOf<GridItemSource>([&](auto& source) { source.Prefab = card->GetGameObject(); });
    return item;
  };
  std::vector<IEntity*> items;
  // Higher kinds come first and, within a kind, earlier times: a (2), b (1 at 1.0), c (1 at 2.0),
  // d (0).
  for (auto [name, kind, time] : {std::tuple("c", 1, 2.0f), {"d", 0, 0.0f}, {"a", 2, 5.0f}, {"b", 1, 1.0f}})
    items.push_back(&addItem(name, kind, time));
  World.Frames(3);
  EXPECT_THAT(TextsIn(grid), IsEmpty());
  World.Engine().DeleteEntity(block);
  World.Frames(3);
  EXPECT_THAT(TextsIn(grid->Rows[0]), ElementsAre("a", "b"));
  EXPECT_THAT(TextsIn(grid->Rows[1]), ElementsAre("c", "d"));

  // At 0.2 s between cards, two of the four have had their turn by now.
  World.Run(0.35f);
  EXPECT_EQ(World.Count("GridRelayEvent"), 2);
  World.Run(2);
  EXPECT_EQ(confirmed, 1);
  EXPECT_EQ(grid->RowIndexFor(9, 10), 1);

  items.push_back(&addItem("e", 1, 0));
  World.Frames(3);
  // Three cards of the old batch remain, so e must not fill the gap left by c.
  World.Engine().DeleteEntity(*items[0]);
  World.Frames(3);
  EXPECT_THAT(TextsIn(grid->Rows[0]), ElementsAre("a", "b")) << "the next one waits for an empty grid";
  for (int i : {1, 2, 3}) World.Engine().DeleteEntity(*items[i]);
  World.Frames(3);
  EXPECT_THAT(TextsIn(grid->Rows[0]), ElementsAre("e"));
}

TEST_F(ItemSelectors, ContentsAreListedByTheirCounts) {
  World.SetText("items.contents.count", "x");
  World.SetText("items.contents.top_level", "top");
  auto gun = Item<ItemModelAccessors, CategoryMarker0, LinkKindMarker0>("gun");
  // A count of 0 keeps "hidden" off the list, as the lack of a parent does with "foreign";
  // "shells" is bound by SetParent, not by Children.
  gun->Children = {Item("skin", 5), Item("hidden", 0)};
  Item<LinkedItemViewModel, CategoryMarker4>("shells", 2)->SetParent(gun);
  Item<LinkedItemViewModel, CategoryMarker4>("foreign");
  IEntity& owned = World.Entity("owned");
  auto& level = owned.AddComponentOf<LevelComponent>();
  auto& progress = owned.AddComponentOf<ProgressComponent>();
  gun->OwnedItem = owned.Share();
  auto view = World.Make({400, 400}, &ItemContentsView::Build);
  WidgetTree::EntityAround(*view)->AddComponentOf<ItemContentsData>([&](auto& data) { data.Item = gun; });
  EXPECT_EQ(view->Progress->Value(), 0) << "a level without a size";

  progress.Current = 130, progress.LevelStart = 100, progress.Required = 140;
  World.Engine().ScheduleEventOfType<RowSelectedEvent>(owned);
  EXPECT_THAT(TextsIn(view), ElementsAre("10 / 140", " gun shells", "x 2", " skin", "x 5"));
  // At level 10 the words replace the figures although the progress values are unchanged.
  level.Level = 10;
  World.Engine().ScheduleEventOfType<ItemCountChangedEvent>(owned);
  EXPECT_EQ(view->ProgressText->Content(), "top");
}

TEST_F(ItemSelectors, AFormBuysInTheShownCurrencyAndChecksTheBalance) {
  auto form = World.Make<PurchaseForm>([](PurchaseForm& made, GameObject& object) {
    made.PrimaryOption = Ui::Hidden(object, "Primary"), made.SecondaryOption = Ui::Hidden(object, "Secondary");
    Ui::OwnEntity(object);
  });
  form->Item = Item("crate")->MarketEntity();
  auto confirm = [&] {
    World.Events.clear();
    World.Engine().ScheduleEventOfType<PurchaseFormConfirmPurchaseEvent>(*WidgetTree::EntityAround(*form));
    // Packs both counts in one number: 1 is a primary purchase, 10 a secondary one, 0 neither.
    // When both options show, the secondary wins.
    return World.Count("PurchaseItemEvent") + 10 * World.Count("PurchaseItemSecondaryEvent");
  };
  EXPECT_EQ(confirm(), 0);
  form->PrimaryOption->SetActive(true);
  EXPECT_EQ(confirm(), 1);
  form->SecondaryOption->SetActive(true);
  EXPECT_EQ(confirm(), 10);

  // A price equal to the balance can still be afforded.
  form->Price = 100;
  form->Request();
  PurchaseRequestEvent huge;
  // 2^31 is one more than an int holds, so the dialog stores the capped 2147483647. It cannot be
  // afforded, and the count of affordable requests stays at 1.
  huge.Amount = 1LL << 31;
  World.Engine().ScheduleEvent(huge, User);
  EXPECT_EQ(World.Count("PurchaseAffordedEvent"), 1);
  EXPECT_EQ(ItemPurchaseDialog::Find()->StoredPrice, 2147483647);
}

TEST_F(ItemSelectors, ARefusedInputIsCleared) {
  auto form = World.Make<InputRequestForm>([](auto& made, GameObject& object) {
    object.AddComponent<Animator>();
    object.AddComponent<AnimatedFocusPanel>();
    made.Field = Ui::Add<InputField>(object, "Field");
    Ui::OwnEntity(object);
  });
  form->Field->SetText("code");
  for (bool success : {true, false}) {
    FormReplyEvent reply;
    reply.Success = success;
    World.Engine().ScheduleEvent(reply, User);
    EXPECT_EQ(form->Field->Text(), success ? "code" : "");
    // Events add up over the loop, so 1 after the second round means that the refused reply
    // finished nothing.
    EXPECT_EQ(World.Count("InputRequestFinishedEvent"), 1);
  }
}

}  // namespace
