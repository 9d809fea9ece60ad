#pragma once

#include "services/boot/simple_load_step.h"

namespace game {

/// Builds the entity framework and registers its services.
class FrameworkStep : public SimpleLoadStep<CompletesAtOnce> {
  void Run() override;
};

/// Does nothing. Fills a place in the list of steps.
class EmptyLoadStep : public SimpleLoadStep<CompletesAtOnce> {
  void Run() override {}
};
class FrameworkHookStep : public SimpleLoadStep<CompletesAtOnce> {
  void Run() override {}
};

}  // namespace game
