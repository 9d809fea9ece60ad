#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// How far a player's modules of one kind have raised an item's first stat.
class ItemStatChartView : public Behaviour {
 public:
  Ref<Text> NameText, IdText, BaseText, GainText;
  std::uint8_t Kind = 0;
  FIELDS(Behaviour, NameText, IdText, BaseText, GainText, Kind)
};

}  // namespace game
