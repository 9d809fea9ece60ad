/*
 * Declares two components for displaying stats: a label that keeps its template and values so that
 * its text can be built again in a long or short form, and a tint with one colour for each of two
 * states.
 */
#pragma once

#include "framework/system.h"

namespace platform {
class Graphic;
class Text;
}  // namespace platform

namespace game {

/// A stat in detail, or without what stands in brackets.
class StatValueLabel : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view ValuePlaceholder = "{value}", SecondPlaceholder = "{second}";

  // The type is qualified because the member has the same name.
  Ref<platform::Text> Text;
  std::string Template, SecondText, ValueText;
  bool Detailed = false;
  FIELDS(Behaviour, Text, Template, SecondText, ValueText, Detailed)

  void SetText(std::string_view text);
  void Refresh(bool detailed);
};

class TwoColourTint : public Behaviour, public IComponent {
 public:
  Ref<platform::Graphic> Graphic;
  Color OffColour = Color::Gray, OnColour = Color::White;
  FIELDS(Behaviour, Graphic, OffColour, OnColour)

  void SetOn(bool on);
};

}  // namespace game
