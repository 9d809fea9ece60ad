/*
 * Plays the garage, store and modules screens through a whole connected game, and checks
 * purchases, mounted items, previews and how the screens survive a battle, a sign-out or the
 * removal of items. The fixture brings a game to the home screen before a test begins. Clicks go
 * through GameRun, which waits for the object and checks the screen, or straight to the platform
 * for tiles and rows that are found by other means. Game and server share one process, so tests
 * read the game's models directly and change the server's side through its player. A change on one
 * side needs frames before the other side sees it.
 */
#include <gmock/gmock.h>

#include "account/login/sign_in.h"
#include "account/notices/entity_card.h"
#include "app/battle_run.h"
#include "app/scenes/error_reporter.h"
#include "battle/vehicle/driving/chassis.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "menus/garage/item_carousel_screen.h"
#include "menus/garage/item_slot_screen.h"
#include "menus/garage/vehicle_preview.h"
#include "menus/items/container_models.h"
#include "menus/items/count_check.h"
#include "menus/items/item_owner_list.h"
#include "menus/items/item_tile_view.h"
#include "menus/items/pending_purchase.h"
#include "menus/items/snap_item_selector.h"
#include "menus/rewards/item_reward_popup.h"
#include "model/battle/battle_search.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "model/vehicle/model_parts.h"
#include "model/vehicle/shown_vehicle.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/skinned_mesh_renderer.h"
#include "platform/machine/testing.h"
#include "practice/practice_items.h"
#include "practice/practice_player.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_tree.h"
#include "ui/lists/list_row.h"
#include "ui/looks/entity_picture.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/tooltips/tooltip.h"
#include "ui/tutorial/tutorial_components.h"
#include "ui/tutorial/tutorial_overlay.h"
#include "ui/tutorial/tutorial_step_trigger.h"

using namespace game;
using testing::Not;

namespace {

using test::GameRun;

/// The buttons that lead to each screen with items.
const std::vector<const char*> Ways[] = {{"Bar/Garage", "Sections/Hulls", "Owned/Skins"},
                                         {"Bar/Garage", "Sections/Boosts"},
                                         {"Bar/Garage", "Sections/Offers"},
                                         {"Bar/Garage", "Sections/Looks"},
                                         {"Bar/Garage", "Sections/Looks", "Views/Upgrades"},
                                         {"Bar/Store", "Tabs/Containers", "Offer/Look"}};

// Tests start on the home screen with a user signed in, because their first click and the helpers
// below need both.
class GarageRoad : public testing::Test {
 protected:
  // ASSERT_TRUE cannot be used in a constructor, as it returns. A failed start is therefore
  // recorded here, and the test body still runs.
  GarageRoad() {
    EXPECT_TRUE(
        game.Until([] { return GameRun::IsConnected() && CurrentUser::Entity() && GameRun::Shown("Home/Play"); }));
  }

  static std::int64_t Coins() { return CurrentUser::Required().GetComponentOf<PrimaryBalanceComponent>().Amount; }
  // Takes the id of the item on the market. What the player owns of it is reached through
  // OwnedItem, which must be set before it is dereferenced.
  static ItemViewModel& Item(EntityId id) { return Injected<ItemModelProvider>()->At(id); }

  /// Selects a tile by clicking its neighbours one after another. In a small window, the strip only shows the tiles
  /// next to the selected one.
  void ClickTile(int index) {
    game.Run(0.5f);
    const auto strip = Object::FindObjectOfType<SnapItemSelector>();
    // From tile 0 to tile 2, this clicks tile 1 and then tile 2. If the tile is already selected,
    // nothing is clicked.
    while (strip->SelectedIndex != index) {
      const int next = strip->SelectedIndex + (strip->SelectedIndex < index ? 1 : -1);
      Click(strip->Views.at(next));
      game.Run(0.5f);
      // Without this check, a click that selects nothing would repeat forever. It only leaves this
      // helper, so the calling test goes on.
      ASSERT_EQ(strip->SelectedIndex, next);
    }
  }
  // Returns null if no row has exactly this name. The frames at the start give a list that has
  // just opened time to fill.
  Ref<VirtualListRow> Row(std::string_view name) {
    game.Run(0.5f);
    for (auto& row : Object::FindObjectsOfType<VirtualListRow>()) {
      // Rows can hold data of other types, so the type has to be checked before the name is read.
      if (row->Data.Is<std::shared_ptr<ItemViewModel>>() &&
          row->Data.As<std::shared_ptr<ItemViewModel>>()->Name() == name)
        return row;
    }
    return nullptr;
  }
  void ClickRow(std::string_view name) {
    // Clicks at once, without the wait and the screen check of GameRun::Click, so the row must
    // already be there.
    Click(Row(name));
    game.Run(0.1f);
  }

  // Sends the event for starting a battle directly, so it works from any screen. The menu counts
  // as left once its ScreenStateManager is gone.
  bool EnterBattle() {
    EngineAccess::SendEvent(EntrySelectionEvent(), CurrentUser::Required());
    const bool hasLeft = game.Until([] { return !ScreenStateManager::Instance(); });
    game.Run(1);
    return hasLeft;
  }
  bool LeaveBattle() {
    // Moves the server's clock beyond the length of a battle in one jump, so the battle need not
    // be played to its end. The server sees the new time at its next poll.
    machine.Now += PracticeRules().Length + 20;
    const bool isBack = game.Until([] { return GameRun::Shown("Bar/Home") != nullptr; });
    game.Run(1);
    return isBack;
  }

  // Declared before the game, so that it is built first and destroyed last. The game's destructor
  // still runs frames on it.
  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(GarageRoad, PlayerBuysAndMountsAHull) {
  game.Click("Bar/Garage");
  game.Click("Sections/Hulls");
  EXPECT_EQ(GameRun::TextOf("Details/Name"), "LIGHT HULL");
  ClickTile(2);
  game.Click("Buy/Primary");
  EXPECT_EQ(GameRun::TextOf("PrimaryShortfall/Text"), "Not enough coins: you lack 4,000.");
  game.Click("PrimaryShortfall/Cancel");

  ClickTile(1);
  game.Click("Buy/Primary");
  EXPECT_EQ(GameRun::TextOf("Confirmation/Text"), "Buy Medium hull?");
  game.Click("Confirmation/Primary");
  game.Run(1);
  // This would also fail if the refused purchase of the other hull had cost anything.
  EXPECT_EQ(Coins(), 3500);
  EXPECT_FALSE(GameRun::Shown("ItemPurchase"));

  EXPECT_TRUE(GameRun::Shown("Details/Level")) << "an owned hull has a level";
  const Ref<Transform> showroom = Object::FindObjectOfType<VehicleModelRoot>()->GetTransform();
  EXPECT_THAT(showroom->GetChild(0)->Name(), testing::StartsWith("Medium")) << "the showroom shows the new hull";
  game.Click("Owned/Mount");
  // Only one hull can be mounted, so the flag has to move from hull 100 to hull 101.
  EXPECT_TRUE(Item(101).IsFlaggedOwned());
  EXPECT_FALSE(Item(100).IsFlaggedOwned());
  for (auto button : {"Bar/Home", "Bar/Garage"}) game.Click(button);
  game.Run(0.5f);
  EXPECT_EQ(GameRun::TextOf("HullSummary/Title"), "Medium hull");
  EXPECT_EQ(GameRun::TextOf("WeaponSummary/Title"), "Light gun");
  EXPECT_EQ(GameRun::TextOf("HullContents/Top/Progress"), "0 / 2,000");
  // Mounts the old hull and then the new one. Progress belongs to the hull, so it shows 120 for
  // hull 100 and 0 for hull 101. The loop ends with 101 mounted, which the last check needs.
  for (auto [hull, progress] : {std::pair{100, "120 / 2,000"}, {101, "0 / 2,000"}}) {
    EngineAccess::SendEvent(MountItemEvent(), *Item(hull).OwnedItem);
    game.Run(0.5f);
    EXPECT_EQ(GameRun::TextOf("HullContents/Top/Progress"), progress);
  }
  game.Click("Sections/Hulls");
  game.Click("Owned/HullPaints");
  game.Run(0.5f);
  EXPECT_EQ(GameRun::TextOf("Looks/Side/Title"), "MEDIUM HULL");
}

TEST_F(GarageRoad, PaintFromACrateCanBeMounted) {
  game.Click("Bar/Store");
  game.Click("Tabs/Containers");
  game.Run(0.5f);
  EXPECT_EQ(GameRun::TextOf("Offer/Count"), "2 crates");
  game.Click("Owned/Open");
  game.Run(0.5f);
  EXPECT_EQ(GameRun::TextOf("Offer/Count"), "0 crates") << "all crates are opened at once";
  // The paint must have come out of the crates, as the rest of the test mounts it.
  ASSERT_TRUE(Item(106).OwnedItem);
  game.Run(1);
  game.Look("crate-opened");
  if (BackOverride::IsTaken()) ScreenStateManager::Instance()->Back();  // closes the rewards

  game.Click("Bar/Garage");
  game.Click("Sections/Looks");
  platform::MoveTo(Row("Forest"));
  game.Run(1);
  EXPECT_TRUE(TooltipPresenter::Instance()->Visible) << "the tooltip shows the grade";
  ClickRow("Forest");
  game.Click("Actions/Mount");
  EXPECT_TRUE(Item(106).IsFlaggedOwned());
  EXPECT_FALSE(Item(105).IsFlaggedOwned());

  game.Click("Parts/Weapon");
  game.Click("Lists/Ammunition");
  ClickRow("Tracers");
  EXPECT_EQ(GameRun::TextOf("Looks/Side/Title"), "LIGHT GUN");
  EXPECT_TRUE(Item(108).IsFlaggedOwned()) << "tracers are always mounted";
  game.Click("Views/Upgrades");
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("Looks/Side/Title"));
}

TEST_F(GarageRoad, PlayerBuysAndUsesABoost) {
  game.Click("Bar/Garage");
  game.Click("Sections/Boosts");
  game.Run(0.5f);
  platform::Click(GameRun::Shown("ItemCard (copy)"));
  game.Run(0.1f);
  // Notes the position before the pointer arrives. The button that appears then must not push this
  // one away.
  const Vector2 close = ScreenPointOf(GameRun::Shown("Side/Close"));
  platform::MoveTo(GameRun::Shown("Side/Close"));
  game.Run(0.1f);
  EXPECT_EQ(ScreenPointOf(GameRun::Shown("Side/Close")), close) << "another button appears under the pointer";
  // The first round cancels and the second one buys, so a cancelled confirmation must leave the
  // button usable.
  for (auto button : {"Side/BuySecondary", "Confirmation/Cancel", "Side/BuySecondary", "Confirmation/Secondary"})
    game.Click(button);
  game.Run(1);
  EXPECT_EQ(GameRun::TextOf("Side/UseNote"), "Yours. It works once you press \"Use it\".")
      << "the boost is still selected after the purchase";
  game.Click("Side/Use");
  EXPECT_EQ(GameRun::TextOf("Side/UseNote"), "It is in use.");
  game.Click("Side/Close");
}

TEST_F(GarageRoad, BoostsOpenAgainAfterARefusedPurchase) {
  game.Click("Bar/Garage");
  ServerClient& server = machine.Server.Player().Client;
  // Replaces the server's handler with one that does nothing, so the purchase gets no answer. The
  // real handler is kept, to be put back later.
  const auto answer = std::exchange(server.OnEvent, [](auto&, auto&) {});
  const auto buy = [&](std::string_view button) {
    game.Click("Sections/Boosts");
    game.Run(0.5f);
    Click(GameRun::Shown("ItemCard (copy)"));
    game.Run(0.1f);
    MoveTo(GameRun::Shown("Side/Close"));
    game.Click("Side/BuySecondary");
    game.Click(button);
  };
  buy("Confirmation/Secondary");
  // Waits one second longer than a pending purchase is given, so that the game has stopped waiting
  // for the answer.
  game.Run(PendingPurchaseComponent::Patience + 1);
  server.OnEvent = answer;
  buy("Confirmation/Cancel");
  game.Run(0.5f);
  EXPECT_TRUE(GameRun::Shown("Side/BuySecondary"));
}

TEST_F(GarageRoad, HullStaysSelectedDuringAVisitToAnotherScreen) {
  for (const char* other : {"Bar/Store", "Bar/Settings"}) {
    game.Click("Bar/Garage");
    game.Click("Sections/Hulls");
    // A new hull screen starts at the first tile, so index 2 after the return shows that the
    // choice was kept.
    ClickTile(2);
    game.Click(other);
    game.Run(0.5f);
    Tap(KeyCode::Escape);
    game.Run(0.5f);
    ASSERT_TRUE(GameRun::Shown("Sections/Hulls")) << other;
    EXPECT_EQ(Object::FindObjectOfType<SnapItemSelector>()->SelectedIndex, 2) << other;
    game.Click("Bar/Home");
  }
}

TEST_F(GarageRoad, PlayerCanChooseAVehicleOnTheModulesScreen) {
  game.Click("Bar/Modules");
  game.Click("Top/Owners");
  // Finds the row by its title. If there is no "Guard", nothing is clicked, and the next check
  // fails.
  for (const auto& row : Object::FindObjectsOfType<HolderRow>()) {
    if (row->Title->Content() == "Guard") Click(row);
  }
  game.Run(0.5f);
  EXPECT_EQ(GameRun::TextOf("Top/Owners"), "Guard");
  game.Click("Top/Buttons/Close");
  game.Click("Bar/Garage");
  EXPECT_EQ(Object::FindObjectOfType<ItemRenameField>()->Text(), "Guard");
}

TEST_F(GarageRoad, PaintPreviewEndsWhenThePlayerDoesNotBuy) {
  // Tells paints apart by the name of the object that carries VehiclePaint. The frames let the
  // model change before it is read.
  const auto paint = [&] {
    game.Run(0.5f);
    const auto vehicle = Object::FindObjectOfType<VehicleModelRoot>();
    return vehicle->GetComponentInChildren<VehiclePaint>()->GetGameObject()->Name();
  };
  const std::string sand = paint();
  game.Click("Bar/Garage");
  game.Click("Sections/Looks");
  ClickRow("Forest");
  const std::string forest = paint();
  EXPECT_NE(forest, sand);
  game.Look("tried-on");
  ClickRow("Prism");
  EXPECT_THAT(paint(), Not(testing::AnyOf(sand, forest)));
  ClickRow("Sand");
  EXPECT_EQ(paint(), sand);

  // Leaving the screen must drop a paint that was only tried on. Once it is bought, it has to stay
  // through mounting and on the way home.
  ClickRow("Forest");
  ScreenStateManager::Instance()->Back();
  EXPECT_EQ(paint(), sand) << "the player has not bought the paint";
  game.Click("Sections/Looks");
  ClickRow("Forest");
  game.Click("Actions/Primary");
  game.Click("Confirmation/Primary");
  EXPECT_EQ(paint(), forest);
  game.Click("Actions/Mount");
  EXPECT_EQ(paint(), forest);
  game.Click("Bar/Home");
  EXPECT_EQ(paint(), forest);
}

TEST_F(GarageRoad, EachHullAndGunHasItsOwnLook) {
  // The product of the three sides serves as a fingerprint of a mesh, with which the garage and
  // the battle can be compared.
  const auto volumeOf = [](const Ref<Mesh>& look) {
    const Vector3 size = look->Bounds().Size();
    return size.X * size.Y * size.Z;
  };
  // Collects one volume for each tile in a set, so two tiles with the same mesh leave fewer than
  // `count` values. `part` chooses the renderer on the vehicle: 0 is the hull and 1 is the gun.
  const auto volumesOf = [&](const char* section, int count, int part) {
    game.Click(section);
    std::set<float> volumes;
    for (int tile = 0; tile < count; ++tile) {
      ClickTile(tile);
      game.Look(FormatText("{0}-{1}", ReplaceAll(section, "/", "-"), tile));
      const auto vehicle = Object::FindObjectOfType<VehicleModelRoot>();
      volumes.insert(volumeOf(vehicle->GetComponentsInChildren<SkinnedMeshRenderer>().at(part)->SharedMesh));
    }
    return volumes;
  };
  game.Click("Bar/Garage");
  const auto hulls = volumesOf("Sections/Hulls", 4, 0), guns = volumesOf("Sections/Weapons", 10, 1);
  ASSERT_EQ(hulls.size(), 4u);
  ASSERT_EQ(guns.size(), 10u);

  for (const EntityId item : {104, 115}) {
    machine.Server.Player().Desk<PracticeStock>().Give(item, 1);
    // The gift comes from the server, so frames have to run before OwnedItem can be dereferenced.
    game.Run(0.1f);
    EngineAccess::SendEvent(MountItemEvent(), *Item(item).OwnedItem);
    game.Run(0.1f);
  }
  ASSERT_TRUE(EnterBattle());
  game.Run(7);
  game.Look("siege-hull");
  const IEntity& own = *IEngine::NodesOfType<test::DrivingNode>().First()->Entity;
  // The set is sorted, so its last value is the largest volume. The vehicle in the battle must
  // have the largest hull from the garage.
  EXPECT_EQ(volumeOf(own.GetComponentOf<SkinnedPartComponent>().SharedMesh), *hulls.rbegin());
  const PracticeItem& hull = PracticeItem::Get(PracticeStock::SiegeHull);
  EXPECT_EQ(own.GetComponentOf<HealthRangeComponent>().Value, hull.Strength) << "the same health as in the garage";
  EXPECT_EQ(own.GetComponentOf<SpeedConfigComponent>().MaxSpeed, hull.Second);
  // Searches the skinned parts of the whole battle for the largest gun, because the part on `own`
  // is the hull.
  EXPECT_TRUE(std::ranges::any_of(IEngine::NodesOfType<NodeWith<SkinnedPartComponent>>(), [&](const auto& node) {
    return volumeOf(node.Entity->template GetComponentOf<SkinnedPartComponent>().SharedMesh) == *guns.rbegin();
  })) << "the heavy gun is mounted";
}

TEST_F(GarageRoad, StoreTabsWorkWhileACratesItemIsSelected) {
  for (auto button : {"Bar/Store", "Tabs/Containers", "Offer/Look"}) game.Click(button);
  ClickRow("Forest");
  // Makes sure that the item really is marked before the tabs change. Otherwise the test could
  // pass without its special case.
  EXPECT_TRUE(Item(106).HasMarkerEither());
  for (auto button : {"Tabs/VariantContainers", "Tabs/Containers"}) game.Click(button);
  game.Run(0.5f);
  EXPECT_FALSE(ErrorReporter::Shown());
}

TEST_F(GarageRoad, PreviewIgnoresAssetsThatAreNotModels) {
  // `Shown` is the number of objects expected in the preview slot. Only the first case names a
  // model; the others must leave the slot empty and raise no error.
  const struct {
    const char *Model, *Icon;
    int Shown;
  } items[] = {{"PracticeTurretModel", "", 1}, {"Textures/Grass.png", "Textures/Grass.png", 0}, {"", "SandPaint", 0}};
  const Ref<Transform> place = Object::FindObjectOfType<PreviewSlot>()->GetTransform();
  EntityId id = 7001;
  for (auto [model, icon, shown] : items) {
    auto look = std::make_shared<PreviewItemComponent>();
    look->Model = model, look->Icon = icon;
    // The server shares the entity, so the game can only look it up by its id after some frames.
    machine.Server.Player().Client.Share(id, {look});
    game.Run(1);
    ItemSelectedEvent selected;
    EntityLookup::GetEntityById(id).ScheduleEvent(selected);
    game.Run(0.1f);
    EXPECT_EQ(place->ChildCount(), shown) << model << icon;
    EXPECT_FALSE(ErrorReporter::Shown()) << model << icon;
    // Withdraws the entity and moves on to the next id, 7001 to 7003, so that no case sees the
    // item of the one before.
    machine.Server.Player().Client.Unshare(id++);
    game.Run(0.1f);
  }
}

TEST_F(GarageRoad, NoticeIgnoresAssetsThatAreNotPictures) {
  for (auto [name, isPicture] :
       {std::pair{"Textures/Grass.png", true}, {"PracticeTurretModel", false}, {"PracticeMap", false}}) {
    IEntity& notice = EngineAccess::CreateEntity("Notice");
    notice.AddComponentOf<NoticePictureComponent>([&](auto& picture) { picture.Name = name; });
    // The component arrives for all three assets, even if they are not pictures, so it can end the
    // wait. Whether there is a picture shows only in the model below.
    ASSERT_TRUE(game.Until([&] { return notice.HasComponentOf<NoticeTextureComponent>(); }));
    EXPECT_EQ(static_cast<bool>(Injected<IEntityCards>()->ModelFor(notice)->Picture()), isPicture);
  }
}

TEST_F(GarageRoad, ShowroomShowsTheMountedItemsAsOneVehicle) {
  ASSERT_TRUE(game.Until([] { return GameObject::FindWithTag(ModelTags::Turret) != nullptr; }, 600));
  const auto turret = GameObject::FindWithTag(ModelTags::Turret);
  EXPECT_TRUE(turret->GetComponentInParent<HullParts>());

  const auto cameras = Camera::OfScreen();
  ASSERT_EQ(cameras.size(), 1u);
  // Viewport coordinates run from 0 to 1, so 0.5 is the middle of the screen. The height may
  // differ more than the width.
  const Vector3 place = cameras[0]->WorldToViewportPoint(turret->GetTransform()->Position());
  EXPECT_NEAR(place.X, 0.5f, 0.1f);
  EXPECT_NEAR(place.Y, 0.5f, 0.2f);
  // The mask has one bit for each layer. For layer 9, it is shifted right by 9, and the lowest bit
  // tells whether the camera draws that layer.
  auto isSeen = [&] { return (cameras[0]->CullingMask >> turret->Layer & 1) == 1; };
  EXPECT_TRUE(isSeen());
  game.Click("Bar/Store");
  EXPECT_FALSE(isSeen()) << "the store hides the vehicle";
  ASSERT_TRUE(EnterBattle());
  // A Ref to a destroyed object counts as false, so this checks the very turret that was found at
  // the start.
  EXPECT_FALSE(turret) << "the battle removes the showroom";
}

TEST_F(GarageRoad, VehiclePictureShowsTheRequestedParts) {
  auto prefabOf = [](ItemSet set) {
    return Injected<ItemModelProvider>()->List(set).at(0)->Market().GetComponentOf<PartPrefabComponent>().Name;
  };
  PreviewRequest request;
  request.PartA = prefabOf(ItemSet::Hulls);
  request.PartB = prefabOf(ItemSet::Weapons);
  request.PaintA = prefabOf(ItemSet::HullPaints);
  request.PaintB = prefabOf(ItemSet::WeaponPaints);
  auto studio = Object::FindObjectOfType<VehiclePreviewRenderer>();
  // Sends the same request twice. The second picture must replace the first model, or the studio
  // would hold two hulls.
  for (int picture = 0; picture < 2; ++picture) {
    CurrentUser::Required().ScheduleEvent(request);
    game.Run(2);
    const auto hulls = studio->GetComponentsInChildren<HullParts>();
    ASSERT_EQ(hulls.size(), 1u);
    // A mask of 1 << layer contains that layer alone, so the studio's camera draws nothing from
    // other layers.
    EXPECT_EQ(1 << hulls[0]->GetGameObject()->Layer, studio->PreviewCameraRef->Camera->CullingMask);
    EXPECT_EQ(studio->PreviewCameraRef->Camera->TargetTexture, request.Texture);
  }
}

TEST_F(GarageRoad, UnknownPicturesAreIgnored) {
  // Breaks the icon and the model of hull 101 before its screen opens. Selecting, buying and
  // mounting it below must then work without them.
  Item(101).IconKey = "unknown";
  Item(101).Market().GetComponentOf<PartPrefabComponent>().Name = "unknown";
  IEntity& pictured = EngineAccess::CreateEntity("Pictured");
  pictured.AddComponentOf<PictureKeyComponent>().Key = "unknown";
  EntityPicture::Request(pictured);
  PreviewRequest picture;
  picture.PartA = "unknown";
  pictured.ScheduleEvent(picture);

  game.Click("Bar/Garage");
  game.Click("Sections/Hulls");
  ClickTile(1);
  for (auto button : {"Buy/Primary", "Confirmation/Primary"}) game.Click(button);
  game.Run(0.5f);
  game.Click("Owned/Mount");
  game.Run(0.5f);
  EXPECT_TRUE(Item(101).IsFlaggedOwned());
  EXPECT_FALSE(ErrorReporter::Shown());
}

TEST_F(GarageRoad, ShowroomIgnoresItemsOfOtherPlayers) {
  IEntity& foreign = EngineAccess::CreateEntity("Lent hull");
  foreign.AddComponentOf<ItemLinkComponent>().MarketId = 102;
  foreign.AddComponentOf<ItemHolder>().UserId = 11;
  const auto parts = IEngine::Select<NodeWith<ShownPartComponent>>().size();
  // The flag comes last, when the hull already belongs to another user. One more shown part would
  // mean that the showroom has taken it.
  foreign.AddComponentOf<FlaggedMarker>();
  EXPECT_EQ(IEngine::Select<NodeWith<ShownPartComponent>>().size(), parts);
}

TEST_F(GarageRoad, BattleCanStartOnAnyItemScreen) {
  machine.Now += 1800;  // the store's notice opens now, and not between two battles
  game.Click("OfferNotice/Cancel");
  // One game takes all the ways in turn, so after each battle the menu must also be fit for the
  // next one.
  for (auto& way : Ways) {
    for (auto button : way) game.Click(button);
    ASSERT_TRUE(EnterBattle()) << way.back();
    ASSERT_TRUE(LeaveBattle()) << way.back();
    game.Click("Bar/Home");
  }
  EXPECT_FALSE(ErrorReporter::Shown());
}

TEST_F(GarageRoad, PlayerCanSignOutOnAnyItemScreen) {
  for (auto& way : Ways) {
    for (auto button : way) game.Click(button);
    game.Run(0.5f);
    IEntity& session = *IEngine::NodesOfType<NodeWith<SessionComponent>>().First()->Entity;
    // Sends the signal without a click, so the current screen is still open when the user
    // disappears.
    EngineAccess::SendEvent(SignedOutSignal(), session);
    ASSERT_TRUE(game.Until([] { return !CurrentUser::Entity(); })) << way.back();
    game.Run(0.5f);
    // Signs in from the server's side, without the login screen. The user's items then arrive
    // again.
    machine.Server.Player().SignIn("player");
    ASSERT_TRUE(game.Until([] { return CurrentUser::Entity() && GameRun::Shown("Home/Play"); })) << way.back();
    if (BackOverride::IsTaken()) ScreenStateManager::Instance()->Back();
  }
  // After six rounds, the numbers must be those of a single sign-in. Items left over from an
  // earlier round would add to them.
  EXPECT_EQ(Injected<ItemModelProvider>()->ItemSetA1().size(), 4u);
  EXPECT_EQ(Cast<ContainerItemViewModel>(Item(PracticeStock::Crate)).Contents.size(), 1u);
  EXPECT_FALSE(ErrorReporter::Shown());
}

TEST_F(GarageRoad, MarketCanCloseOnAnyItemScreen) {
  ServerClient& server = machine.Server.Player().Client;
  auto closeFor = [&](int part) {  // crates, their contents and mounted items are removed last: their screens need them
    for (auto& [id, item] : OrderedMap(Injected<ItemModelProvider>()->ViewModels)) {
      const bool isCrate = dynamic_cast<ContainerItemViewModel*>(item.get()) || id == PracticeStock::Forest;
      // The six ways have the turns 0 to 5. Mounted items get turn 6, after the last way. Crates
      // and the Forest paint get 5, the way that shows a crate's contents. Other items are spread
      // over 0 to 4 by their id: 103 would give 3.
      const int turn = item->IsFlaggedOwned() ? std::ssize(Ways) : isCrate ? std::ssize(Ways) - 1 : id % 5;
      if (turn != part || !server.Find(id)) continue;
      server.Unshare(id);
      // Runs frames after each single removal, so the open screen has to cope with every state in
      // between and not only with the last one.
      game.Run(0.1f);
      platform::Scroll(1);
    }
    EXPECT_FALSE(ErrorReporter::Shown()) << part;
  };
  for (int i = 0; i < std::ssize(Ways); ++i) {
    for (auto button : Ways[i]) game.Click(button);
    game.Run(0.5f);
    closeFor(i);
    platform::Tap(platform::KeyCode::Escape);  // closes a popup, if there is one
    game.Run(0.5f);
    game.Click("Bar/Home");
  }
  for (auto button : {"Bar/Garage", "Sections/Looks", "Views/Upgrades"}) game.Click(button);
  game.Run(0.5f);
  // This is turn 6, which the loop has left out: the mounted items go while the upgrades are open.
  // After it the set must be empty.
  closeFor(std::ssize(Ways));
  EXPECT_THAT(Injected<ItemModelProvider>()->ItemSetA1(), testing::IsEmpty());
}

TEST_F(GarageRoad, RewardFromABattleIsShownInTheMenu) {
  ASSERT_TRUE(EnterBattle());
  // The reward is created during the battle and only marked as pending, so it has to wait until
  // the menu is back.
  IEntity& reward = EngineAccess::CreateEntity("Reward");
  reward.AddComponentOf<RewardDataComponent>().ItemId = 102;
  reward.AddComponentOf<PendingRewardMarker>();
  ASSERT_TRUE(LeaveBattle());
  EXPECT_EQ(GameRun::TextOf("Item/Name"), "Heavy hull");
}

TEST_F(GarageRoad, GaragePopupsOpenAndClose) {
  game.Click("Bar/Garage");
  // The close button stands for the whole popup: it must be there after the popup opens, and gone
  // after the click on it.
  for (auto [button, close] :
       {std::pair{"Sections/Boosts", "Boosts/Side/Close"}, {"Sections/Offers", "ItemOffers/List/Body/Close"}}) {
    game.Click(button);
    game.Run(0.5f);
    ASSERT_TRUE(GameRun::Shown(close));
    game.Click(close);
    game.Run(0.5f);
    EXPECT_FALSE(GameRun::Shown(close));
  }
}

TEST_F(GarageRoad, TutorialInTheGarageCanBeLeft) {
  game.Click("Bar/Garage");
  IEntity& tutorial = EngineAccess::CreateEntity("Tutorial");
  tutorial.AddComponentOf<TutorialComponent>();
  // The tutorial's own id is the key of the group. The steps join with the same id, which ties
  // them to this tutorial.
  tutorial.JoinGroup<TutorialGroupComponent>(tutorial.Id());
  for (int id : {1, 2}) {
    IEntity& step = EngineAccess::CreateEntity("Step");
    step.AddComponentOf<TutorialStepComponent>().StepId = id;
    step.JoinGroup<TutorialGroupComponent>(tutorial.Id());
    Ui::Add<TutorialStepTrigger>(*ScreenStateManager::Instance()->GetGameObject(), "Trigger", [&](auto& trigger) {
      Ui::OwnEntity(*trigger.GetGameObject());
      trigger.StepId = id;
      trigger.Kind = StepKind::WaitForButton;
      // Step 2 gets no target and no button, so no click completes it. The tutorial stays there,
      // and the page can be checked as "2 / 2".
      if (id == 2) return;
      trigger.Targets = {GameRun::Shown("Sections/Hulls")};
      trigger.Button = GameRun::Shown("Sections/Hulls")->GetComponent<Button>();
    });
  }
  game.Run(0.5f);
  // Step 1 waits for the hulls button. The click on another section before it must neither
  // complete the step nor keep the hulls from opening.
  game.Click("Sections/Weapons");
  game.Click("Sections/Hulls");
  game.Run(1);
  EXPECT_EQ(GameRun::TextOf("Details/Name"), "LIGHT HULL");
  EXPECT_EQ(GameRun::TextOf("Step/Page"), "2 / 2");

  PressButton("Cancel");
  game.Run(0.5f);
  game.Click("LeaveDialog/Body/Leave");
  game.Run(0.5f);
  EXPECT_FALSE(TutorialOverlay::IsActive());
  // Selecting another tile shows that the garage takes clicks again once the tutorial has been
  // left.
  ClickTile(1);
  EXPECT_EQ(GameRun::TextOf("Details/Name"), "MEDIUM HULL");
}

}  // namespace
