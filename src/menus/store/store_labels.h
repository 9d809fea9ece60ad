#pragma once

#include "framework/component.h"
#include "menus/store/store_dialog.h"

namespace game {

/// An amount that the server has to name first.
class ColoredAmountLabel : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  Color Colour = Color::White;
  Ref<GameObject> WaitingObject;
  Ref<CanvasGroup> Group;
  LocalizedKey Template{"store.youGet"};  // of the amount
  FIELDS(Behaviour, Label, Colour, WaitingObject, Group, Template)
  std::int64_t Value = 0;

  static Ref<ColoredAmountLabel> Build(GameObject& parent);  // with an entity of its own
  void SetValue(std::int64_t value);
  void SetWaiting() const;
};

struct CaptionTable {
  OrderedMap<std::string, std::string> Captions;
  RECORD(Captions)

  std::string Lookup(std::string_view key) const;  // empty for an unknown one; "\n" in a caption is a line break
};

/// A caption with a number behind it.
class LocalizedNumberLabel : public Behaviour {
 public:
  Ref<platform::Text> Text;
  LocalizedKey Caption;
  FIELDS(Behaviour, Text, Caption)

  void SetNumber(std::int32_t number) const { Text->SetContent(FormatText("{0} {1}", Caption.Text(), number)); }
};

}  // namespace game
