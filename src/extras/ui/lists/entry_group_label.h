#pragma once

#include "framework/entity.h"
#include "services/config/localized_text_source.h"

namespace game {

/// The heading of a group of entries. It is hidden while the group is empty.
class EntryGroupLabel : public LocalizedTextSource {
 public:
  std::vector<Ref<GameObject>> Entries;
  FIELDS(LocalizedTextSource, Entries)
  OrderedMap<EntityId, Ref<GameObject>> EntriesById;
  int Count = 0;
  static PerRun<Ref<EntryGroupLabel>> Shared;

  void Refresh() override;
  void Clear();
  static std::string TextForEntity(EntityId id);
};

}  // namespace game
