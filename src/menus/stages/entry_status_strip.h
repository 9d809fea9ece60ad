#pragma once

#include "menus/stages/list_entry_state.h"

namespace game {

/// Shows one icon for each collected entry, followed by placeholders.
class EntryStatusStrip : public Behaviour {
 public:
  Ref<GameObject> PlaceholderPrefab, NormalPrefab, NotablePrefab;
  FIELDS(Behaviour, PlaceholderPrefab, NormalPrefab, NotablePrefab)

  /// Unknown ids are ignored.
  void Fill(int slots, const std::vector<ListEntryState>& entries, const std::vector<std::int64_t>& ids);
  void AddIcon(const Ref<GameObject>& prefab);
  void Clear();
};

}  // namespace game
