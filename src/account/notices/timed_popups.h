#pragma once

#include "framework/event.h"
#include "platform/audio/audio_source.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"

namespace game {

/// Asks whether single keys have another meaning at the moment, for example while the player is typing.
struct KeyInputBlockedQuery : EcsEvent {
  bool Blocked = false;
};

// To the entity of a question.
struct RequestAcceptedEvent : EcsEvent {};
struct RequestDeclinedEvent : EcsEvent {};

/// A text that closes by itself. A bar shows the remaining time, and the back action is locked until then.
class FadingPopup : public Behaviour {
 public:
  static constexpr float HideTime = 3;  // seconds between closing and destroying the popup
  float Duration = 5;
  Ref<Image> TimeFill;
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Duration, TimeFill, Text)
  float Elapsed = 0;
  bool Open = false;

  void AddParts();  // call this when the popup is built; also places the popup in the footer
  void Show(std::string_view text);
  void Close();  // a second call is ignored
  void SetElapsed(float seconds);
  bool IsShown() const { return shown; }
  void SetShown(bool value);
  void OnHidden();

  void Update() override;
  void OnDisable() override;

 protected:
  virtual void Expire() { Close(); }

 private:
  bool shown = false;
};

/// A question that counts as declined when the time is over.
class TimedQuestionPopup : public FadingPopup {
 public:
  // `InfoOnlyObject` contains the buttons to answer. `AnswerObject` replaces it if the player can answer with keys.
  Ref<GameObject> InfoOnlyObject, AnswerObject;
  Ref<Button> AcceptButton, DeclineButton;
  Ref<AudioSource> Sound;  // optional
  FIELDS(FadingPopup, InfoOnlyObject, AnswerObject, AcceptButton, DeclineButton, Sound)
  bool Answerable = false;  // whether the player can answer with the keys Y and N

  static Ref<TimedQuestionPopup> Build(GameObject& parent,
                                       std::string_view name);  // inactive, with an entity of its own
  void Show(std::string_view text, bool answerable);
  static constexpr float ReactionTime = 0.5f;  // seconds; an earlier click was meant for the object behind the popup
  void Accept() { Answer(RequestAcceptedEvent()); }
  void Decline() { Answer(RequestDeclinedEvent()); }
  static bool KeyInputBlocked();

  void Awake() override;
  void Update() override;

 private:
  void Expire() override { Decline(); }
  void Answer(EcsEvent&& answer);

  bool isBehindWindow = false;  // if true, the back key closes the window in front, not the question
};

}  // namespace game
