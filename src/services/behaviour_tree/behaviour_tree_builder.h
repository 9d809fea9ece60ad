#pragma once

#include "services/behaviour_tree/task_node.h"

namespace game {

/// Builds a behaviour tree from its root down. Each pushed node needs an `End`. Only `PushTimed` has none, because it
/// ends after its single child:
///
///     auto tree = BehaviourTreeBuilder("Patrol").PushSequence().Add(see).PushTimed(2).Add(shoot).End().Build();
class BehaviourTreeBuilder {
 public:
  explicit BehaviourTreeBuilder(std::string name) : name(std::move(name)) {}

  BehaviourTreeBuilder& PushComposite();  // ticks all children in every tick
  BehaviourTreeBuilder& PushSequence();
  BehaviourTreeBuilder& PushSelector();
  BehaviourTreeBuilder& PushResumingSequence();
  BehaviourTreeBuilder& PushWithValue(float seconds);  // ticks all children after a delay
  BehaviourTreeBuilder& PushTimed(float seconds);      // cannot be the root
  BehaviourTreeBuilder& Add(TaskNodePointer node);     // a leaf, or a whole tree
  BehaviourTreeBuilder& End();
  BehaviourTreeBuilder& Splice(const BehaviourTreeBuilder& other);  // adds the tree of another builder
  TaskNodePointer Build() const;                                    // null if no node was added

 private:
  BehaviourTreeBuilder& Push(std::shared_ptr<CompositeNode> node);
  void AttachToParent(TaskNodePointer node);
  TaskNodePointer& Top();  // throws InvalidOperationError if no node is open
  void RequireClosed() const;

  std::string name;
  TaskNodePointer root;
  std::vector<TaskNodePointer> stack;  // the open nodes
};

}  // namespace game
