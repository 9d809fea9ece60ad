#pragma once

#include <gtest/gtest.h>

#include "framework/make.h"
#include "net/connection/command_codec.h"
#include "net/connection/net_socket.h"
#include "net/connection/network_module.h"
#include "net/sharing/shared_types.h"
#include "platform/runtime/runtime.h"
#include "practice/practice_player.h"
#include "practice/practice_server.h"

namespace test {

using game::EcsEvent;
using game::EntityId;

/// A client of the practice server without a game. Remembers the events that the server has sent.
class Person {
 public:
  Person() {
    game::NetworkSetup::RegisterGameCodecs(protocol);
    game::SharedTypeRegistrar(protocol).RegisterAll();
    commands->Init(protocol, [](EntityId id) { return std::make_shared<game::ServerEntity>(id); }, &groups);
  }

  /// Says something to the server, as the game does. The event is sent to the user if no entity is named.
  template <class E>
  void Say(const std::function<void(E&)>& fill = {}, EntityId to = game::PracticePlayer::UserId) {
    const auto event = game::Make<E>(fill);
    Player->Client.OnEvent(*event, {Player->Client.Get(to).Share()});
  }
  /// Sends an event over the connection, to entities with these ids.
  void Send(std::shared_ptr<EcsEvent> event, const std::vector<EntityId>& targets) {
    const auto command = std::make_shared<game::SendEventCommand>();
    command->Event = std::move(event);
    for (EntityId id : targets) command->Entities.push_back(std::make_shared<game::ServerEntity>(id));
    game::ProtocolBuffer content;
    commands->Encode(content, command);
    game::MemoryCodecStream block;
    game::BlockFraming::Write(content, block);
    Line.Send(block.Content());
  }
  /// Reads all that the server has sent until now.
  void Read() {
    for (int i = 0; i < 2000 && received < Player->Client.BytesSent(); ++i) {
      Line.Poll();
      if (!Line.CanRead()) {
        usleep(1000);
        continue;
      }
      std::vector<std::uint8_t> bytes(Line.Available());
      const std::size_t count = Line.Receive(bytes);
      incoming.Append(std::span(bytes).first(count));
      received += static_cast<std::int64_t>(count);
    }
    for (game::CommandBatch batch; incoming.TryReadCommands(batch); batch.Clear()) {
      for (auto& command : batch.Commands) {
        if (auto* sent = dynamic_cast<game::SendEventCommand*>(command.get())) heard.push_back(sent->Event);
        Note(*command);
      }
    }
  }
  /// Returns the events of this class since the last call, and forgets all others.
  template <class E>
  std::vector<std::shared_ptr<E>> Heard() {
    std::vector<std::shared_ptr<E>> found;
    for (const auto& event : std::exchange(heard, {})) {
      if (auto wanted = std::dynamic_pointer_cast<E>(event)) found.push_back(wanted);
    }
    return found;
  }
  bool Sees(EntityId id) const { return Player->Client.Find(id) != nullptr; }
  template <class T>
  bool Has(EntityId id) const {
    return Sees(id) && Player->Client.Get(id).HasComponentOf<T>();
  }
  template <class T>
  const T& The(EntityId id) const {
    return Player->Client.Get(id).GetComponentOf<T>();
  }

  /// Returns the entities that the client knows, in the order of their arrival.
  std::vector<EntityId> Known() const { return known.Keys(); }
  /// Returns the component that the client was told of, or null. Others may see the same entity with other components.
  template <class T>
  const T* Knows(EntityId id) const {
    const auto* entity = known.Find(id);
    if (!entity) return nullptr;
    const auto component = entity->find(&game::ClassOf<T>());
    return component == entity->end() ? nullptr : dynamic_cast<const T*>(component->second.get());
  }

  game::TcpSocket Line;
  game::PracticePlayer* Player = nullptr;  // null after the server has removed the player

 private:
  void Note(const game::INetCommand& command) {
    if (auto* share = dynamic_cast<const game::EntityShareCommand*>(&command)) {
      for (auto& component : share->Components) known[share->EntityId][&game::ClassOf(*component)] = component;
    } else if (auto* unshare = dynamic_cast<const game::EntityUnshareCommand*>(&command)) {
      known.Remove(unshare->Entity->Id());
    } else if (auto* add = dynamic_cast<const game::ComponentAddCommand*>(&command)) {
      known[add->Entity->Id()][&game::ClassOf(*add->Component)] = add->Component;
    } else if (auto* remove = dynamic_cast<const game::ComponentRemoveCommand*>(&command)) {
      known[remove->Entity->Id()].erase(remove->ComponentType);
    }
  }

  game::GroupRegistry groups;
  game::Protocol protocol;
  std::shared_ptr<game::CommandCodec> commands = std::make_shared<game::CommandCodec>(nullptr);
  game::PacketCodec incoming{protocol, commands};
  std::vector<std::shared_ptr<EcsEvent>> heard;
  game::OrderedMap<EntityId, std::map<const game::ClassInfo*, game::ComponentPointer>> known;  // components by entity
  std::int64_t received = 0;
};

/// Several people on one practice server.
class People : public testing::Test {
 protected:
  People() { game::ServiceRegistry::Instance().Register<game::IServerClock>(std::make_shared<game::OwnClock>()); }

  /// Connects one more client.
  Person& Connect() {
    Poll();  // the server removes players who have lost the connection
    Person& person = *people.emplace_back(std::make_unique<Person>());
    const std::size_t before = server.Players().size();
    person.Line.Connect("127.0.0.1", server.Port(), [] {});
    for (int i = 0; i < 2000 && (server.Players().size() <= before || !person.Line.IsConnected()); ++i) {
      person.Line.Poll();
      Poll();
      usleep(1000);
    }
    if (server.Players().size() > before) person.Player = server.Players().back().get();
    EXPECT_TRUE(person.Player);
    return person;
  }
  /// Connects one more client, and signs in.
  Person& Come(const std::string& name) {
    Person& person = Connect();
    person.Player->SignIn(name);
    Run(0);
    return person;
  }
  void Run(double seconds) {
    now += seconds;
    Poll();
    for (auto& person : people) {
      if (person->Player) person->Read();
    }
  }

  platform::Runtime runtime;
  game::PracticeServer server;
  std::vector<std::unique_ptr<Person>> people;
  double now = 0;

 private:
  void Poll() {
    server.Poll(now);
    for (auto& person : people) {
      const auto isOwn = [&](auto& player) { return player.get() == person->Player; };
      if (std::ranges::none_of(server.Players(), isOwn)) person->Player = nullptr;
    }
  }
};

}  // namespace test
