#pragma once

#include "framework/framework.h"

namespace game {

/// Shows a text with links. Code can set the text; otherwise the text of `Key` is shown.
class LinkText : public Behaviour {
 public:
  std::string Key;
  bool SetByCode = false;
  FIELDS(Behaviour, Key, SetByCode)

  std::string LocalizedText() const;
  void SetText(std::string_view text);
  void Start() override;
};

}  // namespace game
