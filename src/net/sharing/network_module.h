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

/// Receives values of the server that belong to no entity. IServerValueSource passes them on.
class IServerValueSink {
 public:
  virtual ~IServerValueSink() = default;
  virtual void Set(std::shared_ptr<Described> value) = 0;
};
class IServerValueSource {
 public:
  virtual ~IServerValueSource() = default;
  EngineEvent<const std::shared_ptr<Described>&> Changed;  // in the game, always the ServerTimeValue
};
class ServerValueChannel : public IServerValueSink, public IServerValueSource {
 public:
  void Set(std::shared_ptr<Described> value) override;

 private:
  std::shared_ptr<Described> value;
};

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

/// The template of entities that only the server describes.
struct NetworkEntityTemplate : IEntityTemplate {
  TemplateId Id{0x4E45};
};

/// Creates the objects between the framework and the server. ServerConnector then connects.
struct NetworkSetup {
  static std::shared_ptr<SocketConnection> CreateServices(IEngineService& engine, IProtocol& protocol);
  static std::shared_ptr<SocketConnection> CreateConnection(IEngineService& engine, IProtocol& protocol,
                                                            EntityPool& entities, std::shared_ptr<CommandCodec> codec);
  /// Registers the codecs of movement and `GameTime`, for the client and the server.
  static void RegisterGameCodecs(IProtocol& protocol);
};

/// The first module of the game. Needs IEngineService, ITemplateRegistry and IProtocol. Registers INetClient,
/// EntityPool, IServerValueSink, IServerValueSource and other services of the network.
class NetworkModule final : public ILoadStep, public IInitializable {
 public:
  void Init();
  void RegisterTemplate();
  void Initialize() override;  // calls `Init` and `RegisterTemplate`
  void Start(std::function<void()> done) override { done(); }

  static inline Injected<ITemplateRegistry> TemplateRegistry;
  static inline Injected<IEngineService> EngineService;
  static inline Injected<IProtocol> Protocol;
};

}  // namespace game
