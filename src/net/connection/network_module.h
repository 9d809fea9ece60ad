#pragma once

#include "framework/handlers/handler_factory.h"
#include "framework/injected.h"
#include "framework/services/sequential_loader.h"
#include "framework/template.h"
#include "net/protocol/shared_marker.h"
#include "net/sharing/net_client.h"

namespace game {

class CommandCodec;
class EntityPool;
class IEngineService;
class IProtocol;
class ITemplateRegistry;
class SocketConnection;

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
