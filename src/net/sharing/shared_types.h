#pragma once

#include "framework/handlers/handler_factory.h"

namespace game {

class IProtocol;

/// Registers the classes that are sent with the protocol.
class SharedTypeRegistrar final : public IHandlerProcessor {
 public:
  explicit SharedTypeRegistrar(IProtocol& protocol) : protocol(protocol) {}
  static bool IsShareable(const ClassInfo& type);
  void RegisterIfShareable(const ClassInfo& type);
  void RegisterAll();                       // all shared classes and groups of the program
  void Process(Handler& handler) override;  // registers the classes in the handler's parameters

 private:
  IProtocol& protocol;
};

}  // namespace game
