#pragma once

#include "framework/entity.h"
#include "framework/framework.h"
#include "framework/make.h"
#include "platform/core/fields.h"
#include "services/crypto/ciphers.h"

namespace game {

struct CheckedNameEvent;
class PracticePlayer;

/// An account on the practice server.
class PracticeAccount {
 public:
  static std::shared_ptr<PracticeAccount> Of(std::string_view name);     // creates an account for an unknown name
  static std::shared_ptr<PracticeAccount> Find(std::string_view login);  // by name or mail address; may return null
  static std::vector<Bytes> PasswordsOf(std::string_view name);
  /// Returns the event that tells the game whether the name is free, taken or not allowed.
  static std::shared_ptr<CheckedNameEvent> Judge(const std::string& name);
  static bool IsFree(const std::string& name);    // false if the name is taken or not allowed
  static bool CanBegin(const std::string& name);  // whether a sign-in with this unknown name may create an account
  static bool HasRoom() { return std::ssize(All()) < MaxCount; }
  static constexpr int MaxCount = 200, LongestMail = 254;
  static std::vector<std::shared_ptr<PracticeAccount>>& All();

  struct Mail {
    std::string Address;
    bool IsConfirmed = false;
    std::string Before;  // last confirmed address, until `Address` is confirmed
    RECORD(Address, IsConfirmed, Before)
  };
  std::shared_ptr<Mail> KnownMail() { return Kept<Mail>({}, 0); }

  /// Id of this account's player in the menus and battles of other players. Never changes.
  EntityId IdForOthers();

  /// The player of the desktop client who created this account. The id is empty if the account was created in another
  /// way.
  struct ClientOwner {
    std::string Id;
    RECORD(Id)
  };
  std::shared_ptr<ClientOwner> KnownOwner() { return Kept<ClientOwner>({}, 0); }

  std::string Name;
  std::vector<Bytes> Passwords;    // hashes of all valid passwords; empty: PracticeAccess::Password
  PracticePlayer* User = nullptr;  // player who is signed in, or null

  /// Returns the account's object of class T with the id `of`. The first call creates the object with `begin`; later
  /// sign-ins get the same object. Its fields are saved with the account.
  template <class T>
  std::shared_ptr<T> Kept(const std::function<void(T&)>& begin, EntityId of) {
    const platform::FieldKind& kind = platform::KindOf<T>;
    Thing& thing = ThingOf(platform::ClassOf<T>().Name, of, kind);
    if (!thing.Object) thing.Object = Make<T>(begin);
    if (!Read(thing, kind)) thing.Object = Make<T>(begin);
    return std::static_pointer_cast<T>(thing.Object);
  }

  /// Returns the object that an earlier `Kept` has created, or null.
  template <class T>
  std::shared_ptr<T> KeptBefore() {
    return all.contains(platform::ClassOf<T>().Name) ? Kept<T>({}, 0) : nullptr;
  }

  std::map<std::string, std::string> Things() const;  // saved objects as JSON, by name
  void Restore(const std::map<std::string, std::string>& things);

 private:
  struct Thing {
    std::shared_ptr<void> Object;
    const platform::FieldKind* Kind = nullptr;
    std::string Text;  // JSON that was not read yet
  };
  Thing& ThingOf(std::string_view name, EntityId of, const platform::FieldKind& kind);
  static bool Read(Thing& thing, const platform::FieldKind& kind);  // false if the JSON is damaged

  std::map<std::string, Thing, std::less<>> all;
};

}  // namespace game
