#pragma once

#include "framework/framework.h"
#include "platform/core/curves.h"
#include "platform/graphics/line_renderer.h"
#include "platform/graphics/material.h"

namespace game {

/// One line of a beam. Its widths and colours change over the beam's period.
struct BeamLayer {
  Ref<LineRenderer> Line;
  AnimationCurve WidthA, WidthB;  // at the start and at the end
  Gradient ColourA, ColourB;
  float TextureLength = 0;     // metres that one repeat covers
  AnimationCurve ScrollSpeed;  // repeats per second, by the seconds of the period
  bool StretchTexture = false;
  RECORD(Line, WidthA, WidthB, ColourA, ColourB, TextureLength, ScrollSpeed, StretchTexture)
};

/// Several lines upon each other along the same points.
class LayeredLineBeam : public Behaviour {
 public:
  std::vector<BeamLayer> Layers;
  float Period = 0;      // seconds
  bool Reverse = false;  // start and end change places
  FIELDS(Behaviour, Layers, Period, Reverse)
  std::vector<Ref<Material>> LayerMaterials;
  float Clock = 0;                   // seconds into the period
  std::vector<float> TextureScales;  // repeats along the beam, of stretched layers

  void Awake() override { TextureScales.assign(Layers.size(), 0); }
  void Update() override;

  /// The offsets are repeats that came before: with those of another beam the texture goes on from there.
  void Init(const std::vector<float>& offsets, const std::vector<Vector3>& points);
  void Restart() { Clock = 0; }
};

}  // namespace game
