#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/injected.h"
#include "net/protocol/shared_marker.h"
#include "ui/text/localization.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace game {

class IEngineService;
class TimeLeftLabel;

/// A text for whoever shows messages.
struct TextMessage : EcsEvent {
  std::string Text;
  std::uint8_t Flag = 1;
  FIELDS(EcsEvent, Text, Flag)

  void Init(std::string_view text) { Flag = 0, Text = text; }
  void InitFlagged(std::string_view text) { Flag = 1, Text = text; }
};

/// Base of the forms and notices that can tell their text.
class MenuNoticeBehaviour : public Behaviour {
 public:
  std::string PublishedText;
  FIELDS(Behaviour, PublishedText)

  virtual std::string_view Identifier() const { return "notice"; }
  void Publish(IEntity& target);

  static inline Injected<IEngineService> Service;
};

/// The value that a ColouredValueNotice shows.
struct NoticeValueComponent : PlainComponent, SharedMarker {
  std::string Value;
  FIELDS(PlainComponent, Value)
};

/// A sentence with one value in colour.
class ColouredValueNotice : public MenuNoticeBehaviour, public IComponent {
 public:
  static constexpr std::string_view Placeholder = "{value}";

  Ref<Text> Label;
  Color Colour = {0, 1, 0, 1};
  std::string Template;
  FIELDS(MenuNoticeBehaviour, Label, Colour, Template)

  void Fill(std::string_view value);
};

class FormValueNotice : public ColouredValueNotice {
 public:
  FIELDS(ColouredValueNotice)
};

class TimedValueNotice : public ColouredValueNotice {
 public:
  Ref<TimeLeftLabel> Countdown;  // may be none
  Ref<Text> SecondLabel;
  FIELDS(ColouredValueNotice, Countdown, SecondLabel)

  void StartCountdown(std::int64_t seconds);
  void Forward(std::string_view text, const Color& colour);  // to the second label
};

/// A text of the language's table that is shown on request.
class LocalizedTextView : public Behaviour {
 public:
  Ref<Text> Label;
  LocalizedKey Key;
  FIELDS(Behaviour, Label, Key)

  void Show();
};

struct TextPopupClosedEvent : EcsEvent {};

/// A text that its button or the cancel key closes.
class TextPopupView : public Behaviour {
 public:
  Ref<Text> Label;
  Ref<Button> CloseButton;
  FIELDS(Behaviour, Label, CloseButton)

  void ShowText(std::string_view text);
  bool Close();  // whether its entity was told
  void Hide();
  void BindButton();
  void PollCancel();

  void Awake() override { BindButton(); }
  void Update() override { PollCancel(); }

  static inline Injected<IEngineService> Service;
};

Ref<GameObject> TextPopupPrefab();  // inactive until it has a text

}  // namespace game
