#pragma once

#include "services/boot/simple_load_step.h"

namespace game {

/// Removes the default appenders. Nothing is logged until LogConfigStep has run.
class LogResetStep final : public SimpleLoadStep<CompletesAtOnce> {
  void Run() override;
};
/// Reads the logging document from the streaming assets. Without this document, the game runs but logs nothing.
class LogConfigStep final : public SimpleLoadStep<CompletesAtOnce> {
 public:
  static void Load();

 private:
  void Run() override;
};

}  // namespace game
