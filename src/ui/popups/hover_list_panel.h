#pragma once

#include "framework/entity.h"

namespace game {

/// Shows a list of entities. Each entry is a popup about its entity.
class HoverListPanel : public Behaviour, public IComponent {
 public:
  Ref<GameObject> EntryPrefab;
  Ref<Transform> Container;
  FIELDS(Behaviour, EntryPrefab, Container)

  /// Adds an entry unless the key has one already.
  void AddEntry(EntityId key, std::string_view name, std::string_view iconKey, int icon);
  void RemoveEntry(EntityId key);
  void Clear();

 private:
  Ref<GameObject> FindEntry(EntityId key) const;
};

}  // namespace game
