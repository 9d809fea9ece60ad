#pragma once

#include "framework/framework.h"
#include "platform/ui/rect_transform.h"

namespace platform {
class Text;
}

namespace game {

/// A text in a box that can be resized to fit it.
class TextFieldLink : public Behaviour {
 public:
  Ref<RectTransform> TextObject, Box;
  FIELDS(Behaviour, TextObject, Box)

  std::string Text() const;
  void SetText(std::string_view text);
  void FitBox();
};

}  // namespace game
