#pragma once

#include "framework/entity.h"

namespace game {

/// A list of popups about entities.
class HoverListPanel : public Behaviour, public IComponent {
 public:
  Ref<GameObject> EntryPrefab;
  Ref<Transform> Container;
  FIELDS(Behaviour, EntryPrefab, Container)

  void AddEntry(EntityId key, std::string_view name, std::string_view iconKey, int icon);  // once for each key
  void RemoveEntry(EntityId key);
  void Clear();

 private:
  Ref<GameObject> FindEntry(EntityId key) const;
};

}  // namespace game
