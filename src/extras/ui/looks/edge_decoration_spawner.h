#pragma once

#include "framework/framework.h"
#include "platform/ui/ui_behaviour.h"

namespace game {

/// Puts decorations at random places of the upper and lower edge of its rectangle, or none.
class EdgeDecorationSpawner : public UIBehaviour {
 public:
  std::vector<Ref<GameObject>> Prefabs;
  FIELDS(UIBehaviour, Prefabs)

  void Reposition();  // for another width
  void Start() override;
  void OnEnable() override;
  void OnRectTransformDimensionsChange() override { Reposition(); }

 private:
  struct Decoration {
    Ref<RectTransform> Place;
    float Share;  // of the width
  };
  void Respawn();
  void Spawn(bool isTop);
  int DrawPrefab() const;
  std::vector<Decoration> spawned;
  int lastIndex = -1;
  bool isStarted = false;
};

}  // namespace game
