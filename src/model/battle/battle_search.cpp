/*
 * Registers the components and events of the battle search that carry SharedMarker, and the
 * search's group. Types without that marker, such as EntrySelectionEvent and ChosenValueComponent,
 * are absent from the list. A new type with SharedMarker in the header needs its own line here to
 * be registered like the others.
 */
#include "model/battle/battle_search.h"

namespace game {

REGISTER(SourceLevelComponent);
REGISTER(SourceBalanceComponent);
REGISTER(SourceModeComponent);
REGISTER(OfflineComponent);
REGISTER(EntryRangeComponent);
REGISTER(EntryThresholdComponent);
REGISTER(EntryOrderComponent);
REGISTER(LevelRangesComponent);
REGISTER(LockedMarkerComponent);
REGISTER(UnlockedMarkerComponent);
REGISTER(PickBlockedComponent);
REGISTER(PickedComponent);
REGISTER(EntryActivatedEvent);
REGISTER(SearchComponent);
REGISTER(SearchGroupComponent);
REGISTER(SearchSizeComponent);
REGISTER(SearchMemberMarker);
REGISTER(ProgressTimerComponent);
REGISTER(CooldownComponent);
REGISTER(ProgressAltMarker);
REGISTER(ProgressSecondMarker);
REGISTER(ProgressReadyMarker);
REGISTER(ProgressItemsList);
REGISTER(ProgressItemsDoneMarker);
REGISTER(ChoiceValueEvent);
REGISTER(ChoiceMarkEvent);
REGISTER(ChoiceClearEvent);
REGISTER(CancelSearchEvent);
REGISTER(SearchReadyEvent);

}  // namespace game
