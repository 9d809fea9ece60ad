/*
 * Builds the client's network services and connects them through the service registry.
 * `Initialize` is the entry point: `Init` creates the value channel, the shared types, the entity
 * pool, the command codec and the connection, and then the entity template is registered. Later
 * steps use the objects of earlier ones, so the order matters.
 */
#include "net/connection/network_module.h"

#include "framework/engine/engine.h"
#include "framework/entities/entity_pool.h"
#include "framework/entities/template_registry.h"
#include "net/clock/game_time_codec.h"
#include "net/connection/network_bridge.h"
#include "net/connection/socket_connection.h"
#include "net/movement/movement_codecs.h"
#include "net/sharing/server_values.h"
#include "net/sharing/shared_types.h"

namespace game {

std::shared_ptr<SocketConnection> NetworkSetup::CreateServices(IEngineService& engine, IProtocol& protocol) {
  ServiceRegistry& services = ServiceRegistry::Instance();
  services.Register(std::make_shared<CommandListPool>());
  auto registrar = std::make_shared<SharedTypeRegistrar>(protocol);
  registrar->RegisterAll();
  engine.AddHandlerProcessor(*registrar);
  services.Register(registrar);
  auto entities = std::make_shared<EntityPool>(engine);
  services.Register(entities);
  auto codec = std::make_shared<CommandCodec>(&engine.Templates());
  // Without the optional arguments, the entity and group codecs use the registered services, as a
  // client needs.
  codec->Init(protocol);
  services.Register(codec);
  return CreateConnection(engine, protocol, *entities, codec);
}

std::shared_ptr<SocketConnection> NetworkSetup::CreateConnection(IEngineService& engine, IProtocol& protocol,
                                                                 EntityPool& entities,
                                                                 std::shared_ptr<CommandCodec> codec) {
  // The packet codec shares ownership of the command codec but keeps only a reference to the
  // protocol, which must therefore outlive the connection.
  auto connection = std::make_shared<SocketConnection>(std::make_unique<PacketCodec>(protocol, std::move(codec)),
                                                       std::make_unique<TcpSocket>());
  // The bridge's constructor attaches it to the engine, so from here on changes are queued for
  // this connection. This function keeps no pointer to the bridge and leaves it to the registry.
  ServiceRegistry::Instance().Register(std::make_shared<NetworkBridge>(engine, *connection, entities));
  return connection;
}

void NetworkSetup::RegisterGameCodecs(IProtocol& protocol) {
  protocol.RegisterCodec<MovementState>(std::make_unique<MovementStateCodec>());
  protocol.RegisterCodec<MovementPacket>(std::make_unique<MovementPacketCodec>());
  // `GameTimeCodec` asks for the clock's offset only when it encodes or decodes, so it can be
  // registered before the clock has started.
  protocol.RegisterCodec<GameTime>(std::make_unique<GameTimeCodec>());
}

void NetworkModule::Init() {
  ServiceRegistry& services = ServiceRegistry::Instance();
  auto channel = std::make_shared<ServerValueChannel>();
  // One channel is registered under both interfaces, so the sink and the source are the same
  // object.
  services.Register<IServerValueSink>(channel);
  services.Register<IServerValueSource>(channel);
  auto connection = NetworkSetup::CreateServices(*EngineService, *Protocol);
  // `CommandCodec::Decode` checks for the pools on each call, so they can be registered after the
  // codec; until then it makes new commands.
  services.Register(std::make_shared<CommandPools>());
  services.Register<INetClient>(connection);
}

void NetworkModule::RegisterTemplate() { TemplateRegistry->Register<NetworkEntityTemplate>(); }

void NetworkModule::Initialize() {
  Init();
  RegisterTemplate();
}

}  // namespace game
