#pragma once

#include "framework/handlers/handler.h"

namespace game {

/// Turns a method of a system into a handler, or leaves it to the next factory.
class IHandlerFactory {
 public:
  virtual ~IHandlerFactory() = default;
  virtual std::unique_ptr<Handler> TryCreate(const HandlerMethod& method, EcsSystem& system) = 0;
};

/// Sees every handler, also those made before it was added.
struct IHandlerProcessor {
  virtual void Process(Handler& handler) = 0;

 protected:
  ~IHandlerProcessor() = default;
};

/// Makes the handlers of one kind.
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

/// Makes the handlers of exactly one event class that the framework sends itself.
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
