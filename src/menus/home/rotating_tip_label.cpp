/*
 * Reads the tips once in Awake, shows one at random, and picks again when the interval has passed
 * or when the object is disabled after more than two seconds.
 */
#include "menus/home/rotating_tip_label.h"

#include "framework/needs/config.h"
#include "platform/ui/text.h"

namespace game {

void RotatingTipLabel::Awake() {
  text = GetComponent<Text>();
  LoadTips();
  ShowRandomTip();
}

void RotatingTipLabel::LoadTips() {
  const auto set = Config->GetConfig(ConfigPath)->Get(SetKey);
  Tips = set->GetListOf<std::string>(ListKey);
  // For a tip of nothing but line breaks the search gives npos, and npos + 1 is 0, so the tip
  // becomes empty.
  for (std::string& tip : Tips) tip.erase(tip.find_last_not_of('\n') + 1);
  IntervalSeconds = ParseInt32(set->GetString(IntervalKey));
}

void RotatingTipLabel::ShowRandomTip() {
  if (Tips.empty()) return;
  CurrentIndex = Random::Range(0, static_cast<int>(Tips.size()));
  text->SetContent(At(Tips, CurrentIndex));
}

void RotatingTipLabel::OnDisable() {
  if (Age() > 2 && text) ShowRandomTip();
}

void RotatingTipLabel::Update() {
  if (Tips.size() <= 1 || Age() < static_cast<float>(IntervalSeconds)) return;
  ShowRandomTip();
  lastChange = Time::RealtimeSinceStartup();
}

}  // namespace game
