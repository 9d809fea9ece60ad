#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "fx/beams/effect_companion.h"
#include "platform/core/curves.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/light.h"
#include "platform/graphics/line_renderer.h"
#include "platform/graphics/particles.h"

namespace game {

/// The continuous stream between a weapon and its target: wandering, rippling lines with particles at both ends.
/// Forwards it flows to the target, in reverse to the muzzle.
class ArcShotEffect : public Behaviour {
 public:
  using Particles = Ref<ParticleSystem>;
  using Materials = std::vector<Ref<Material>>;

  Particles SideA, SideB;  // each has a renderer, a light and an EffectCompanion
  std::vector<Ref<LineRenderer>> Lines;
  Ref<GameObject> Lightning;  // shown together with the lines; can be null
  Ref<Material> ForwardParticleMaterial, ForwardLineMaterial;
  Ref<Material> ReverseParticleMaterial, ReverseLineMaterial;
  int NoisePeriods = 5;
  float NoiseAmplitudeMin = 0.05f, NoiseAmplitudeMax = 0.1f;  // all lengths are in metres
  float EndCameraPull = 0.5f;                                 // moves the particles at the end towards the camera
  float SpeedScale = 1;
  std::vector<float> TextureLengths;  // one for each line
  std::vector<float> ScrollSpeeds;    // textures per second, for each line
  float SegmentLength = 0.5f;         // distance between two points of a line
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
  Side Start, End;                // A and B, ordered by the direction of the stream
  float Direction = 1;            // 1 forward, -1 in reverse
  std::array<Vector3, 3> Points;  // start, middle, end
  AnimationCurve NoiseCurve;
  Materials ForwardLineMaterials, ReverseLineMaterials;
  Vector3 SmoothedEnd;  // in the target's local space
  Ref<Camera> CachedCamera;

  void Init();  // call it once after creating the effect
  void Update() override;
  void ShowForward() { Show(true); }
  void ShowReverse() { Show(false); }
  void HideAll();
  void HideEnd();  // the effect at the muzzle continues
  void PlayStart() { Start.Play(); }
  void SetForward();
  void SetReverse();

  /// `aimPoint` is in the target's local space. `speeds` (m/s) and `radii` have values for the start, the middle and
  /// the end. The values for the start are not used.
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

/// On the turrets of weapons that fire a continuous stream.
class ArcShotEffectHolder : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
  Ref<ArcShotEffect> Instance;
};

/// To the weapon and its target: updates the stream towards the aim point.
struct ArcUpdateEvent : EcsEvent {
  std::array<float, 3> Speeds = {}, JitterRadii = {};
};
/// To the weapon, its side and its target: a stream starts.
struct ArcStartEvent : EcsEvent {};

// On the weapon: the direction of its stream.
struct ArcReverseMarker : PlainComponent {};
struct ArcForwardMarker : PlainComponent {};

}  // namespace game
