#pragma once

#include "framework/component.h"

namespace game {

/// On an entity of the menu: how the effects of vehicle parts fade.
struct FadeSettings : PlainComponent {
  bool UseLightFade = false;
  FIELDS(PlainComponent, UseLightFade)
};

// What whoever puts a vehicle together asks of the effects on its parts.

class AttachedPrefabFadeEffect : public Behaviour {  // on hulls
 public:
  virtual void Init(const FadeSettings& settings) = 0;
};
class MaterialFadeEffect : public Behaviour {  // on turrets
 public:
  virtual void Init(const FadeSettings& settings) = 0;
};
class PairedPartSettings : public Behaviour {  // two sounds
 public:
  virtual void ApplyToBoth() = 0;
};

}  // namespace game
