#pragma once

#include "framework/event.h"
#include "model/items/item_events.h"
#include "services/loop/game_time.h"
#include "ui/lists/tab_strip.h"

namespace platform {
class Graphic;
}

namespace game {

// On an entry of the track, together with `ItemTextComponent` and `ItemIconComponent`.
struct TrackEntryComponent : PlainComponent, SharedMarker {
  std::int32_t Order = 0;  // starts at 0
  double Threshold = 0;
  EntityId RewardId = 0;  // id of a market item
  FIELDS(PlainComponent, Order, Threshold, RewardId)
};
struct TrackSubEntriesComponent : PlainComponent, SharedMarker {
  std::vector<std::vector<RewardItem>> SubEntries;
  FIELDS(PlainComponent, SubEntries)
};

/// On the user: the user's progress on the track.
struct TrackProgressComponent : PlainComponent, SharedMarker {
  EntityId CurrentEntry = 0;
  double Progress = 0;
  std::int64_t Level = 0;
  FIELDS(PlainComponent, CurrentEntry, Progress, Level)
};
struct TrackEndComponent : PlainComponent, SharedMarker {
  GameTime End;
  FIELDS(PlainComponent, End)
};

/// To any entry: requests the entry with `Order`.
struct TrackEntryQuery : EcsEvent {
  std::int32_t Order = 0;
  std::shared_ptr<IEntity> Entry;  // set by the handler; null if there is no such entry
};

class IconTextRow : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Icon, Text)

  void SetIcon(std::string_view key);
};

class IconTextList : public Behaviour {
 public:
  Ref<IconTextRow> RowPrefab;
  FIELDS(Behaviour, RowPrefab)

  Ref<IconTextRow> AddEntry(std::string_view text, std::string_view iconKey);
  void Clear();
};

/// Shows a track of rewards that ends at a fixed time: the items of each entry, and the player's progress.
class CountdownListView : public Behaviour, public IComponent {
 public:
  Ref<Graphic> CurrentMarker;
  Ref<IconTextList> ItemList, SubItemList;
  Ref<Text> StatusText, CountdownText, LevelCaption;
  LocalizedKey LastEntryProgressFormat{"track.points"}, LastEntryCounterFormat{"track.place"},
      NextEntryFormat{"track.next"}, RemainingFormat{"track.remaining"}, NextEntrySuffix{"track.league"};
  LocalizedKey CountdownPrefix{"track.ends"}, DaysUnit{"track.days"}, HoursUnit{"track.hours"},
      MinutesUnit{"track.minutes"}, SecondsUnit{"track.seconds"};
  LocalizedKey LevelFormat{"track.level"}, LevelSuffix{"track.beginner"};
  // `SubEntrySelector` has a TabButton for each sub-entry, the last one first.
  Ref<GameObject> SubItemsPanel, SubEntrySelector;
  FIELDS(Behaviour, CurrentMarker, ItemList, SubItemList, StatusText, CountdownText, LevelCaption,
         LastEntryProgressFormat, LastEntryCounterFormat, NextEntryFormat, RemainingFormat, NextEntrySuffix,
         CountdownPrefix, DaysUnit, HoursUnit, MinutesUnit, SecondsUnit, LevelFormat, LevelSuffix, SubItemsPanel,
         SubEntrySelector)
  std::int64_t Level = 0;
  int EntryCount = 0, CounterValue = 0, SubEntryIndex = 0;

  static Ref<CountdownListView> Build(GameObject& object);

  Ref<TabStrip> Strip();
  void Clear();
  void SelectTabFor(std::shared_ptr<IEntity> current, double playerProgress);
  /// Sets a new threshold for an entry. It has no effect if it is lower than the entry's own threshold.
  void SetThreshold(EntityId entry, double value) { thresholds[entry] = value; }
  void RefreshStatus();
  void SelectSubEntry(int index);

  std::string RemainingText(GameTime end) const;
  void UpdateCountdown(GameTime end);

  void OnDestroy() override { DetachFromStrip(); }

 private:
  void DetachFromStrip();
  void OnTabSelected(const Ref<TabView>& tab);
  double ValueFor(const IEntity& entry) const;
  std::string StatusOf(IEntity& entry) const;
  void ShowStatus(IEntity& entry);
  void ShowItems(const IEntity& entry);
  void ShowSubEntries(const IEntity& entry);
  void ActivateSubEntryToggle(int index);

  Ref<TabStrip> tabStrip;
  std::shared_ptr<IEntity> currentEntry;
  double progress = 0;
  OrderedMap<EntityId, double> thresholds;
};

}  // namespace game
