#pragma once

#include "app/scenes/error_reporter.h"
#include "platform/ui/text.h"

namespace game {

/// Shows a fatal error. The rest of the game has been removed.
class ErrorScreen : public Behaviour {
 public:
  Ref<Text> TitleText, MessageText, ButtonLabel1, ButtonLabel2, ButtonLabel3;
  FIELDS(Behaviour, TitleText, MessageText, ButtonLabel1, ButtonLabel2, ButtonLabel3)

  static void BuildScene();
  void Restart() const;
  void Report() const;  // opens the web page that is named in the record
  void Start() override;
  void OnApplicationQuit() override;  // does the work of BootBehaviour, which this scene lacks
};

/// Shows the restart button of the error screen after a delay.
class RestartDelay : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::int32_t Seconds = 0;
  Ref<GameObject> Button;

  void Start() override { InvokeAfter(static_cast<float>(Seconds), &RestartDelay::Allow); }

 private:
  void Allow() { Button->SetActive(true); }
};

/// Ends the program when the button on the same object is clicked.
class QuitButton : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Start() override;
};

}  // namespace game
