#include "menus/stages/entry_status_strip.h"

#include "services/scene/scene_object_util.h"

namespace game {

const ListEntryState& EntryStatusStrip::FindEntry(const std::vector<ListEntryState>& entries, std::int64_t id) {
  for (const ListEntryState& entry : entries) {
    if (entry.EntryId == id) return entry;
  }
  throw InvalidOperationError(FormatText("there is no entry {0}", id));
}

void EntryStatusStrip::Fill(int slots, const std::vector<ListEntryState>& entries,
                            const std::vector<std::int64_t>& ids) {
  Clear();
  for (std::int64_t id : ids) AddIcon(FindEntry(entries, id).IsNotable() ? NotablePrefab : NormalPrefab);
  for (auto used = std::ssize(ids); used < slots; ++used) AddIcon(PlaceholderPrefab);
}

void EntryStatusStrip::AddIcon(const Ref<GameObject>& prefab) { Instantiate(prefab, GetTransform()); }
void EntryStatusStrip::Clear() { SceneObjectUtil::DestroyChildren(GetTransform()); }

}  // namespace game
