#pragma once

#include "framework/injected.h"
#include "menus/results/result_tables.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}

namespace game {

class ItemModelProvider;
class ItemStatChartView;
class NumberSpriteView;
class SpriteByKeyImage;
struct SlotLevelTable;

class NameIconView : public Behaviour {
 public:
  Ref<Text> NameText;
  Ref<SpriteByKeyImage> KindIcon, RankIcon;
  Ref<NumberSpriteView> Badge;
  FIELDS(Behaviour, NameText, KindIcon, RankIcon, Badge)

  void Show(const ResultRecord& record);
};

/// Shows kills, assists and deaths.
class StatTripleView : public Behaviour {
 public:
  Ref<Text> First, Second, Third;
  Ref<GameObject> ModeObject;  // visible in modes with sides
  FIELDS(Behaviour, First, Second, Third, ModeObject)

  void Show(const ResultRecord& record, const IdLookupTables& summary);
};

class StatRow : public Behaviour {
 public:
  Ref<platform::Text> Text;
  Ref<GameObject> BestMarker;
  FIELDS(Behaviour, Text, BestMarker)
  std::int32_t Value = 0;

  void SetValue(std::int32_t value);
  void SetMarker(bool isBest);
  bool UpdateVisibility();  // shows the row if its value is above 0
};

/// Shows the first four of a player's five feats whose values are above 0.
class StatRowsPanel : public Behaviour {
 public:
  static constexpr int MaxShown = 4;
  using Selector = std::int32_t ResultRecord::*;

  std::vector<Ref<StatRow>> Rows;  // damage, repairs, objectives, streak, bonuses
  FIELDS(Behaviour, Rows)

  static bool IsBest(const ResultRecord& record, const IdLookupTables& summary, Selector selector);
  void Show(const ResultRecord& record, const IdLookupTables& summary);
};

/// Shows how much the modules raise the stats of the hull and the weapon.
class ChartPair : public Behaviour {
 public:
  Ref<ItemStatChartView> ChartA, ChartB;
  FIELDS(Behaviour, ChartA, ChartB)
  std::shared_ptr<const SlotLevelTable> Source;

  void Show(const ResultRecord& record);  // does nothing without `Source`
};

/// Shows a module and its level. Needs an animator on the same object.
class ItemTile : public Behaviour {
 public:
  static constexpr std::string_view RevealedFlag = "Revealed";

  Ref<GameObject> Model;  // has an UpgradeItemView
  Ref<Text> Caption;
  LocalizedKey CaptionKey{"result.moduleLevel"};
  FIELDS(Behaviour, Model, Caption, CaptionKey)

  void Setup(const UpgradeEntry& entry, float scale);
};

class ItemTileGrid : public Behaviour {
 public:
  Ref<GameObject> TilePrefab;
  float RevealDelay = 0.2f, TileScale = 1;
  FIELDS(Behaviour, TilePrefab, RevealDelay, TileScale)
  bool Revealed = false;

  static inline Injected<ItemModelProvider> ItemModels;

  void Build(const std::vector<UpgradeEntry>& items);  // sorts the tiles by grade, then by kind
  void PlayReveal() { StartCoroutine(Reveal()); }

 private:
  Routine Reveal();
};

/// Passes a number on to a row of stats.
class ValueRelay : public Behaviour {
 public:
  Ref<StatRow> Target;
  FIELDS(Behaviour, Target)
  std::int32_t Value = 0;

  void SetValue(std::int32_t value) { Target->Value = Value = value; }
};

/// Shows the result of one player on a card.
class IndexedInfoRow : public Behaviour, public IComponent {
 public:
  static inline PerRun<std::int32_t> SuppressExtra;  // if above 0, no card shows its bonus

  Ref<NameIconView> NameIcons;
  Ref<StatTripleView> Headline;
  Ref<StatRowsPanel> Highlights;
  Ref<ChartPair> Charts;
  Ref<ItemTileGrid> Tiles;
  Ref<StatRow> Extra;                     // the bonus
  std::vector<std::int32_t> PlaceValues;  // values of the bonus, by the index of the card
  FIELDS(Behaviour, NameIcons, Headline, Highlights, Charts, Tiles, Extra, PlaceValues)

  static Ref<IndexedInfoRow> Build(GameObject& object);

  void SetSource(std::shared_ptr<const SlotLevelTable> table) { Charts->Source = std::move(table); }
  void Fill(const ResultRecord& record, const IdLookupTables& summary, std::uint8_t index);
};

}  // namespace game
