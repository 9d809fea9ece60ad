#pragma once

#include "app/errors/error_reporter.h"
#include "platform/ui/text.h"

namespace game {

/// All there is of the game after a fatal error.
class ErrorScreen : public Behaviour {
 public:
  Ref<Text> TitleText, MessageText, ButtonLabel1, ButtonLabel2, ButtonLabel3;
  FIELDS(Behaviour, TitleText, MessageText, ButtonLabel1, ButtonLabel2, ButtonLabel3)

  static void BuildScene();
  void Restart() const;
  void Report() const;  // opens the page that the record names
  void Start() override;
  void OnApplicationQuit() override;  // the object that does this in the other scenes is gone
};

/// Brings the first button of the error screen back when the wait is over.
class RestartDelay : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::int32_t Seconds = 0;
  Ref<GameObject> Button;

  void Start() override { InvokeAfter(static_cast<float>(Seconds), &RestartDelay::Allow); }

 private:
  void Allow() { Button->SetActive(true); }
};

/// Makes the button beside it end the program.
class QuitButton : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Start() override;
};

}  // namespace game
