#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

class NumberSpriteView;

/// On vehicles: appears above them while they have a BadgeValueComponent, and shows its number.
class AttachedEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> EffectPrefab;  // with an EffectFadeHub, which knows its lifetime
  float FollowUpDelay = 0;       // seconds until the value goes
  FIELDS(Behaviour, EffectPrefab, FollowUpDelay)
};
struct BadgeValueComponent : PlainComponent, SharedMarker {
  int BadgeValue = 0;
  FIELDS(PlainComponent, BadgeValue)
};

/// Wants to know the upright object that carries the effect.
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

/// Carries an effect, and goes when the effect has gone back to its pool.
class UprightEffectHolder : public Behaviour {
 public:
  void Update() override {
    if (GetTransform()->ChildCount() == 0) Destroy(GetGameObject());
  }
};

}  // namespace game
