#pragma once

#include "services/boot/simple_load_step.h"

namespace game {

/// Builds the entity framework and registers its services.
class FrameworkStep : public SimpleLoadStep<CompletesAtOnce> {
  void Run() override;
};

/// A place in the list of steps where nothing has to be done.
class EmptyLoadStep : public SimpleLoadStep<CompletesAtOnce> {
  void Run() override {}
};
class FrameworkHookStep : public SimpleLoadStep<CompletesAtOnce> {
  void Run() override {}
};

}  // namespace game
