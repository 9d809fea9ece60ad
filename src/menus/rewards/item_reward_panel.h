#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "model/items/menu_tables.h"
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

// Components from the server that describe a reward. The reward's panel is part of the same entity.

struct RewardItemComponent : PlainComponent, SharedMarker {
  EntityId Item = 0;  // id of the market item
  FIELDS(PlainComponent, Item)
};
struct RewardPiecesComponent : PlainComponent, SharedMarker {
  std::vector<EntityId> Pieces;  // owned items that came with the reward
  FIELDS(PlainComponent, Pieces)
};
/// A reward with a count, such as a number of days or uses.
struct RewardValueComponent : PlainComponent, SharedMarker {
  std::int32_t Count = 0;
  std::string First, Second;  // shown after the item name; `Second` is for items with a VariantMarker
  FIELDS(PlainComponent, Count, First, Second)
};
/// A reward that consists of pieces towards the next level of a module.
struct RewardUpgradeComponent : PlainComponent, SharedMarker {
  std::optional<std::int32_t> Collected;  // null if the module is not known yet
  std::int32_t NeededAtFirst = 0;
  std::optional<std::int32_t> Level;  // null if the player does not own the module
  std::vector<std::int32_t> NeededByLevel;
  FIELDS(PlainComponent, Collected, NeededAtFirst, Level, NeededByLevel)
};
struct AlternateIconComponent : PlainComponent, SharedMarker {
  std::string Key;
  FIELDS(PlainComponent, Key)
};

struct ItemRewardPanelNotifyLinkedEvent : EcsEvent {};  // sent by the button of the panel
struct RewardTakenEvent : EcsEvent, SharedMarker {};    // to the reward and its item
struct RewardShownEvent : EcsEvent, SharedMarker {};    // to the item and the reward

/// Shows an item on a tile in the colour of the item's grade.
class GradedItemTileView : public Behaviour {
 public:
  Ref<GameObject> PlainObject;  // hidden while the preview is shown
  Ref<Graphic> FrameGraphic;
  Ref<SpriteByKeyImage> PrimaryIcon, SecondaryIcon;
  Ref<GameObject> PrimaryIconObject, SecondaryIconObject;
  Ref<Graphic> AccentGraphic;
  Ref<Text> GradeLabel;
  std::vector<Ref<GameObject>> GradeBadges;  // for grades 1 to 3
  std::vector<LocalizedKey> GradeKeys;       // for grades 0 to 3
  std::vector<Ref<Material>> PreviewMaterials;
  Ref<GameObject> PreviewObject;
  FIELDS(Behaviour, PlainObject, FrameGraphic, PrimaryIcon, SecondaryIcon, PrimaryIconObject, SecondaryIconObject,
         AccentGraphic, GradeLabel, GradeBadges, GradeKeys, PreviewMaterials, PreviewObject)

  void SetPrimaryIcon(std::string_view key);
  void SetSecondaryIcon(std::string_view key);
  void ShowPreview(int index);  // `index` starts at 1; throws IndexError
  void ShowGrade(const ItemViewModel& item);
};

class ItemRewardPanel : public Behaviour, public IComponent {
 public:
  Ref<Text> Caption;
  Ref<GradedItemTileView> Tile;
  LocalizedKey SingleFormat, SeveralFormat, ValueFormat;  // arguments: name and count
  Ref<GameObject> Hidden;                                 // visible until an upgrade is shown
  Ref<UpgradeItemView> Upgrade;
  Ref<TutorialStepTrigger> Step;  // optional
  Ref<AnimatorFlagView> Flag;     // optional; set while the panel has its reward
  FIELDS(Behaviour, Caption, Tile, SingleFormat, SeveralFormat, ValueFormat, Hidden, Upgrade, Step, Flag)

  std::int32_t PiecesBefore = 0, PiecesNow = 0, PiecesForNextLevel = 0;
  std::int32_t Count = 0;
};

Ref<GameObject> ItemRewardPanelPrefab();

}  // namespace game
