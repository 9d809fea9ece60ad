#pragma once

#include "framework/framework.h"
#include "platform/core/curves.h"
#include "platform/graphics/line_renderer.h"
#include "platform/graphics/material.h"

namespace game {

/// One line of a beam. Its widths and colours change over the beam's period.
struct BeamLayer {
  Ref<LineRenderer> Line;
  AnimationCurve WidthA, WidthB;  // widths at the start and at the end
  Gradient ColourA, ColourB;
  float TextureLength = 0;     // metres that one repetition covers
  AnimationCurve ScrollSpeed;  // repetitions per second, over the seconds of the period
  bool StretchTexture = false;
  RECORD(Line, WidthA, WidthB, ColourA, ColourB, TextureLength, ScrollSpeed, StretchTexture)
};

/// A beam of several lines on top of each other, with the same points.
class LayeredLineBeam : public Behaviour {
 public:
  std::vector<BeamLayer> Layers;
  float Period = 0;      // seconds
  bool Reverse = false;  // exchanges start and end
  FIELDS(Behaviour, Layers, Period, Reverse)
  std::vector<Ref<Material>> LayerMaterials;
  float Clock = 0;                   // seconds into the period
  std::vector<float> TextureScales;  // for stretched layers: repetitions along the beam

  void Awake() override { TextureScales.assign(Layers.size(), 0); }
  void Update() override;

  /// `offsets` has the texture repetitions before the start, one for each layer. With the `TextureScales` of the beam
  /// before this one, the texture continues seamlessly.
  void Init(const std::vector<float>& offsets, const std::vector<Vector3>& points);
  void Restart() { Clock = 0; }
};

}  // namespace game
