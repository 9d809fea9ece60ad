#pragma once

#include "framework/entity.h"
#include "framework/injected.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}

namespace game {

class IEngineService;
class TimeLeftLabel;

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

}  // namespace game
