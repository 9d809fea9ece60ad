#pragma once

#include "framework/framework.h"
#include "framework/make.h"
#include "platform/core/fields.h"
#include "services/crypto/ciphers.h"

namespace game {

struct CheckedNameEvent;
class PracticePlayer;

/// What the practice server knows of a person.
class PracticeAccount {
 public:
  static std::shared_ptr<PracticeAccount> Of(std::string_view name);     // a new one for a new name
  static std::shared_ptr<PracticeAccount> Find(std::string_view login);  // a name or a mail address; may be none
  static std::vector<Bytes> PasswordsOf(std::string_view name);
  /// May an account be called so? The verdict is the answer to his game.
  static std::shared_ptr<CheckedNameEvent> Judge(const std::string& name);
  static bool IsFree(const std::string& name);    // and allowed
  static bool CanBegin(const std::string& name);  // true if a new account may be made for this sign-in
  static bool HasRoom() { return std::ssize(All()) < MaxCount; }
  static constexpr int MaxCount = 200, LongestMail = 254;
  static std::vector<std::shared_ptr<PracticeAccount>>& All();

  struct Mail {
    std::string Address;
    bool IsConfirmed = false;
    std::string Before;  // the confirmed one, until the new one is
    RECORD(Address, IsConfirmed, Before)
  };
  std::shared_ptr<Mail> KnownMail() { return Kept<Mail>({}, 0); }

  /// The person at the desktop client who has made this account; the id is empty for all other accounts.
  struct ClientOwner {
    std::string Id;
    RECORD(Id)
  };
  std::shared_ptr<ClientOwner> KnownOwner() { return Kept<ClientOwner>({}, 0); }

  std::string Name;
  std::vector<Bytes> Passwords;    // their hashes: each of them is right. None: PracticeAccess::Password
  PracticePlayer* User = nullptr;  // who is signed in with it

  /// `Make`, but once for each account: at the next sign-in it is the same object, with all that has changed in it. Its
  /// fields last longer than the server.
  template <class T>
  std::shared_ptr<T> Kept(const std::function<void(T&)>& begin, EntityId of) {
    const platform::FieldKind& kind = platform::KindOf<T>;
    Thing& thing = ThingOf(platform::ClassOf<T>().Name, of, kind);
    if (!thing.Object) thing.Object = Make<T>(begin);
    if (!Read(thing, kind)) thing.Object = Make<T>(begin);
    return std::static_pointer_cast<T>(thing.Object);
  }

  std::map<std::string, std::string> Things() const;  // what is kept, in JSON by its name
  void Restore(const std::map<std::string, std::string>& things);

 private:
  struct Thing {
    std::shared_ptr<void> Object;
    const platform::FieldKind* Kind = nullptr;
    std::string Text;  // until somebody asks for the object
  };
  Thing& ThingOf(std::string_view name, EntityId of, const platform::FieldKind& kind);
  static bool Read(Thing& thing, const platform::FieldKind& kind);  // false: its text is damaged

  std::map<std::string, Thing> all;
};

}  // namespace game
