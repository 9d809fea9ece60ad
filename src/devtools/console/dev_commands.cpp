/*
 * Connects the console to the server: each table row names a command and the function that turns
 * its typed line into an event. When a session is added, OnActivate stores its entity as the
 * target, creates the console if there is none yet, and adds the commands. A typed line later
 * reaches a handler, which builds the event and passes it to Send. The handlers find the entity
 * through the static target, so they keep working for the next session.
 */
#include "devtools/console/dev_commands.h"

#include "devtools/console/dev_command_events.h"
#include "devtools/console/dev_console.h"
#include "model/session.h"

namespace game {

REGISTER(DevCommandEvent01);
REGISTER(DevCommandEvent02);
REGISTER(DevCommandEvent03);
REGISTER(DevCommandEvent04);
REGISTER(DevCommandEvent05);
REGISTER(DevCommandEvent06);
REGISTER(DevCommandEvent07);
REGISTER(DevCommandEvent08);
REGISTER(DevCommandEvent09);
REGISTER(DevCommandEvent10);
REGISTER(DevCommandEvent11);
REGISTER(DevCommandEvent12);
REGISTER(DevCommandEvent13);
REGISTER(DevCommandEvent14);
REGISTER(DevCommandEvent15);
REGISTER(DevCommandEvent16);

namespace {

void Send(EcsEvent& event) {
  // The target is held weakly, so it may be gone between sessions. The event is then dropped with
  // a message, not kept for later.
  const std::shared_ptr<IEntity> target = DevCommandSystem::Target->lock();
  if (!target || !target->IsAlive()) return DevConsole::PrintLine("The game is not connected");
  target->ScheduleEvent(event);
}

template <class T>
void ReadWord(const std::string& word, T& value) {
  // ExecuteTyped in the console catches this error and logs it, so a wrong word ends the command
  // before anything is sent.
  if (!KindOf<T>.ReadText(&value, word)) throw FormatError("invalid argument \"" + word + "\"");
}

/// Sends an event whose fields are set to the words of the line, in this order.
template <class Event, auto... Fields>
void SendWords(const std::string& line) {
  // The first piece is the name of the command, so the arguments start at index 1.
  const DevConsole::Words words = DevConsole::SplitPieces(line);
  Event event;
  // Raised before each use, from left to right: for "money.add Primary 50", piece 1 goes to
  // Currency and piece 2 to Amount. Unused for events without fields.
  [[maybe_unused]] int index = 0;
  (ReadWord(At(words, ++index), event.*Fields), ...);
  Send(event);
}

void Announce(const std::string& line) {
  DevCommandEvent13 event;
  // SendWords would take a single word, but this text may contain spaces.
  event.Text = ReplaceAll(line, "announce ", "");
  Send(event);
}

void RefuseCrash(const std::string&) { DevConsole::PrintLine("not available"); }

struct DevCommand {
  // AddCommands unpacks the members by position, so their order matters there and in the tables.
  const char *Name, *Usage, *Description;
  void (*Handler)(const std::string& line);
};

constexpr DevCommand BaseCommands[] = {
    {"points.add", "<points>", "Adds experience points", &SendWords<DevCommandEvent01, &DevCommandEvent01::Points>},
    {"money.add", "<Primary|Secondary> <amount>", "Adds money",
     &SendWords<DevCommandEvent02, &DevCommandEvent02::Currency, &DevCommandEvent02::Amount>},
    {"tutorial.reset", "tutorial.reset", "Restarts the tutorial", &SendWords<DevCommandEvent03>},
    {"user.ban", "<user> <duration> <reason>", "Bans a user",
     &SendWords<DevCommandEvent04, &DevCommandEvent04::User, &DevCommandEvent04::Duration, &DevCommandEvent04::Reason>},
    {"item.give", "<item>", "Gives an item", &SendWords<DevCommandEvent05, &DevCommandEvent05::Item>},
    {"level.set", "<level>", "Sets the level", &SendWords<DevCommandEvent06, &DevCommandEvent06::Level>},
    {"battle.bots", "<count>", "Sets the number of bots", &SendWords<DevCommandEvent07, &DevCommandEvent07::Count>},
    {"user.kick", "<user>", "Ends a user's session", &SendWords<DevCommandEvent08, &DevCommandEvent08::User>},
    {"battle.time", "<seconds>", "Sets the time left", &SendWords<DevCommandEvent09, &DevCommandEvent09::Seconds>},
};

constexpr DevCommand ExtendedCommands[] = {
    {"crash", "", "Tries the report of a fatal error", &RefuseCrash},
    {"battle.mode", "<Teams|Duel>", "Sets the mode", &SendWords<DevCommandEvent10, &DevCommandEvent10::Mode>},
    {"battle.side", "<None|First|Second>", "Changes sides", &SendWords<DevCommandEvent11, &DevCommandEvent11::Side>},
    {"user.rename", "<user> <name>", "Renames a user",
     &SendWords<DevCommandEvent12, &DevCommandEvent12::User, &DevCommandEvent12::NewName>},
    {"announce", "", "Shows the rest of the line to all players", &Announce},
    {"item.experience", "<item id> <experience>", "Sets the experience of an item",
     &SendWords<DevCommandEvent14, &DevCommandEvent14::ItemId, &DevCommandEvent14::Experience>},
    {"battle.finish", "battle.finish", "Ends the battle", &SendWords<DevCommandEvent15>},
    {"money.take", "<Primary|Secondary> <amount>", "Removes money",
     &SendWords<DevCommandEvent16, &DevCommandEvent16::Currency, &DevCommandEvent16::Amount>},
};

void AddCommands(std::span<const DevCommand> commands) {
  for (const auto& [name, usage, description, handler] : commands) {
    DevConsole::AddCommand(name, usage, description, handler);
  }
}

}  // namespace

void DevCommandSystem::Setup(const Node& node) {
  // Set before the early return, so that the commands of an existing console send to the new
  // session.
  Target = node.Entity->weak_from_this();
  if (Object::FindObjectOfType<DevConsole>()) return;
  // Needs an existing ConsolePrefabHolder, as the result is used unchecked.
  Object::Instantiate(Object::FindObjectOfType<ConsolePrefabHolder>()->ConsolePrefab);
  AddCommands(BaseCommands);
}

ExtendedDevCommandSystem::ExtendedDevCommandSystem() { On<&ExtendedDevCommandSystem::OnActivate>(); }

void ExtendedDevCommandSystem::OnActivate(ComponentAddedEvent&, SessionNode& session) {
  Setup(session);
  // Runs for every session; AddCommand skips the names it already has.
  AddCommands(ExtendedCommands);
}

INSTALL("ExtensionInstaller.Install", 500, ExtendedDevCommandSystem);

}  // namespace game
