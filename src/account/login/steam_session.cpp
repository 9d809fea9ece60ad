/*
 * Signs the player in with a Steam session ticket and supplies the server with it. The manager's
 * update pumps the client's callbacks. When the login form appears, a persistent session object is
 * built and requests a ticket; the client's reply stores it as hex text and sends an event to the
 * ticket's target. One system then signs in through the form, and another passes the credentials
 * to the session. The ticket object and its text are shared for the whole run, so callers check
 * `HasTicket` before they read the Steam id, which throws without a client.
 */
#include "account/login/steam_session.h"

#include "account/login/credential_codec.h"
#include "account/login/login_views.h"
#include "account/login/sign_in.h"
#include "framework/engine/system_target.h"
#include "framework/system.h"
#include "model/session.h"
#include "model/user/current_user.h"
#include "platform/machine/preferences.h"
#include "services/boot/engine_access.h"
#include "services/scene/scene_names.h"

namespace game {

namespace {

constexpr std::size_t TicketCapacity = 1024;

PerRun<Ref<SteamManager>> manager;
PerRun<Ref<SteamSession>> session;
// Outlives a single `SteamSession`, so that a later one does not add the listeners a second time
// and double each event.
PerRun<bool> callbacksCreated;

// Drops the event if there is no ticket object or it has no target yet.
void SendToTarget(EcsEvent&& event) {
  const Ref<SteamTicketBehaviour>& ticket = SteamSession::Ticket();
  if (ticket && ticket->Target) EngineAccess::SendEvent(event, *ticket->Target);
}

void CreateCallbacks(ISteamClient& client) {
  // The listeners look the ticket up at each event instead of capturing it, because `Init` adds
  // them before it creates the ticket.
  client.TicketResponded.AddListener([] {
    if (SteamSession::Ticket()) SteamSession::Ticket()->OnTicketResponse();
  });
  client.TransactionAuthorized.AddListener(
      [](const SteamTransactionRecord& record) { SendToTarget(SteamTransactionEvent(record)); });
  client.OverlayToggled.AddListener([] {
    if (!SteamTicketBehaviour::TicketText().empty()) SendToTarget(SteamOverlayEvent());
  });
}

// Tests the client first, because a stored text alone is not enough: the Steam id and the persona
// name are read from the client.
bool HasTicket() { return SteamManager::Initialized() && !SteamTicketBehaviour::TicketText().empty(); }

struct SessionNode : Node {
  Has<SessionComponent> Session;
};

class SteamLoginSystem : public EntityLookup {
 public:
  struct FormNode : Node {
    Has<LoginFormView> Form;
  };

  SteamLoginSystem() {
    On<&SteamLoginSystem::ShowEntry>();
    On<&SteamLoginSystem::Start>();
    On<&SteamLoginSystem::SendLogin>();
  }

  // The session is built first, because that requests the ticket. The reply may come later than
  // the form, so `SendLogin` sets the entry's visibility again.
  void ShowEntry(ComponentAddedEvent&, FormNode& screen) {
    SteamSession::Build();
    screen.Form->SteamEntry->SetActive(HasTicket());
  }

  // The player's click signs in even if the automatic sign-in is suppressed, whereas `SendLogin`
  // respects the suppression.
  void Start(SteamLoginStartEvent&, FormNode& screen, All<SessionNode> server) { SignIn(*screen.Form, *server); }

  void SendLogin(SteamTicketReadyEvent&, All<FormNode> screen, All<SessionNode> server) {
    screen->Form->SteamEntry->SetActive(HasTicket());
    if (SteamSignInAvailable()) SignIn(*screen->Form, *server);
  }

 private:
  void SignIn(LoginFormView& form, SessionNode& server) {
    // Returns before the overlay is shown, so that the form is not left waiting for a request that
    // was not sent.
    if (!HasTicket()) return;
    form.SetWaiting(true);
    // Lifts the suppression, so that the next ticket can sign in without a click.
    PlayerPrefs::SetInt(SignInPreferences::SteamSuppressed, 0);
    SteamLoginEvent login;
    login.SteamId = SteamTicketBehaviour::SteamIdText();
    login.Ticket = SteamTicketBehaviour::TicketText();
    login.DeviceId = DeviceId::Get();
    login.PersonaName = SteamManager::Client().GetPersonaName();
    ScheduleEventOnNode(login, server);
  }
};
INSTALL("AccountInstaller.RegisterSystems", 500, SteamLoginSystem);

class SteamQuerySystem : public EntityLookup {
 public:
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
  };

  SteamQuerySystem() {
    On<&SteamQuerySystem::AnswerAuthRequest>();
    On<&SteamQuerySystem::SendCredentials>();
    On<&SteamQuerySystem::RequestAgain>();
    On<&SteamQuerySystem::Forward>();
  }

  // The answer is written into the request itself and also sent as a separate event. A request
  // without a ticket counts as answered too, and the server gets the unavailable signal instead.
  void AnswerAuthRequest(SteamAuthRequestEvent& request, SessionNode& server) {
    request.Answered = true;
    if (!HasTicket()) return ScheduleEventOfTypeOnNode<SteamUnavailableSignal>(server);
    request.SteamId = SteamTicketBehaviour::SteamIdText();
    request.Ticket = SteamTicketBehaviour::TicketText();
    Tell(server);
  }

  void SendCredentials(AnyOf<SteamTicketReadyEvent, SteamOverlayEvent>, All<SessionNode> server) {
    if (HasTicket()) Tell(*server);
  }

  // `RequestTicket` ignores this if the last request is too recent.
  void RequestAgain(SteamTicketRequestEvent& request, SessionNode&) {
    if (SteamSession::Ticket()) SteamSession::Ticket()->RequestTicket(request.Flag);
  }

  void Forward(SteamTransactionEvent& transaction, All<UserNode> user) {
    // The copy is itself a `SteamTransactionEvent`. Without this check, a copy that reaches this
    // handler would be copied again without end.
    if (dynamic_cast<SteamEventCopy*>(&transaction)) return;
    SteamEventCopy copy;
    // Assigns just the base part; the copy's own type adds the `SharedMarker` that the received
    // event lacks.
    static_cast<SteamTransactionEvent&>(copy) = transaction;
    ScheduleEventOnNode(copy, *user);
  }

 private:
  // Call it only after `HasTicket`, because `SteamIdText` throws without a client.
  void Tell(SessionNode& server) {
    SteamCredentialsEvent credentials;
    credentials.SteamId = SteamTicketBehaviour::SteamIdText();
    credentials.Ticket = SteamTicketBehaviour::TicketText();
    ScheduleEventOnNode(credentials, server);
  }
};
INSTALL("PlatformServicesInstaller.Install", 900, SteamQuerySystem);

}  // namespace

Ref<SteamManager> SteamManager::Instance() {
  if (!*manager) manager = GameObject::Create("SteamManager")->AddComponent<SteamManager>();
  return *manager;
}

ISteamClient& SteamManager::Client() {
  if (!Initialized()) ThrowNullReference("Steam client");
  return *Instance()->client;
}

// `started` must not be null. Enabling comes last and starts `Update`, without which the client
// would raise no events.
void SteamManager::Adopt(std::shared_ptr<ISteamClient> started) {
  client = std::move(started);
  client->SetWarningMessageHook([](std::string_view warning) { Debug::LogWarning(warning); });
  GetGameObject()->AddComponent<PersistentObjectMarker>();
  DontDestroyOnLoad(GetGameObject());
  SetEnabled(true);
}

void SteamManager::Update() {
  if (client) client->RunCallbacks();
}

void SteamManager::OnDestroy() {
  // The member is already null while the client shuts down, so `Initialized` is false for code
  // that runs meanwhile.
  if (client) std::exchange(client, nullptr)->Shutdown();
}

std::string& SteamTicketBehaviour::TicketText() {
  static PerRun<std::string> text;
  return text;
}

std::string SteamTicketBehaviour::SteamIdText() { return FormatNumber(SteamManager::Client().GetSteamID()); }

void SteamTicketBehaviour::RequestTicket(bool flag) {
  const float now = Time::UnscaledTime();
  // With an interval of 10, a request at second 3 blocks others up to and including second 13. The
  // initial -10 lets the first request pass at any time above 0.
  if (!(RequestInterval < now - LastRequestTime)) return;
  // Recorded before the client is checked, so an attempt without a running client also starts the
  // interval.
  LastRequestTime = now;
  RequestFlag = flag;
  if (!SteamManager::Initialized() || !SteamManager::Client().IsSteamRunning()) return;
  ticketBuffer.assign(TicketCapacity, 0);
  // Cuts the buffer to the ticket's length: a result of 200 leaves 200 bytes, which become 400 hex
  // digits. The minimum keeps a larger result within the capacity.
  ticketBuffer.resize(std::min<std::size_t>(SteamManager::Client().GetAuthSessionTicket(ticketBuffer), TicketCapacity));
}

void SteamTicketBehaviour::OnTicketResponse() {
  Debug::Log("The session ticket has arrived");
  // Stored before the event is sent, because its receivers read the text. Until this point an
  // earlier ticket stays in use.
  TicketText() = Crypto::ToHex(ticketBuffer);
  if (Target) EngineAccess::SendEvent(SteamTicketReadyEvent(), *Target);
}

void SteamSession::Build() {
  if (!SteamManager::Initialized()) return;
  GameObject::Create("SteamSession", [](GameObject& object) {
    object.AddComponent<PersistentObjectMarker>();
    // `Init` instantiates this prefab, so it must be set before `Awake` runs.
    object.AddComponent<SteamSession>()->TicketPrefab = GameObject::Prefab("SteamTicket", [](GameObject& ticket) {
                                                          ticket.AddComponent<SteamTicketBehaviour>();
                                                        })->GetComponent<SteamTicketBehaviour>();
  });
  // Relies on `Awake` having created the ticket. The request has already been made by then, but
  // its reply comes through `RunCallbacks`, after the target is set.
  Ticket()->Target = SystemTarget::Create();
}

Ref<SteamTicketBehaviour>& SteamSession::Ticket() {
  static PerRun<Ref<SteamTicketBehaviour>> ticket;
  return ticket;
}

void SteamSession::Awake() {
  // A surplus session destroys its object but still runs `Init` on the first one, which creates
  // the ticket again if it is gone.
  if (*session) {
    Destroy(GetGameObject());
  } else {
    session = Ref(this);
    DontDestroyOnLoad(GetGameObject());
  }
  (*session)->Init();
}

void SteamSession::Init() {
  if (!SteamManager::Initialized()) return Destroy(Ref(this));
  if (!std::exchange(*callbacksCreated, true)) CreateCallbacks(SteamManager::Client());
  // Makes repeated calls harmless: an existing ticket is neither replaced nor requested again.
  if (Ticket()) return;
  Ticket() = Instantiate(TicketPrefab, GetTransform());
  Ticket()->RequestTicket(false);
}

bool SteamSignInAvailable() {
  // The stored value 1 suppresses the automatic sign-in; `SignIn` writes 0.
  return SteamManager::Initialized() && PlayerPrefs::GetInt(SignInPreferences::SteamSuppressed) != 1;
}

REGISTER(SteamCredentialsEvent);
REGISTER(SteamLoginEvent);
REGISTER(SteamUnavailableSignal);
REGISTER(SteamEventCopy);
REGISTER(SteamAuthRequestEvent);
REGISTER(SteamTicketRequestEvent);

}  // namespace game
