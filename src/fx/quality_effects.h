#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "render/postfx/post_fx_profile.h"

namespace game {

// The behaviours in this file adapt a scene to the graphics quality when the scene starts.

/// An object that is hidden at low quality levels.
class QualityLevelObject : public Behaviour {
 public:
  int HideAtOrBelow = 0;  // highest quality level without the object
  FIELDS(Behaviour, HideAtOrBelow)
  void Awake() override;  // before other behaviours of the object start
};

/// Reduces the number of particles below its object, but never to zero.
class ParticleQualityScaler : public Behaviour {
 public:
  std::vector<float> Scales;  // factors, indexed by the player's option
  FIELDS(Behaviour, Scales)
  void Awake() override;  // changes the particle systems before they start
};

/// Enables the effects of the camera on the same object, depending on the quality level or on the player's own choice.
class QualityCameraEffects : public Behaviour {
 public:
  Ref<Behaviour> BehaviourA, BehaviourB, BehaviourC;
  FIELDS(Behaviour, BehaviourA, BehaviourB, BehaviourC)

  Ref<PostFxProfile> Profile;  // a copy for this camera
  bool LowQuality = false;

  void Start() override;

 private:
  void ApplyOptions(const class GameSettings& options, int level);
  void ApplyLevel(int level);
  void SetAntiAlias(bool on, int level);
  void Switch(int model, bool on) { Profile->Model(model).SetEnabled(on); }
};

/// At one quality level: sets the depth textures of the main camera, and enables some behaviours.
class QualityDepthTextureSwitch : public Behaviour {
 public:
  int QualityLevel = 0;
  int DepthTextureMode = 0;  // bits of DepthTexture
  std::vector<Ref<Behaviour>> Behaviours;
  FIELDS(Behaviour, QualityLevel, DepthTextureMode, Behaviours)

  void Start() override;
};

/// Shows objects from the third quality level on.
class QualityObjectSwitch : public Behaviour {
 public:
  std::vector<Ref<GameObject>> Objects;
  FIELDS(Behaviour, Objects)
  void Start() override;
};

}  // namespace game
