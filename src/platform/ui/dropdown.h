#pragma once

#include "platform/core/engine_event.h"
#include "platform/ui/selectable.h"

namespace platform {

class Image;
class Sprite;
class Text;

/// Lets the player choose one of several options, and shows the chosen one.
class Dropdown : public Selectable {
 public:
  struct Option {
    std::string Text;
    Ref<Sprite> Image;
    RECORD(Text, Image)
  };

 private:
  int value = 0;

 public:
  std::vector<Option> Options;
  Ref<Text> CaptionText;
  Ref<Image> CaptionImage;
  EngineEvent<int> OnValueChanged;
  FIELDS(Selectable, value, Options, CaptionText, CaptionImage, OnValueChanged)

  int Value() const { return value; }
  void SetValue(int index);  // limited to the existing options
  void ClearOptions();       // sets the value to 0, without an event
  void AddOptions(const std::vector<Option>& more);
  void AddOptions(const std::vector<std::string>& texts);
  void RefreshShownValue();

  void OnEnable() override;
};

}  // namespace platform
