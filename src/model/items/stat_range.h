#pragma once

#include "framework/framework.h"

namespace game {

/// The range of a stat of a hull or weapon. The value increases with the fraction of all upgrades that are done.
struct StatRange {
  std::string Label;
  float Minimum = 0, Maximum = 0;
  float SecondMinimum = 0, SecondMaximum = 0;  // for stats with two numbers; unused if SecondMinimum is below Minimum
  std::string NumberFormat = "0.#";
  std::string Suffix;
  RECORD(Label, Minimum, Maximum, SecondMinimum, SecondMaximum, NumberFormat, Suffix)

  float ValueAt(float fraction) const { return Minimum + (Maximum - Minimum) * fraction; }
  float SecondValueAt(float fraction) const { return SecondMinimum + (SecondMaximum - SecondMinimum) * fraction; }
  float BarFloor() const { return ValueAt(0) - ValueAt(0) / 10; }  // below the first value, so that its bar is visible
  std::string Text(float fraction) const {
    const std::string first = FormatNumber(ValueAt(fraction), NumberFormat, Culture::Current());
    if (!(SecondMinimum >= Minimum)) return first;
    return first + " - " + FormatNumber(SecondValueAt(fraction), NumberFormat, Culture::Current());
  }
};

}  // namespace game
