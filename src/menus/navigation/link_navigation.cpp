/*
 * Leads the player from a link to the screen of an item or of a kind of items. A text link is
 * parsed into an event that is handed back in the link's result, while the panel's buttons send
 * theirs directly to the panel's target. A ShowEntityEvent names an item and is turned into an
 * OpenLinkEvent with its kind and related entity; handling an OpenLinkEvent ends the chain by
 * following the route. Links to a kind start at that second event and so carry no item.
 */
#include "menus/navigation/link_navigation.h"

#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/navigation/link_kind.h"
#include "model/items/item_components.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "services/boot/engine_access.h"
#include "ui/menu/screen_requests.h"
#include "ui/menu/screen_state_manager.h"

namespace game {

REGISTER(LinkableComponent);

namespace {

// Asks HasEntity first, so an unknown id gives null here instead of reaching GetEntityById.
// OnIdLink turns that null into an error text, and RelatedOf passes it on as no relation.
std::shared_ptr<IEntity> FindEntity(EntityId id) {
  return EntityLookup::HasEntity(id) ? EntityLookup::GetEntityById(id).Share() : nullptr;
}

// Both components must be on the same entity. The first match in list order wins, and an empty
// list ends in the exception just like a list without a match, so the reference that comes back
// needs no check.
template <class Route>
IEntity& FirstWith(const ItemRelations::Entities& entities) {
  for (IEntity* entity : entities) {
    if (entity->HasComponentOf<LinkGroupComponent>() && entity->HasComponentOf<Route>()) return *entity;
  }
  throw KeyNotFoundError(FormatText("the link has no owned item with a {0}", ClassOf<Route>().Name));
}

}  // namespace

void ShortcutPanel::Refresh() {
  if (ConfigProvider->HasConfig(ConfigPath())) LocalizedTextSource::Refresh();
}

void ShortcutPanel::Start() {
  RefreshNow();
  FirstButton->OnClick.AddListener(this, &ShortcutPanel::OpenKind<LinkKind::Hull>);
  SecondButton->OnClick.AddListener(this, &ShortcutPanel::OpenKind<LinkKind::Weapon>);
  ThirdButton->OnClick.AddListener(this, &ShortcutPanel::OpenKind<LinkKind::Module>);
  FourthButton->OnClick.AddListener(this, &ShortcutPanel::OnShowFixedEntity);
}

template <int Kind>
void ShortcutPanel::OpenKind() {
  EngineAccess::SendValueEvent<&OpenLinkEvent::Kind>(&LinkKind::Of(Kind), Target);
}

void ShortcutPanel::OnShowFixedEntity() {
  EngineAccess::SendValueEvent<&ShowEntityEvent::Entity>(FindEntity(FixedEntityId), Target);
}

const std::string& ShortcutPanel::FirstText() const { return FirstLabel->Content(); }
const std::string& ShortcutPanel::SecondText() const { return SecondLabel->Content(); }
const std::string& ShortcutPanel::ThirdText() const { return ThirdLabel->Content(); }

bool ItemRelations::IsOwnedBy(const IEntity& entity, const IEntity& other) {
  // The link is stored on the owned side: if `other` links to id 7, it is owned by the entity with
  // id 7, whatever `entity` itself links to.
  return PartOf<LinkedEntityComponent>(other).Id == entity.Id();
}

std::shared_ptr<IEntity> ItemRelations::RelatedOf(const IEntity& entity, const LinkKind& kind) {
  const auto* link = entity.TryGetComponentOf<LinkedEntityComponent>();  // null for modules
  return kind.NeedsRelated && link ? FindEntity(link->Id) : nullptr;
}

ItemRelations::Entities ItemRelations::NodesOwnedBy(Entities entities, const LinkKind& kind, const IEntity& owner) {
  // For the module kind the first condition holds for every entity, so the result is empty
  // whatever the owner. For other kinds, what stays is what links to `owner`. The list is a
  // parameter by value, so erasing does not touch a list the caller keeps.
  std::erase_if(entities,
                [&](IEntity* entity) { return kind.Number == LinkKind::Module || !IsOwnedBy(owner, *entity); });
  return entities;
}

IEntity& ItemRelations::FirstEntityWithA(const Entities& entities) { return FirstWith<LinkRouteCComponent>(entities); }
IEntity& ItemRelations::FirstEntityWithB(const Entities& entities) { return FirstWith<LinkRouteAComponent>(entities); }

namespace {

/// Opens the screen of an item when the player follows a link. A link without an item only opens the screen.
class LinkNavigationSystem : public EntityLookup {
 public:
  LinkNavigationSystem() {
    On<&LinkNavigationSystem::OnKindLink>();
    On<&LinkNavigationSystem::OnIdLink>();
    On<&LinkNavigationSystem::OnShowEntity>();
    OnLate<&LinkNavigationSystem::OnOpenLink>();
  }

  void OnKindLink(TextLinkEvent& event, Node& node) {
    if (!event.Text.starts_with(TextLinkEvent::KindPrefix)) return;
    const std::string name = event.Text.substr(TextLinkEvent::KindPrefix.size());
    auto open = std::make_shared<OpenLinkEvent>();
    open->Kind = LinkKind::FindByName(name);
    if (open->Kind) {
      event.Result = NewEvent(open).AttachNode(node);
    } else {
      event.Error = "no such kind: " + name;
    }
  }

  void OnIdLink(TextLinkEvent& event, Node& node) {
    EntityId id = 0;
    // A text with another prefix, or with no number after it, leaves both Result and Error
    // untouched, unlike a well-formed id that no item has.
    if (!event.Text.starts_with(TextLinkEvent::IdPrefix) ||
        !TryParseInt64(event.Text.substr(TextLinkEvent::IdPrefix.size()), id))
      return;
    auto show = std::make_shared<ShowEntityEvent>();
    show->Entity = FindEntity(id);
    if (!show->Entity) {
      event.Error = "no such item: " + ToText(id);
    } else if (!show->Entity->HasComponentOf<LinkableComponent>() || !LinkKind::TryForEntity(*show->Entity)) {
      event.Error = "no link leads to " + show->Entity->ToText();
    } else {
      event.Result = NewEvent(show).AttachNode(node);
    }
  }

  void OnShowEntity(ShowEntityEvent& event, Node& node) {
    if (!event.Entity) ThrowNullReference("entity of a link");
    OpenLinkEvent open;
    open.Kind = LinkKind::TryForEntity(*event.Entity);
    if (!open.Kind) return Logger->Format(LogLevel::Warn, "Link ignored, no screen shows {0}", event.Entity);
    open.Related = ItemRelations::RelatedOf(*event.Entity, *open.Kind);
    open.Entity = event.Entity;
    ScheduleEventOnNode(open, node);
  }

  void OnOpenLink(OpenLinkEvent& link, Node& asked) {
    if (!link.Kind) ThrowNullReference("kind of a link");
    Logger->Format(LogLevel::Info, "Opening the link to {0} {2}, related entity: {1}", link.Kind->Name, link.Related,
                   link.Entity);
    ScreenStateManager& menu = *ScreenStateManager::Instance();
    // An inactive menu is brought to its home screen first, so that the route is followed from
    // there and not from an old history.
    if (!menu.GetGameObject()->ActiveSelf()) menu.ClearHistoryAndGoHome();
    LinkRoute::Follow(link, *asked.Entity);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, LinkNavigationSystem);

}  // namespace

}  // namespace game
