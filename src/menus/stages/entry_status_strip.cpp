/*
 * Rebuilds a strip of status icons from a list of ids, looking up each id to choose its prefab.
 */
#include "menus/stages/entry_status_strip.h"

#include <algorithm>

#include "services/scene/scene_object_util.h"

namespace game {

// With 3 slots and two ids, one of them unknown, the strip gets one icon and two placeholders.
// More known ids than slots are still shown.
void EntryStatusStrip::Fill(int slots, const std::vector<ListEntryState>& entries,
                            const std::vector<std::int64_t>& ids) {
  Clear();
  int used = 0;
  for (std::int64_t id : ids) {
    const auto entry = std::ranges::find(entries, id, &ListEntryState::EntryId);
    if (entry == entries.end()) continue;
    AddIcon(entry->IsNotable() ? NotablePrefab : NormalPrefab);
    ++used;
  }
  for (; used < slots; ++used) AddIcon(PlaceholderPrefab);
}

void EntryStatusStrip::AddIcon(const Ref<GameObject>& prefab) { Instantiate(prefab, GetTransform()); }
void EntryStatusStrip::Clear() { SceneObjectUtil::DestroyChildren(GetTransform()); }

}  // namespace game
