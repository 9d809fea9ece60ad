#pragma once

#include "framework/handlers/handler_method.h"

namespace game {

/// What a handler takes, as the network and the registry read it.
struct HandlerSignature {
  std::vector<HandlerArgument> Arguments;
  std::vector<const ClassInfo*> EventTypes;
  std::vector<const ClassInfo*> ComponentTypes;  // required and excluded, of all nodes
};

/// One handler of one system. Its class is its kind: it says in which phase of which event it runs.
class Handler {
 public:
  Handler(bool late, const ClassInfo& eventType, HandlerMethod method, EcsSystem& system, HandlerSignature signature);
  virtual ~Handler() = default;
  Handler(const Handler&) = delete;

  void Invoke(EcsEvent& event, void* const* values) const {
    try {
      if (Profiler::Enabled) return InvokeMeasured(event, values);
      Method.Call(System, event, values);
    } catch (Error& error) {
      NamePlace(error, values);
      throw;
    }
  }
  void Invalidate() { ++Version; }            // what was prepared before is stale
  int CompareTo(const Handler& other) const;  // by method names, then by parameters
  std::string ToText() const;                 // "FrameFirstHandler HornSystem.CoolDown(FrameEvent, VehicleNode)"

  std::uint64_t Version = 0;
  const bool Late;
  const HandlerMethod Method;
  EcsSystem& System;
  const ClassInfo& EventType;
  const HandlerSignature Signature;
  const std::string Name;                           // "HornSystem.CoolDown"
  const NodeDescription* TargetNode = nullptr;      // of the first parameter that takes the event's targets
  const NodeDescription* RequiredTarget = nullptr;  // without a target that matches it, nobody is called
  bool TakesOneTarget = false;                      // and nothing else
  bool ReportsMissing = false;                      // a parameter that finds no node is worth a word
  class KindInvocationList* FrameList = nullptr;    // where its calls wait, if it is the handler of a frame event

 private:
  void InvokeMeasured(EcsEvent& event, void* const* values) const;
  void NamePlace(Error& error, void* const* values) const;  // "..., in HornSystem.CoolDown for truck (12)"
  const std::string text;
};

// Ordinary events.
struct FirstPhaseHandler : Handler {
  using Handler::Handler;
};
struct LatePhaseHandler : Handler {
  using Handler::Handler;
};
// Frame events, dispatched kind by kind.
struct EarlyFrameFirstHandler : FirstPhaseHandler {
  using FirstPhaseHandler::FirstPhaseHandler;
};
struct EarlyFrameLateHandler : LatePhaseHandler {
  using LatePhaseHandler::LatePhaseHandler;
};
struct FrameFirstHandler : Handler {
  using Handler::Handler;
};
struct FrameLateHandler : Handler {
  using Handler::Handler;
};
struct LateFrameFirstHandler : FirstPhaseHandler {
  using FirstPhaseHandler::FirstPhaseHandler;
};
struct LateFrameLateHandler : LatePhaseHandler {
  using LatePhaseHandler::LatePhaseHandler;
};
struct FixedUpdateHandler : Handler {
  using Handler::Handler;
};
struct LateFixedUpdateHandler : Handler {
  using Handler::Handler;
};
struct AfterFixedStepFirstHandler : Handler {
  using Handler::Handler;
};
struct AfterFixedStepLateHandler : Handler {
  using Handler::Handler;
};
// Component events, sent by the entity.
struct ComponentAddedHandler : FirstPhaseHandler {
  using FirstPhaseHandler::FirstPhaseHandler;
};
struct LateComponentAddedHandler : LatePhaseHandler {
  using LatePhaseHandler::LatePhaseHandler;
};
struct ComponentRemovedHandler : FirstPhaseHandler {
  using FirstPhaseHandler::FirstPhaseHandler;
};
struct LateComponentRemovedHandler : LatePhaseHandler {
  using LatePhaseHandler::LatePhaseHandler;
};

}  // namespace game
