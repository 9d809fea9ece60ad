#pragma once

// Ready-made systems for simple handlers. A feature installs them with its own events, nodes and components:
// INSTALL("...", 500, MarkSystem<CardPickedEvent, CardNode, PickedComponent>);

#include "framework/entities/state_machine.h"
#include "framework/scene/pose.h"
#include "framework/system.h"

namespace game {

/// Adds a component to the entity of the node, unless the entity has one.
template <class Event, class N, class Marker>
class MarkSystem : public EntityLookup {
 public:
  MarkSystem() { On<&MarkSystem::Mark>(); }
  void Mark(Event&, N& node) { node.Entity->template AddComponentIfAbsent<Marker>(); }
};

/// Removes a component from the entity of the node, if there is one.
template <class Event, class N, class Marker>
class UnmarkSystem : public EntityLookup {
 public:
  UnmarkSystem() { On<&UnmarkSystem::Unmark>(); }
  void Unmark(Event&, N& node) { node.Entity->template RemoveComponentIfPresent<Marker>(); }
};

/// Sets a boolean in a component of the node: `FlagSystem<OpenEvent, DoorNode, &DoorNode::Door, &Door::IsOpen, true>`.
template <class Event, class N, auto Component, auto Flag, bool Value>
class FlagSystem : public EntityLookup {
 public:
  FlagSystem() { On<&FlagSystem::Set>(); }
  void Set(Event&, N& node) { (*(node.*Component)).*Flag = Value; }
};

/// Sends another event to the same node.
template <class Event, class N, class Answer>
class AnswerSystem : public EntityLookup {
 public:
  AnswerSystem() { On<&AnswerSystem::Reply>(); }
  void Reply(Event&, N& node) { ScheduleEventOfTypeOnNode<Answer>(node); }
};

/// Sends another event to the first node of a list, if there is one: `AnswerFirstSystem<ShownEvent,
/// All<NodeList<CardNode>>, ...>`.
template <class Event, class List, class Answer>
class AnswerFirstSystem : public EntityLookup {
 public:
  AnswerFirstSystem() { On<&AnswerFirstSystem::Reply>(); }
  void Reply(Event&, List nodes) {
    if (!nodes.empty()) ScheduleEventOfTypeOnNode<Answer>(nodes[0]);
  }
};

/// Sends another event to the node if the list has at most one entry: `AnswerFewSystem<ShownEvent, CardNode,
/// All<NodeList<CardNode>>, ...>`.
template <class Event, class N, class List, class Answer>
class AnswerFewSystem : public EntityLookup {
 public:
  AnswerFewSystem() { On<&AnswerFewSystem::Reply>(); }
  void Reply(Event&, N& node, List others) {
    if (others.size() <= 1) ScheduleEventOfTypeOnNode<Answer>(node);
  }
};

/// Sends another event to the node if an optional node is missing: `AnswerWithoutSystem<ShownEvent, CardNode,
/// All<Optional<LockNode>>, ...>`.
template <class Event, class N, class Other, class Answer>
class AnswerWithoutSystem : public EntityLookup {
 public:
  AnswerWithoutSystem() { On<&AnswerWithoutSystem::Reply>(); }
  void Reply(Event&, N& node, Other other) {
    if (!other) ScheduleEventOfTypeOnNode<Answer>(node);
  }
};

/// Sends another event to the node after a delay. A component of the node contains the seconds.
template <class Event, class N, class Answer, auto Component, auto Seconds>
class AnswerLaterSystem : public EntityLookup {
 public:
  AnswerLaterSystem() { On<&AnswerLaterSystem::Reply>(); }
  void Reply(Event&, N& node) {
    NewEventOfType<Answer>().AttachNode(node).ScheduleDelayed((*(node.*Component)).*Seconds);
  }
};

/// Moves an object to the position and rotation of another one: `PoseSystem<ShownEvent, DoorNode, &DoorNode::Door,
/// &Door::Leaf, All<FrameNode>, &FrameNode::Frame, &Frame::Hinge>`. The first field refers to a component, the second
/// to a transform.
template <class Event, class N, auto Component, auto Moved, class Source, auto SourceComponent, auto Place>
class PoseSystem : public EntityLookup {
 public:
  PoseSystem() { On<&PoseSystem::Move>(); }
  void Move(Event&, N& node, Source source) {
    CopyPose((*(node.*Component)).*Moved, (*((*source).*SourceComponent)).*Place);
  }
};

/// Copies two numbers from a component of the node into fields of the event, for the sender.
template <class Event, auto FirstResult, auto SecondResult, class N, auto Component, auto First, auto Second>
class ResultSystem : public EntityLookup {
 public:
  ResultSystem() { On<&ResultSystem::Tell>(); }
  void Tell(Event& event, N& node) {
    event.*FirstResult = (*(node.*Component)).*First;
    event.*SecondResult = (*(node.*Component)).*Second;
  }
};

/// Changes the state of an entity's state machine.
struct ChangeStateEvent : EcsEvent {
  explicit ChangeStateEvent(const ClassInfo& state) : State(state) {}
  const ClassInfo& State;  // the node class of the new state
};

/// Adds a state machine with the states `States` to every new node. ChangeStateEvent changes the state.
template <class N, class Machine, class... States>
class StateFlowSystem : public EntityLookup {
 public:
  struct MachineNode : Node {
    Has<Machine> States_;
  };
  StateFlowSystem() {
    On<&StateFlowSystem::Start>();
    On<&StateFlowSystem::Change>();
  }
  void Start(ComponentAddedEvent&, N& node) {
    node.Entity->template AddComponentOf<Machine>(
        [](Machine& flow) { (flow.Machine.template AddState<States>(), ...); });
  }
  void Change(ChangeStateEvent& event, MachineNode& node) { node.States_->Machine.ChangeState(event.State); }
};

}  // namespace game
