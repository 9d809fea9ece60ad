#pragma once

#include "framework/framework.h"

namespace game {

/// A text with links. It comes from the language's table, unless code has set another one.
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
