#pragma once

#include "framework/component.h"
#include "platform/core/behaviour.h"
#include "platform/core/game_object.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/rect_transform.h"

namespace game {

/// Fills a container with copies of prefabs.
class PrefabStrip : public Behaviour, public IComponent {
 public:
  std::vector<Ref<GameObject>> Prefabs;
  Ref<Transform> Template;  // child that is never removed
  Ref<RectTransform> Container;
  FIELDS(Behaviour, Prefabs, Template, Container)

  void AddFromPrefab(const Ref<GameObject>& prefab) const { Instantiate(prefab, Container); }
  void ClearExceptTemplate() const;
  void RequestRebuild() const { LayoutRebuilder::MarkLayoutForRebuild(Container); }

  template <class T>
  void HideAll() const {  // hides all objects that have a T
    for (const Ref<T>& item : Container->GetComponentsInChildren<T>(true)) item->GetGameObject()->SetActive(false);
    RequestRebuild();
  }
};

}  // namespace game
