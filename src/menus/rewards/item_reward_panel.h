#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "menus/home/menu_tables.h"
#include "net/protocol/shared_marker.h"
#include "ui/text/localization.h"

namespace platform {
class Graphic;
class Material;
class Text;
}  // namespace platform

namespace game {

class AnimatorFlagView;
class ItemViewModel;
class SpriteByKeyImage;
class TutorialStepTrigger;
class UpgradeItemView;

// What the server tells of a reward; its panel joins that entity.

struct RewardItemComponent : PlainComponent, SharedMarker {
  EntityId Item = 0;  // on the market
  FIELDS(PlainComponent, Item)
};
struct RewardPiecesComponent : PlainComponent, SharedMarker {
  std::vector<EntityId> Pieces;  // the owned items that it has brought
  FIELDS(PlainComponent, Pieces)
};
/// So many of something that has a value: days, uses.
struct RewardValueComponent : PlainComponent, SharedMarker {
  std::int32_t Count = 0;
  std::string First, Second;  // the second for an item with a VariantMarker
  FIELDS(PlainComponent, Count, First, Second)
};
struct RewardUpgradeComponent : PlainComponent, SharedMarker {  // its pieces count towards the next level of a module
  std::optional<std::int32_t> Collected;                        // none: the module is not known yet
  std::int32_t NeededAtFirst = 0;
  std::optional<std::int32_t> Level;  // none: the player does not have it
  std::vector<std::int32_t> NeededByLevel;
  FIELDS(PlainComponent, Collected, NeededAtFirst, Level, NeededByLevel)
};
struct AlternateIconComponent : PlainComponent, SharedMarker {
  std::string Key;
  FIELDS(PlainComponent, Key)
};

struct ItemRewardPanelNotifyLinkedEvent : EcsEvent {};  // from the button of the panel
struct RewardTakenEvent : EcsEvent, SharedMarker {};    // to the reward and its item
struct RewardShownEvent : EcsEvent, SharedMarker {};    // to the item and the reward

/// A tile in the colour of an item's grade.
class GradedItemTileView : public Behaviour {
 public:
  Ref<GameObject> PlainObject;  // hidden by the preview
  Ref<Graphic> FrameGraphic;
  Ref<SpriteByKeyImage> PrimaryIcon, SecondaryIcon;
  Ref<GameObject> PrimaryIconObject, SecondaryIconObject;
  Ref<Graphic> AccentGraphic;
  Ref<Text> GradeLabel;
  std::vector<Ref<GameObject>> GradeBadges;  // of the grades 1 to 3
  std::vector<LocalizedKey> GradeKeys;       // 0 to 3
  std::vector<Ref<Material>> PreviewMaterials;
  Ref<GameObject> PreviewObject;
  FIELDS(Behaviour, PlainObject, FrameGraphic, PrimaryIcon, SecondaryIcon, PrimaryIconObject, SecondaryIconObject,
         AccentGraphic, GradeLabel, GradeBadges, GradeKeys, PreviewMaterials, PreviewObject)

  void SetPrimaryIcon(std::string_view key);
  void SetSecondaryIcon(std::string_view key);
  void ShowPreview(int index);  // from 1 on; IndexError
  void ShowGrade(const ItemViewModel& item);
};

class ItemRewardPanel : public Behaviour, public IComponent {
 public:
  Ref<Text> Caption;
  Ref<GradedItemTileView> Tile;                           // has the two icons
  LocalizedKey SingleFormat, SeveralFormat, ValueFormat;  // of name and count
  Ref<GameObject> Hidden;                                 // until an upgrade is shown
  Ref<UpgradeItemView> Upgrade;
  Ref<TutorialStepTrigger> Step;  // may be none
  Ref<AnimatorFlagView> Flag;     // set while the panel has its reward; may be none
  FIELDS(Behaviour, Caption, Tile, SingleFormat, SeveralFormat, ValueFormat, Hidden, Upgrade, Step, Flag)

  std::int32_t LevelA = 0, LevelB = 0, LevelC = 0;  // pieces before, now, and for the next level
  std::int32_t Count = 0;
};

Ref<GameObject> ItemRewardPanelPrefab();

// The reward of a rank.

using RewardNamesComponent = RankNamesComponent;
struct RewardCountsComponent : PlainComponent, SharedMarker {
  std::int64_t First = 0, Second = 0;
  std::int32_t Index = 0;  // of its name and icon
  FIELDS(PlainComponent, First, Second, Index)
};
struct RewardTextComponent : PlainComponent, SharedMarker {
  std::string Title, CountUnit;
  FIELDS(PlainComponent, Title, CountUnit)
};

class RewardLineView : public Behaviour, public IComponent {
 public:
  Ref<Text> TitleLabel, NameLabel;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> FirstCount, SecondCount;
  FIELDS(Behaviour, TitleLabel, NameLabel, Icon, FirstCount, SecondCount)
};

struct ListSourceComponent : PlainComponent, SharedMarker {
  std::vector<EntityId> Items;
  FIELDS(PlainComponent, Items)
};
struct IItemListView {
  virtual void SetItems(const std::vector<EntityId>& items) = 0;

 protected:
  ~IItemListView() = default;
};
class ListViewComponent : public Behaviour, public IComponent {
 public:
  Ref<IItemListView> View;
  FIELDS(Behaviour, View)
};

class ItemPopupTag : public Behaviour, public IComponent {};  // beside an ItemPopupView that the server waits for

}  // namespace game
