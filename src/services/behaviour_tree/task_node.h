#pragma once

#include "framework/framework.h"

namespace game {

enum class TaskStatus { Success, Failure, Running, Ready };

/// A node of a behaviour tree.
class TaskNode {
 public:
  virtual ~TaskNode() = default;
  TaskStatus Tick();
  void SetReady() { Status = TaskStatus::Ready; }

  TaskStatus Status = TaskStatus::Success;

 protected:
  virtual void OnStart() {}  // before the first update of every run
  virtual TaskStatus OnUpdate() = 0;
  virtual void OnEnd() {}
};
using TaskNodePointer = std::shared_ptr<TaskNode>;

class CompositeNode : public TaskNode {
 public:
  void AddChild(TaskNodePointer node) { Children.push_back(std::move(node)); }
  void Reset();

  std::vector<TaskNodePointer> Children;
  std::size_t Current = 0;  // index of the child that continues

 protected:
  void OnStart() override { Current = 0; }
};

class DecoratorNode : public TaskNode {
 public:
  TaskNodePointer Child;
};

/// Ticks all children and succeeds, whatever their results are.
class ParallelNode : public CompositeNode {
 protected:
  TaskStatus OnUpdate() override;
};

/// Waits for a delay, then ticks all children and succeeds.
class DelayedParallelNode : public CompositeNode {
 public:
  explicit DelayedParallelNode(float seconds) : Delay(seconds) {}
  const float Delay;
  float Deadline = 0;

 protected:
  void OnStart() override;
  TaskStatus OnUpdate() override;
};

/// Ticks its children until one does not succeed. Every tick starts with the first child.
class SequenceNode : public CompositeNode {
 protected:
  TaskStatus OnUpdate() override;
};

/// A sequence that continues with the child that was running.
class ResumingSequenceNode : public CompositeNode {
 protected:
  TaskStatus OnUpdate() override;
};

/// Ticks its children until one does not fail. If this child is still running, the next tick continues with it.
class SelectorNode : public CompositeNode {
 protected:
  TaskStatus OnUpdate() override;
};

/// Keeps ticking its child for a while, then succeeds.
class TimedDecorator : public DecoratorNode {
 public:
  explicit TimedDecorator(float seconds) : Duration(seconds) {}
  const float Duration;
  float Deadline = 0;

 protected:
  void OnStart() override;
  TaskStatus OnUpdate() override;
};

class ConditionNode : public TaskNode {
 public:
  explicit ConditionNode(std::function<bool()> predicate, std::string name = {})
      : Name(std::move(name)), predicate(std::move(predicate)) {}
  const std::string Name;

 protected:
  TaskStatus OnUpdate() override { return predicate() ? TaskStatus::Success : TaskStatus::Failure; }

 private:
  std::function<bool()> predicate;
};

class ActionNode : public TaskNode {
 public:
  explicit ActionNode(std::function<void()> action) : action(std::move(action)) {}

 protected:
  TaskStatus OnUpdate() override { return action(), TaskStatus::Success; }

 private:
  std::function<void()> action;
};

}  // namespace game
