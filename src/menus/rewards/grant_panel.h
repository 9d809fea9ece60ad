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

// The views of something that the player was granted. They join the entity that tells what it is.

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

/// A title, and icons with their counts.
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
  Ref<GameObject> First, Second;  // for a count; for a list
  FIELDS(Behaviour, First, Second)
};

class GrantProgressView : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  Ref<FillBar> Bar;
  Ref<GameObject> Waiting;
  FIELDS(Behaviour, Label, Bar, Waiting)
};

/// Shows its texts in capitals.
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

// What it is.

struct GrantMarker : PlainComponent, SharedMarker {};  // it gets such a panel
struct GrantListComponent : PlainComponent, SharedMarker {
  std::vector<IdAmount> Items;
  FIELDS(PlainComponent, Items)
};
struct GrantItemComponent : PlainComponent, SharedMarker {
  EntityId Id = 0;
  FIELDS(PlainComponent, Id)
};
/// The title is that of the key.
struct GrantTitlesComponent : PlainComponent, SharedMarker {
  std::string Key;
  OrderedMap<std::string, std::string> Titles;
  FIELDS(PlainComponent, Key, Titles)
};
struct GrantTierComponent : PlainComponent, SharedMarker {
  std::uint8_t Tier = 0;
  OrderedMap<std::uint8_t, std::string> Titles, IconKeys, Colours;  // "#FF8000"
  FIELDS(PlainComponent, Tier, Titles, IconKeys, Colours)
};
struct GrantIconComponent : PlainComponent, SharedMarker {  // has an entry even when it is empty
  std::string Key;
  FIELDS(PlainComponent, Key)
};
struct GrantCountComponent : PlainComponent, SharedMarker {
  std::int32_t Count = 0, Length = 0;
  FIELDS(PlainComponent, Count, Length)
};
struct GrantExtraMarker : PlainComponent, SharedMarker {};
struct GrantSecondMarker : PlainComponent, SharedMarker {};
struct KeyedNameComponent : PlainComponent, SharedMarker {};  // on an item whose name is the title of the key

/// So many are free; each further one costs a step more, up to the cap.
struct CostRule : PlainComponent, SharedMarker {
  std::int32_t FreeCount = 0, StepCost = 0, CostCap = 0;  // 0 and less: no cap
  FIELDS(PlainComponent, FreeCount, StepCost, CostCap)

  std::int32_t CostOf(std::int32_t owned) const;
};

}  // namespace game
