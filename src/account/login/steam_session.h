#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The desktop client's answer to a purchase that the player has paid in the client.
struct SteamTransactionRecord {
  std::uint32_t AppId = 0;
  std::uint64_t OrderId = 0;
  std::uint8_t Authorized = 0;
};

/// The functions of the Steam client that the game uses. `RunCallbacks` raises the events.
class ISteamClient {
 public:
  virtual ~ISteamClient() = default;
  virtual bool IsSteamRunning() = 0;
  virtual void RunCallbacks() = 0;
  virtual void Shutdown() = 0;
  virtual void SetWarningMessageHook(std::function<void(std::string_view)> hook) = 0;
  virtual std::uint32_t GetAuthSessionTicket(std::span<std::uint8_t> buffer) = 0;  // returns the length of the ticket
  virtual std::uint64_t GetSteamID() = 0;
  virtual std::string GetPersonaName() = 0;

  EngineEvent<> TicketResponded, OverlayToggled;
  EngineEvent<const SteamTransactionRecord&> TransactionAuthorized;
};

/// Owns the connection to the client. Disabled until a build with the client's library calls `Adopt`.
class SteamManager : public Behaviour {
 public:
  FIELDS(Behaviour)

  static Ref<SteamManager> Instance();  // created by the first call
  static bool Initialized() { return Instance()->client != nullptr; }
  static ISteamClient& Client();  // throws NullReferenceError unless initialised
  void Adopt(std::shared_ptr<ISteamClient> started);

  void Awake() override { SetEnabled(client != nullptr); }
  void Update() override;
  void OnDestroy() override;

 private:
  std::shared_ptr<ISteamClient> client;
};

/// Requests the session ticket, and keeps it until the game ends.
class SteamTicketBehaviour : public Behaviour, public IComponent {
 public:
  float RequestInterval = 10;  // seconds
  FIELDS(Behaviour, RequestInterval)
  float LastRequestTime = -10;
  bool RequestFlag = false;
  std::shared_ptr<IEntity> Target;  // receives the events about the ticket; exists longer than the login screen

  static std::string& TicketText();  // a secret; empty until the ticket has arrived
  static std::string SteamIdText();
  void RequestTicket(bool flag);
  void OnTicketResponse();

 private:
  std::vector<std::uint8_t> ticketBuffer;
};

/// Handles the events of the client. Removes itself if there is no client.
class SteamSession : public Behaviour {
 public:
  Ref<SteamTicketBehaviour> TicketPrefab;
  FIELDS(Behaviour, TicketPrefab)

  static void Build();  // the created object outlives the scene
  static Ref<SteamTicketBehaviour>& Ticket();
  void Awake() override;

 private:
  void Init();
};

// To the ticket's target.
struct SteamTicketReadyEvent : EcsEvent {};
struct SteamOverlayEvent : EcsEvent {};  // the client has opened or closed its window over the game
struct SteamTransactionEvent : EcsEvent {
  SteamTransactionEvent() = default;
  explicit SteamTransactionEvent(const SteamTransactionRecord& record)
      : OrderId(FormatNumber(record.OrderId)), AppId(record.AppId), Authorized(record.Authorized != 0) {}
  std::string OrderId;
  std::int64_t AppId = 0;
  bool Authorized = false;
  FIELDS(EcsEvent, OrderId, AppId, Authorized)
};
struct SteamLoginStartEvent : EcsEvent {};  // sent by the button of the login screen

// To the session, and forwarded to the server.
struct SteamCredentialsEvent : EcsEvent, SharedMarker {
  std::string SteamId, Ticket;
  FIELDS(EcsEvent, SteamId, Ticket)
};
struct SteamLoginEvent : EcsEvent, SharedMarker {
  std::string SteamId, Ticket, DeviceId, PersonaName;
  FIELDS(EcsEvent, SteamId, Ticket, DeviceId, PersonaName)
};
struct SteamUnavailableSignal : EcsEvent, SharedMarker {};
struct SteamEventCopy : SteamTransactionEvent, SharedMarker {};  // to the user, and forwarded to the server

// From the server, to the session.
struct SteamAuthRequestEvent : EcsEvent, SharedMarker {
  std::string SteamId, Ticket;
  bool Answered = false;
  FIELDS(EcsEvent, SteamId, Ticket, Answered)
};
struct SteamTicketRequestEvent : EcsEvent, SharedMarker {  // the server's ticket is too old
  bool Flag = false;
  FIELDS(EcsEvent, Flag)
};

/// Whether the login screen offers to sign in with the client.
bool SteamSignInAvailable();

}  // namespace game
