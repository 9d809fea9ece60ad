#pragma once

#include "services/boot/load_step.h"

namespace game {

/// Registers entity templates before the engine starts. Features add their templates to the list
/// "TemplateRegistrationModule".
class TemplateRegistrationModule : public LoadStep, public IInitializable {
 public:
  void Initialize() override;

 protected:
  void Run() override {}
  bool EndsWithRun() const override { return true; }
};

}  // namespace game
