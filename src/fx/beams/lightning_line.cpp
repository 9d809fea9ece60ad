/*
 * Draws a jagged bolt between two anchors and replaces it with a new random one at a fixed
 * interval. When the countdown in Update ends, Rebuild finds the ends, GeneratePoints fills the
 * line between them, and NextFrame picks a tile of the texture. Pausing stops the countdown, and
 * the last bolt stays as it is.
 */
#include "fx/beams/lightning_line.h"

#include "platform/graphics/line_renderer.h"
#include "platform/graphics/material.h"

namespace game {

REGISTER(LightningLine);

void LightningLine::Awake() { line = GetComponent<LineRenderer>(); }

/// Hides the last bolt.
void LightningLine::OnEnable() {
  if (!Paused && line) line->SetPositionCount(0);  // `line` is null until a renderer is added
  timer = 0;
}

void LightningLine::Update() {
  if (Paused) return;
  timer -= Time::DeltaTime();
  if (timer > 0) return;
  timer = RefreshInterval;
  Rebuild();
}

void LightningLine::Rebuild() {
  if (!line) Awake();
  GeneratePoints(AnchorPosition(StartAnchor, StartOffset), AnchorPosition(EndAnchor, EndOffset));
  NextFrame();
}
Vector3 LightningLine::AnchorPosition(const Ref<GameObject>& anchor, const Vector3& offset) const {
  // The offset is in world axes from an anchor, but in this object's local space without one.
  return anchor ? anchor->GetTransform()->Position() + offset : GetTransform()->TransformPoint(offset);
}

/// Moves the middle of the line sideways, then the middles of its halves by half as much, and so on.
void LightningLine::GeneratePoints(const Vector3& start, const Vector3& end) {
  const int count = 1 << std::clamp(Subdivisions, 0, 8);
  points.resize(count + 1);
  points[0] = start;
  points[count] = end;
  float reach = (end - start).Magnitude() * Jitter;
  // With 2 subdivisions, a length of 10 and a Jitter of 0.2, the first pass moves point 2 by up to
  // 2, and the second moves points 1 and 3 by up to 1. Each pass reads the points that the passes
  // before it have set.
  for (int stretch = count; stretch >= 2; stretch /= 2, reach /= 2) {
    for (int i = 0; i < count; i += stretch) {
      const Vector3 &a = points[i], &b = points[i + stretch];
      points[i + stretch / 2] = (a + b) / 2 + RandomPerpendicular(b - a) * reach;
    }
  }
  line->SetPositionCount(count + 1);
  line->SetPositions(points);
}
Vector3 LightningLine::RandomPerpendicular(const Vector3& direction) {
  const Vector3 aside = Vector3::Cross(direction, Random::OnUnitSphere()).Normalized();
  return aside * Random::Value();
}

void LightningLine::NextFrame() {
  const int rows = std::max(TileRows, 1), columns = std::max(TileColumns, 1), count = rows * columns;
  if (count == 1 || FrameMode == None) return;
  frame = PickTile(count);
  const Vector2 size(1.0f / static_cast<float>(columns), 1.0f / static_cast<float>(rows));
  // With 4 columns and 2 rows, tile 6 is in column 2 and row 1, so the offset is (0.5, 0.5).
  const Vector2 place(static_cast<float>(frame % columns), static_cast<float>(frame / columns));
  line->Material()->SetMainTextureScale(size);
  line->Material()->SetMainTextureOffset(place * size);
}
int LightningLine::PickTile(int count) {
  if (FrameMode == RandomTile) return Random::Range(0, count);
  if (FrameMode == NextTile) return (frame + 1) % count;
  // Runs back and forth: with 4 tiles and steps of 1, tile 3 is followed by 2, and 0 by 1. The
  // clamp matters when the number of tiles has shrunk.
  if (frame + step < 0 || frame + step >= count) step = -step;
  return std::clamp(frame + step, 0, count - 1);
}

}  // namespace game
