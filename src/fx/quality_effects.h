#pragma once

#include "platform/core/behaviour.h"
#include "render/postfx/post_fx_profile.h"

namespace game {

// What the quality of the graphics changes when a scene starts.

class QualityLevelObject : public Behaviour {
 public:
  int HideAtOrBelow = 0;  // level
  FIELDS(Behaviour, HideAtOrBelow)
  void Start() override;
};

/// Fewer particles below it, but never none where there were some.
class ParticleQualityScaler : public Behaviour {
 public:
  std::vector<float> Scales;  // by the option
  FIELDS(Behaviour, Scales)
  void Start() override;
};

/// Switches the effects of the camera on its object: by the level, or by what the player has chosen.
class QualityCameraEffects : public Behaviour {
 public:
  Ref<Behaviour> BehaviourA, BehaviourB, BehaviourC;
  FIELDS(Behaviour, BehaviourA, BehaviourB, BehaviourC)

  Ref<PostFxProfile> Profile;  // its own
  bool LowQuality = false;

  void Start() override;

 private:
  void ApplyOptions(const struct GameSettings& options, int level);
  void ApplyLevel(int level);
  void SetAntiAlias(bool on, int level);
  void Switch(int model, bool on) { Profile->Model(model).SetEnabled(on); }
};

}  // namespace game
