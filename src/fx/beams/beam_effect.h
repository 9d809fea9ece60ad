#pragma once

#include "fx/beams/camera_facing_quad.h"
#include "platform/graphics/line_renderer.h"
#include "platform/graphics/texture.h"

namespace game {

// On the four lines of a beam's prefab: two lines draw the first part of the beam, the other two draw the rest.
struct StartLineMarker : Behaviour {};
struct BodyLineMarker : Behaviour {};

enum class BeamEffectState { FadingIn, FadingOut, Releasing, Steady };
NAMES(BeamEffectState, FadingIn, FadingOut, Releasing, Steady)

/// A beam from a muzzle to the point that it hits, with a spot at its end.
class BeamEffect : public Behaviour {
 public:
  float FadeInTime = 3, FadeOutTime = 0.2f;           // seconds
  float TilingFactor = 5;                             // length of the texture, relative to its width
  float LineWidth = 0.05f;                            // all lengths are in metres
  float StartGap = 6;                                 // distance from the muzzle to the first line
  float StartLength = 1;                              // length of the first line
  float WobbleSpeedA = 0.05f, WobbleSpeedB = 0.075f;  // radians per second
  float WobbleAmplitude = 3;
  FIELDS(Behaviour, FadeInTime, FadeOutTime, TilingFactor, LineWidth, StartGap, StartLength, WobbleSpeedA, WobbleSpeedB,
         WobbleAmplitude)
  Ref<CameraFacingQuad> EndSpot;
  std::vector<Ref<LineRenderer>> StartLines, BodyLines;
  BeamEffectState State = BeamEffectState::Steady;
  float Timer = 0;  // seconds since the current fade started
  float StartAlpha = 0, Alpha = 0;
  float TexelScale = 1;  // length of one texture in metres
  float WobblePhaseA = 0, WobblePhaseB = 0;
  Ref<Texture2D> LineTexture;
  Ref<Camera> CachedCamera;

  void Awake() override;  // call it again after changing the beam
  void Update() override;

  void Show();
  void Hide();
  void Release();                     // fades out, then destroys the object
  void SetColor(const Color& color);  // does not change the alpha
  void SetAlpha(float alpha);
  void SetEndpoints(const Vector3& start, const Vector3& end, bool linesVisible, bool spotVisible);
  const Ref<Camera>& MainCamera();

 private:
  using Materials = std::array<Ref<Material>, 5>;
  Materials AllMaterials() const;
  std::array<Ref<LineRenderer>, 4> AllLines() const;
  static void SetAlphaOnAll(const Materials& materials, float alpha);
  template <class Marker>
  void CollectLines(std::vector<Ref<LineRenderer>>& lines) const;
  void Enter(BeamEffectState state);
  void SetPartsEnabled(bool lines, bool spot);
  void Wobble(float& phase, float speed, int line);
  void FadeInStep();
  void FadeOutStep(bool destroyAtEnd);
};

}  // namespace game
