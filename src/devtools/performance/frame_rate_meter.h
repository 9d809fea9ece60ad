#pragma once

#include "framework/framework.h"
#include "platform/machine/input.h"
#include "platform/ui/gui.h"

namespace game {

/// Shows the frames per second in a small window that can be dragged.
class FrameRateMeter : public Behaviour, public GuiListener {
 public:
  KeyCode ToggleKey = KeyCode::F8;
  bool Visible = true;
  Rect WindowRect{10, 10, 75, 50};
  bool UseColor = true, Draggable = true;
  float UpdateInterval = 0.5f;  // seconds
  int Decimals = 1;
  bool SetsTargetFrameRate = false;
  int TargetFrameRate = 60;
  FIELDS(Behaviour, ToggleKey, Visible, WindowRect, UseColor, Draggable, UpdateInterval, Decimals, SetsTargetFrameRate,
         TargetFrameRate)

  float Accumulated = 0;  // the rates of the frames since the text was written
  int Frames = 0;
  float TimeLeft = 0;
  Color TextColor = Color::White;
  std::string Text;

  void Start() override;
  void Update() override;
  void OnGUI() override;
  void UpdateText();
  void Restart();  // seen, with a fresh measurement

 private:
  void DrawWindow();

  std::optional<GuiStyle> style;
};

/// The duration of a frame, without the hitches.
class FrameTimeSmoother {
 public:
  static constexpr float MinDelta = 0.01f;  // seconds; shorter frames count as they are
  static constexpr float Weight = 0.1f;     // of the newest mean
  static constexpr int SampleCount = 30;
  static constexpr int TrimCount = 5;  // of the shortest and of the longest samples are left out

  static float SmoothedDeltaTime();
};

}  // namespace game
