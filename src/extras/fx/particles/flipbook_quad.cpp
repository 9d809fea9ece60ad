/*
 * Shows one cell of a sprite sheet at a time by shifting and scaling the main texture of the
 * quad's material. The frame follows from the game time since Awake and not from a count of
 * updates, so a slow update skips cells instead of slowing the playback.
 */
#include "extras/fx/particles/flipbook_quad.h"

#include "services/loop/game_time.h"

namespace game {

REGISTER(FlipbookQuad);
REGISTER(ScaleFactorPair);

void FlipbookQuad::SetMaterial(const Ref<Material>& material) {
  SourceMaterial = material;
  DrawMaterial = New<Material>(material);
  // Makes the next update set the offset and scale of the new material even if the frame is the
  // same.
  LastFrame = -1;
}

void FlipbookQuad::Awake() {
  UseInstance = true;  // each quad shows its own frame, so it needs its own material
  CameraFacingQuad::Awake();
  StartTime = GameTime::Now().Seconds;
}

void FlipbookQuad::Update() {
  UseInstance = true;
  UpdateFrame();
  CameraFacingQuad::Update();
}

void FlipbookQuad::UpdateFrame() {
  if (Columns < 1 || Rows < 1) throw DivideByZeroError("a flipbook needs at least one row and column");
  const int count = FrameCount > 0 ? FrameCount : Columns * Rows;
  const float elapsed = GameTime::Now().Seconds - StartTime;
  int frame = TruncToInt32(elapsed * static_cast<float>(FramesPerSecond));
  frame = Loop ? frame % count : std::min(frame, count - 1);
  if (frame == LastFrame) return;
  const Vector2 cell(1 / static_cast<float>(Columns), 1 / static_cast<float>(Rows));
  const auto column = static_cast<float>(frame % Columns), row = static_cast<float>(frame / Columns);
  // Offsets count from the bottom of the texture: on a sheet of 4 x 4 cells, frame 5 is column 1
  // of row 1 and gets the offset (0.25, 0.5).
  DrawMaterial->SetMainTextureOffset({column * cell.X, 1 - cell.Y - row * cell.Y});
  DrawMaterial->SetMainTextureScale(cell);
  LastFrame = frame;
}

}  // namespace game
