#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

class TextLabelAdapter;

// What an entity says about its own look in the menus.

struct IconKeyComponent : PlainComponent, SharedMarker {
  std::string Key;  // of a sprite
  FIELDS(PlainComponent, Key)
};
struct IconSourceComponent : PlainComponent, SharedMarker {};  // its icon is that of its IconKeyComponent

struct TextComponent : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};

struct NumberComponent : PlainComponent, SharedMarker {
  std::int32_t Value = 0;
  FIELDS(PlainComponent, Value)
};

/// A caption, or a chosen value.
struct CaptionTextComponent : PlainComponent {
  std::string Text;
  FIELDS(PlainComponent, Text)

  static void Set(IEntity& entity, std::string text);  // in place of an earlier one
};

// The second value of each counts on an entity with the SecondLookMarker.
struct TextColoursComponent : PlainComponent, SharedMarker {
  Color ColourA = Color::White, ColourB = Color::White;
  FIELDS(PlainComponent, ColourA, ColourB)
};
struct TmpOptionComponent : PlainComponent, SharedMarker {
  std::int32_t OptionA = 1, OptionB = 1;
  FIELDS(PlainComponent, OptionA, OptionB)
};
struct SecondLookMarker : PlainComponent, SharedMarker {};

struct MarkedIconMarker : PlainComponent, SharedMarker {};  // its icon has the marked colour, and a state:
struct ActiveIconMarker : PlainComponent, SharedMarker {};
struct AlternateIconMarker : PlainComponent, SharedMarker {};

/// Name and icon of any entity: an item of the market has its own components for them.
struct EntityLooks {
  /// What the server names may have gone since, as an item that is no longer sold: none then, and a line in the log.
  static IEntity* Find(EntityId id);
  template <class Part>
  static const Part* Find(EntityId id) {  // none either if the entity lacks it
    const IEntity* entity = Find(id);
    return entity ? entity->TryGetComponentOf<Part>() : nullptr;
  }
  static std::string NameOf(const IEntity& entity);  // both are empty without one
  static std::string IconOf(const IEntity& entity);
};

/// The label that shows the text and the colours of its entity.
class EntityTextView : public Behaviour, public IComponent {
 public:
  Ref<TextLabelAdapter> Label;  // the one on its own object unless it is set
  FIELDS(Behaviour, Label)

  Ref<TextLabelAdapter> GetLabel() const;
};

}  // namespace game
