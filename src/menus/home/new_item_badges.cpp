/*
 * Puts a number on menu buttons that counts the items the player can buy now and has not seen.
 * NewItemCounter asks NewItems for its sets twice a second and stores the sum in the
 * BadgeThresholdComponent of the badge's entity. When the player opens hulls, weapons or the
 * upgrade window, NewItemSystem runs the same search and adds the results to the user's
 * EntryIdList. Both sides share NewItems, so what gets marked follows the same rule as what gets
 * counted.
 */
#include <algorithm>

#include "framework/nodes/part_of.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/upgradable_item.h"
#include "menus/lists/selectable_name_list.h"
#include "menus/play/attention_badges.h"
#include "menus/upgrades/upgrade_events.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/layout_element.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_events.h"
#include "ui/menu/screen_state.h"
#include "ui/tooltips/tooltip.h"
#include "ui/tutorial/tutorial_questions.h"

namespace game {

NAMES(ItemSet, Hulls, Weapons, HullPaints, WeaponPaints, Containers, Boosts, Modules, SlotsForSale, SlotsByLevel,
      ProgressItems, Count)

namespace {

/// Returns whether the player has reached the level for an item and can pay for it.
bool IsInReach(const ItemViewModel& item, const IEntity& user) {
  // Must come first, because the code below uses Market(), which needs a market entity.
  if (item.OwnedItem || !item.MarketEntity()) return false;
  const IEntity& market = item.Market();
  // Modules follow a rule of their own: the level requirement and the price below are not looked
  // at for them.
  if (const auto* module = dynamic_cast<const UpgradableItemViewModel*>(&item)) {
    return market.HasComponentOf<UpgradeLevelsComponent>() && module->NotFlagged() &&
           ObtainThresholdQuery::Ask(market.Id());
  }
  // An item without the requirement marker is open from the start. Otherwise reaching the exact
  // value is enough, so 100 of 100 opens it.
  const bool isOpen = !market.HasComponentOf<RequirementMarker>() ||
                      PartOf<UserProgressComponent>(user).Value >= PartOf<RequirementComponent>(market).RequiredValue;
  const int price = item.PrimaryPrice();
  // A price of 0 does not count as buyable. With a balance of 500, an item for 500 is in reach and
  // one for 501 is not.
  return isOpen && price > 0 && price <= PartOf<PrimaryBalanceComponent>(user).Amount;
}

/// Returns the items that the player can buy now and has not seen since signing in.
std::vector<EntityId> NewItems(ItemSet set) {
  const auto user = CurrentUser::Entity();
  std::vector<EntityId> found;
  if (!user) return found;
  UnseenQuery query;
  // Sent once for each set, before the loop, which reads the answer from the query.
  EngineAccess::SendEvent(query, *user);
  for (const auto& item : Injected<ItemModelProvider>()->List(set)) {
    // The order matters: IsInReach rejects items without a market entity before Market() is called
    // for the identifier.
    if (IsInReach(*item, *user) && query.Unseen.Contains(item->Market().Id())) found.push_back(item->Market().Id());
  }
  return found;
}

/// Counts the new items behind a button. Polls, because prices, points and balances change without an event.
class NewItemCounter : public Behaviour, public Receives<AttentionShown>, public Receives<AttentionHidden> {
 public:
  // The badge shows the sum over these sets: 2 new hulls and 3 new weapons give 5.
  std::vector<ItemSet> Sets;
  FIELDS(Behaviour, Sets)

  void OnEnable() override { InvokeRepeating(0, 0.5f, &NewItemCounter::Refresh); }
  // Ends the polling while the button is hidden. OnEnable starts again without a delay, so the
  // number is renewed as soon as the button returns.
  void OnDisable() override { CancelInvoke(); }
  void On(const AttentionShown&) override { GetComponent<Image>()->SetEnabled(true); }
  void On(const AttentionHidden&) override { GetComponent<Image>()->SetEnabled(false); }

  void Refresh() {
    const auto badge = GetComponent<EntityBehaviour>()->Entity;
    // Without an entity there is nothing to write to; the next poll tries again.
    if (!badge) return;
    std::int32_t count = 0;
    for (const ItemSet set : Sets) count += static_cast<std::int32_t>(NewItems(set).size());
    const auto* shown = badge->TryGetComponentOf<BadgeThresholdComponent>();
    // Leaves an unchanged number alone, so that the component is not removed and added again twice
    // a second.
    if (shown && shown->Fallback == count) return;
    badge->AddComponentIfAbsent<OwnerLinkComponent>();  // without an owner, so that the badge shows the fallback number
    // Replaces the component instead of editing it, so that the new number arrives as an added
    // component.
    badge->RemoveComponentIfPresent<BadgeThresholdComponent>();
    badge->AddComponentOf<BadgeThresholdComponent>([&](auto& numbers) { numbers.Fallback = count; });
  }
};

/// Marks the new items of a list as seen when the player opens the list.
class NewItemSystem : public EntityLookup {
 public:
  NewItemSystem() {
    On<&NewItemSystem::SeeList>();
    On<&NewItemSystem::SeeModules>();
  }
  void SeeList(ScreenEvent& screen, Node&) {
    if (screen.Code == static_cast<int>(ScreenCode::Hulls)) MarkSeen(ItemSet::Hulls);
    if (screen.Code == static_cast<int>(ScreenCode::Weapons)) MarkSeen(ItemSet::Weapons);
  }
  void SeeModules(UpgradeWindowOpenEvent&, Node&) { MarkSeen(ItemSet::Modules); }

 private:
  static void MarkSeen(ItemSet set) {
    // Items still out of reach are not marked, so they can count as new once the player can afford
    // them. NewItems returns a finished list, which adding entries here does not disturb.
    for (const EntityId item : NewItems(set)) CurrentUser::Required().GetComponentOf<EntryIdList>().Add(item);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, NewItemSystem);

void AddBadge(const Ref<Transform>& button, std::vector<ItemSet> sets) {
  Ui::Child(*button->GetGameObject(), "NewItems", [&](GameObject& plate) {
    constexpr float size = 20;
    // Keeps the layout of the button from reserving a place for the badge.
    plate.AddComponent<LayoutElement>()->SetIgnoreLayout(true);
    // The offset is half the size plus 2, so a badge of 20 has its centre 12 units inside the top
    // right corner and keeps a margin of 2.
    Ui::Place(plate, {1, 1}, {-size / 2 - 2, -size / 2 - 2}, {size, size});
    Ui::OwnEntity(plate);
    const Ref<Image> surface = plate.AddComponent<Image>();
    surface->SetColor(UiSurface::Main);
    // Starts without its plate; AttentionShown and AttentionHidden switch it later.
    surface->SetEnabled(false);
    plate.AddComponent<TooltipSource>()->Key = {"navNewItems"};
    const Ref<Text> number = Ui::HiddenLabel(plate, "Number");
    number->SetFontSize(TextSize::Note);
    number->SetColor(UiSurface::TextOnMain);
    number->SetAlignment(TextAnchor::MiddleCenter);
    plate.AddComponent<NumberBadgeView>()->Label = number;
    plate.AddComponent<NewItemCounter>()->Sets = std::move(sets);
  });
}

void AddNewItemBadges(MenuScene& scene) {
  using enum ItemSet;
  // The names looked up here must match the objects that the bar and the screens contain.
  const Ref<Transform> bar = scene.Bar->GetTransform();
  AddBadge(bar->Find("Garage"), {Hulls, Weapons});
  AddBadge(bar->Find("Modules"), {Modules});
  // Each of the two screens has its own section buttons, so each gets its own pair of badges.
  for (const ScreenState screen : {ScreenState::VehicleOverview, ScreenState::ItemCarousel}) {
    const Ref<Transform> sections = scene.Screen(screen).GetTransform()->Find("Sections");
    AddBadge(sections->Find("Hulls"), {Hulls});
    AddBadge(sections->Find("Weapons"), {Weapons});
  }
}
MENU_PART(600, AddNewItemBadges);

}  // namespace
}  // namespace game
