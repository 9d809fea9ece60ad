#pragma once

#include "framework/framework.h"
#include "platform/ui/ui_behaviour.h"

namespace game {

/// Places decorations at random positions of the upper and lower edge of its rectangle.
class EdgeDecorationSpawner : public UIBehaviour {
 public:
  std::vector<Ref<GameObject>> Prefabs;
  FIELDS(UIBehaviour, Prefabs)

  void Reposition();  // call it when the width has changed
  void Start() override;
  void OnEnable() override;
  void OnRectTransformDimensionsChange() override { Reposition(); }

 private:
  struct Decoration {
    Ref<RectTransform> Place;
    float Share;  // position as a share of the width
  };
  void Respawn();
  void Spawn(bool isTop);
  int DrawPrefab() const;
  std::vector<Decoration> spawned;
  int lastIndex = -1;
  bool isStarted = false;
};

}  // namespace game
