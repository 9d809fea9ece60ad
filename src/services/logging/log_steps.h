#pragma once

#include "services/boot/simple_load_step.h"

namespace game {

/// Start-up begins with these two: nothing is logged between them.
class LogResetStep final : public SimpleLoadStep<CompletesAtOnce> {
  void Run() override;
};
/// Reads the logging document from the streaming assets. Without it the game starts, and logs nothing.
class LogConfigStep final : public SimpleLoadStep<CompletesAtOnce> {
 public:
  static void Load();

 private:
  void Run() override;
};

}  // namespace game
