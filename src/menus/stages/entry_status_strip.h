#pragma once

#include "menus/stages/list_entry_state.h"

namespace game {

/// An icon for each of some entries, and empty places after them.
class EntryStatusStrip : public Behaviour {
 public:
  Ref<GameObject> PlaceholderPrefab, NormalPrefab, NotablePrefab;
  FIELDS(Behaviour, PlaceholderPrefab, NormalPrefab, NotablePrefab)

  /// Ids that no entry has are passed over.
  void Fill(int slots, const std::vector<ListEntryState>& entries, const std::vector<std::int64_t>& ids);
  void AddIcon(const Ref<GameObject>& prefab);
  void Clear();
};

}  // namespace game
