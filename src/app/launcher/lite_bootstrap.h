#pragma once

#include "framework/services/sequential_loader.h"

namespace game {

class ILog;

/// Runs the steps of the launcher one after another, and logs each step.
class LiteBootstrap : public std::enable_shared_from_this<LiteBootstrap> {
 public:
  using StepList = std::vector<std::shared_ptr<ILoadStep>>;

  static std::shared_ptr<LiteBootstrap> Create(StepList steps);
  void Start(std::function<void()> done = nullptr);

 private:
  explicit LiteBootstrap(StepList steps);
  void InitializeAll();
  void RunNext(std::function<void()> done);

  ILog& log;
  std::deque<std::shared_ptr<ILoadStep>> queue;
};

}  // namespace game
