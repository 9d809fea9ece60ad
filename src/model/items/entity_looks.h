#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Components that set the look of an entity in the menus.

struct IconKeyComponent : PlainComponent, SharedMarker {
  std::string Key;  // name of a sprite
  FIELDS(PlainComponent, Key)
};
struct IconSourceComponent : PlainComponent, SharedMarker {};  // the entity's icon is in its IconKeyComponent

struct TextComponent : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};

struct NumberComponent : PlainComponent, SharedMarker {
  std::int32_t Value = 0;
  FIELDS(PlainComponent, Value)
};

/// Text of a caption or of a chosen value.
struct CaptionTextComponent : PlainComponent {
  std::string Text;
  FIELDS(PlainComponent, Text)

  static void Set(IEntity& entity, std::string text);  // replaces an earlier text
};

// Each component has two values. The second value is used if the entity has a SecondLookMarker.
struct TextColoursComponent : PlainComponent, SharedMarker {
  Color ColourA = Color::White, ColourB = Color::White;
  FIELDS(PlainComponent, ColourA, ColourB)
};
struct TmpOptionComponent : PlainComponent, SharedMarker {
  std::int32_t OptionA = 1, OptionB = 1;
  FIELDS(PlainComponent, OptionA, OptionB)
};
struct SecondLookMarker : PlainComponent, SharedMarker {};

/// Shows the entity's icon in its marked colour. The two markers below add an icon for the state, but only together
/// with this marker.
struct MarkedIconMarker : PlainComponent, SharedMarker {};
struct ActiveIconMarker : PlainComponent, SharedMarker {};
struct AlternateIconMarker : PlainComponent, SharedMarker {};

/// Finds the name and icon of any entity. Market items store them in components of their own.
struct EntityLooks {
  /// Returns null and logs a warning if there is no such entity, for example because an item is no longer sold.
  static IEntity* Find(EntityId id);
  template <class Part>
  static const Part* Find(EntityId id) {  // also null if the entity lacks the component
    const IEntity* entity = Find(id);
    return entity ? entity->TryGetComponentOf<Part>() : nullptr;
  }
  static std::string NameOf(const IEntity& entity);  // empty if the entity has no name
  static std::string IconOf(const IEntity& entity);
};

}  // namespace game
