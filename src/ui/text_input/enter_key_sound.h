/*
 * Declares a persistent sound that listens to GUI events and ignores the Enter keys until
 * PlayOnEnter is set.
 */
#pragma once

#include "platform/ui/gui.h"
#include "ui/animation/persistent_sound.h"

namespace game {

class EnterKeySound : public PersistentSound, public GuiListener {
 public:
  bool PlayOnEnter = false;
  FIELDS(PersistentSound, PlayOnEnter)

  void OnGUI() override;

 protected:
  std::string NameSuffix() const override { return "enter"; }
};

}  // namespace game
