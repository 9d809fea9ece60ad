// Opens the item screens that links name. A link can name an item, or only a kind of items such as hulls.

#include "framework/engine/event_dispatch.h"
#include "menus/garage/item_carousel_screen.h"
#include "menus/garage/item_screen_navigator.h"
#include "menus/items/item_model_provider.h"
#include "menus/navigation/link_kind.h"
#include "menus/upgrades/upgrade_events.h"
#include "model/items/item_components.h"
#include "services/boot/engine_access.h"
#include "ui/menu/screen_requests.h"

namespace game {
namespace {

// The slot screen answers this event in TurnToLinked, which turns its pager to the item.
void Aim(const std::shared_ptr<IEntity>& item) { EngineAccess::SendEventToBoundEntity<LinkTargetEvent>(item); }

// A null item gives false, so OpenTabs then takes the weapon's route.
template <class Route>
bool Takes(const std::shared_ptr<IEntity>& item) {
  return item && item->HasComponentOf<Route>();
}

std::shared_ptr<ItemViewModel> ModelOf(IEntity& item) {
  static Injected<ItemModelProvider> models;
  return models->GetOrCreateFor(item);
}

void OpenHull(const OpenLinkEvent& link, IEntity&) {
  ItemCarouselScreen& items = *ItemCarouselScreen::Instance();
  link.Entity ? items.OpenItemEntryA(ModelOf(*link.Entity)) : items.OpenItemEntryA();
}

void OpenWeapon(const OpenLinkEvent& link, IEntity&) {
  ItemCarouselScreen& items = *ItemCarouselScreen::Instance();
  link.Entity ? items.OpenItemEntryB(ModelOf(*link.Entity)) : items.OpenItemEntryB();
}

// The event goes to the entity that asked for the link, not to an item that the link names.
void OpenModules(const OpenLinkEvent&, IEntity& asked) {
  ItemScreenNavigator::Find()->ShowFirstList();
  EventDispatch::ScheduleNew<UpgradeWindowOpenEvent>(&asked);
}

/// Returns the hull or weapon that the link names. If the link needs one but names none, returns the mounted weapon.
std::shared_ptr<IEntity> RelatedOf(const OpenLinkEvent& link) {
  // NavigatorItemsSystem sets DefaultItemB when a weapon is mounted. Before that, the link's own
  // value is returned, which may be null.
  const auto& mounted = ItemCarouselScreen::Instance()->DefaultItemB;
  return link.Related || !link.Kind->NeedsRelated || !mounted ? link.Related : mounted->MarketEntity();
}

// The number passed to the navigator is an ItemTab. The letter of the method decides between hull
// and weapon, and whether the tab bar is visible.
void OpenTabs(const OpenLinkEvent& link, IEntity&) {
  const std::shared_ptr<IEntity> related = RelatedOf(link);
  if (link.Kind->NeedsRelated) Aim(related);
  Aim(link.Entity);
  ItemScreenNavigator& navigator = *ItemScreenNavigator::Find();
  switch (link.Kind->Number) {
    case LinkKind::Spray:
      // Tab 3 is Sprays, shown for the hull with the tab bar.
      return navigator.NavigateWithValueB(3);
    case LinkKind::Ammunition:
      return navigator.NavigateWithValueC(4);
    case LinkKind::Paint:
      // Hull paints are tab 1 and weapon paints are tab 2, so the item's route component must
      // decide both the tab and the method.
      return Takes<LinkRouteBComponent>(link.Entity) ? navigator.NavigateWithValueA(1)
                                                     : navigator.NavigateWithValueC(2);
    default:
      // Of the kinds in the tabs route, Skin is the one that gets here. Both kinds of skins use
      // tab 0, so the related hull or weapon decides whose skins appear.
      return Takes<LinkRouteAComponent>(related) ? navigator.NavigateWithValueA(0) : navigator.NavigateWithValueC(0);
  }
}

const LinkRoute hulls({LinkKind::Hull}, &OpenHull), weapons({LinkKind::Weapon}, &OpenWeapon),
    modules({LinkKind::Module}, &OpenModules),
    tabs({LinkKind::Spray, LinkKind::Ammunition, LinkKind::Paint, LinkKind::Skin}, &OpenTabs);

}  // namespace
}  // namespace game
