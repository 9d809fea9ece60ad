/*
 * Drives item view models by adding, changing and deleting components on entities, then reads the
 * prices, order, collections and links that result. The recurring rule is that arrival order must
 * not matter: a model fills in as its text, icon, category and link components come, and an owned
 * item or a container may refer to an entity that is still bare. Ownership is matched by user, so
 * several tests add items of another player to prove that they leave the model alone.
 */
#include "menus/items/item_collections.h"
#include "menus/items/item_world.h"
#include "menus/items/upgradable_item.h"
#include "model/items/module_components.h"

using namespace game;

namespace {

using namespace test;

using ItemModels = ItemTest;

TEST_F(ItemModels, DiscountAppliesToThePriceIncludingTheExtra) {
  const Item hull = SellHull("Hull", 200, 33);
  struct Case {
    int Extra, Percent, Coins, Tokens;
  };
  // The extra is added before the discount and the result is rounded down: 33 tokens at 50 percent
  // give 16, and 33 + 200 at 25 percent off give 174.75, so 174. A negative percentage changes
  // nothing.
  for (Case each : {Case{0, 0, 200, 33}, {0, -5, 200, 33}, {0, 50, 100, 16}, {200, 25, 300, 174}, {0, 100, 0, 0}}) {
    hull->PriceExtra = each.Extra;
    hull->DiscountPercent = each.Percent;
    EXPECT_EQ(hull->PrimaryPrice(), each.Coins) << each.Percent;
    EXPECT_EQ(hull->SecondaryPrice(), each.Tokens) << each.Percent;
    EXPECT_EQ(hull->PrimaryFullPrice(), 200);
    EXPECT_EQ(hull->HasPrice(), each.Coins > 0);
  }
  hull->Market().GetComponentOf<PrimaryPriceComponent>().FullPrice = 500;
  EXPECT_EQ(hull->PrimaryFullPrice(), 500);
}

TEST_F(ItemModels, ItemsAreSortedByOwnershipThenByNameOrOrder) {
  ItemList paints;
  for (auto name : {"Blue", "Used up", "Amber", "Yellow", "White"}) paints.push_back(Sell<CategoryMarker3>(name));
  // An owned item with quantity 0 goes last, behind those never bought; the preferred one leads.
  Own(paints[1], 0);
  Own(paints[3]).AddComponentOf<PreferredFlagComponent>().IsSet = true;
  Own(paints[4]);
  ItemViewModel::Sort(paints);
  EXPECT_THAT(Names(paints), ElementsAre("Yellow", "White", "Amber", "Blue", "Used up"));

  ItemList hulls{SellHull("A"), SellHull("B"), SellHull("C")};
  // The orders are 0, -1 and -2, so C precedes B although B comes first by name; A leads because
  // it is owned.
  for (int i = 0; i < 3; ++i) SetOrder(hulls[i], -i);
  Own(hulls[0]);
  ItemViewModel::Sort(hulls);
  EXPECT_THAT(Names(hulls), ElementsAre("A", "C", "B"));
}

TEST_F(ItemModels, ItemJoinsItsCollectionWhicheverComponentArrivesLast) {
  const Item hull = SellHull("Hull"), gun = SellWeapon("Gun"), paint = Sell<CategoryMarker3>("Green");
  Sell<CategoryMarker3>("Grey");
  Sell<BoostMarker>("Boost");
  SellFor(hull, "Rusty");
  // Arriving after the sale, this component must move Green out of ItemSetB2 into ItemSetB1; Grey
  // lacks it and stays.
  paint->Market().AddComponentOf<LinkRouteBComponent>();
  EXPECT_THAT(Names(Models().ItemSetA1()), ElementsAre("Hull"));
  EXPECT_THAT(Names(Models().ItemSetA2()), ElementsAre("Gun"));
  EXPECT_THAT(Names(Models().ItemSetB1()), ElementsAre("Green"));
  EXPECT_THAT(Names(Models().ItemSetB2()), ElementsAre("Grey"));
  EXPECT_THAT(Names(Models().ItemSetD()), ElementsAre("Boost"));
  EXPECT_THAT(Names(Cast<ItemModelAccessors>(*hull).Children), ElementsAre("Rusty"));
  EXPECT_EQ(Cast<ItemModelAccessors>(*gun).KindIndex, ItemModelAccessors::Weapon);
  EXPECT_EQ(Models().GetOrCreate(123456), nullptr);
}

TEST_F(ItemModels, ItemOutsideTheMarketUsesTheConfigurationOfItsEntity) {
  IEntity& plain = Entity("Plain");
  auto config = std::make_shared<EntityConfig>();
  config->PathText = "items/plain";
  IEntity& configured = *Injected<IEngineService>()->NewEntityBuilder().SetConfig(config).Build(true);
  // The link names the plain entity, so the model is found under that id but takes its path from
  // the configured one. The plain entity gets no market components, which is why MarketEntity
  // stays empty.
  Put<ConfiguredItemComponent>(configured, [&](auto& link) { link.MarketId = plain.Id(); });
  auto model = Models().Find(plain.Id());
  ASSERT_TRUE(model);
  EXPECT_EQ(model->ConfigPath, "items/plain");
  EXPECT_FALSE(model->MarketEntity());

  // The second entity shares this config object. Its blank path must not overwrite the one the
  // model already has.
  config->PathText.clear();
  IEntity& bare = *Injected<IEngineService>()->NewEntityBuilder().SetConfig(config).Build(true);
  Put<ConfiguredItemComponent>(bare, [&](auto& link) { link.MarketId = plain.Id(); });
  EXPECT_EQ(model->ConfigPath, "items/plain");
}

TEST_F(ItemModels, SkinAndContainerMayArriveBeforeTheItemsTheyReferTo) {
  IEntity& late = Entity("Late");
  const Item skin = Sell<CategoryMarker6>(
      "Rusty", 0, 0, [&](IEntity& item) { item.AddComponentOf<LinkedEntityComponent>().Id = late.Id(); });
  const Item box = Sell<CategoryMarker5>("Box", 0, 0, [&](IEntity& item) {
    item.AddComponentOf<ContentCaptionsComponent>().Captions = {{"a", "First"}, {"b", "Second"}};
    auto& contents = item.AddComponentOf<ContainerContentsComponent>();
    // The skin is listed under both captions: it appears twice in Contents, and its caption comes
    // from Main, hence "First".
    contents.Main = {{{{late.Id()}, {Id(skin)}}, "a"}};
    contents.Extra = {{{{Id(skin)}}, "b"}};
  });
  // Only now does the entity become a hull; the skin's full name and the box's contents must catch
  // up.
  late.AddComponentOf<ItemTextComponent>().Name = "Hull";
  late.AddComponentOf<ItemIconComponent>();
  late.AddComponentOf<CategoryMarker1>();
  late.AddComponentOf<LinkKindMarker1>();
  EXPECT_EQ(ItemTextFormat::FullName(skin->Market()), "Hull Rusty Skin");
  auto& container = Cast<ContainerItemViewModel>(*box);
  EXPECT_THAT(Names(container.Contents), ElementsAre("Hull", "Rusty", "Rusty"));
  EXPECT_EQ(container.ContentCaption(Id(skin)), "First");
  EXPECT_EQ(container.ContentCaption(Id(box)), "");
}

TEST_F(ItemModels, PurchaseCallbackRunsOnceWhenTheOwnedItemArrives) {
  const Item hull = SellHull("Hull", 200);
  int bought = 0;
  hull->BuyWithPrimary([&] { ++bought; });
  EXPECT_THAT(Requests(), ElementsAre("PurchaseItemEvent, User, Hull, 1 for 200"));
  // A purchase ends with the user's own item, so one held by someone else must neither run the
  // callback nor become OwnedItem.
  Own(hull, {}, &Entity("Other"));
  Run(0.1f);
  EXPECT_EQ(hull->OwnedItem, nullptr);
  IEntity& owned = Own(hull, 1);
  Run(0.1f);
  SetQuantity(hull, 2);
  EXPECT_EQ(bought, 1);
  EXPECT_EQ(hull->OwnedItem.get(), &owned);

  hull->Buy([&] { ++bought; }, 30, 2);
  // The second purchase is still open when the old item goes, so a callback run on any change of
  // ownership would raise the count to 2.
  Engine().DeleteEntity(owned);
  EXPECT_EQ(hull->OwnedItem, nullptr);
  EXPECT_EQ(bought, 1) << "losing the item is not a purchase";
}

TEST_F(ItemModels, ModuleFindsItsDataAndSlotInAnyOrderOfArrival) {
  IEntity &market = Entity("Plate"), &data = Entity("Data"), &slot = Entity("Slot");
  data.JoinGroup<ModuleGroupComponent>(market.Id());
  data.AddComponentOf<ProgressPointsComponent>();
  market.AddComponentOf<ItemTextComponent>();
  market.AddComponentOf<ItemIconComponent>();
  market.AddComponentOf<CategoryMarker2>();
  const auto plate = Models().Get<UpgradableItemViewModel>(market.Id());
  EXPECT_EQ(plate->ProgressEntity.get(), &data);
  // Joining the group is enough for ProgressEntity; the other two links wait for the stats and key
  // components.
  EXPECT_FALSE(plate->LinkedObjectEntity || plate->LinkedNameEntity);
  data.AddComponentOf<ItemStatsComponent>();
  data.AddComponentOf<EntityKeyComponent>();
  EXPECT_TRUE(plate->LinkedObjectEntity.get() == &data && plate->LinkedNameEntity.get() == &data);

  IEntity& owned = Own(plate);
  auto mountIn = [](IEntity& module, EntityId id) {
    Put<MountedSlotComponent>(module, [&](auto& mounted) { mounted.SlotId = id; });
  };
  mountIn(owned, 987654);
  EXPECT_EQ(plate->AttachedObject, nullptr) << "the slot has not arrived yet";
  owned.RemoveComponentOf<MountedSlotComponent>();
  mountIn(owned, slot.Id());
  slot.AddComponentOf<SlotComponent>();
  EXPECT_EQ(plate->AttachedObject.get(), &slot);

  // Another player's module sits in the same slot; deleting it must not detach the user's.
  IEntity& foreign = Own(plate, {}, &Entity("Other"));
  mountIn(foreign, slot.Id());
  Engine().DeleteEntity(foreign);
  EXPECT_EQ(plate->AttachedObject.get(), &slot);
  owned.RemoveComponentOf<MountedSlotComponent>();
  EXPECT_EQ(plate->AttachedObject, nullptr);
  mountIn(owned, slot.Id());
  EXPECT_EQ(plate->AttachedObject.get(), &slot);
}

TEST_F(ItemModels, ContainerRegainsAnItemThatIsSoldAgain) {
  const Item hull = SellHull("Hull"), gun = SellWeapon("Gun");
  const auto box = SellContainer("Box", 10, {hull, gun});
  const EntityId id = Id(hull);
  Engine().DeleteEntity(hull->Market());
  SellWeapon("Other gun");
  EXPECT_THAT(Names(box->Contents), ElementsAre("Gun"));
  // The id is reused because the container refers to its contents by id. Hull returns to its first
  // place, not behind Gun.
  IEntity& again = *Injected<IEngineService>()->NewEntityBuilder().SetId(id).Build(true);
  again.AddComponentOf<ItemTextComponent>().Name = "Hull";
  again.AddComponentOf<ItemIconComponent>();
  again.AddComponentOf<CategoryMarker1>();
  again.AddComponentOf<LinkKindMarker1>();
  EXPECT_THAT(Names(box->Contents), ElementsAre("Hull", "Gun"));
}

TEST_F(ItemModels, OwnedItemMayArriveBeforeItsMarketItem) {
  IEntity &market = Entity("Hull"), &owned = Entity("own");
  owned.AddComponentOf<ItemLinkComponent>().MarketId = market.Id();
  owned.AddComponentOf<ItemHolder>().UserId = user.Id();
  owned.AddComponentOf<OwnedMarker>();
  IEntity& lost = Entity("lost");
  // An owned item pointing to an id that is not there must not disturb the one that finds its
  // market item.
  lost.AddComponentOf<ItemLinkComponent>([](auto& link) { link.MarketId = 404; });
  lost.AddComponentOf<ItemHolder>().UserId = user.Id();
  lost.AddComponentOf<OwnedMarker>();
  market.AddComponentOf<ItemIconComponent>();
  market.AddComponentOf<ItemTextComponent>();
  market.AddComponentOf<CategoryMarker1>();
  market.AddComponentOf<LinkKindMarker1>();
  EXPECT_EQ(Models().At(market.Id()).OwnedItem.get(), &owned);

  IEntity &plate = Entity("Plate"), &slot = Entity("Slot"), &mounted = Entity("mounted");
  slot.AddComponentOf<SlotComponent>();
  mounted.AddComponentOf<ItemLinkComponent>().MarketId = plate.Id();
  mounted.AddComponentOf<ItemHolder>().UserId = user.Id();
  mounted.AddComponentOf<OwnedMarker>();
  Put<MountedSlotComponent>(mounted, [&](auto& place) { place.SlotId = slot.Id(); });
  plate.AddComponentOf<ItemTextComponent>();
  plate.AddComponentOf<ItemIconComponent>();
  plate.AddComponentOf<CategoryMarker2>();
  EXPECT_EQ(Models().Get<UpgradableItemViewModel>(plate.Id())->AttachedObject.get(), &slot);
}

TEST_F(ItemModels, OnlyAnOwnedUnmountedItemRequestsToBeMounted) {
  const Item hull = SellHull("Hull");
  EXPECT_FALSE(hull->IsFlaggedOwnedOrByService());
  Own(hull);
  EXPECT_FALSE(hull->IsFlaggedOwnedOrByService());
  hull->Owned().AddComponentOf<FlaggedMarker>();
  EXPECT_TRUE(hull->IsFlaggedOwnedOrByService());
  // Asking has a side effect: of the three calls above, the one for the owned but unflagged hull
  // sent this request.
  EXPECT_THAT(Requests(), ElementsAre("MountItemEvent, own Hull"));
}

TEST_F(ItemModels, ItemsOfOtherPlayersAreDroppedOnceTheUserIsKnown) {
  const Item hull = SellHull("Hull"), gun = SellWeapon("Gun");
  user.RemoveComponentOf<CurrentUserComponent>();
  CurrentUser::SetEntity(nullptr);
  IEntity& own = Own(gun);
  for (const Item& item : {hull, gun}) Own(item, {}, &Entity("Other"));
  // The entity is set before the component arrives, so code that reacts to the component can
  // already ask who the user is.
  CurrentUser::SetEntity(user.Share());
  user.AddComponentOf<CurrentUserComponent>();
  EXPECT_EQ(hull->OwnedItem, nullptr);
  EXPECT_EQ(gun->OwnedItem.get(), &own);
}

}  // namespace
