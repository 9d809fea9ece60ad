#pragma once

// Systems for handlers that do one fixed thing. A feature installs them with its own events, nodes and components:
// INSTALL("...", 500, MarkSystem<CardPickedEvent, CardNode, PickedComponent>);

#include "framework/entities/state_machine.h"
#include "framework/scene/pose.h"
#include "framework/system.h"

namespace game {

/// Gives the node's entity a component, unless it has one.
template <class Event, class N, class Marker>
class MarkSystem : public EntityLookup {
 public:
  MarkSystem() { On<&MarkSystem::Mark>(); }
  void Mark(Event&, N& node) { node.Entity->template AddComponentIfAbsent<Marker>(); }
};

/// Takes a component off the node's entity, if it has one.
template <class Event, class N, class Marker>
class UnmarkSystem : public EntityLookup {
 public:
  UnmarkSystem() { On<&UnmarkSystem::Unmark>(); }
  void Unmark(Event&, N& node) { node.Entity->template RemoveComponentIfPresent<Marker>(); }
};

/// Writes a truth value into the node's component: `FlagSystem<OpenEvent, DoorNode, &DoorNode::Door, &Door::IsOpen,
/// true>`.
template <class Event, class N, auto Component, auto Flag, bool Value>
class FlagSystem : public EntityLookup {
 public:
  FlagSystem() { On<&FlagSystem::Set>(); }
  void Set(Event&, N& node) { (*(node.*Component)).*Flag = Value; }
};

/// Answers an event with another one, to the same node.
template <class Event, class N, class Answer>
class AnswerSystem : public EntityLookup {
 public:
  AnswerSystem() { On<&AnswerSystem::Reply>(); }
  void Reply(Event&, N& node) { ScheduleEventOfTypeOnNode<Answer>(node); }
};

/// Answers to the first of several nodes, if there is any: `AnswerFirstSystem<ShownEvent, All<NodeList<CardNode>>,
/// ...>`.
template <class Event, class List, class Answer>
class AnswerFirstSystem : public EntityLookup {
 public:
  AnswerFirstSystem() { On<&AnswerFirstSystem::Reply>(); }
  void Reply(Event&, List nodes) {
    if (!nodes.empty()) ScheduleEventOfTypeOnNode<Answer>(nodes[0]);
  }
};

/// Answers while there is at most one of several nodes: `AnswerFewSystem<ShownEvent, CardNode, All<NodeList<CardNode>>,
/// ...>`.
template <class Event, class N, class List, class Answer>
class AnswerFewSystem : public EntityLookup {
 public:
  AnswerFewSystem() { On<&AnswerFewSystem::Reply>(); }
  void Reply(Event&, N& node, List others) {
    if (others.size() <= 1) ScheduleEventOfTypeOnNode<Answer>(node);
  }
};

/// Answers while an optional node is absent: `AnswerWithoutSystem<ShownEvent, CardNode, All<Optional<LockNode>>, ...>`.
template <class Event, class N, class Other, class Answer>
class AnswerWithoutSystem : public EntityLookup {
 public:
  AnswerWithoutSystem() { On<&AnswerWithoutSystem::Reply>(); }
  void Reply(Event&, N& node, Other other) {
    if (!other) ScheduleEventOfTypeOnNode<Answer>(node);
  }
};

/// Answers after the seconds that the node's component says.
template <class Event, class N, class Answer, auto Component, auto Seconds>
class AnswerLaterSystem : public EntityLookup {
 public:
  AnswerLaterSystem() { On<&AnswerLaterSystem::Reply>(); }
  void Reply(Event&, N& node) {
    NewEventOfType<Answer>().AttachNode(node).ScheduleDelayed((*(node.*Component)).*Seconds);
  }
};

/// Moves an object to the place of another one: `PoseSystem<ShownEvent, DoorNode, &DoorNode::Door, &Door::Leaf,
/// All<FrameNode>, &FrameNode::Frame, &Frame::Hinge>`. The first field refers to a component, the second to a
/// transform.
template <class Event, class N, auto Component, auto Moved, class Source, auto SourceComponent, auto Place>
class PoseSystem : public EntityLookup {
 public:
  PoseSystem() { On<&PoseSystem::Move>(); }
  void Move(Event&, N& node, Source source) {
    CopyPose((*(node.*Component)).*Moved, (*((*source).*SourceComponent)).*Place);
  }
};

/// Tells the sender two numbers of the node's component, in fields of the event.
template <class Event, auto FirstResult, auto SecondResult, class N, auto Component, auto First, auto Second>
class ResultSystem : public EntityLookup {
 public:
  ResultSystem() { On<&ResultSystem::Tell>(); }
  void Tell(Event& event, N& node) {
    event.*FirstResult = (*(node.*Component)).*First;
    event.*SecondResult = (*(node.*Component)).*Second;
  }
};

/// Asks for another state of an entity's state machine.
struct ChangeStateEvent : EcsEvent {
  explicit ChangeStateEvent(const ClassInfo& state) : State(state) {}
  const ClassInfo& State;  // a node class
};

/// Gives every new node a state machine with these states, and changes them when ChangeStateEvent says so.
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
