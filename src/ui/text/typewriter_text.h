#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}

namespace game {

/// Shows a text character by character. Markup tags are added as a whole.
class TypewriterText : public Behaviour {
 public:
  bool Flag = true;
  float Interval = 0.01f;  // seconds
  FIELDS(Behaviour, Flag, Interval)

  void SetText(std::string_view text);  // call `Restart` to show the text
  const std::string& FullText() const { return fullText; }
  int Index() const { return index; }  // index of the last visible character
  bool IsRunning() const { return isRunning; }
  void Restart();
  void Complete();
  void ShowUpTo(int character);
  void Tick();

  void Awake() override;
  void Update() override { Tick(); }

 private:
  Ref<Text> label;
  std::string fullText;
  int index = 0;
  float elapsed = 0;
  bool isRunning = false;
};

}  // namespace game
