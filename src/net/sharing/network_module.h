#pragma once

#include "framework/handlers/handler_factory.h"
#include "framework/injected.h"
#include "framework/services/sequential_loader.h"
#include "framework/template.h"
#include "net/connection/net_client.h"
#include "net/protocol/shared_marker.h"

namespace game {

class CommandCodec;
class EntityPool;
class IEngineService;
class IProtocol;
class ITemplateRegistry;
class SocketConnection;

/// Where the server puts a value for the program itself, and where others hear of it.
class IServerValueSink {
 public:
  virtual ~IServerValueSink() = default;
  virtual void Set(std::shared_ptr<Described> value) = 0;
};
class IServerValueSource {
 public:
  virtual ~IServerValueSource() = default;
  EngineEvent<const std::shared_ptr<Described>&> Changed;  // in a game: a ServerTimeValue, for the server clock
};
class ServerValueChannel : public IServerValueSink, public IServerValueSource {
 public:
  void Set(std::shared_ptr<Described> value) override;

 private:
  std::shared_ptr<Described> value;
};

/// Makes the classes that travel known to the protocol.
class SharedTypeRegistrar final : public IHandlerProcessor {
 public:
  explicit SharedTypeRegistrar(IProtocol& protocol) : protocol(protocol) {}
  static bool IsShareable(const ClassInfo& type);
  void RegisterIfShareable(const ClassInfo& type);
  void RegisterAll();                       // every shared class and group of the program
  void Process(Handler& handler) override;  // the classes that a handler names

 private:
  IProtocol& protocol;
};

/// Of entities that only the server describes.
struct NetworkEntityTemplate : IEntityTemplate {
  TemplateId Id{0x4E45};
};

/// Builds everything between the framework and the server. Nothing is connected yet: see ServerConnector.
struct NetworkSetup {
  static std::shared_ptr<SocketConnection> CreateServices(IEngineService& engine, IProtocol& protocol);
  static std::shared_ptr<SocketConnection> CreateConnection(IEngineService& engine, IProtocol& protocol,
                                                            EntityPool& entities, std::shared_ptr<CommandCodec> codec);
  /// Those of movement and of points in time, for both ends of the line. The client's start does it once.
  static void RegisterGameCodecs(IProtocol& protocol);
};

/// The first module of the game. Needs IEngineService, ITemplateRegistry and IProtocol; registers INetClient,
/// EntityPool, IServerValueSink, IServerValueSource and what they are made of.
class NetworkModule final : public ILoadStep, public IInitializable {
 public:
  void Init();
  void RegisterTemplate();
  void Initialize() override;  // both
  void Start(std::function<void()> done) override { done(); }

  static inline Injected<ITemplateRegistry> TemplateRegistry;
  static inline Injected<IEngineService> EngineService;
  static inline Injected<IProtocol> Protocol;
};

}  // namespace game
