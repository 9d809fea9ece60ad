/*
 * Maps entities, names and numbers to kinds of links, and kinds to the functions that open their
 * screens. Screens register through static `LinkRoute` objects, and `Follow` later looks up the
 * function by the number of the link's kind.
 */
#include "menus/navigation/link_kind.h"

#include <algorithm>
#include <map>

#include "model/items/item_components.h"

namespace game {
namespace {

// The map is created on first use, because `LinkRoute` objects in other .cpp files may register
// before the statics of this file are initialized.
std::map<int, LinkRoute::Function>& Routes() {
  static std::map<int, LinkRoute::Function> routes;
  return routes;
}

}  // namespace

LinkRoute::LinkRoute(std::initializer_list<LinkKind::Numbers> kinds, Function open) {
  // A later registration for the same kind replaces the earlier one.
  for (const int kind : kinds) Routes()[kind] = open;
}

void LinkRoute::Follow(const OpenLinkEvent& link, IEntity& asked) {
  // `link.Kind` must be set; it is null in a newly made event.
  const auto route = Routes().find(link.Kind->Number);
  if (route == Routes().end())
    throw KeyNotFoundError(FormatText("no screen is registered for links to a {0}", link.Kind->Name));
  route->second(link, asked);
}

// The numbers must agree with `LinkKind::Numbers`, since routes are registered with those. They
// are not positions: paint is second here but has number 2.
const std::array<LinkKind, 9>& LinkKind::All() {
  static const std::array<LinkKind, 9> kinds{{{"weapon", false, 0, &ClassOf<LinkKindMarker0>()},
                                              {"paint", false, 2, &ClassOf<CategoryMarker3>()},
                                              {"hull", false, 1, &ClassOf<LinkKindMarker1>()},
                                              {"ammunition", true, 3, &ClassOf<CategoryMarker4>()},
                                              {"skin", true, 4, &ClassOf<CategoryMarker6>()},
                                              {"spray", false, 5, &ClassOf<ExtraKindMarker>()},
                                              {"variant", false, 6, &ClassOf<VariantMarker>()},
                                              {"container", false, 7, &ClassOf<CategoryMarker5>()},
                                              {"module", true, 8, &ClassOf<CategoryMarker2>()}}};
  return kinds;
}

// Compares numbers instead of indexing: 2 skips the weapon and hits paint at position 1, and 9
// matches nothing and throws.
const LinkKind& LinkKind::Of(int number) {
  for (const LinkKind& kind : All()) {
    if (kind.Number == number) return kind;
  }
  ThrowIndexError(number, All().size());
}

const LinkKind* LinkKind::FindByName(std::string_view name) {
  auto found = std::ranges::find(All(), name, &LinkKind::Name);
  // The pointer leads into the static table, so it stays valid and must not be deleted.
  return found == All().end() ? nullptr : &*found;
}

const LinkKind* LinkKind::TryForEntity(const IEntity& entity) {
  // The first match wins, so for an entity with several of these components the order of the table
  // decides.
  auto found = std::ranges::find_if(All(), [&](auto& kind) { return entity.HasComponent(*kind.ComponentType); });
  return found == All().end() ? nullptr : &*found;
}

const LinkKind& LinkKind::ForEntity(const IEntity& entity) {
  if (const LinkKind* kind = TryForEntity(entity)) return *kind;
  throw ArgumentError("no kind of link exists for the entity " + entity.ToText());
}

}  // namespace game
