#pragma once

#include "services/config/boot_config.h"
#include "services/config/language_setting.h"

namespace game {

/// Next to a BootConfig: chooses the language, and adds its variants of the configuration.
class LanguageTagProvider : public Behaviour, public IConfigTagProvider {
 public:
  std::string Tag() const override { return LanguageSelector().Resolve(); }
};

}  // namespace game
