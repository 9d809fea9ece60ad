#pragma once

#include "framework/component.h"
#include "menus/results/result_tables.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class AmountCountUp;
class ItemStatChartView;
class RadialProgressView;
struct SlotLevelTable;
class SpriteByKeyImage;
class TooltipSource;
class ValueDeltaPanel;

/// What a battle has earned the player: points towards his level, a container, and the levels of hull and weapon.
class ItemDetailsScreen : public Behaviour, public IComponent {
 public:
  static constexpr std::int32_t SectionTwo = 2;  // the league

  /// A ring that runs from the points before the battle to those after it.
  struct RingProgress {
    std::int64_t Start = 0, End = 0;  // points at which the level begins, and which it takes
    std::int64_t Points = 0;          // now
    std::int64_t Score = 0;           // earned, without bonuses
    std::int64_t Gained = 0;          // and with them
  };
  /// The ring of the hull or the weapon.
  struct Group {
    Ref<RadialProgressView> Ring;
    Ref<platform::Text> Text;
    Ref<TooltipSource> Label;
    Ref<platform::Text> LevelText;  // says what the label says, in another colour when the level is new
    RECORD(Ring, Text, Label, LevelText)
  };

  Ref<ValueDeltaPanel> SectionView;
  std::vector<Color> HeaderColours{Color::Green, Color::Red, Color::White};
  Ref<Text> HeaderText, HeaderSubText;
  Ref<SpriteByKeyImage> LevelIcon, SecondIcon;
  Ref<RadialProgressView> LevelRing, SecondRing;
  Ref<Text> LevelOverflowText, SecondOverflowText;
  Ref<Text> NextLevelText;  // says what the tooltip of the level says
  Ref<ItemStatChartView> SecondChart, FirstChart;
  Group GroupA, GroupB;
  Color ValueColour = Color::White, OverflowColour = Color::Yellow;
  Ref<GameObject> SectionTwoObject;
  Ref<Text> SecondCaptionText, SecondMissingText;
  Ref<TooltipSource> PointsLabel, LevelNamesLabel, SecondCountLabel;
  LocalizedKey LevelOverflowKey{"detailsExperience"}, SecondOverflowKey{"detailsContainerPoints"};
  std::vector<LocalizedKey> HeaderIndexKeys{{"detailsVictory"}, {"detailsDefeat"}, {"detailsDraw"}};
  LocalizedKey HeaderValueKey{"detailsPlace"};
  std::vector<LocalizedKey> TypeKeys{{"detailsCasual"}, {"detailsRated"}, {"detailsTraining"}};
  LocalizedKey LevelProgressKey{"detailsLevelProgress"}, GroupCaptionKey{"upgradeLevel"};
  LocalizedKey PluralKeyOne{"detailsOneContainer"}, PluralKeyMany{"detailsContainers"},
      PluralKeyFew{"detailsContainers"};
  std::vector<Ref<Behaviour>> OverflowMarkers;
  Ref<AmountCountUp> Coins;    // in a row that is there once he is paid
  Ref<GameObject> OpenButton;  // shown while the player has containers of the reward's kind
  OrderedMap<std::int32_t, std::vector<std::int32_t>> SectionTable{
      {0, {0}}, {1, {0, 1, 2}}, {2, {0, 1}}, {3, {0, 1}}, {4, {0, 1}}, {5, {}}, {6, {0}}};
  FIELDS(Behaviour, SectionView, HeaderColours, HeaderText, HeaderSubText, LevelIcon, SecondIcon, LevelRing, SecondRing,
         LevelOverflowText, SecondOverflowText, NextLevelText, SecondChart, FirstChart, GroupA, GroupB, ValueColour,
         OverflowColour, SectionTwoObject, SecondCaptionText, SecondMissingText, PointsLabel, LevelNamesLabel,
         SecondCountLabel, LevelOverflowKey, SecondOverflowKey, HeaderIndexKeys, HeaderValueKey, TypeKeys,
         LevelProgressKey, GroupCaptionKey, PluralKeyOne, PluralKeyMany, PluralKeyFew, OverflowMarkers, Coins,
         OpenButton, SectionTable)
  std::int32_t Status = 0;
  std::vector<std::int32_t> Sections;
  bool Pending = false;  // a click did not count

  static Ref<ItemDetailsScreen> Build(GameObject& object);

  void SetStatus(std::int32_t status);  // KeyNotFoundError
  bool HasSectionTwo() const;
  void ShowSectionTwo() { SetSectionTwo(true); }
  void HideSectionTwo() { SetSectionTwo(false); }
  void SetHeader(BattleModeKind kind, std::int32_t type, std::uint8_t index, std::string_view name, std::int32_t value);
  void ShowLevel(const RingProgress& progress, std::int32_t index, const std::vector<std::string>& names);
  void ShowSecondProgress(const RingProgress& progress, std::string_view key);
  void ShowGroupA(const RingProgress& progress, std::int32_t level) { ShowGroup(GroupA, progress, level); }
  void ShowGroupB(const RingProgress& progress, std::int32_t level) { ShowGroup(GroupB, progress, level); }
  void ShowCharts(EntityId first, EntityId second, const std::vector<UpgradeEntry>& modules,
                  const SlotLevelTable& table);
  void ShowCoins(std::int64_t coins);  // 0 and less: nothing
  void ShowOverflow(Text& text, const LocalizedKey& caption, std::int64_t target, std::int64_t amount,
                    const std::vector<Ref<Behaviour>>& markers);
  std::string PluralCaption(std::int64_t count) const;

  static void FillRing(RadialProgressView& ring, const RingProgress& progress, std::function<void()> onComplete = {});
  static void ResetRing(RadialProgressView& ring);  // it rests until it is resumed
  void ResumeRings();

 private:
  void SetSectionTwo(bool shown);
  void ShowGroup(const Group& group, const RingProgress& progress, std::int32_t level);
};

/// On the highest league.
struct FinalStepMarker : PlainComponent, SharedMarker {};

/// The mode and the map of the last battle, with one of two looks.
class DetailsKindLabel : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  Ref<GameObject> WithoutSides, WithSides;
  FIELDS(Behaviour, Label, WithoutSides, WithSides)
};

/// Shown by a tutorial in place of the details of a battle, until they are asked for.
class DetailsStandIn : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
};

struct PanelClickEvent : EcsEvent {
  bool Flag = true;
  FIELDS(EcsEvent, Flag)
};

/// Tells the entity of its object of a click.
class PanelClickSender : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Send();
};

/// Uses all that the player has of an item.
class NodeFlagForwarder : public Behaviour {
 public:
  FIELDS(Behaviour)
  EntityId ItemId = 0;  // of the market
  std::function<void()> Callback;

  static bool UseAll(EntityId itemId);  // false when he has none
  void Forward();
};

struct ItemDetailsForwardFlagEvent : EcsEvent {};  // the button that opens the containers

}  // namespace game
