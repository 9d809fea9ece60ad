#pragma once

#include "framework/event.h"
#include "platform/audio/audio_source.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"

namespace game {

/// Asks whether single keys mean something else just now, as they do while the player types.
struct KeyInputBlockedQuery : EcsEvent {
  bool Blocked = false;
};

// To the entity of a question.
struct RequestAcceptedEvent : EcsEvent {};
struct RequestDeclinedEvent : EcsEvent {};

/// A text that closes by itself; a fill shows the time that is left. The back action rests meanwhile.
class FadingPopup : public Behaviour {
 public:
  static constexpr float HideTime = 3;  // seconds from closing to its end
  float Duration = 5;
  Ref<Image> TimeFill;
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Duration, TimeFill, Text)
  float Elapsed = 0;
  bool Open = false;

  void AddParts();  // to its object, in a build function; it lies in the footer
  void Show(std::string_view text);
  void Close();  // counts once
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

/// A question that counts as declined when its time is over.
class TimedQuestionPopup : public FadingPopup {
 public:
  Ref<GameObject> InfoOnlyObject, AnswerObject;  // the second says which keys answer
  Ref<Button> AcceptButton, DeclineButton;
  Ref<AudioSource> Sound;  // may be none
  FIELDS(FadingPopup, InfoOnlyObject, AnswerObject, AcceptButton, DeclineButton, Sound)
  bool Answerable = false;  // by Y and N

  static Ref<TimedQuestionPopup> Build(GameObject& parent,
                                       std::string_view name);  // inactive, with an entity of its own
  void Show(std::string_view text, bool answerable);
  static constexpr float ReactionTime = 0.5f;  // seconds: a click before that was meant for what lies below
  void Accept() { Answer(RequestAcceptedEvent()); }
  void Decline() { Answer(RequestDeclinedEvent()); }
  static bool KeyInputBlocked();

  void Awake() override;
  void Update() override;

 private:
  void Expire() override { Decline(); }
  void Answer(EcsEvent&& answer);

  bool isBehindWindow = false;  // the back key closes that one
};

}  // namespace game
