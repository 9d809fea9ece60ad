#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_source.h"
#include "platform/graphics/camera_listener.h"
#include "platform/graphics/light.h"
#include "platform/graphics/material.h"

namespace game {

/// A lamp with a loose contact: steady for a while, then dim a few times.
class LightFlicker : public Behaviour {
 public:
  Ref<platform::Light> Light;    // none: the one beside it
  Vector2 PauseRange = {4, 11};  // seconds, from and to
  Vector2 BurstRange = {2, 6};   // dim moments
  Vector2 ShortRange = {0.03f, 0.14f};
  float LongDimChance = 0.35f;  // of the last one
  Vector2 LongDimRange = {0.6f, 1.8f};
  float DimFactor = 0.04f;
  FIELDS(Behaviour, Light, PauseRange, BurstRange, ShortRange, LongDimChance, LongDimRange, DimFactor)
  float BaseIntensity = 0, NextTime = 0;
  int FlickersLeft = 0;
  bool Dimmed = false;

  void Awake() override;
  void OnEnable() override;
  void Update() override;
  void OnDisable() override;

 private:
  Vector2 NextInterval();
};

/// Turns its object to the camera.
class LookAtCamera : public Behaviour {
 public:
  Ref<Transform> Target;  // none: the main camera
  bool YawOnly = false;
  FIELDS(Behaviour, Target, YawOnly)

  void Update() override;
};

/// On a camera: takes its picture through a shader.
class MaterialPassEffect : public Behaviour, public ImageEffect {
 public:
  Ref<platform::Shader> Shader;
  FIELDS(Behaviour, Shader)
  Ref<platform::Material> Material;

  void Awake() override { Material = New<platform::Material>(Shader); }
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
};

/// Two objects of which one shows.
struct ObjectPairToggle {
  Ref<Component> First;
  Ref<GameObject> Second;
  RECORD(First, Second)

  void ShowFirst() const { Show(true); }
  void ShowSecond() const { Show(false); }

 private:
  void Show(bool first) const;
};

/// Starts a sound that does not play yet, as its object wakes or before its first frame.
class AudioStartOnce : public Behaviour {
 public:
  Ref<AudioSource> Source;
  bool UseSecondEntry = false;
  FIELDS(Behaviour, Source, UseSecondEntry)

  void Awake() override { PlayIf(!UseSecondEntry); }
  void Start() override { PlayIf(UseSecondEntry); }

 private:
  void PlayIf(bool isItsTurn) const;
};

}  // namespace game
