#pragma once

#include "framework/handlers/handler_method.h"

namespace game {

/// The parameters of a handler, for the network and the registry.
struct HandlerSignature {
  std::vector<HandlerArgument> Arguments;
  std::vector<const ClassInfo*> EventTypes;
  std::vector<const ClassInfo*> ComponentTypes;  // required and excluded components of all nodes
};

/// A handler method of a system. The class of the handler is its kind, which decides the phase of the event.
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
  void Invalidate() { ++Version; }            // prepared calls are no longer valid
  int CompareTo(const Handler& other) const;  // by method name, then by parameters
  std::string ToText() const;                 // "FrameFirstHandler HornSystem.CoolDown(FrameEvent, VehicleNode)"

  std::uint64_t Version = 0;
  const bool Late;
  const HandlerMethod Method;
  EcsSystem& System;
  const ClassInfo& EventType;
  const HandlerSignature Signature;
  const std::string Name;  // "HornSystem.CoolDown"
  // Node of the first parameter that is filled from the targets of the event.
  const NodeDescription* TargetNode = nullptr;
  const NodeDescription* RequiredTarget = nullptr;  // the handler is called only if a target matches this node
  bool TakesOneTarget = false;                      // whether the only parameter is one required target
  bool ReportsMissing = false;                      // whether a parameter without a node is logged or throws
  class KindInvocationList* FrameList = nullptr;    // list with its prepared calls, only for handlers of frame events

 private:
  void InvokeMeasured(EcsEvent& event, void* const* values) const;
  void NamePlace(Error& error, void* const* values) const;  // "..., in HornSystem.CoolDown for truck (12)"
  const std::string text;
};

// Handlers of ordinary events.
struct FirstPhaseHandler : Handler {
  using Handler::Handler;
};
struct LatePhaseHandler : Handler {
  using Handler::Handler;
};
// Handlers of frame events, which run one kind after another.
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
// Handlers of component events, which the entity sends.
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
