#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

class NumberSpriteView;

/// On vehicles: an effect above them that shows the number of their BadgeValueComponent.
class AttachedEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> EffectPrefab;  // has an EffectFadeHub with its lifetime
  float FollowUpDelay = 0;       // seconds until the BadgeValueComponent is removed
  FIELDS(Behaviour, EffectPrefab, FollowUpDelay)
};
struct BadgeValueComponent : PlainComponent, SharedMarker {
  int BadgeValue = 0;
  FIELDS(PlainComponent, BadgeValue)
};

/// On objects of a badge: `Anchor` is set to the upright object that carries the badge.
class EffectAnchorUser : public Behaviour {
 public:
  Ref<Transform> Anchor;
  FIELDS(Behaviour, Anchor)
};
class BadgeLink : public Behaviour {
 public:
  Ref<NumberSpriteView> Badge;
  FIELDS(Behaviour, Badge)
};

/// Carries an effect. Destroys its object when the effect has returned to its pool.
class UprightEffectHolder : public Behaviour {
 public:
  void Update() override {
    if (GetTransform()->ChildCount() == 0) Destroy(GetGameObject());
  }
};

}  // namespace game
