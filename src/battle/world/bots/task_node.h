#pragma once

#include "framework/framework.h"

namespace game {

enum class TaskStatus { Success, Failure, Running, Ready };

/// A part of a behaviour tree.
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
  std::size_t Current = 0;  // the child to go on with

 protected:
  void OnStart() override { Current = 0; }
};

class DecoratorNode : public TaskNode {
 public:
  TaskNodePointer Child;
};

/// Ticks every child, whatever they answer, and succeeds.
class ParallelNode : public CompositeNode {
 protected:
  TaskStatus OnUpdate() override;
};

/// The same after a while.
class DelayedParallelNode : public CompositeNode {
 public:
  explicit DelayedParallelNode(float seconds) : Delay(seconds) {}
  const float Delay;
  float Deadline = 0;

 protected:
  void OnStart() override;
  TaskStatus OnUpdate() override;
};

/// Ticks its children until one does not succeed; every tick begins with the first.
class SequenceNode : public CompositeNode {
 protected:
  TaskStatus OnUpdate() override;
};

/// A sequence that goes on with the child that was running.
class ResumingSequenceNode : public CompositeNode {
 protected:
  TaskStatus OnUpdate() override;
};

/// Ticks its children until one does not fail, and goes on with one that is running.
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
