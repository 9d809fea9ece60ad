/*
 * Rewrites the keys of stored item lists in place when an IdRemap event arrives. The handler
 * visits the entities with either kind of list, whichever entity the event is on.
 */
#include "extras/menus/items/item_key_remap.h"

#include "framework/system.h"

namespace game {

REGISTER(IdRemap);
REGISTER(PendingItemList);
REGISTER(ItemListPair);

namespace {

class ItemKeyRemapSystem : public EntityLookup {
 public:
  ItemKeyRemapSystem() { On<&ItemKeyRemapSystem::RemapIds>(); }

  void RemapIds(IdRemap& remap, Node&, All<NodeList<NodeWith<PendingItemList>>> lists,
                All<NodeList<NodeWith<ItemListPair>>> pairs) {
    for (auto& list : lists) Remap(list.Its->Entries, remap.PrimaryMap, remap.SecondaryMap);
    for (auto& pair : pairs) {
      Remap(pair.Its->First, remap.PrimaryMap, {});
      Remap(pair.Its->Second, remap.PrimaryMap, remap.SecondaryMap);
    }
  }

 private:
  using KeyMap = OrderedMap<EntityId, EntityId>;

  // A key that the map lacks stays as it is. Keys are looked up once, so replacements do not
  // chain: with 1 to 2 and 2 to 3, key 1 becomes 2.
  static void Remap(std::vector<ItemKeyEntry>& entries, const KeyMap& primary, const KeyMap& secondary) {
    for (ItemKeyEntry& entry : entries) {
      if (auto* key = primary.Find(entry.PrimaryKey)) entry.PrimaryKey = *key;
      if (auto* key = entry.SecondaryKey ? secondary.Find(*entry.SecondaryKey) : nullptr) entry.SecondaryKey = *key;
    }
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ItemKeyRemapSystem);

}  // namespace
}  // namespace game
