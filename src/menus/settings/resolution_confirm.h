#pragma once

#include "framework/framework.h"
#include "platform/machine/screen.h"

namespace game {

/// Keeps the game in a window of a safe size until the player has confirmed once that he sees it.
class ResolutionConfirm : public Behaviour {
 public:
  enum class Pending { Nothing, Probe, Finish };  // what waits until the display may be changed

  FIELDS(Behaviour)
  Pending State = Pending::Nothing;
  Resolution ProbeResolution;

  static void Apply();  // the player confirms; does nothing once that was done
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
