/*
 * Hides the heading of a group without entries, and empties the group for reuse.
 */
#include "extras/ui/lists/entry_group_label.h"

#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "model/user/user_components.h"

namespace game {

PerRun<Ref<EntryGroupLabel>> EntryGroupLabel::Shared;

void EntryGroupLabel::Refresh() {
  LocalizedTextSource::Refresh();
  // A count above 0 does not show the object again here.
  if (Count == 0) GetGameObject()->SetActive(false);
}

void EntryGroupLabel::Clear() {
  // The objects stay in Entries, merely deactivated, while the map and the count are emptied.
  for (auto& entry : Entries) entry->SetActive(false);
  EntriesById.clear();
  Count = 0;
  GetGameObject()->SetActive(false);
}

std::string EntryGroupLabel::TextForEntity(EntityId id) {
  return PartOf<NameTextComponent>(EntityLookup::GetEntityById(id)).Text;
}

}  // namespace game
