#pragma once

#include "battle/world/bots/task_node.h"

namespace game {

/// Builds a tree from its root down. Every pushed node is closed by `End`; only `PushTimed` closes by itself, with its
/// one child:
///
///     auto tree = BehaviourTreeBuilder("Patrol").PushSequence().Add(see).PushTimed(2).Add(shoot).End().Build();
class BehaviourTreeBuilder {
 public:
  explicit BehaviourTreeBuilder(std::string name) : name(std::move(name)) {}

  BehaviourTreeBuilder& PushComposite();  // all children in every tick
  BehaviourTreeBuilder& PushSequence();
  BehaviourTreeBuilder& PushSelector();
  BehaviourTreeBuilder& PushResumingSequence();
  BehaviourTreeBuilder& PushWithValue(float seconds);  // all children, after a delay
  BehaviourTreeBuilder& PushTimed(float seconds);      // never the root
  BehaviourTreeBuilder& Add(TaskNodePointer node);     // a leaf, or a tree
  BehaviourTreeBuilder& End();
  BehaviourTreeBuilder& Splice(const BehaviourTreeBuilder& other);  // what it has built
  TaskNodePointer Build() const;                                    // none when nothing was added

 private:
  BehaviourTreeBuilder& Push(std::shared_ptr<CompositeNode> node);
  void AttachToParent(TaskNodePointer node);
  TaskNodePointer& Top();  // InvalidOperationError when nothing is open
  void RequireClosed() const;

  std::string name;
  TaskNodePointer root;
  std::vector<TaskNodePointer> stack;  // the open nodes
};

}  // namespace game
