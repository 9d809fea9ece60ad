#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "render/postfx/post_fx_profile.h"

namespace game {

// What the quality of the graphics changes when a scene starts.

/// An object that low levels do not show.
class QualityLevelObject : public Behaviour {
 public:
  int HideAtOrBelow = 0;  // level
  FIELDS(Behaviour, HideAtOrBelow)
  void Awake() override;  // before those beside it do anything
};

/// Fewer particles below it, but never none where there were some.
class ParticleQualityScaler : public Behaviour {
 public:
  std::vector<float> Scales;  // by the option
  FIELDS(Behaviour, Scales)
  void Awake() override;  // before the first burst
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
  void ApplyOptions(const class GameSettings& options, int level);
  void ApplyLevel(int level);
  void SetAntiAlias(bool on, int level);
  void Switch(int model, bool on) { Profile->Model(model).SetEnabled(on); }
};

/// At one level of the graphics quality the main camera has these depth textures, and these behaviours run.
class QualityDepthTextureSwitch : public Behaviour {
 public:
  int QualityLevel = 0;
  int DepthTextureMode = 0;  // bits of DepthTexture
  std::vector<Ref<Behaviour>> Behaviours;
  FIELDS(Behaviour, QualityLevel, DepthTextureMode, Behaviours)

  void Start() override;
};

/// Shown from the third quality level on.
class QualityObjectSwitch : public Behaviour {
 public:
  std::vector<Ref<GameObject>> Objects;
  FIELDS(Behaviour, Objects)
  void Start() override;
};

}  // namespace game
