#pragma once

#include "framework/handlers/handler.h"

namespace game {

/// Creates a handler for a method of a system. Returns null if another factory has to create it.
class IHandlerFactory {
 public:
  virtual ~IHandlerFactory() = default;
  virtual std::unique_ptr<Handler> TryCreate(const HandlerMethod& method, EcsSystem& system) = 0;
};

/// Processes every handler, including those that were created before the processor was added.
struct IHandlerProcessor {
  virtual void Process(Handler& handler) = 0;

 protected:
  ~IHandlerProcessor() = default;
};

/// Creates the handlers of one kind.
class HandlerFactory : public IHandlerFactory {
 public:
  using Make = std::unique_ptr<Handler> (*)(bool late, HandlerMethod method, EcsSystem& system,
                                            HandlerSignature signature);

  template <class Kind>
  static Make Maker() {
    return
        [](bool late, HandlerMethod method, EcsSystem& system, HandlerSignature signature) -> std::unique_ptr<Handler> {
          const ClassInfo& eventType = *method.EventType;
          return std::make_unique<Kind>(late, eventType, std::move(method), system, std::move(signature));
        };
  }

  HandlerFactory(bool late, Make make) : late(late), make(make) {}
  std::unique_ptr<Handler> TryCreate(const HandlerMethod& method, EcsSystem& system) override;

 protected:
  virtual bool IsMatch(const HandlerMethod& method) const { return method.Late == late; }
  virtual void Validate(const HandlerMethod& method, const HandlerSignature& signature) const {}

 private:
  const bool late;
  const Make make;
};

/// Creates the handlers of one event class that the framework sends itself.
class MarkerHandlerFactory : public HandlerFactory {
 public:
  MarkerHandlerFactory(bool late, const ClassInfo& eventType, Make make)
      : HandlerFactory(late, make), eventType(eventType) {}

 protected:
  bool IsMatch(const HandlerMethod& method) const override;
  void Validate(const HandlerMethod& method, const HandlerSignature& signature) const override;

 private:
  const ClassInfo& eventType;
};

}  // namespace game
