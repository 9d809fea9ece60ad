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

/// Kills, assists and deaths.
class StatTripleView : public Behaviour {
 public:
  Ref<Text> First, Second, Third;
  Ref<GameObject> ModeObject;  // in modes with sides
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
  bool UpdateVisibility();  // shown above 0
};

/// The first four of a player's five feats that he has done at all.
class StatRowsPanel : public Behaviour {
 public:
  static constexpr int MaxShown = 4;
  using Selector = std::int32_t ResultRecord::*;

  std::vector<Ref<StatRow>> Rows;  // damage, repairs, objectives, streak, bonuses
  FIELDS(Behaviour, Rows)

  static bool IsBest(const ResultRecord& record, const IdLookupTables& summary, Selector selector);
  void Show(const ResultRecord& record, const IdLookupTables& summary);
};

/// What modules add to the hull and to the weapon.
class ChartPair : public Behaviour {
 public:
  Ref<ItemStatChartView> ChartA, ChartB;
  FIELDS(Behaviour, ChartA, ChartB)
  std::shared_ptr<const SlotLevelTable> Source;

  void Show(const ResultRecord& record);  // nothing without the source
};

/// A module with its level. It has an animator.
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

  void Build(const std::vector<UpgradeEntry>& items);  // by grade, then by kind
  void PlayReveal() { StartCoroutine(Reveal()); }

 private:
  Routine Reveal();
};

/// A number that is handed on to a row of stats.
class ValueRelay : public Behaviour {
 public:
  Ref<StatRow> Target;
  FIELDS(Behaviour, Target)
  std::int32_t Value = 0;

  void SetValue(std::int32_t value) { Target->Value = Value = value; }
};

/// The card of one player's result.
class IndexedInfoRow : public Behaviour, public IComponent {
 public:
  static inline PerRun<std::int32_t> SuppressExtra;  // above 0 no card shows its bonus

  Ref<NameIconView> NameIcons;
  Ref<StatTripleView> Headline;
  Ref<StatRowsPanel> Highlights;
  Ref<ChartPair> Charts;
  Ref<ItemTileGrid> Tiles;
  Ref<StatRow> Extra;                     // the bonus
  std::vector<std::int32_t> PlaceValues;  // of that, by the card's index
  FIELDS(Behaviour, NameIcons, Headline, Highlights, Charts, Tiles, Extra, PlaceValues)

  static Ref<IndexedInfoRow> Build(GameObject& object);

  void SetSource(std::shared_ptr<const SlotLevelTable> table) { Charts->Source = std::move(table); }
  void Fill(const ResultRecord& record, const IdLookupTables& summary, std::uint8_t index);
};

}  // namespace game
