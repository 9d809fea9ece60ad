#pragma once

#include "menus/account/user_level_view.h"
#include "menus/items/container_models.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_purchase_dialog.h"
#include "menus/items/item_text_format.h"
#include "menus/navigation/link_kind.h"
#include "menus/settings/content_world.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/ui/ui.h"
#include "support/expected_errors.h"

namespace test {

using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

/// A world with a player of level 3, who has 1000 coins and 100 tokens, and with an empty market. The test acts as the
/// server.
class ItemTest : public ContentTest {
 protected:
  using Item = std::shared_ptr<ItemViewModel>;

  explicit ItemTest(std::vector<std::string_view> installed = {}) : ContentTest(WithModels(std::move(installed))) {
    server.Heard.clear();
    Injected<IEngineService>()->AddEventListener(server);
    user.AddComponentOf<PrimaryBalanceComponent>().Amount = 1000;
    user.AddComponentOf<SecondaryBalanceComponent>().Amount = 100;
    user.AddComponentOf<LevelComponent>().Level = 3;
    user.AddComponentOf<UserProgressComponent>().Value = 3;
    user.AddComponentOf<CurrentUserComponent>();
    CurrentUser::SetEntity(user.Share());
    Canvas->AddComponent<ItemTextFormat>();
    Ui::Child(*Canvas, "Purchase", &BuildItemPurchaseDialog);
  }

  /// Adds a component after `fill` has set its fields.
  template <class C, class Fill>
  static C& Put(IEntity& entity, Fill fill) {
    return entity.AddComponentOf<C>([&](C& component) { fill(component); });
  }

  /// Adds an item to the market. Its text comes last, because the model is then filled from what `describe` has added.
  template <class... Markers>
  Item Sell(const std::string& name, int coins = 0, int tokens = 0,
            const std::function<void(IEntity&)>& describe = {}) {
    IEntity& item = Entity(name);
    (item.AddComponentOf<Markers>(), ...);
    item.AddComponentOf<PrimaryPriceComponent>().Price = coins;
    item.AddComponentOf<SecondaryPriceComponent>().Price = tokens;
    item.AddComponentOf<ItemIconComponent>().Key = "icon " + name;
    if (describe) describe(item);
    Put<ItemTextComponent>(item, [&](auto& text) { text.Name = name; });
    return Models().GetOrCreate(item.Id());
  }
  Item SellHull(const std::string& name, int coins = 0, int tokens = 0) {
    return Sell<CategoryMarker1, LinkKindMarker1, ItemDetailsComponent>(name, coins, tokens);
  }
  Item SellWeapon(const std::string& name, int coins = 0, int tokens = 0) {
    return Sell<CategoryMarker0, LinkKindMarker0, ItemDetailsComponent>(name, coins, tokens);
  }
  template <class Marker = CategoryMarker6>
  Item SellFor(const Item& part, const std::string& name, int coins = 0) {
    return Sell<Marker>(name, coins, 0,
                        [&](IEntity& item) { item.AddComponentOf<LinkedEntityComponent>().Id = Id(part); });
  }
  /// Adds a container to the market. Each of its items is in a separate group of the contents.
  template <class... Markers>
  std::shared_ptr<ContainerItemViewModel> SellContainer(const std::string& name, int coins, const ItemList& contents) {
    auto container = Sell<CategoryMarker5, Markers...>(name, coins, 0, [&](IEntity& item) {
      item.JoinGroup<ContainerGroupComponent>(item.Id());
      Put<ContainerContentsComponent>(item, [&](auto& groups) {
        for (auto& content : contents) groups.Main.push_back({{{Id(content)}}, ""});
      });
    });
    return std::dynamic_pointer_cast<ContainerItemViewModel>(container);
  }

  /// Gives the item to the player or to `holder`. With a quantity, the item can be used up.
  IEntity& Own(const Item& item, std::optional<std::int64_t> quantity = {}, IEntity* holder = nullptr) {
    IEntity& owned = Entity("own " + item->Name());
    owned.AddComponentOf<LevelComponent>().Level = 2;
    if (quantity) {
      owned.AddComponentOf<QuantityMarker>();
      owned.AddComponentOf<OwnedQuantityComponent>().Quantity = *quantity;
    }
    owned.AddComponentOf<ItemLinkComponent>().MarketId = Id(item);
    owned.AddComponentOf<ItemHolder>().UserId = (holder ? *holder : user).Id();
    owned.AddComponentOf<OwnedMarker>();
    return owned;
  }
  Item Mounted(Item item) {
    Own(item).AddComponentOf<FlaggedMarker>();
    return item;
  }
  void SetQuantity(const Item& item, std::int64_t quantity) {
    ItemCountChangedEvent change;
    change.Count = item->Owned().GetComponentOf<OwnedQuantityComponent>().Quantity = quantity;
    item->Owned().ScheduleEvent(change);
    Run(0.05f);
  }
  static void SetGrade(const Item& item, int grade) {
    item->Market().AddComponentOf<GradeMarker>();
    item->Market().AddComponentOf<GradeComponent>().Grade = grade;
  }
  static void SetOrder(const Item& item, int order) {
    item->Market().AddComponentOf<SortOrderMarker>();
    Put<SortOrderComponent>(item->Market(), [&](auto& place) { place.Order = order; });
  }
  static void Require(const Item& item, int value) {
    item->Market().AddComponentOf<RequirementMarker>();
    Put<RequirementComponent>(item->Market(), [&](auto& needed) { needed.RequiredValue = value; });
  }

  static ItemModelProvider& Models() { return *Injected<ItemModelProvider>(); }
  static EntityId Id(const Item& item) { return item->Market().Id(); }
  static std::vector<std::string> Names(const ItemList& items) {
    std::vector<std::string> names;
    for (auto& item : items) names.push_back(item->Name());
    return names;
  }

  /// Moves the open purchase dialog in front of all other objects, and clicks one of its buttons.
  void ClickInDialog(const std::string& button) {
    Dialog()->GetTransform()->SetAsLastSibling();
    Run(0.05f);
    ClickOn(Find("Purchase/" + button));
  }
  static Ref<ItemPurchaseDialog> Dialog() { return ItemPurchaseDialog::Find(); }

  /// Returns the events to the server and the opened links since the last call, with their targets and numbers.
  static std::vector<std::string> Requests() { return std::exchange(server.Heard, {}); }

  IEntity& user = Entity("User");

 private:
  static std::vector<std::string_view> WithModels(std::vector<std::string_view> installed) {
    installed.insert(installed.begin(), {"InstallItemModels", "ItemCardEventsSystem", "ItemCleanUpSystem"});
    return installed;
  }

  struct Server : game::IEventListener {
    std::vector<std::string> Heard;
    void OnEvent(EcsEvent& event, std::span<IEntity* const> targets) override {
      std::string line(ClassOf(event).Name);
      if (auto* link = dynamic_cast<OpenLinkEvent*>(&event))
        return Heard.push_back(
            FormatText("Link {0}, {1}", link->Kind->Number, link->Entity ? link->Entity->Name() : ""));
      if (!dynamic_cast<SharedMarker*>(&event) || line.ends_with("ChangedEvent")) return;
      for (IEntity* target : targets) line += ", " + target->Name();
      if (auto* buy = dynamic_cast<PurchaseItemEvent*>(&event))
        line += FormatText(", {0} for {1}", buy->Quantity, buy->Price);
      if (auto* buy = dynamic_cast<PurchaseItemSecondaryEvent*>(&event))
        line += FormatText(", {0} for {1}", buy->Quantity, buy->Price);
      Heard.push_back(line);
    }
  };
  static inline Server server;  // static, because the engine may call the listener until the engine ends
};

}  // namespace test
