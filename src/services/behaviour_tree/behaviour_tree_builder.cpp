#include "services/behaviour_tree/behaviour_tree_builder.h"

namespace game {

BehaviourTreeBuilder& BehaviourTreeBuilder::PushComposite() { return Push(std::make_shared<ParallelNode>()); }
BehaviourTreeBuilder& BehaviourTreeBuilder::PushSequence() { return Push(std::make_shared<SequenceNode>()); }
BehaviourTreeBuilder& BehaviourTreeBuilder::PushSelector() { return Push(std::make_shared<SelectorNode>()); }
BehaviourTreeBuilder& BehaviourTreeBuilder::PushResumingSequence() {
  return Push(std::make_shared<ResumingSequenceNode>());
}
BehaviourTreeBuilder& BehaviourTreeBuilder::PushWithValue(float seconds) {
  return Push(std::make_shared<DelayedParallelNode>(seconds));
}

BehaviourTreeBuilder& BehaviourTreeBuilder::Push(std::shared_ptr<CompositeNode> node) {
  if (root) {
    AttachToParent(node);
  } else {
    root = node;
  }
  stack.push_back(std::move(node));
  return *this;
}

BehaviourTreeBuilder& BehaviourTreeBuilder::PushTimed(float seconds) {
  auto node = std::make_shared<TimedDecorator>(seconds);
  AttachToParent(node);
  stack.push_back(std::move(node));
  return *this;
}

BehaviourTreeBuilder& BehaviourTreeBuilder::Add(TaskNodePointer node) {
  AttachToParent(std::move(node));
  return *this;
}

BehaviourTreeBuilder& BehaviourTreeBuilder::End() {
  Top();
  stack.pop_back();
  return *this;
}

BehaviourTreeBuilder& BehaviourTreeBuilder::Splice(const BehaviourTreeBuilder& other) {
  other.RequireClosed();
  if (!other.root) return *this;
  if (root) {
    AttachToParent(other.root);
  } else {
    root = other.root;
  }
  return *this;
}

TaskNodePointer BehaviourTreeBuilder::Build() const {
  RequireClosed();
  return root;
}

void BehaviourTreeBuilder::AttachToParent(TaskNodePointer node) {
  if (!node) ThrowNullReference("node of a behaviour tree");
  if (auto* composite = dynamic_cast<CompositeNode*>(Top().get())) {
    composite->AddChild(std::move(node));
  } else if (auto* decorator = dynamic_cast<DecoratorNode*>(Top().get())) {
    decorator->Child = std::move(node);
    stack.pop_back();
  }
}

TaskNodePointer& BehaviourTreeBuilder::Top() {
  if (stack.empty()) throw InvalidOperationError("no node is open in the behaviour tree " + name);
  return stack.back();
}

void BehaviourTreeBuilder::RequireClosed() const {
  if (!stack.empty()) throw InvalidOperationError("an End is missing in the behaviour tree " + name);
}

}  // namespace game
