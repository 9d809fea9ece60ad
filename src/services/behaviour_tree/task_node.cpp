#include "services/behaviour_tree/task_node.h"

#include "framework/needs/clock.h"

namespace game {

TaskStatus TaskNode::Tick() {
  if (Status != TaskStatus::Running) OnStart();
  Status = OnUpdate();
  if (Status != TaskStatus::Running) OnEnd();
  return Status;
}

void CompositeNode::Reset() {
  SetReady();
  Current = 0;
  for (const TaskNodePointer& child : Children) child->SetReady();
}

TaskStatus ParallelNode::OnUpdate() {
  for (const TaskNodePointer& child : Children) child->Tick();
  return TaskStatus::Success;
}

void DelayedParallelNode::OnStart() {
  CompositeNode::OnStart();
  Deadline = FrameClock::TimeSinceLevelLoad() + Delay;
}

TaskStatus DelayedParallelNode::OnUpdate() {
  if (FrameClock::TimeSinceLevelLoad() <= Deadline) return TaskStatus::Running;
  for (const TaskNodePointer& child : Children) child->Tick();
  return TaskStatus::Success;
}

TaskStatus SequenceNode::OnUpdate() {
  for (const TaskNodePointer& child : Children) {
    TaskStatus result = child->Tick();
    if (result != TaskStatus::Success) return result;
  }
  return TaskStatus::Success;
}

TaskStatus ResumingSequenceNode::OnUpdate() {
  for (std::size_t i = Current; i < Children.size(); ++i) {
    TaskStatus result = Children[i]->Tick();
    if (result == TaskStatus::Success) continue;
    Current = i;
    return result;
  }
  return TaskStatus::Success;
}

TaskStatus SelectorNode::OnUpdate() {
  for (std::size_t i = Current; i < Children.size(); ++i) {
    TaskStatus result = Children[i]->Tick();
    if (result == TaskStatus::Failure) continue;
    Current = i;
    for (std::size_t other = 0; other < Children.size(); ++other) {
      if (other != i) Children[other]->SetReady();
    }
    return result;
  }
  return TaskStatus::Failure;
}

void TimedDecorator::OnStart() { Deadline = FrameClock::TimeSinceLevelLoad() + Duration; }

TaskStatus TimedDecorator::OnUpdate() {
  if (FrameClock::TimeSinceLevelLoad() > Deadline) return TaskStatus::Success;
  if (!Child) ThrowNullReference("child of a decorator");
  Child->Tick();
  return TaskStatus::Running;
}

}  // namespace game
