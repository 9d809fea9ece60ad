/*
 * Stretches a line to its end point each frame and moves the texture along it, on a material copy
 * made in Awake so that other lines keep theirs.
 */
#include "extras/fx/beams/line_texture_scroller.h"

#include "platform/graphics/material.h"

namespace game {

REGISTER(LineTextureScroller);

void LineTextureScroller::Awake() {
  Line = GetComponent<LineRenderer>();
  Line->SetMaterial(Instantiate(Line->Material()));
}

void LineTextureScroller::Update() {
  Line->SetPosition(1, EndPoint);
  Material& material = *Line->SharedMaterial();
  const Vector2 offset = material.MainTextureOffset();
  // Keeps the pattern's size constant: 60 metres at 30 per repeat show it twice.
  material.SetMainTextureScale({EndPoint.Magnitude() / RepeatLength, material.MainTextureScale().Y});
  // Wrapping at 1 looks seamless on a repeating texture and keeps the offset small enough to stay
  // precise.
  material.SetMainTextureOffset({std::fmod(Time::DeltaTime() * ScrollRate + offset.X, 1.0f), offset.Y});
}

}  // namespace game
