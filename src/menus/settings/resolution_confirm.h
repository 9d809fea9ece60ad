#pragma once

#include "framework/framework.h"
#include "platform/machine/screen.h"

namespace game {

/// Keeps the game in a window of a safe size until the player has confirmed once that the game is visible.
class ResolutionConfirm : public Behaviour {
 public:
  enum class Pending { Nothing, Probe, Finish };  // step that waits until the display may change

  FIELDS(Behaviour)
  Pending State = Pending::Nothing;
  Resolution ProbeResolution;

  static void Apply();  // called when the player confirms; does nothing the second time
  static void ApplyStoredResolution();
  static void StorePendingWindowed();
  void ApplyProbeResolution() const { Screen::SetResolution(ProbeResolution.Width, ProbeResolution.Height, false); }
  void Finish();

  void Start() override;
  void Update() override;

 private:
  bool isStarted = false;
};

}  // namespace game
