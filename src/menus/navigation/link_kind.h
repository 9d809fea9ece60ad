#pragma once

#include "framework/entity.h"
#include "framework/event.h"

namespace game {

/// What a link can lead to.
struct LinkKind {
  enum Numbers { Weapon, Hull, Paint, Ammunition, Skin, Spray, VariantContainer, Container, Module };

  std::string_view Name;
  bool NeedsRelated = false;  // the screen is that of another entity
  int Number = 0;
  const ClassInfo* ComponentType = nullptr;  // marks the entities of this kind

  static const std::array<LinkKind, 9>& All();  // in the order in which they are tried: 2 comes before 1
  static const LinkKind& Of(int number);
  static const LinkKind* FindByName(std::string_view name);
  static const LinkKind* TryForEntity(const IEntity& entity);  // none: no link leads to it
  static const LinkKind& ForEntity(const IEntity& entity);     // ArgumentError
};

/// Leads the menu to the screen of an entity.
struct OpenLinkEvent : EcsEvent {
  const LinkKind* Kind = nullptr;
  std::shared_ptr<IEntity> Related, Entity;
};

/// Registers where links lead: `static const LinkRoute route({LinkKind::Hull}, &OpenHull);` in the .cpp of the screen.
struct LinkRoute {
  using Function = void (*)(const OpenLinkEvent& link, IEntity& asked);  // `asked` has received the link

  LinkRoute(std::initializer_list<LinkKind::Numbers> kinds, Function open);
  static void Follow(const OpenLinkEvent& link, IEntity& asked);
};

}  // namespace game
