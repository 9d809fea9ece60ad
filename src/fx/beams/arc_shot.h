#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "fx/weapons/muzzle_effects.h"
#include "platform/core/curves.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/light.h"
#include "platform/graphics/line_renderer.h"
#include "platform/graphics/particles.h"

namespace game {

/// The stream of a weapon that goes on firing at one target: lines that wander and ripple, with particles at both ends.
/// Forward it runs to the target, in reverse to the muzzle.
class ArcShotEffect : public Behaviour {
 public:
  using Particles = Ref<ParticleSystem>;
  using Materials = std::vector<Ref<Material>>;

  Particles SideA, SideB;  // each with a renderer, a light and its companion
  std::vector<Ref<LineRenderer>> Lines;
  Ref<GameObject> Lightning;  // shows with them, if there is any
  Ref<Material> ForwardParticleMaterial, ForwardLineMaterial;
  Ref<Material> ReverseParticleMaterial, ReverseLineMaterial;
  int NoisePeriods = 5;
  float NoiseAmplitudeMin = 0.05f, NoiseAmplitudeMax = 0.1f;  // metres, as all lengths
  float EndCameraPull = 0.5f;                                 // of the particles at the end, towards the camera
  float SpeedScale = 1;
  std::vector<float> TextureLengths;  // of each line
  std::vector<float> ScrollSpeeds;    // of each line, textures per second
  float SegmentLength = 0.5f;         // between two points of a line
  float NoiseWaveLength = 5;
  float NoiseScrollSpeed = 0.5f;  // noise curves per second
  Color ReverseLightColor, ForwardLightColor;
  FIELDS(Behaviour, SideA, SideB, Lines, Lightning, ForwardParticleMaterial, ForwardLineMaterial,
         ReverseParticleMaterial, ReverseLineMaterial, NoisePeriods, NoiseAmplitudeMin, NoiseAmplitudeMax,
         EndCameraPull, SpeedScale, TextureLengths, ScrollSpeeds, SegmentLength, NoiseWaveLength, NoiseScrollSpeed,
         ReverseLightColor, ForwardLightColor)

  /// One end of the stream.
  struct Side {
    Particles System;
    Ref<Renderer> Look;
    Ref<Light> Lamp;
    Ref<EffectCompanion> Extra;

    void Play() const;
    void Stop() const;
  };
  Side A, B;
  Side Start, End;                // the same, by where they are now
  float Direction = 1;            // 1 forward, -1 in reverse
  std::array<Vector3, 3> Points;  // start, middle, end
  AnimationCurve NoiseCurve;
  Materials ForwardLineMaterials, ReverseLineMaterials;
  Vector3 SmoothedEnd;  // in the target's space
  Ref<Camera> CachedCamera;

  void Init();  // once, by whoever made it
  void Update() override;
  void ShowForward() { Show(true); }
  void ShowReverse() { Show(false); }
  void HideAll();
  void HideEnd();  // the muzzle goes on
  void PlayStart() { Start.Play(); }
  void SetForward();
  void SetReverse();

  /// The aim point is in the target's space. Speeds in m/s and radii: of the start, which has none, the middle and the
  /// end.
  void UpdateArc(const Ref<Transform>& target, const Vector3& aimPoint, const std::array<float, 3>& speeds,
                 const std::array<float, 3>& radii);

 private:
  static Side FindSide(const Particles& particles);
  void BuildNoiseCurve();
  void Show(bool forward);
  void Arrange(const Side& start, const Side& end, const Ref<Material>& particles, const Color& light,
               const Materials& lines);
  void PlaceEnds();
  void DrawLines();
  const Ref<Camera>& MainCamera();
};

/// On the turrets of such weapons.
class ArcShotEffectHolder : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
  Ref<ArcShotEffect> Instance;
};

/// To the weapon and its target: the stream goes on towards the aim point.
struct ArcUpdateEvent : EcsEvent {
  std::array<float, 3> Speeds = {}, JitterRadii = {};
};
/// To the weapon's side, the target and the weapon: a stream begins.
struct ArcStartEvent : EcsEvent {};

// On the weapon: which way its stream runs.
struct ArcReverseMarker : PlainComponent {};
struct ArcForwardMarker : PlainComponent {};

}  // namespace game
