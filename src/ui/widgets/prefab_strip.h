#pragma once

#include "framework/component.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/rect_transform.h"

namespace game {

/// A container for copies of prefabs.
class PrefabStrip : public Behaviour, public IComponent {
 public:
  Ref<RectTransform> Container;
  FIELDS(Behaviour, Container)

  void RequestRebuild() const { LayoutRebuilder::MarkLayoutForRebuild(Container); }
  template <class T>
  void HideAll() const {  // everything that is a T
    for (const Ref<T>& item : Container->GetComponentsInChildren<T>(true)) item->GetGameObject()->SetActive(false);
    RequestRebuild();
  }
};

}  // namespace game
