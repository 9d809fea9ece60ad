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

  float Accumulated = 0;  // sum of the frame rates since the last update of the text
  int Frames = 0;
  float TimeLeft = 0;
  Color TextColor = Color::White;
  std::string Text;

  void Start() override;
  void Update() override;
  void OnGUI() override;
  void UpdateText();
  void Restart();  // shows the meter and starts a new measurement

 private:
  void DrawWindow();

  std::optional<GuiStyle> style;
};

/// Calculates the average duration of a frame, without hitches.
class FrameTimeSmoother {
 public:
  static constexpr float MinDelta = 0.01f;  // in seconds; shorter frames are not averaged
  static constexpr float Weight = 0.1f;     // of the latest average
  static constexpr int SampleCount = 30;
  static constexpr int TrimCount = 5;  // number of shortest and of longest samples that are ignored

  static float SmoothedDeltaTime();
};

}  // namespace game
