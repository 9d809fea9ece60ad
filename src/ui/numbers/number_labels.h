#pragma once

#include "framework/component.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}

namespace game {

class LocalizedCountLabel : public Behaviour, public IComponent {
 public:
  Ref<platform::Text> Text;
  LocalizedKey FormatKey;
  FIELDS(Behaviour, Text, FormatKey)

  void SetCount(std::int64_t count);
};

/// Shows an id, as in "[42]".
class PrefixedNumberLabel : public Behaviour, public IComponent {
 public:
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)

  static std::string Write(std::int64_t number) { return FormatText("[{0}]", number); }
  void Show(std::int64_t number);
};

/// Reads the number that a label shows.
class IntFromText : public Behaviour {
 public:
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)

  std::int32_t Value() const;  // throws FormatError or OverflowError
};

/// Formats a number for the player's language, without grouping its digits.
std::string DecimalText(std::int64_t value);

class NumberLabel : public Behaviour, public IComponent {
 public:
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)

  void SetValue(std::int32_t value);
};

class ValueLabel : public Behaviour, public IComponent {
 public:
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)

  void SetValue(std::int64_t value);
};

}  // namespace game
