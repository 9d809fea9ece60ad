// Tests that no client can harm another one: three people and a client that never signs in do random things. The same
// seed always does the same.

#include <random>

#include "account/notices/request_events.h"
#include "model/items/item_components.h"
#include "people.h"

namespace game {
namespace {

using test::Person;

/// A practice server with its clients.
class Town : test::People, FieldVisitor {
 public:
  // One seed decides everything that happens in a town, since all choices come from these dice.
  // The loop makes four clients: one for each account and one more.
  explicit Town(int seed) : seed(seed), dice(static_cast<unsigned>(seed)) {
    while (std::ssize(people) <= Accounts) Connect();
  }

  void Play() {
    // In each step one client acts and the server handles it at once. Then all the other clients
    // must still be connected, because a deed may cost its doer the connection but nobody else.
    for (int step = 0; step < 300; ++step) {
      const int number = Below(Accounts + 1);
      const std::string deed = Act(*people[number], number);
      // The server gets its turn without time passing. Time moves when somebody waits.
      Run(0);
      for (const auto& other : people)
        ASSERT_TRUE(other == people[number] || other->Player)
            << FormatText("seed {0}, step {1}: {2}", seed, step, deed);
      if (!people[number]->Player) {  // an event that no game sends can disconnect its sender
        // The new client is appended and then takes the place of the lost one, so that a number
        // keeps its meaning: 0 to 2 have accounts, and 3 stays signed out.
        Connect();
        std::swap(people[number], people.back());
        people.pop_back();
      }
    }
  }

 private:
  static constexpr int Accounts = 3;  // the client after them never signs in
  // A test fixture needs this method before it can be created by hand, as the test at the end does
  // for each seed.
  void TestBody() override {}

  struct Deed {
    // An empty target stands for any entity that the client knows. In the list below, an event
    // that is named several times is drawn more often, such as BattleReadyEvent.
    std::string_view Event, Target;
  };
  /// What people do often, and on which entity. Random events alone would hardly ever bring two people together.
  static constexpr Deed Usual[] = {{"IdListTargetEvent", "user"},
                                   {"EntryActionRequest", "user"},
                                   {"EntryInviteEvent", "other player"},
                                   {"BattleRoomRequestEvent", "user"},
                                   {"RoomOpenRequestEvent", "room"},
                                   {"RoomCodeEnteredEvent", "user"},
                                   {"RoomStartEvent", "room"},
                                   {"RoomJoinEvent", "side of a room"},
                                   {"ChoiceFlagEvent", "room"},
                                   {"EntityActionThirdEvent", "other player"},
                                   {"RoomLeaveEvent", "room"},
                                   {"TimedEntryChoiceEvent", "open room"},
                                   {"EntryActivatedEvent", "battle mode"},
                                   {"EntryWatchEvent", "other player"},
                                   {"SlotRefreshForwardEvent", "user"},
                                   {"ChatPost", "Room"},
                                   {"ChatPost", "Party"},
                                   {"BattleReadyEvent", "battle"},
                                   {"BattleReadyEvent", "battle"},
                                   {"BattleReadyEvent", "battle"},
                                   {"DialogConfirmedEvent", "battle"}};

  // Gives 0 up to limit - 1, so the limit must be above zero. The plain remainder is the same with
  // every standard library, which the standard does not promise for its distributions.
  int Below(int limit) { return static_cast<int>(dice() % static_cast<unsigned>(limit)); }
  template <class List>
  auto& OneOf(List&& list) {
    // The list must not be empty. The result refers into the list, so with a temporary one it has
    // to be copied in the same statement.
    return std::data(list)[Below(static_cast<int>(std::size(list)))];
  }

  // The order sets the odds: signing in or out comes first, then waiting, then the answer to an
  // open request, and an event is sent if none of these was chosen. The text that is returned
  // names the deed in a failure.
  std::string Act(Person& person, int number) {
    const bool isSignedIn = person.Player->IsSignedIn();
    if (!isSignedIn && number < Accounts && Below(3) == 0) return SignIn(person, number);
    if (isSignedIn && Below(40) == 0) return person.Player->SignOut(), "signs out";
    if (Below(8) == 0) {
      const int seconds = OneOf(std::array{1, 1, 3, 10, 30});
      // Waiting goes in steps of one second, so that the server acts in between as it would in a
      // real pause.
      for (int i = 0; i < seconds; ++i) Run(1);
      return "waits";
    }
    const auto asked = person.Heard<RequestEvent>();
    if (!asked.empty()) {
      const auto answer = Make<RequestAnswerEvent>();
      // The answer repeats the ids of the latest request, so that it fits a question that was
      // really asked. Random ids would hardly ever do so.
      answer->Ids = asked.back()->Ids;
      answer->IsFirstKind = dynamic_cast<InviteEvent*>(asked.back().get());
      // Four of five requests are accepted, since more can happen between people who meet.
      answer->Accepted = Below(5) > 0;
      return Send(person, answer, "user");
    }
    std::vector<Deed> usual(std::begin(Usual), std::end(Usual));
    // An event stays in the choice if the client knows an entity that it can go to. A room event
    // is thus left out while the client knows no room.
    std::erase_if(usual, [&](const Deed& deed) { return IdsOf(person, deed.Target).empty(); });
    // Someone signed in picks a usual deed two times out of three. All other cases draw from every
    // event that a client can send, with any known entity as the target.
    const Deed deed = isSignedIn && !usual.empty() && Below(3) ? OneOf(usual) : Deed{OneOf(SharedEvents()), ""};
    return Send(person, deed.Event, deed.Target);
  }

  /// Each account has met another made-up player.
  std::string SignIn(Person& person, int number) {
    const std::string name = std::array{"Fox", "Owl", "Elk"}[number];
    const auto account = PracticeAccount::Of(name);
    // The account outlasts a sign-out, so it is filled just the first time. The levels are then 1,
    // 4 and 7, and the acquaintances 806, 807 and 808.
    if (!account->KeptBefore<LevelComponent>()) {
      account->Kept<LevelComponent>([=](auto& own) { own.Level = 1 + 3 * number; }, 0);
      account->Restore(
          {{"Acquaintances", ReplaceAll(R"({"All":[{"Id":#,"ToUser":1}]})", "#", FormatNumber(806 + number))}});
    }
    person.Player->SignIn(name);
    return name + " signs in";
  }

  /// Returns the entities of this name that the client knows. An empty name means all entities.
  static std::vector<EntityId> IdsOf(const Person& person, std::string_view name) {
    std::vector<EntityId> ids = person.Known();
    std::erase_if(ids, [&](EntityId id) {
      const ServerEntity* entity = person.Player->Client.Find(id);
      // With a name, ids without an entity are dropped. Without one they stay, so events can also
      // go to entities that the client can no longer find.
      return !name.empty() && (!entity || entity->Name() != name);
    });
    return ids;
  }

  std::string Send(Person& person, std::string_view event, std::string_view target) {
    // The ids are gathered before the fields are visited, because Field draws from them. They are
    // never empty, since the made-up players are among them.
    ids.clear();
    for (int i = 0; i < std::ssize(PracticePlayer::Others); ++i) ids.push_back(PracticePlayer::FirstOther + i);
    for (const auto& each : people) {
      // Five copies of each person who is signed in make it likelier that an event is about a real
      // one.
      if (each->Player->IsSignedIn()) ids.insert(ids.end(), 5, each->Player->Account->IdForOthers());
      // Rooms known to any client are included, so a client can also name a room that it was never
      // shown.
      std::ranges::copy(IdsOf(*each, "room"), std::back_inserter(ids));
    }
    if (target.empty()) std::ranges::copy(person.Known(), std::back_inserter(ids));
    // The name must belong to a registered event, as nothing here checks what Find returns.
    const auto made = std::dynamic_pointer_cast<EcsEvent>(std::shared_ptr<Described>(ClassInfo::Find(event)->Create()));
    made->VisitFields(*this);
    return Send(person, made, target);
  }
  std::string Send(Person& person, const std::shared_ptr<EcsEvent>& event, std::string_view target) {
    const std::vector<EntityId> targets = IdsOf(person, target);
    // Without a fitting entity the event is still sent, but to none, and the text then says 0.
    const std::vector<EntityId> to = targets.empty() ? std::vector<EntityId>() : std::vector{OneOf(targets)};
    person.Send(event, to);
    return FormatText("sends {0} to {1}", event->ToText(), to.empty() ? 0 : to[0]);
  }

  /// Returns the names of the events that a client can send.
  static const std::vector<std::string_view>& SharedEvents() {
    static const std::vector<std::string_view> all = [] {
      struct : Protocol {
        // The set sorts the names, so the same seed draws the same events whatever the order of
        // registration.
        std::set<std::string_view> Events;
        void Register(const ClassInfo& type) override {
          if (type.Make && type.Is(ClassOf<EcsEvent>())) Events.insert(type.Name);
        }
      } protocol;
      SharedTypeRegistrar(protocol).RegisterAll();
      return std::vector(protocol.Events.begin(), protocol.Events.end());
    }();
    return all;
  }

  /// Gives a field of an event a random value.
  void Field(std::string_view, const FieldKind& kind, void* value) override {
    // Owl is also the name of an account, so a random text can hit a real player. The -1 tries
    // numbers below the usual range.
    static constexpr const char *numbers[] = {"0", "1", "2", "3", "6", "-1"}, *texts[] = {"", "Owl", "Badger", "Hello"};
    if (kind.Type == typeid(EntityId)) {
      *static_cast<EntityId*>(value) = OneOf(ids);
    } else if (kind.Type == typeid(EntityPointer)) {
      *static_cast<EntityPointer*>(value) = std::make_shared<ServerEntity>(OneOf(ids));
    } else if (kind.Fields) {
      // A record inside the event is filled field by field through this same method.
      kind.Fields(value, *this);
    } else if (kind.Add) {
      // An optional value is there half of the time, and a list gets up to three elements. Fields
      // of a kind that no branch knows keep their first value.
      for (int left = Below(kind.IsOptional ? 2 : 4); left > 0; --left) {
        kind.Add(value, [&](void* key, void* element) {
          if (kind.Key) Field("", *kind.Key, key);
          Field("", *kind.Element, element);
        });
      }
    } else if (kind.ReadText) {
      kind.ReadText(value, kind.IsNumber ? OneOf(numbers) : OneOf(texts));
    }
  }

  const int seed;
  std::mt19937 dice;
  std::vector<EntityId> ids;  // for the fields of the next event
};

TEST(RandomPeople, DoNotHarmEachOther) {
  // A fatal failure leaves only Play, so the loop has to ask for it, or the later seeds would hide
  // the first report.
  for (int seed = 1; seed <= 20 && !HasFatalFailure(); ++seed) Town(seed).Play();
}

}  // namespace
}  // namespace game
