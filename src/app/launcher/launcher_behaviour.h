#pragma once

#include "app/launcher/lite_bootstrap.h"
#include "services/boot/boot_loader.h"

namespace game {

/// Begins the program: resets the preferences when asked, leaves an installation that somebody else uses alone, applies
/// an update when it is one, else starts a small engine, looks for a newer version, and starts the game.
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
