#pragma once

#include "framework/injected.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class IConfigProvider;

/// Shows a random tip from the configuration in the text on the same object, and changes it at intervals.
class RotatingTipLabel : public Behaviour {
 public:
  static constexpr std::string_view SetKey = "tips", ListKey = "texts", IntervalKey = "seconds";

  std::string ConfigPath = "tips";
  FIELDS(Behaviour, ConfigPath)

  std::vector<std::string> Tips;
  int CurrentIndex = -1;
  int IntervalSeconds = 0;

  void LoadTips();
  void ShowRandomTip();  // does nothing if there are no tips

  void Awake() override;
  void OnEnable() override { lastChange = Time::RealtimeSinceStartup(); }
  void OnDisable() override;
  void Update() override;

  static inline Injected<IConfigProvider> Config;

 private:
  float Age() const { return Time::RealtimeSinceStartup() - lastChange; }

  Ref<Text> text;
  float lastChange = 0;
};

}  // namespace game
