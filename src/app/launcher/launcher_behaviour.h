#pragma once

#include "app/launcher/lite_bootstrap.h"
#include "services/boot/boot_loader.h"

namespace game {

/// Runs the launcher. Ends if another process uses the installation, and installs an update if started for that.
/// Otherwise starts a small engine, looks for a newer version, and starts the game.
class LauncherBehaviour : public Behaviour {
 public:
  static const std::array<StepMaker, 7> StepTypes;

  void Start() override;
  LiteBootstrap::StepList EnabledSteps() const;  // of this object and its active children
  FIELDS(Behaviour)

 private:
  static void ResetPreferencesIfAsked();
  static bool ApplyUpdateIfAsked();
  static void LeaveToOther();
  void LiteStart();
  void ContinueWithComponents();
  void ContinueStart();
};

}  // namespace game
