#pragma once

#include "framework/entity.h"
#include "framework/event.h"

namespace game {

/// A kind of entity that links can lead to.
struct LinkKind {
  enum Numbers { Weapon, Hull, Paint, Ammunition, Skin, Spray, VariantContainer, Container, Module };

  std::string_view Name;
  bool NeedsRelated = false;  // the entity belongs to a hull or weapon, which the link also selects
  int Number = 0;
  const ClassInfo* ComponentType = nullptr;  // component that marks the entities of this kind

  static const std::array<LinkKind, 9>& All();  // in the order in which an entity is compared with them
  static const LinkKind& Of(int number);
  static const LinkKind* FindByName(std::string_view name);
  static const LinkKind* TryForEntity(const IEntity& entity);  // returns null if no link leads to the entity
  static const LinkKind& ForEntity(const IEntity& entity);     // throws ArgumentError if no link leads to the entity
};

/// Opens the menu screen of an entity.
struct OpenLinkEvent : EcsEvent {
  const LinkKind* Kind = nullptr;
  std::shared_ptr<IEntity> Related, Entity;
};

/// Registers the screen for some kinds of links: `static const LinkRoute route({LinkKind::Hull}, &OpenHull);` in the
/// .cpp file of the screen.
struct LinkRoute {
  using Function = void (*)(const OpenLinkEvent& link, IEntity& asked);  // `asked` is the entity that received the link

  LinkRoute(std::initializer_list<LinkKind::Numbers> kinds, Function open);
  static void Follow(const OpenLinkEvent& link, IEntity& asked);
};

}  // namespace game
