#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The answer of the desktop client to a purchase that was paid there.
struct SteamTransactionRecord {
  std::uint32_t AppId = 0;
  std::uint64_t OrderId = 0;
  std::uint8_t Authorized = 0;
};

/// What the game asks of the Steam client. The events fire inside of `RunCallbacks`.
class ISteamClient {
 public:
  virtual ~ISteamClient() = default;
  virtual bool IsSteamRunning() = 0;
  virtual void RunCallbacks() = 0;
  virtual void Shutdown() = 0;
  virtual void SetWarningMessageHook(std::function<void(std::string_view)> hook) = 0;
  virtual std::uint32_t GetAuthSessionTicket(std::span<std::uint8_t> buffer) = 0;  // its length
  virtual std::uint64_t GetSteamID() = 0;
  virtual std::string GetPersonaName() = 0;

  EngineEvent<> TicketResponded, OverlayToggled;
  EngineEvent<const SteamTransactionRecord&> TransactionAuthorized;
};

/// Owns the line to the client. It sleeps until a build that has the client's library calls `Adopt`.
class SteamManager : public Behaviour {
 public:
  FIELDS(Behaviour)

  static Ref<SteamManager> Instance();  // made when it is first asked for
  static bool Initialized() { return Instance()->client != nullptr; }
  static ISteamClient& Client();  // NullReferenceError unless it is initialised
  void Adopt(std::shared_ptr<ISteamClient> started);

  void Awake() override { SetEnabled(client != nullptr); }
  void Update() override;
  void OnDestroy() override;

 private:
  std::shared_ptr<ISteamClient> client;
};

/// Asks for the session ticket, and keeps it for the rest of the run.
class SteamTicketBehaviour : public Behaviour, public IComponent {
 public:
  float RequestInterval = 10;  // seconds
  FIELDS(Behaviour, RequestInterval)
  float LastRequestTime = -10;
  bool RequestFlag = false;
  std::shared_ptr<IEntity> Target;  // of its events; it outlives the login screen

  static std::string& TicketText();  // a secret; empty until one has come
  static std::string SteamIdText();
  void RequestTicket(bool flag);
  void OnTicketResponse();

 private:
  std::vector<std::uint8_t> ticketBuffer;
};

/// Listens to the client. It removes itself where there is none.
class SteamSession : public Behaviour {
 public:
  Ref<SteamTicketBehaviour> TicketPrefab;
  FIELDS(Behaviour, TicketPrefab)

  static void Build();  // it outlives the scene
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
struct SteamLoginStartEvent : EcsEvent {};  // the button of the login screen

// To the server.
struct SteamCredentialsEvent : EcsEvent, SharedMarker {
  std::string SteamId, Ticket;
  FIELDS(EcsEvent, SteamId, Ticket)
};
struct SteamLoginEvent : EcsEvent, SharedMarker {
  std::string SteamId, Ticket, DeviceId, PersonaName;
  FIELDS(EcsEvent, SteamId, Ticket, DeviceId, PersonaName)
};
struct SteamUnavailableSignal : EcsEvent, SharedMarker {};
struct SteamEventCopy : SteamTransactionEvent, SharedMarker {};  // on the user

// From the server, on the session.
struct SteamAuthRequestEvent : EcsEvent, SharedMarker {
  std::string SteamId, Ticket;
  bool Answered = false;
  FIELDS(EcsEvent, SteamId, Ticket, Answered)
};
struct SteamTicketRequestEvent : EcsEvent, SharedMarker {  // the one it was sent is too old
  bool Flag = false;
  FIELDS(EcsEvent, Flag)
};

/// Whether the login screen offers to sign in by the client.
bool SteamSignInAvailable();

}  // namespace game
