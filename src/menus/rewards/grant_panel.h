#pragma once

#include "framework/entity.h"
#include "menus/stages/list_entry_state.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Graphic;
class Image;
class Text;
}  // namespace platform

namespace game {

class AutoSizedLabel;
class FillBar;
class SpriteByKeyImage;

// Views of something that the player was granted. They are part of the entity that describes the grant.

class IconCountEntry : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<Image> Frame;
  Ref<Text> CountText;
  FIELDS(Behaviour, Icon, Frame, CountText)

  void Show(std::string_view iconKey);
  void SetCount(std::int64_t count);
  void Clear();
};

/// Shows a title, and icons with their counts.
class IconCountPanel : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view PlayTrigger = "Play";

  Ref<Text> Title;
  Ref<Graphic> Tint;
  Ref<GameObject> EntryContainer, EntryPrefab;
  Ref<Component> ExtraPart;
  Ref<GameObject> SecondPart;
  FIELDS(Behaviour, Title, Tint, EntryContainer, EntryPrefab, ExtraPart, SecondPart)

  Ref<IconCountEntry> CreateEntry(std::string_view iconKey);
  void AddEntry(std::string_view iconKey, std::int64_t count) { CreateEntry(iconKey)->SetCount(count); }
  void SetTint(const Color& colour);
  void ShowExtra(bool value) { ExtraPart->GetGameObject()->SetActive(value); }
  void ShowSecond(bool value) { SecondPart->SetActive(value); }
  void Play();
};

class GrantBadgeView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> First, Second;  // `First` is for a count, `Second` for a list
  FIELDS(Behaviour, First, Second)
};

class GrantProgressView : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  Ref<FillBar> Bar;
  Ref<GameObject> Waiting;
  FIELDS(Behaviour, Label, Bar, Waiting)
};

/// Shows a text in capitals.
class GrantTextView : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)

  void Show(std::string_view text);
};
class GrantHeadingView : public GrantTextView {};

class GrantDescriptionView : public Behaviour, public IComponent {
 public:
  Ref<Text> Plain;
  Ref<AutoSizedLabel> Long;
  FIELDS(Behaviour, Plain, Long)
};

Ref<GameObject> GrantPanelPrefab();

// Components that describe a grant.

struct GrantMarker : PlainComponent, SharedMarker {};  // the entity gets a grant panel
struct GrantListComponent : PlainComponent, SharedMarker {
  std::vector<IdAmount> Items;
  FIELDS(PlainComponent, Items)
};
struct GrantItemComponent : PlainComponent, SharedMarker {
  EntityId Id = 0;
  FIELDS(PlainComponent, Id)
};
/// The title of the grant is the entry of `Titles` for `Key`.
struct GrantTitlesComponent : PlainComponent, SharedMarker {
  std::string Key;
  OrderedMap<std::string, std::string> Titles;
  FIELDS(PlainComponent, Key, Titles)
};
struct GrantTierComponent : PlainComponent, SharedMarker {
  std::uint8_t Tier = 0;
  OrderedMap<std::uint8_t, std::string> Titles, IconKeys, Colours;  // indexed by tier; colours as "#FF8000"
  FIELDS(PlainComponent, Tier, Titles, IconKeys, Colours)
};
struct GrantIconComponent : PlainComponent, SharedMarker {  // adds an entry to the panel, even if `Key` is empty
  std::string Key;
  FIELDS(PlainComponent, Key)
};
struct GrantCountComponent : PlainComponent, SharedMarker {
  std::int32_t Count = 0, Length = 0;
  FIELDS(PlainComponent, Count, Length)
};
struct GrantExtraMarker : PlainComponent, SharedMarker {};
struct GrantSecondMarker : PlainComponent, SharedMarker {};
/// On an item: grants of this item show a title from `GrantTitlesComponent`, instead of the item's name.
struct KeyedNameComponent : PlainComponent, SharedMarker {};

}  // namespace game
