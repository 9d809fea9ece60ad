#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}

namespace game {

/// Shows a text one character after the other; markup comes at once.
class TypewriterText : public Behaviour {
 public:
  bool Flag = true;
  float Interval = 0.01f;  // seconds
  FIELDS(Behaviour, Flag, Interval)

  void SetText(std::string_view text);  // `Restart` begins to show it
  const std::string& FullText() const { return fullText; }
  int Index() const { return index; }  // of the last shown character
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
