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

/// Base class for forms and notices that can send their text to an entity.
class MenuNoticeBehaviour : public Behaviour {
 public:
  std::string PublishedText;
  FIELDS(Behaviour, PublishedText)

  virtual std::string_view Identifier() const { return "notice"; }
  void Publish(IEntity& target);

  static inline Injected<IEngineService> Service;
};

/// Holds the value that a ColouredValueNotice shows.
struct NoticeValueComponent : PlainComponent, SharedMarker {
  std::string Value;
  FIELDS(PlainComponent, Value)
};

/// Shows a sentence with one coloured value.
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
  Ref<TimeLeftLabel> Countdown;  // optional
  Ref<Text> SecondLabel;
  FIELDS(ColouredValueNotice, Countdown, SecondLabel)

  void StartCountdown(std::int64_t seconds);
  void Forward(std::string_view text, const Color& colour);  // shows the text in the second label
};

}  // namespace game
