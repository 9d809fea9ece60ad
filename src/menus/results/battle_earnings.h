#pragma once

#include "framework/component.h"
#include "framework/event.h"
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

/// Shows the player's earnings from a battle: experience, coins, containers, and the progress of hull and weapon.
class ItemDetailsScreen : public Behaviour, public IComponent {
 public:
  static constexpr std::int32_t SectionTwo = 2;  // number of the section that shows the league

  /// Values of a ring that fills from the points before the battle to the points after it.
  struct RingProgress {
    std::int64_t Start = 0, End = 0;  // points at which the current level starts and ends
    std::int64_t Points = 0;          // points after the battle
    std::int64_t Score = 0;           // gained points without bonuses
    std::int64_t Gained = 0;          // gained points with bonuses
  };
  /// The ring and the texts of the hull or the weapon.
  struct Group {
    Ref<RadialProgressView> Ring;
    Ref<platform::Text> Text;
    Ref<TooltipSource> Label;
    Ref<platform::Text> LevelText;  // same text as `Label`, highlighted after a level-up
    RECORD(Ring, Text, Label, LevelText)
  };

  Ref<ValueDeltaPanel> SectionView;
  std::vector<Color> HeaderColours{Color::Green, Color::Red, Color::White};
  Ref<Text> HeaderText, HeaderSubText;
  Ref<SpriteByKeyImage> LevelIcon, SecondIcon;
  Ref<RadialProgressView> LevelRing, SecondRing;
  Ref<Text> LevelOverflowText, SecondOverflowText;
  Ref<Text> NextLevelText;  // same text as the tooltip of the level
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
  Ref<AmountCountUp> Coins;    // hidden until the server has paid the player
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
  bool Pending = false;  // a `PanelClickEvent` with `Flag` false has arrived

  static Ref<ItemDetailsScreen> Build(GameObject& object);

  void SetStatus(std::int32_t status);  // throws KeyNotFoundError for an unknown status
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
  void ShowCoins(std::int64_t coins);  // hides the row if `coins` is not positive
  void ShowOverflow(Text& text, const LocalizedKey& caption, std::int64_t target, std::int64_t amount,
                    const std::vector<Ref<Behaviour>>& markers);
  std::string PluralCaption(std::int64_t count) const;

  static void FillRing(RadialProgressView& ring, const RingProgress& progress, std::function<void()> onComplete = {});
  static void ResetRing(RadialProgressView& ring);  // empties the ring; `ResumeRings` fills it
  void ResumeRings();

 private:
  void SetSectionTwo(bool shown);
  void ShowGroup(const Group& group, const RingProgress& progress, std::int32_t level);
};

/// On the entity of the highest league.
struct FinalStepMarker : PlainComponent, SharedMarker {};

/// Shows the mode and the map of the last battle. The icon depends on whether the mode has sides.
class DetailsKindLabel : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  Ref<GameObject> WithoutSides, WithSides;
  FIELDS(Behaviour, Label, WithoutSides, WithSides)
};

/// A placeholder that a tutorial shows on the details screen. It is hidden when the details of a battle are requested.
class DetailsStandIn : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
};

struct PanelClickEvent : EcsEvent {
  bool Flag = true;
  FIELDS(EcsEvent, Flag)
};

/// Sends a PanelClickEvent to the entity of its object.
class PanelClickSender : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Send();
};

/// Uses all the player's copies of an item.
class NodeFlagForwarder : public Behaviour {
 public:
  FIELDS(Behaviour)
  EntityId ItemId = 0;  // id of the market item
  std::function<void()> Callback;

  static bool UseAll(EntityId itemId);  // returns false if the player owns none
  void Forward();
};

struct ItemDetailsForwardFlagEvent : EcsEvent {};  // sent by the button that opens the containers

}  // namespace game
