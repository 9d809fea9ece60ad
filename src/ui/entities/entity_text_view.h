#pragma once

#include "framework/component.h"

namespace game {

class TextLabelAdapter;

/// Shows the text and the colours of its entity in a label.
class EntityTextView : public Behaviour, public IComponent {
 public:
  Ref<TextLabelAdapter> Label;  // default: the adapter on the same object
  FIELDS(Behaviour, Label)

  Ref<TextLabelAdapter> GetLabel() const;
};

}  // namespace game
