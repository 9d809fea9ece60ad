#pragma once

#include "framework/component.h"
#include "platform/ui/mesh_text.h"

namespace game {

/// Shows two pairs of numbers. `First` and `Second` are a score, which the player's friends see as well. `Converter`
/// turns `Left` and `Right` into text.
class RatioText : public Behaviour, public IComponent {
 public:
  using TextOf = std::function<std::string(int)>;
  static constexpr std::string_view Format = "{0}/{1}";

  Ref<Text> FirstText, SecondText;
  FIELDS(Behaviour, FirstText, SecondText)

  int First() const { return first; }
  void SetFirst(int value);
  int Second() const { return second; }
  void SetSecond(int value);
  int Left() const { return left; }
  void SetLeft(int value);
  int Right() const { return right; }
  void SetRight(int value);
  const TextOf& Converter() const { return converter; }
  void SetConverter(TextOf value);
  bool FixedWidth() const { return hasFixedWidth; }  // if true, the width stays the same when digits change
  void SetFixedWidth(bool value);

  void UpdateRatio();
  void UpdateFormatted();
  void Reset();
  static std::string DefaultConverter(int value) { return platform::ToText(value); }
  static std::string PairFormat(std::string_view a, std::string_view b) { return FormatText(Format, a, b); }

 private:
  std::string WidestText(std::string_view text);

  int first = 0, second = 0, left = 0, right = 0;
  TextOf converter = &DefaultConverter;
  bool hasFixedWidth = false;
  char widestDigit = 0;  // widest digit in the font of the second text; 0 if not measured yet
};

}  // namespace game
