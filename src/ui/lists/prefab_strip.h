#pragma once

#include "framework/component.h"
#include "platform/core/behaviour.h"
#include "platform/core/game_object.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/rect_transform.h"

namespace game {

/// A container for copies of prefabs.
class PrefabStrip : public Behaviour, public IComponent {
 public:
  std::vector<Ref<GameObject>> Prefabs;
  Ref<Transform> Template;  // a child that stays
  Ref<RectTransform> Container;
  FIELDS(Behaviour, Prefabs, Template, Container)

  void AddFromPrefab(const Ref<GameObject>& prefab) const { Instantiate(prefab, Container); }
  void ClearExceptTemplate() const;
  void RequestRebuild() const { LayoutRebuilder::MarkLayoutForRebuild(Container); }

  template <class T>
  void HideAll() const {  // everything that is a T
    for (const Ref<T>& item : Container->GetComponentsInChildren<T>(true)) item->GetGameObject()->SetActive(false);
    RequestRebuild();
  }
};

}  // namespace game
