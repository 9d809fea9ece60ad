#include "menus/navigation/link_kind.h"

#include <algorithm>

#include "model/items/item_components.h"

namespace game {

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

const LinkKind& LinkKind::Of(int number) {
  for (const LinkKind& kind : All()) {
    if (kind.Number == number) return kind;
  }
  ThrowIndexError(number, All().size());
}

const LinkKind* LinkKind::FindByName(std::string_view name) {
  auto found = std::ranges::find(All(), name, &LinkKind::Name);
  return found == All().end() ? nullptr : &*found;
}

const LinkKind* LinkKind::TryForEntity(const IEntity& entity) {
  auto found = std::ranges::find_if(All(), [&](auto& kind) { return entity.HasComponent(*kind.ComponentType); });
  return found == All().end() ? nullptr : &*found;
}

const LinkKind& LinkKind::ForEntity(const IEntity& entity) {
  if (const LinkKind* kind = TryForEntity(entity)) return *kind;
  throw ArgumentError("no kind of link leads to " + entity.ToText());
}

}  // namespace game
