#pragma once

#include "services/application/language_setting.h"
#include "services/config/boot_config.h"

namespace game {

/// Beside a BootConfig: chooses the language of this run, and has its variants of the configuration read.
class LanguageTagProvider : public Behaviour, public IConfigTagProvider {
 public:
  std::string Tag() const override { return LanguageSelector().Resolve(); }
};

}  // namespace game
